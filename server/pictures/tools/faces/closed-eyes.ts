import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { colourAt } from '../bend.ts';
import type { Side } from './eyes.ts';
import { levelEye } from './level-eye.ts';

/** How many places across an eye are looked at for the colours around it. */
const columns = 24;

const isDarkest = (colour: readonly number[], skin: readonly number[]) =>
  smooth(0.92, 0.72, sumOf(colour) / Math.max(1, sumOf(skin)));

const sumOf = ([r = 0, g = 0, b = 0]: readonly number[]) => r + g + b;

/** Closes an eye: the skin above it is drawn down, in the light that lies around the eye, and the lashes with it. */
async function closeEye(photo: Photo, face: Face, side: Side, data: Uint8ClampedArray): Promise<void> {
  const { top, bottom, brow, level, back, middle, long } = await levelEye({ photo, points: face.points, face }, side);
  const seamAt = (u: number) => {
    const inside = clamp(u, 0, 1);
    return 0.01 + bottom(inside) + 0.02 * (1 - (2 * inside - 1) ** 2);
  };
  const colour = [0, 0, 0];
  /** The colour of the skin around, averaged along the eye: where it is lightest there are neither hairs nor creases. */
  const around = (lines: ((u: number) => number)[], isUsual = false) => {
    const found = Array.from({ length: columns + 1 }, (_, at) => {
      const u = at / columns;
      const some = lines.map((line) => [...colourAt(photo, ...back(u, line(u)), colour)]);
      if (isUsual)
        return [0, 1, 2].map((part) => some.reduce((sum, one) => sum + (one[part] as number), 0) / some.length);
      return some.reduce((best, one) => (sumOf(one) > sumOf(best) ? one : best));
    });
    const even = found.map((_, at) => {
      const near = found.slice(Math.max(0, at - 5), at + 6);
      const usual = [0, 1, 2].map((part) => near.reduce((sum, one) => sum + (one[part] as number), 0) / near.length);
      // Around eyes skin is paler than on a lid.
      const grey = sumOf(usual) / 3;
      return usual.map((value) => grey + (value - grey) * 1.12);
    });
    return (u: number) => even[Math.round(clamp(u) * columns)] as number[];
  };
  const up = (share: number) => (u: number) => top(u) + (brow(u) - top(u)) * share;
  const below = around([(u) => bottom(u) + 0.18, (u) => bottom(u) + 0.26]);
  const above = around([0.35, 0.5, 0.65, 0.8].map(up));
  // Close below a brow there is nothing but its shadow.
  const room = 0.7 * smooth(0.28, 0.46, top(0.5) - brow(0.5));
  const near = around([0.25, 0.4, 0.55].map(up), true);
  const lash = 0.08;
  const thick = Math.max(0.03, 1.3 / long);
  const reach = long * 1.2;
  const [cx, cy] = middle;
  const [skin, cheek] = [
    [0, 0, 0],
    [0, 0, 0],
  ] as [number[], number[]];
  for (let y = Math.max(0, Math.floor(cy - reach)); y < Math.min(photo.height, cy + reach); y++)
    for (let x = Math.max(0, Math.floor(cx - reach)); x < Math.min(photo.width, cx + reach); x++) {
      const [u, v] = level([x, y]);
      if (u < -0.25 || u > 1.2) continue;
      const inside = clamp(u, 0, 1);
      const [lid, seam] = [top(inside), seamAt(u)];
      const edge = lid + (seam - lid) * smooth(-0.25, 0, u) * smooth(1.2, 1, u);
      const from = Math.min(lid - lash * 1.5, lid + (brow(inside) - lid) * 0.8);
      const soft = 0.7 / long;
      if (v <= from || v >= edge + lash) continue;
      // Lashes go down as they are.
      const under = v - edge + lash;
      const source = under > 0 ? lid - lash + under : from + ((v - from) * (lid - lash - from)) / (edge - lash - from);
      colourAt(photo, ...back(u, Math.min(source, lid + 0.02)), colour);
      const at = (y * photo.width + x) * 3;
      const down = clamp((v - from) / (edge - from));
      const [a, b] = [above(u), below(u)];
      // A lid is round: it has most light in its middle, and a soft crease above.
      const light =
        0.92 +
        0.06 * smooth(0.3, 0, Math.abs(down - 0.68)) -
        0.1 * smooth(0.13, 0, Math.abs(down - 0.36)) * smooth(0, 0.2, u) * smooth(1, 0.8, u) -
        0.1 * smooth(0.85, 1, down);
      const isLid = smooth(0, 0.3, down) * smooth(1.08, 0.62, Math.hypot((u - 0.5) / 0.62, (1 - down) / 1.1));
      const isLash = smooth(thick, thick * 0.2, Math.abs(v - edge)) * smooth(-0.1, 0.08, u) * smooth(1.02, 0.85, u);
      const share = smooth(edge + soft * 2, edge - soft, v);
      // Below a deep brow, or made up, a lid stays as dark as the skin above it.
      const c = near(u);
      const shaded = sumOf(c) / Math.max(1, sumOf(b));
      const isShaded = room * smooth(0.88, 0.45, shaded);
      for (let part = 0; part < 3; part++) {
        const usual = (a[part] as number) * (1 - down) + (b[part] as number) * down;
        // Mere shade has the colour of skin.
        const dark = ((c[part] as number) + usual * Math.min(1, shaded)) / 2;
        skin[part] = (usual + (dark - usual) * isShaded) * light;
      }
      // Only along the edge what is dark is lashes; above it was makeup or a deep crease.
      const isDark = smooth(0.6, 0.2, sumOf(colour) / Math.max(1, sumOf(skin)));
      // Beyond the outer corner, lashes and makeup of the open eye would be a dark smudge.
      const isWing =
        isDarkest(colour, skin) *
        smooth(-0.25, -0.12, u) *
        smooth(0.22, 0.08, u) *
        smooth(thick * 1.2, thick * 3, Math.abs(v - edge));
      const isSkin = Math.max(0.85 * isLid * (1 - isDark * smooth(edge - lash, edge - lash * 0.3, v)), 0.95 * isWing);
      // A lid has the pores and freckles of the cheek.
      colourAt(photo, ...back(u, bottom(inside) + 0.16 + (edge - v) * 0.5), cheek);
      const pore = clamp((sumOf(cheek) - sumOf(b)) / 3, -22, 14) * 0.55;
      for (let part = 0; part < 3; part++) skin[part] = (skin[part] as number) + pore;
      for (let part = 0; part < 3; part++) {
        const own = colour[part] as number;
        const even = own + ((skin[part] as number) - own) * isSkin;
        const kept = data[at + part] as number;
        const closed = kept + (even - kept) * share;
        const line = (skin[part] as number) * 0.3;
        data[at + part] = closed + Math.min(0, line - closed) * 0.65 * isLash;
      }
    }
}

export async function withClosedEyes(photo: Photo, face: Face): Promise<Photo> {
  const data = photo.data.slice();
  for (const side of [0, 1] as const) await closeEye(photo, face, side, data);
  return { ...photo, data };
}
