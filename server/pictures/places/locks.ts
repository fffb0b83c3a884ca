import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { see } from '../base/parts.ts';
import { type Mask, type Photo, resizeMask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { inPhoto } from '../base/seen-people.ts';
import type { Box } from '../base/things.ts';
import type { View } from '../base/vision.ts';

/** Pixels of the longer side in which hair is told from all else. */
const longest = 420;

/** Where hair is looked for: all of the photo, and the heads from closer by. */
function viewsOf({ width, height }: Photo, faces: readonly Box[]): View[] {
  const longer = Math.max(width, height);
  const all = { x: width / 2, y: height / 2, width: longer, height: longer };
  const heads = faces.map(({ left, right, top, bottom }) => {
    const [x, y, far] = [(left + right) / 2, top + (bottom - top) * 0.9, (bottom - top) * 1.8];
    return { left: x - far, right: x + far, top: y - far, bottom: y + far };
  });
  const [left, right] = [Math.min(...heads.map((head) => head.left)), Math.max(...heads.map((head) => head.right))];
  const [top, bottom] = [Math.min(...heads.map((head) => head.top)), Math.max(...heads.map((head) => head.bottom))];
  const side = Math.max(right - left, bottom - top);
  if (side > Math.max(width, height) * 0.8) return [all];
  return [all, { x: (left + right) / 2, y: (top + bottom) / 2, width: side, height: side }];
}

/** How much hair is near each pixel, for what shows between locks is none itself. */
export async function hairIn(photo: Photo, faces: readonly Box[], near: number): Promise<Mask> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const small = { width: Math.round(photo.width * scale), height: Math.round(photo.height * scale) };
  const { width, height } = small;
  const hair = new Float32Array(width * height);
  for (const [index, view] of viewsOf(photo, faces).entries()) {
    const [x, y, wide, high] = [view.x * scale, view.y * scale, view.width * scale, view.height * scale];
    const { kinds } = await see(photo, view);
    const seen = await inPhoto(kinds[0], { x, y, width: wide, height: high }, small);
    for (let v = Math.max(0, Math.ceil(y - high / 2)); v < Math.min(height, y + high / 2); v++)
      for (let u = Math.max(0, Math.ceil(x - wide / 2)); u < Math.min(width, x + wide / 2); u++) {
        const at = v * width + u;
        const share = index ? smooth(1, 0.8, (2 * Math.max(Math.abs(u - x), Math.abs(v - y))) / wide) : 1;
        hair[at] = (hair[at] as number) * (1 - share) + (seen[at] as number) * share;
      }
  }
  return resizeMask(soften(hair, width, height, near * scale), small, photo.width, photo.height);
}

/** What of an outline is hair. */
export async function locksOf(photo: Photo, outline: Mask, faces: readonly Face[]): Promise<Mask> {
  const head = Math.min(...faces.map((face) => face.bottom - face.top));
  const hair = await hairIn(photo, faces, Math.min(Math.max(photo.width, photo.height) / 140, head / 30));
  return hair.map((value, at) => value * (outline[at] as number));
}
