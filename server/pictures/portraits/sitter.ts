import { isSeen } from '../base/seen-people.ts';
import type { People } from '../places/frame.ts';
import { UserPhoto } from '../user-photo.ts';
import { withoutOthers } from './own-body.ts';

/** Whose face a selfie shows, alone, as a photo for all looks. */
export async function sitterIn(headshot: UserPhoto): Promise<UserPhoto> {
  const sitter = await headshot.find('sitter-3', async (): Promise<People | undefined> => {
    const [photo, mask, faces] = [await headshot.at(), await headshot.people(), await headshot.faces()];
    if (!mask) return undefined;
    // A print on a shirt may pass for a face.
    const own = faces.filter((face) => isSeen(mask, photo, face));
    return own.length ? withoutOthers({ photo, mask, faces: own }) : undefined;
  });
  return sitter ? UserPhoto.of(sitter, true) : headshot;
}
