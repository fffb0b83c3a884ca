import type { UserPhoto } from '../user-photo.ts';
import type { Photo } from './photo.ts';
import { ask, look, outputOf } from './vision.ts';

/** Pixels a side of what the detector looks at. */
const side = 512;
/** It answers with the hundred things that it is surest of, in six numbers each. */
const answers = 100 * 6;
const leastScore = 0.25;

export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}
/** Something that was recognised, with its frame in the photo's pixels. */
export interface Thing extends Box {
  /** Its row in the detector's list: people are 0, birds to giraffes 14 to 23. */
  kind: number;
}

/** Whether something stands for itself, as people, vehicles and animals do, unlike a bag or a chair. */
export const isOnItsOwn = ({ kind }: Thing): boolean => kind <= 23;

/** How much of a photo a frame takes, in pixels. */
export const areaOf = ({ left, top, right, bottom }: Box): number => (right - left) * (bottom - top);

export interface Recognised extends Thing {
  /** How sure the detector is, up to 1. */
  score: number;
}

/** The detector may also look at the photo in a mirror. */
export async function findThings(photo: Photo, least = leastScore, isMirrored = false): Promise<Recognised[]> {
  const { width, height } = photo;
  const square = Math.max(width, height);
  const view = { x: width / 2, y: height / 2, width: isMirrored ? -square : square, height: square };
  const rows = outputOf(await ask('centernet', side, look(photo, view, side), [1, 0]), answers);
  const [scale, x, y] = [square / side, (width - square) / 2, (height - square) / 2];
  const found: Recognised[] = [];
  for (let row = 0; row < answers; row += 6) {
    const [first = 0, top = 0, last = 0, bottom = 0, score = 0, kind = 0] = rows.subarray(row, row + 6);
    if (score < least) continue;
    const [left, right] = isMirrored ? [side - last, side - first] : [first, last];
    found.push({
      left: Math.max(0, left * scale + x),
      top: Math.max(0, top * scale + y),
      right: Math.min(width, right * scale + x),
      bottom: Math.min(height, bottom * scale + y),
      kind,
      score,
    });
  }
  return found;
}

/** What can be recognised in a photo, in the pixels of `user.at()`. */
export const thingsIn = (user: UserPhoto): Promise<Thing[]> =>
  user.find('recognised', async () => findThings(await user.at()));
