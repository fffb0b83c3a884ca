import { smooth } from '../../art/kit/color.ts';
import { closely } from '../base/clean-cut.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { Box } from '../base/things.ts';
import { wallInHair } from '../base/wall-in-hair.ts';
import type { UserPhoto } from '../user-photo.ts';
import { boxOf } from './frame.ts';
import { hairIn } from './locks.ts';

/** Who has no face has a head at the top. */
function headOf(photo: Photo, mask: Mask): Box {
  const { left, right, top, bottom } = boxOf({ photo, mask, faces: [] });
  const [middle, tall] = [(left + right) / 2, (bottom - top) / 6];
  return { left: middle - tall / 2, right: middle + tall / 2, top: top + tall * 0.3, bottom: top + tall * 1.3 };
}

/**
 * An outline of somebody without a face, or of a pet, without what shows of the wall through hair, but with all that the foreground is sure of: a sleeve, or a chin in the sun.
 * Of hair it is never that sure.
 */
export async function closelyCut(user: UserPhoto, outline: Mask): Promise<Mask> {
  const [photo, foreground] = [await user.at(), await user.foreground()];
  const { width, height } = photo;
  const { top, bottom } = boxOf({ photo, mask: outline, faces: [] });
  // A small head would hardly have an inside.
  const head = (bottom - top) / 7;
  const inside = soften(foreground, width, height, Math.min(Math.max(width, height) / 100, head / 25));
  // Of a sleeve that it doesn't see at all, the foreground can't tell the edge.
  const far = Math.max(width, height) / 40;
  const all = soften(outline, width, height, far);
  const seen = soften(
    outline.map((cover, at) => cover * (foreground[at] as number)),
    width,
    height,
    far,
  );
  const hair = await hairIn(photo, [headOf(photo, outline)], Math.min(Math.max(width, height) / 140, head / 30));
  const wall = await wallInHair(photo, outline, hair);
  return closely(photo, outline, []).map((cover, at) => {
    const isMissed = smooth(0.6, 0.35, (seen[at] as number) / Math.max(0.01, all[at] as number));
    const isFirm =
      smooth(0.5, 0.2, hair[at] as number) * Math.max(isMissed, smooth(0.2, 0.6, foreground[at] as number));
    const own = Math.max(cover, (outline[at] as number) * Math.max(isFirm, smooth(0.95, 0.99, inside[at] as number)));
    return own * (1 - smooth(0.15, 0.5, wall[at] as number));
  });
}
