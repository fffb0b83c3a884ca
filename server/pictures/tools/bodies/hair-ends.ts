import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { see, side } from '../../base/parts.ts';
import { type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { middleOf } from '../../base/planes.ts';
import { seen } from '../../base/seen.ts';
import type { View } from '../../base/vision.ts';
import { tallOf } from '../faces/face.ts';

/** How many of a group are looked at, and how wide a look is, in heights of a face. */
const [mostLooked, wide] = [5, 2.4];

/** Where long hair ends on both sides of a face. */
function endsOf(face: Face, hair: Mask, { width: w, height: h }: Photo): View[] {
  const [tall, middle] = [tallOf(face), (face.left + face.right) / 2];
  return [-1, 1].flatMap((way) => {
    const [from, to] = [middle, middle + way * tall * 1.7].sort((a, b) => a - b) as [number, number];
    const locks: number[] = [];
    for (let y = Math.ceil(face.bottom); y < Math.min(h, face.bottom + tall * 3); y++)
      for (let x = Math.max(0, Math.ceil(from)); x < Math.min(w, to); x++)
        if ((hair[y * w + x] as number) > 0.5) locks.push(y * w + x);
    if (locks.length < tall * tall * 0.03) return [];
    const low = Math.floor((locks.at(-1) as number) / w);
    const last = locks.filter((at) => at > (low - tall * 0.8) * w);
    const x = last.reduce((sum, at) => sum + (at % w), 0) / last.length;
    return [{ x, y: low - tall * 0.4, width: tall * wide, height: tall * wide }];
  });
}

/** Whether hair is so dark that from close by black cloth looks like it. */
function isDark({ data, width: w, height: h }: Photo, hair: Mask, { x, y, width: long }: View): boolean {
  const lights: number[] = [];
  for (let row = Math.max(0, Math.ceil(y - long / 2)); row < Math.min(h, y + long / 2); row += 2)
    for (let at = Math.max(0, Math.ceil(x - long / 2)); at < Math.min(w, x + long / 2); at += 2)
      if ((hair[row * w + at] as number) > 0.9) lights.push(seen(data, (row * w + at) * 3)[0]);
  return middleOf(lights) < 0.35;
}

/**
 * The ends of long hair, which get lost on dark clothes and before a dark room: only from close by a net sees them. `hair` is what was
 * found of it from afar.
 */
export async function hairEnds(photo: Photo, faces: readonly Face[], hair: Mask): Promise<Mask> {
  const { width: w, height: h } = photo;
  const ends = new Float32Array(w * h);
  for (const view of faces.slice(0, mostLooked).flatMap((face) => endsOf(face, hair, photo))) {
    const { kinds } = await see(photo, view);
    const dark = isDark(photo, hair, view);
    const least = dark ? 0.55 : 0.15;
    const long = Math.round(view.width);
    const found = await resizeMask(kinds[0], { width: side, height: side }, long, long);
    const [left, top] = [Math.round(view.x - long / 2), Math.round(view.y - long / 2)];
    for (let y = Math.max(0, top); y < Math.min(h, top + long); y++)
      for (let x = Math.max(0, left); x < Math.min(w, left + long); x++) {
        const edge = Math.max(Math.abs(x - view.x), Math.abs(y - view.y)) / long;
        const likely =
          smooth(least, least + 0.25, found[(y - top) * long + x - left] as number) * smooth(0.5, 0.42, edge);
        // A coloured dress between dark strands is no hair.
        const [, red, yellow] = seen(photo.data, (y * w + x) * 3);
        const share = dark ? likely * smooth(0.09, 0.06, Math.hypot(red, yellow)) : likely;
        ends[y * w + x] = Math.max(ends[y * w + x] as number, share);
      }
  }
  return ends;
}
