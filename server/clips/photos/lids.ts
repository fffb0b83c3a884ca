import type { Face } from '../../pictures/base/faces.ts';
import type { People } from '../../pictures/places/frame.ts';
import { isDrawn } from '../../pictures/tools/faces/face.ts';
import { loweredLid } from '../../pictures/tools/faces/lowered-lid.ts';
import { mixed } from '../pixels.ts';
import type { Sheet } from './sheet.ts';

/** Draws an upper lid down over its eye. */
function lower({ pixels, width, height }: Sheet, into: Int32Array, face: Face, side: 0 | 1, shut: number): void {
  const lid = loweredLid(face, side, shut);
  if (!lid) return;
  const { middle, reach } = lid;
  const [cx, cy] = middle;
  for (let y = Math.max(1, Math.floor(cy - reach)); y < Math.min(height - 2, cy + reach); y++)
    for (let x = Math.max(1, Math.floor(cx - reach)); x < Math.min(width - 2, cx + reach); x++) {
      const from = lid.from(x, y);
      if (!from) continue;
      const [fx, fy, share] = from;
      const at = Math.floor(fy) * width + Math.floor(fx);
      const across = (fx - Math.floor(fx)) * 256;
      const seen = mixed(
        mixed(pixels[at] as number, pixels[at + 1] as number, across),
        mixed(pixels[at + width] as number, pixels[at + width + 1] as number, across),
        (fy - Math.floor(fy)) * 256,
      );
      const to = y * width + x;
      into[to] = share < 1 ? mixed(into[to] as number, seen, share * 256) : seen;
    }
}

/** How far eyes are closed: open, half, or fully. */
export type Lids = 0 | 1 | 2;
/** People with each of them. */
export type Eyes = readonly [open: Sheet, half: Sheet, closed: Sheet];

/** Of drawn faces, whose eyes are no lids, they stay open. */
export async function eyesOf(open: Sheet, { photo, faces }: Pick<People, 'photo' | 'faces'>): Promise<Eyes> {
  const drawn = await Promise.all(faces.map((face) => isDrawn(photo, face)));
  const real = faces.filter((_, index) => !drawn[index]);
  const lowered = (shut: number) => {
    const pixels = open.pixels.slice();
    for (const face of real) for (const side of [0, 1] as const) lower(open, pixels, face, side, shut);
    return { ...open, pixels };
  };
  return [open, lowered(0.55), lowered(1)];
}

/** Eyes close for a moment, now and then. */
export function blinking(second: number): Lids {
  const since = Math.min(...[1.15, 3.05].map((start) => (second - start + 3.7) % 3.7));
  return since < 0.2 ? (since < 0.045 || since > 0.13 ? 1 : 2) : 0;
}

/** Eyes close, and stay so. */
export const closing =
  (start: number) =>
  (second: number): Lids =>
    second < start ? 0 : second < start + 0.09 ? 1 : 2;
