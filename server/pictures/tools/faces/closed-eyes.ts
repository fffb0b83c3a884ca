import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { colourAt } from '../bend.ts';
import type { Side } from './eyes.ts';
import { coloursAt } from './face.ts';
import { levelEye } from './level-eye.ts';

/** How many places across an eye are looked at for the colours around it. */
const columns = 24;

/** How fast each colour goes where there is less light on skin. */
const tints = [-0.15, 0.1, 0.25] as const;

/** The same for lashes, which are brown on warm skin. */
const lashes = [0.85, 1.1, 1.2] as const;

/** Where a face has neither hair nor lips: nose, cheeks and forehead. */
const bare = [
  50, 280, 205, 425, 101, 330, 151, 9, 36, 266, 118, 347, 117, 346, 123, 352, 129, 358, 131, 360, 115, 344, 193, 417,
  122, 351, 197, 195, 114, 343,
] as const;

/** Lashes and the white of an eye differ from skin in their light. */
const isOdd = (colour: readonly number[], skin: readonly number[]) => {
  const light = sumOf(colour) / Math.max(1, sumOf(skin));
  return Math.max(smooth(0.92, 0.72, light), smooth(1.08, 1.3, light));
};

const sumOf = ([r = 0, g = 0, b = 0]: readonly number[]) => r + g + b;

/** How much of each colour a face's skin has in some light. Around an eye its white, cold light and hairs dull it. */
function tintsOf(photo: Photo, face: Face): (light: number) => readonly number[] {
  const tones = coloursAt(photo, face, bare);
  const step = 12;
  const found = Array.from({ length: Math.ceil(765 / step) + 1 }, (_, at) => {
    const wanted = Math.max(1, at * step);
    const tint = [0, 0, 0];
    for (const tone of tones) {
      const light = Math.max(1, sumOf(tone));
      const near = 0.02 + Math.exp(-((Math.log(light / wanted) / 0.16) ** 2));
      for (let part = 0; part < 3; part++)
        tint[part] =
          (tint[part] as number) +
          near * ((tone[part] as number) / light) * (wanted / light) ** (tints[part] as number);
    }
    const sum = Math.max(1e-6, sumOf(tint));
    return tint.map((value) => value / sum);
  });
  return (light) => found[Math.round(clamp(light, 0, 765) / step)] as number[];
}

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
  const room = 0.5 * smooth(0.28, 0.46, top(0.5) - brow(0.5));
  const near = around([0.25, 0.4, 0.55].map(up), true);
  const tintAt = tintsOf(photo, face);
  // Lids that are pinker or greener than skin are made up.
  const madeUp = [0.3, 0.5, 0.7].map((u) => {
    const usual = near(u);
    const tint = tintAt(sumOf(usual));
    const [red = 0, green = 0, blue = 0] = usual.map((value) => value / Math.max(1, sumOf(usual)));
    const isPink = smooth(0.005, 0.022, (tint[1] as number) - green) * smooth(0.01, 0.035, blue - (tint[2] as number));
    return Math.max(isPink, smooth(-0.03, 0.01, green - red));
  });
  const natural = 0.85 * (1 - Math.max(...madeUp));
  const warm = (lid: number[]) => {
    const sum = sumOf(lid);
    const tint = tintAt(sum);
    for (let part = 0; part < 3; part++)
      lid[part] = (lid[part] as number) * (1 - natural) + (tint[part] as number) * sum * natural;
  };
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
        0.12 * smooth(0.34, 0, Math.hypot(down - 0.66, (u - 0.5) * 0.8)) -
        0.06 * smooth(0.3, 0.55, Math.abs(u - 0.5)) -
        0.1 * smooth(0.13, 0, Math.abs(down - 0.36)) * smooth(0, 0.2, u) * smooth(1, 0.8, u) -
        0.1 * smooth(0.85, 1, down);
      const isLid = smooth(0, 0.3, down) * smooth(1.08, 0.62, Math.hypot((u - 0.5) / 0.62, (1 - down) / 1.1));
      const fine = thick * (0.75 + 0.45 * smooth(0.5, 0, Math.abs(u - 0.38)));
      const isLash = smooth(fine, fine * 0.1, Math.abs(v - edge)) * smooth(-0.1, 0.08, u) * smooth(1.02, 0.85, u);
      const closes = smooth(edge + soft * 2, edge - soft, v);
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
      warm(skin);
      // Only along the edge what is dark is lashes; above it was makeup or a deep crease.
      const isDark = smooth(0.6, 0.2, sumOf(colour) / Math.max(1, sumOf(skin)));
      // Beyond the outer corner, lashes and makeup of the open eye would be a dark smudge.
      const isWing =
        isOdd(colour, skin) *
        smooth(-0.25, -0.12, u) *
        smooth(0.22, 0.08, u) *
        smooth(thick * 0.6, thick * 1.8, Math.abs(v - edge));
      const before = [0, 1, 2].map((part) => data[at + part] as number);
      const isClump =
        isOdd(before, skin) * smooth(-0.3, -0.14, u) * smooth(0.18, 0.06, u) * smooth(lash, lash * 0.5, v - edge);
      const share = Math.max(closes, isClump * 0.9);
      const isSkin = Math.max(
        isClump * 0.9,
        0.85 * isLid * (1 - isDark * smooth(edge - lash, edge - lash * 0.3, v)),
        0.95 * isWing,
      );
      // A lid has the pores and freckles of the cheek.
      colourAt(photo, ...back(u, bottom(inside) + 0.16 + (edge - v) * 0.5), cheek);
      const pore = clamp((sumOf(cheek) - sumOf(b)) / 3, -22, 14) * 0.55;
      for (let part = 0; part < 3; part++) skin[part] = (skin[part] as number) + pore;
      // The lashes were before a white or a green eye.
      const sum = Math.max(1, sumOf(skin));
      const dull = smooth(0.9, 0.6, sumOf(colour) / sum) * smooth(edge - lash * 1.5, edge - lash, v);
      const brown = Math.max(0.26, sumOf(colour) / sum);
      for (let part = 0; part < 3; part++)
        colour[part] =
          (colour[part] as number) * (1 - dull) + (skin[part] as number) * brown ** (lashes[part] as number) * dull;
      for (let part = 0; part < 3; part++) {
        const own = colour[part] as number;
        const even = own + ((skin[part] as number) - own) * isSkin;
        const kept = data[at + part] as number;
        const closed = kept + (even - kept) * share;
        const line = (skin[part] as number) * 0.32 ** (lashes[part] as number);
        data[at + part] = closed + (line - closed) * 0.62 * isLash;
      }
    }
}

export async function withClosedEyes(photo: Photo, face: Face): Promise<Photo> {
  const data = photo.data.slice();
  for (const side of [0, 1] as const) await closeEye(photo, face, side, data);
  return { ...photo, data };
}
