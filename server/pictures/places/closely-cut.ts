import { smooth } from '../../art/kit/color.ts';
import { closely } from '../base/clean-cut.ts';
import type { Face } from '../base/faces.ts';
import { see } from '../base/parts.ts';
import { type Mask, type Photo, resizeMask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { inPhoto } from '../base/seen-people.ts';
import type { View } from '../base/vision.ts';
import { wallBeside } from '../base/wall-beside.ts';
import { wallInHair } from '../base/wall-in-hair.ts';
import type { UserPhoto } from '../user-photo.ts';
import { boxOf } from './frame.ts';

/** Pixels of the longer side in which hair is told from all else. */
const longest = 420;

/** Where hair is looked for: all of the photo, and the heads from closer by. Who has no face has a head at the top. */
function viewsOf(photo: Photo, mask: Mask, faces: readonly Face[]): View[] {
  const { width, height } = photo;
  const all = { x: width / 2, y: height / 2, width, height };
  const body = boxOf({ photo, mask, faces: [] });
  const half = (body.bottom - body.top) * 0.3;
  const middle = (body.left + body.right) / 2;
  const heads = faces.length
    ? faces.map(({ left, right, top, bottom }) => {
        const [x, y, far] = [(left + right) / 2, top + (bottom - top) * 0.9, (bottom - top) * 1.8];
        return { left: x - far, right: x + far, top: y - far, bottom: y + far };
      })
    : [{ left: middle - half, right: middle + half, top: body.top - half * 0.2, bottom: body.top + half * 1.8 }];
  const [left, right] = [Math.min(...heads.map((head) => head.left)), Math.max(...heads.map((head) => head.right))];
  const [top, bottom] = [Math.min(...heads.map((head) => head.top)), Math.max(...heads.map((head) => head.bottom))];
  const side = Math.max(right - left, bottom - top);
  if (side > Math.max(width, height) * 0.8) return [all];
  return [all, { x: (left + right) / 2, y: (top + bottom) / 2, width: side, height: side }];
}

/** How much hair is near each pixel, for what shows between locks is none itself, and what is somebody at all. */
async function hairIn(
  photo: Photo,
  outline: Mask,
  faces: readonly Face[],
  near: number,
): Promise<{ hair: Mask; person: Mask }> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const small = { width: Math.round(photo.width * scale), height: Math.round(photo.height * scale) };
  const { width, height } = small;
  const [hair, person] = [new Float32Array(width * height), new Float32Array(width * height)];
  for (const [index, view] of viewsOf(photo, outline, faces).entries()) {
    const [x, y, wide, high] = [view.x * scale, view.y * scale, view.width * scale, view.height * scale];
    const found = await see(photo, view);
    for (const [mask, plane] of [
      [found.kinds[0], hair],
      [found.person, person],
    ] as const) {
      const seen = await inPhoto(mask, { x, y, width: wide, height: high }, small);
      for (let v = Math.max(0, Math.ceil(y - high / 2)); v < Math.min(height, y + high / 2); v++)
        for (let u = Math.max(0, Math.ceil(x - wide / 2)); u < Math.min(width, x + wide / 2); u++) {
          const at = v * width + u;
          const share = index ? smooth(1, 0.8, (2 * Math.max(Math.abs(u - x), Math.abs(v - y))) / wide) : 1;
          plane[at] = (plane[at] as number) * (1 - share) + (seen[at] as number) * share;
        }
    }
  }
  const large = (mask: Mask) => resizeMask(mask, small, photo.width, photo.height);
  return { hair: await large(soften(hair, width, height, near * scale)), person: await large(person) };
}

/** An outline, and what of it is hair. */
interface Cut {
  mask: Mask;
  hair: Mask;
}

/**
 * An outline without what shows of the wall through hair, but with all that the foreground is sure of: a sleeve, or a chin in the sun.
 * Of hair it is never that sure.
 */
export async function closelyCut(user: UserPhoto, outline: Mask, faces: readonly Face[]): Promise<Cut> {
  const [photo, foreground] = [await user.at(), await user.foreground()];
  const { width, height } = photo;
  const { top, bottom } = boxOf({ photo, mask: outline, faces: [] });
  // A small head would hardly have an inside.
  const head = Math.min((bottom - top) / 7, ...faces.map((face) => face.bottom - face.top));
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
  const { hair, person } = await hairIn(photo, outline, faces, Math.min(Math.max(width, height) / 140, head / 30));
  const [wall, beside] = [
    await wallInHair(photo, outline, hair),
    await wallBeside(photo, outline, hair, person, faces),
  ];
  const mask = closely(photo, outline, faces).map((cover, at) => {
    const isMissed = smooth(0.6, 0.35, (seen[at] as number) / Math.max(0.01, all[at] as number));
    const isFirm =
      smooth(0.5, 0.2, hair[at] as number) * Math.max(isMissed, smooth(0.2, 0.6, foreground[at] as number));
    const own = Math.max(cover, (outline[at] as number) * Math.max(isFirm, smooth(0.95, 0.99, inside[at] as number)));
    return own * (1 - smooth(0.15, 0.5, wall[at] as number)) * (1 - (beside?.[at] ?? 0));
  });
  return { mask, hair: hair.map((value, at) => value * (outline[at] as number)) };
}
