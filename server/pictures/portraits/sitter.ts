import type { People } from '../places/frame.ts';
import { scaled } from '../techniques/study.ts';
import { UserPhoto } from '../user-photo.ts';
import { withoutOthers } from './own-body.ts';
import { withRoom } from './room.ts';

/** The size at which photos are looked at. */
const longest = 1024;

/** Whose face a selfie shows, alone and with room around them, as a photo for all looks. */
export async function sitterIn(headshot: UserPhoto): Promise<UserPhoto> {
  const sitter = await headshot.find('sitter-1', async (): Promise<People | undefined> => {
    const [photo, mask, faces] = [await headshot.at(), await headshot.people(), await headshot.faces()];
    if (!mask) return undefined;
    const roomy = withRoom(await withoutOthers({ photo, mask, faces }));
    return scaled(roomy, Math.min(1, longest / Math.max(roomy.photo.width, roomy.photo.height)));
  });
  return sitter ? UserPhoto.of(sitter, true) : headshot;
}
