import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { solved } from '../base/matte.ts';
import { crop, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { areaOf, partOf, soften } from '../base/planes.ts';
import type { People } from './frame.ts';

/** How much the colours of a wall may differ that goes on behind hair as it is beside it. */
const calmest = 900;
/** The edge of hair is worked out in at most so many pixels. Whose hair has more of them shows no finer hairs. */
const most = 260_000;

/** The colours of what a weight holds near each pixel: how much there is, their mean, and how much they differ. */
function coloursOf({ data, width: w, height: h }: Photo, weight: Mask, far: number) {
  const planes = [0, 1, 2, 3].map(() => new Float32Array(weight.length)) as [Mask, Mask, Mask, Mask];
  for (let at = 0; at < weight.length; at++) {
    const own = weight[at] as number;
    if (!own) continue;
    const [x, y, z] = [data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number];
    planes[0][at] = own * x;
    planes[1][at] = own * y;
    planes[2][at] = own * z;
    planes[3][at] = own * (x * x + y * y + z * z);
  }
  const [all, r, g, b, spread] = [weight, ...planes].map((plane) => soften(plane, w, h, far)) as [
    Mask,
    Mask,
    Mask,
    Mask,
    Mask,
  ];
  for (let at = 0; at < all.length; at++) {
    const by = 1 / Math.max(1e-4, all[at] as number);
    const [x, y, z] = [(r[at] as number) * by, (g[at] as number) * by, (b[at] as number) * by];
    r[at] = x;
    g[at] = y;
    b[at] = z;
    spread[at] = Math.max(0, (spread[at] as number) * by - x * x - y * y - z * z);
  }
  return { all, r, g, b, spread };
}
type Colours = ReturnType<typeof coloursOf>;

/** The middle colour of the largest face. */
function skinOf({ data, width }: Photo, [face]: readonly Face[]): [number, number, number] {
  const sum: [number, number, number] = [0, 0, 0];
  if (!face) return sum;
  const { left, right, top, bottom } = face;
  const [wide, tall] = [right - left, bottom - top];
  let count = 0;
  for (let y = Math.round(top + tall * 0.5); y < top + tall * 0.8; y += 2)
    for (let x = Math.round(left + wide * 0.25); x < right - wide * 0.25; x += 2) {
      const at = (y * width + x) * 3;
      sum[0] += data[at] ?? 0;
      sum[1] += data[at + 1] ?? 0;
      sum[2] += data[at + 2] ?? 0;
      count++;
    }
  return sum.map((value) => value / Math.max(1, count)) as [number, number, number];
}

/**
 * What shows of a wall between locks: it has just the wall's colour, which neither hair nor skin has. A grey wall can't be told from the
 * light and the shade in hair.
 */
function wallBetween(
  { data, width: w, height: h }: Photo,
  wall: Colours,
  hair: Colours,
  beside: Mask,
  tall: number,
  skin: readonly [number, number, number],
): Mask {
  const found = new Float32Array(beside.length);
  for (let at = 0; at < found.length; at++) {
    const calm = wall.spread[at] as number;
    if ((beside[at] as number) < 0.05 || calm > calmest) continue;
    if ((wall.all[at] as number) < 0.002 || (hair.all[at] as number) < 0.002) continue;
    const [x, y, z] = [wall.r[at] as number, wall.g[at] as number, wall.b[at] as number];
    const coloured = smooth(40, 70, Math.max(x, y, z) - Math.min(x, y, z));
    const [u, v, q] = [hair.r[at] as number, hair.g[at] as number, hair.b[at] as number];
    // No light on black hair is as pale as a white wall.
    const pale =
      smooth(12, 24, ((x - u) ** 2 + (y - v) ** 2 + (z - q) ** 2) / (300 + (hair.spread[at] as number))) *
      smooth(90, 130, (x + y + z - u - v - q) / 3) *
      smooth(0.04, 0.12, wall.all[at] as number);
    if (!coloured && !pale) continue;
    const [r, g, b] = [data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number];
    // Between locks it lies in their shade.
    const light = clamp((r * x + g * y + b * z) / (x * x + y * y + z * z), coloured ? 0.65 : 0.8, 1.1);
    const offWall = (r - light * x) ** 2 + (g - light * y) ** 2 + (b - light * z) ** 2;
    const ofWall = offWall / (150 + 2 * calm);
    const [i, j, k] = skin;
    const lit = coloured ? 1 : clamp((r * i + g * j + b * k) / (i * i + j * j + k * k + 1), 0.5, 1.2);
    const offSkin = (r - lit * i) ** 2 + (g - lit * j) ** 2 + (b - lit * k) ** 2;
    if (ofWall > 3 || offSkin < (coloured ? 3600 : 300 + 3 * offWall)) continue;
    const ofHair = ((r - u) ** 2 + (g - v) ** 2 + (b - q) ** 2) / (150 + Math.min(2000, hair.spread[at] as number));
    found[at] =
      Math.max(coloured, pale) *
      smooth(3, 1.2, ofWall) *
      smooth(3, 6, ofHair) *
      smooth(0.05, 0.2, beside[at] as number);
  }
  return soften(found, w, h, Math.max(1, tall / 80)).map((value) => smooth(0.5, 0.8, value));
}

/** What of the ground isn't one of the few hairs that fly before it. */
function withoutHairs({ data }: Photo, outside: Mask, hair: Colours, wall: Colours): Mask {
  const clear = outside.slice();
  for (let at = 0; at < clear.length; at++) {
    if (!clear[at] || (hair.all[at] as number) < 0.002) continue;
    const [r, g, b] = [data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number];
    const [x, y, z] = [r - (hair.r[at] as number), g - (hair.g[at] as number), b - (hair.b[at] as number)];
    const [u, v, q] = [r - (wall.r[at] as number), g - (wall.g[at] as number), b - (wall.b[at] as number)];
    if (x * x + y * y + z * z < 2 * (u * u + v * v + q * q)) clear[at] = 0;
  }
  return clear;
}

/** The colours of the ground without such hairs. Where they were much of it, it has the colours of hair itself. */
function groundOf(photo: Photo, outside: Mask, clearly: Mask, far: number): Colours {
  const all = soften(outside, photo.width, photo.height, far);
  const ground = coloursOf(photo, clearly, far);
  for (let at = 0; at < all.length; at++) {
    const lost = 1 - (ground.all[at] as number) / Math.max(1e-4, all[at] as number);
    if (lost > 0.15) ground.spread[at] = (ground.spread[at] as number) + 8000 * smooth(0.15, 0.35, lost);
  }
  return ground;
}

/** Between thin locks there is neither hair nor ground near by: what lies farther away tells as well. */
function widened(near: Colours, wide: Colours, isWall = false): Colours {
  for (let at = 0; at < near.all.length; at++) {
    const all = near.all[at] as number;
    // Farther away, a dark place is no longer the same.
    const light = ((wide.r[at] as number) + (wide.g[at] as number) + (wide.b[at] as number)) / 3;
    const isKnown = all < 0.02 && !(isWall && (light < 120 || (wide.spread[at] as number) > calmest));
    const known = isKnown ? smooth(0.01, 0.05, wide.all[at] as number) : 0;
    if (!known) continue;
    const share = known * smooth(0.02, 0.002, all);
    for (const part of ['r', 'g', 'b', 'spread'] as const)
      near[part][at] = (near[part][at] as number) * (1 - share) + (wide[part][at] as number) * share;
    near.all[at] = Math.max(all, 0.02 * known);
  }
  return near;
}

/** An outline of somebody's head, and where it is known hair by hair. */
function edgesOf(photo: Photo, known: Mask, hair: Mask, tall: number, skin: readonly [number, number, number]) {
  const { width: w, height: h } = photo;
  const inside = soften(known, w, h, tall / 14).map((value) => smooth(0.96, 0.995, value));
  const outside = soften(known, w, h, tall / 10).map((value) => smooth(0.04, 0.01, value));
  // Of cropped hair nothing lies far enough inside, and the forehead would pass for it.
  const locks = inside.map((value, at) => value * smooth(0.4, 0.8, hair[at] as number));
  const allHair = coloursOf(photo, locks, tall / 3);
  const clearly = withoutHairs(photo, outside, allHair, coloursOf(photo, outside, tall / 3));
  const allGround = groundOf(photo, outside, clearly, tall / 3);
  // Before leaves nobody can tell hairs from twigs.
  for (let at = 0; at < clearly.length; at++)
    if ((allGround.spread[at] as number) > calmest) clearly[at] = outside[at] as number;
  const own = widened(coloursOf(photo, locks, tall / 8), allHair);
  const ground = widened(groundOf(photo, outside, clearly, tall / 8), allGround, true);
  const beside = soften(hair, w, h, tall / 10);
  const wall = wallBetween(photo, allGround, allHair, beside, tall, skin);
  const [clear, held, first] = [0, 0, 0].map(() => new Float32Array(known.length)) as [Mask, Mask, Mask];
  let isAny = false;
  for (let at = 0; at < known.length; at++) {
    const apart =
      ((own.r[at] as number) - (ground.r[at] as number)) ** 2 +
      ((own.g[at] as number) - (ground.g[at] as number)) ** 2 +
      ((own.b[at] as number) - (ground.b[at] as number)) ** 2;
    const [open, within, without] = [wall[at] as number, inside[at] as number, outside[at] as number];
    const isClear = Math.max(
      smooth(0.05, 0.3, open),
      smooth(4, 10, apart / (100 + 2 * (ground.spread[at] as number) + 0.25 * (own.spread[at] as number))) *
        // A dark wall behind dark hair is no other colour, however calm it is.
        smooth(1600, 4900, apart) *
        smooth(0.002, 0.02, own.all[at] as number) *
        smooth(0.0005, 0.01, ground.all[at] as number) *
        smooth(0.02, 0.1, beside[at] as number),
    );
    clear[at] = isClear;
    if (isClear > 0.1) isAny = true;
    held[at] = 0.002 + 10 * Math.max(within * (1 - open), without, open) + 0.8 * (1 - isClear);
    first[at] = ((known[at] as number) * (1 - within) * (1 - without) + within) * (1 - open);
  }
  if (!isAny) return;
  const edges = solved(photo, first, held).map((cover, at) =>
    Math.max(cover, (inside[at] as number) * (1 - (wall[at] as number))),
  );
  return { edges, clear };
}

/** An outline, and where it is known hair by hair. */
export interface FineHair {
  mask: Mask;
  fine: Mask;
}

/** Hair that ends as it does in the photo, hair by hair, wherever the ground behind it is calm and has another colour. */
export async function fineHairOf({ photo, mask, faces, marks }: People): Promise<FineHair | undefined> {
  const hair = marks?.locks;
  if (!hair || !faces.length) return;
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const area = areaOf(hair, photo, Math.ceil(tall / 3), 0.3);
  if (!area) return;
  const scale = Math.min(1, Math.sqrt(most / (area.width * area.height)));
  const [w, h] = [Math.round(area.width * scale), Math.round(area.height * scale)];
  const near = await resize(await crop(photo, area), w, h);
  const [known, locks] = (await Promise.all(
    [mask, hair].map((one) => resizeMask(partOf(one, photo.width, area), area, w, h)),
  )) as [Mask, Mask];
  const found = edgesOf(near, known, locks, tall * scale, skinOf(photo, faces));
  if (!found) return;
  const [cover, share] = (await Promise.all(
    [found.edges, found.clear].map((one) => resizeMask(one, near, area.width, area.height)),
  )) as [Mask, Mask];
  const [all, fine] = [mask.slice(), new Float32Array(mask.length)];
  for (let at = 0; at < cover.length; at++) {
    const to = (Math.floor(at / area.width) + area.top) * photo.width + (at % area.width) + area.left;
    const isFine = share[at] as number;
    fine[to] = isFine;
    // What little is left of hair everywhere is haze.
    all[to] = (mask[to] as number) * (1 - isFine) + clamp(((cover[at] as number) - 0.1) / 0.82) * isFine;
  }
  return { mask: all, fine };
}
