import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../../pictures/base/faces.ts';
import { rings } from '../../pictures/base/mesh.ts';
import type { People } from '../../pictures/places/frame.ts';
import { isDrawn } from '../../pictures/tools/faces/face.ts';
import { mixed } from '../pixels.ts';
import type { Sheet } from './sheet.ts';

type Place = readonly [across: number, down: number];

/** How far down a line of places is, at a place across. */
function lineThrough(places: readonly Place[]): (across: number) => number {
  const line = [...places].sort((a, b) => a[0] - b[0]);
  const [first, last] = [line[0] as Place, line.at(-1) as Place];
  return (across) => {
    if (across <= first[0]) return first[1];
    const next = line.findIndex(([x]) => x >= across);
    if (next < 1) return last[1];
    const [[x0, y0], [x1, y1]] = [line[next - 1] as Place, line[next] as Place];
    return y0 + ((y1 - y0) * (across - x0)) / Math.max(1e-3, x1 - x0);
  };
}

/** Draws the upper lid down over an eye, as skin does: what lies between it and the brow gets longer. */
function lower({ pixels, width, height }: Sheet, into: Int32Array, face: Face, side: 0 | 1, shut: number): void {
  const ring = rings.eyes[side];
  const [ax = 0, ay = 0] = face.points[ring[0]] ?? [];
  const [bx = 0, by = 0] = face.points[ring[8]] ?? [];
  const long = Math.hypot(bx - ax, by - ay);
  if (long < 6) return;
  const [cos, sin] = [(bx - ax) / long, (by - ay) / long];
  // From here on the eye lies level, and begins at its left corner.
  const level = (at: number): Place => {
    const [x = 0, y = 0] = face.points[at] ?? [];
    return [(x - ax) * cos + (y - ay) * sin, (y - ay) * cos - (x - ax) * sin];
  };
  const upper = lineThrough(ring.slice(0, 9).map(level));
  const under = lineThrough([ring[0], ...ring.slice(8)].map(level));
  const brow = lineThrough(rings.brows[side].slice(5).map(level));
  const spare = long * 0.35;
  // Lashes go down as they are.
  const lash = long * 0.09;
  const [cx, cy, reach] = [(ax + bx) / 2, (ay + by) / 2, long * 0.95];
  for (let y = Math.max(1, Math.floor(cy - reach)); y < Math.min(height - 2, cy + reach); y++)
    for (let x = Math.max(1, Math.floor(cx - reach)); x < Math.min(width - 2, cx + reach); x++) {
      const [u, v] = [(x - ax) * cos + (y - ay) * sin, (y - ay) * cos - (x - ax) * sin];
      if (u < -spare || u > long + spare) continue;
      const inside = Math.min(long, Math.max(0, u));
      const lid = upper(inside);
      const open = Math.max(0, under(inside) + long * 0.02 - lid);
      const edge = lid + open * shut * smooth(-spare, 0, u) * smooth(long + spare, long, u);
      const top = Math.min(lid - lash * 1.5, lid + (brow(inside) - lid) * 0.85);
      if (v <= top || v >= edge + 1) continue;
      const below = Math.min(v, edge) - edge + lash;
      const from = below > 0 ? lid - lash + below : top + ((v - top) * (lid - lash - top)) / (edge - lash - top);
      const [fx, fy] = [ax + u * cos - from * sin, ay + u * sin + from * cos];
      const at = Math.floor(fy) * width + Math.floor(fx);
      const across = (fx - Math.floor(fx)) * 256;
      const seen = mixed(
        mixed(pixels[at] as number, pixels[at + 1] as number, across),
        mixed(pixels[at + width] as number, pixels[at + width + 1] as number, across),
        (fy - Math.floor(fy)) * 256,
      );
      const to = y * width + x;
      into[to] = v > edge ? mixed(seen, into[to] as number, (v - edge) * 256) : seen;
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
