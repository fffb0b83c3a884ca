import type { Face } from './faces.ts';
import type { Photo } from './photo.ts';
import { ask, look, outputOf } from './vision.ts';

/** Whether a face looks like a woman's rather than a man's. It can be wrong: use it only where either would do. */
export async function looksFemale(photo: Photo, { left, right, top, bottom, roll }: Face): Promise<boolean> {
  const side = Math.max(right - left, bottom - top) * 1.4;
  const view = { x: (left + right) / 2, y: (top + bottom) / 2, width: side, height: side, angle: roll };
  const [male = 0] = outputOf(await ask('faceres', 224, look(photo, view, 224), [1, 0]), 1);
  return male < 0.5;
}
