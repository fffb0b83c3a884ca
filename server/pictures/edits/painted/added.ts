import sharp from 'sharp';
import { clamp } from '../../../art/kit/color.ts';
import type { Size } from '../../../art/kit/picture.ts';
import { seeded } from '../../../art/kit/random.ts';
import { hours } from '../../../clips/scene/light.ts';
import type { Face, Point } from '../../base/faces.ts';
import { polygon, rings } from '../../base/mesh.ts';
import { drawnMask, type Mask, type Photo } from '../../base/photo.ts';
import { grow, lightness, soften, strokeWidth } from '../../base/planes.ts';
import { Refusal } from '../../refusal.ts';
import type { Plant } from './blossoms.ts';
import { type Motif, motifOf, type Tints } from './motifs.ts';
import { grownSprite, inkedSprite, laidSprite, litSprite, type Sprite } from './sprites.ts';

/** A thing to be added, and the colours for it. */
export interface Added {
  motif: Motif;
  /** How often it is wanted, where it doesn't lie about in numbers. */
  count: number;
  tints: readonly Tints[];
  /** Of gold and silver, not in their colours. */
  metal?: 'gold' | 'silver' | undefined;
}

interface Spot {
  x: number;
  y: number;
  r: number;
}

/** As many places as fit into the painted area, close enough to hide it. */
function spotsIn(area: Mask, { width: w, height: h }: Size, random: () => number, wide: number, apart: number): Spot[] {
  const near = soften(area, w, h, wide * 0.25);
  const inside = [...near.keys()].filter((at) => (near[at] as number) > 0.62 && (area[at] as number) > 0.5);
  const spots: Spot[] = [];
  for (let tries = 0; tries < 6000 && spots.length < 150 && inside.length; tries++) {
    const at = inside[Math.floor(random() * inside.length)] as number;
    const spot = { x: at % w, y: Math.floor(at / w), r: wide * (0.62 + 0.5 * random() * (1 - tries / 6000)) };
    if (spots.some(({ x, y, r }) => Math.hypot(x - spot.x, y - spot.y) < (r + spot.r) * apart)) continue;
    spots.push(spot);
  }
  return spots;
}

export interface Style {
  isDrawn: boolean;
  turn: number;
  /** Leaves much of the photo to be seen. */
  isSparse?: boolean;
  /** In a photo without colours only a colour that was asked for is right. */
  isGrey?: boolean;
  /** Hair shows between its flowers. */
  isInHair?: boolean;
  /** Where nothing may lie; the faces, unless told. */
  spared?: Mask;
}

const blossoms: readonly Plant[] = ['rose', 'daisy', 'anemone'];

const green: Added = {
  motif: motifOf('leaf') as Motif,
  count: 1,
  tints: [
    ['#4f8a48', '#8fbc6a', '#2f5f34'],
    ['#6a9c4c', '#a8cc7c', '#3f6f38'],
  ],
};

/** Small things all over a stroke, with leaves below flowers. */
async function strewn(
  area: Mask,
  size: Size,
  added: readonly Added[],
  { isDrawn, turn, isSparse, ...style }: Style,
  spared: Mask,
  faces: readonly Face[],
): Promise<string> {
  const random = seeded(turn * 17 + 3);
  const longest = Math.max(size.width, size.height);
  const isInHair = style.isInHair || spared.some((value, at) => value * (area[at] as number) > 0.5);
  const widest = isInHair && faces.length ? Math.max(...faces.map(({ left, right }) => right - left)) * 0.3 : longest;
  const usual =
    clamp(strokeWidth(area, size.width) * 0.5, longest / 42, longest / 13) * ([1, 0.78, 1.2, 0.9][turn % 4] as number);
  const wide = Math.min(usual, widest);
  const isPlant = added.some(({ motif }) => motif === motifOf('flower') || motif === green.motif);
  const apart = isInHair ? 1.5 : isPlant ? 0.62 : 0.92;
  const reach = isInHair ? wide * 0.75 : wide;
  const free = isInHair ? grow(spared, size.width, size.height, reach * 1.15) : spared;
  const beside = area.map((value, at) => value * (1 - (free[at] as number)));
  const all = spotsIn(beside, size, random, reach, apart);
  const spots = isSparse ? all.slice(0, Math.ceil(all.length * 0.3)) : all;
  const tall = wide * 2.6;
  const hasLeaves = added.some(({ motif }) => motif === motifOf('flower'));
  const make = ({ motif, tints }: Added, kind: number) => {
    const own = tints[kind % tints.length] as Tints;
    if (isDrawn) return inkedSprite(motif, own, kind, tall);
    if (motif === green.motif && hasLeaves) return grownSprite('leaf', own[0], kind, tall);
    return motif === motifOf('flower')
      ? grownSprite(blossoms[kind % blossoms.length] as Plant, own[0], kind, tall * 1.15)
      : litSprite(motif, own, kind, tall, hours.day);
  };
  const sprites = await Promise.all(
    Array.from({ length: Math.max(4, added.length * 3) }, (_, kind) =>
      make(added[kind % added.length] as Added, kind + turn),
    ),
  );
  const leaves = hasLeaves ? await Promise.all([0, 1].map((kind) => make(green, kind * 2))) : [];
  const below = leaves.length
    ? spots.flatMap(({ x, y, r }, at) =>
        [0, 1].map((side) => {
          const angle = random() * Math.PI * 2;
          const [dx, dy] = [Math.sin(angle) * r * 0.95, -Math.cos(angle) * r * 0.95];
          return laidSprite(leaves[(at + side) % 2] as Sprite, x + dx, y + dy, r * 1.35, (angle * 180) / Math.PI);
        }),
      )
    : [];
  const above = spots.map(({ x, y, r }, at) =>
    laidSprite(sprites[at % sprites.length] as Sprite, x, y, r * 2, (random() - 0.5) * (isPlant ? 120 : 50)),
  );
  return [...below, ...above].join('');
}

/** The frame of a stroke. */
export function boxOf(mask: Mask, { width }: Size) {
  let [left, top, right, bottom] = [width, mask.length, 0, 0];
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < 0.5) continue;
    const [x, y] = [at % width, Math.floor(at / width)];
    [left, top, right, bottom] = [Math.min(left, x), Math.min(top, y), Math.max(right, x), Math.max(bottom, y)];
  }
  return { left, top, right, bottom };
}

/** A ring or a line has hardly anything in its frame. */
export function isFilled(mask: Mask, size: Size): boolean {
  const { left, top, right, bottom } = boxOf(mask, size);
  return mask.reduce((sum, value) => sum + value, 0) > (right - left) * (bottom - top) * 0.55;
}

/** On the head that was painted over. */
function onHead(
  sprite: Sprite,
  faces: readonly Face[],
  [wide, rim]: readonly [number, number],
  box: ReturnType<typeof boxOf>,
) {
  const face = faces.find(
    ({ left, right, top, bottom }) =>
      right > box.left && left < box.right && bottom > box.top && top - (bottom - top) < box.bottom,
  );
  if (!face) return undefined;
  const [chin, brow] = [face.points[152] as Point, face.points[10] as Point];
  const [dx, dy] = [brow[0] - chin[0], brow[1] - chin[1]];
  const length = Math.hypot(dx, dy);
  const across = (face.right - face.left) * wide;
  const tall = across / sprite.wide;
  const up = (length * 0.02 + tall * (rim - 0.5)) / length;
  return laidSprite(sprite, brow[0] + dx * up, brow[1] + dy * up, tall, (Math.atan2(dx, -dy) * 180) / Math.PI);
}

/** How much of its room a single thing fills, and how far across a bent stroke it lies, picture by picture. */
const places = [
  [0.98, 0.5],
  [0.8, 0.26],
  [0.9, 0.74],
  [0.7, 0.4],
] as const;

/** Where a single thing goes: its middle and its height. */
function roomFor({ box: [wide, high] }: Motif, area: Mask, size: Size, index: number, count: number, style: Style) {
  const { left, top, right, bottom } = boxOf(area, size);
  const [width, height] = [right - left + 1, bottom - top + 1];
  const [share, across] = places[style.turn % 4] as (typeof places)[number];
  const side = (index + 0.5) / count;
  if (style.isSparse) {
    // Nobody's face is hidden: it sits in a corner.
    const tall = Math.min(height * 0.42, (width * 0.42 * high) / wide) * share;
    const x = ((tall / 2) * wide) / high + width * 0.02 + side * width * 0.1;
    return { x: style.turn % 2 ? left + x : right - x, y: bottom - tall / 2, tall };
  }
  if (isFilled(area, size)) {
    const tall = Math.min(height, ((width / count) * high) / wide) * share;
    return { x: left + width * side, y: bottom - tall / 2 - (height - tall) * (style.turn % 2 ? 0.5 : 0.05), tall };
  }
  const x = Math.round(left + width * (count > 1 ? side : across));
  const column = Array.from({ length: height }, (_, y) => top + y).filter(
    (y) => (area[y * size.width + x] as number) > 0.5,
  );
  const tall = Math.min(height, strokeWidth(area, size.width) * 2.4) * (0.6 + 0.5 * share);
  return { x, y: column[column.length >> 1] ?? top + height / 2, tall };
}

async function single(area: Mask, size: Size, faces: readonly Face[], added: readonly Added[], style: Style) {
  const { isDrawn, turn } = style;
  const all = added.flatMap((one) => Array.from({ length: Math.min(5, one.count) }, () => one));
  const drawn = await Promise.all(
    all.map(async ({ motif, tints }, index) => {
      const { x, y, tall } = roomFor(motif, area, size, index, all.length, style);
      const pixels = motif.worn ? Math.max(tall, size.height / 3) : tall;
      const own = tints[turn % tints.length] as Tints;
      const sprite = await (isDrawn
        ? inkedSprite(motif, own, turn, pixels, 0.012)
        : litSprite(motif, own, turn + index, pixels, hours.day));
      const worn = motif.worn && onHead(sprite, faces, motif.worn, boxOf(area, size));
      return worn || laidSprite(sprite, x, y, tall, 0, (turn + index) % 2 === 1);
    }),
  );
  return drawn.join('');
}

/** The faces themselves, without what is around them. */
export const facesOf = async (faces: readonly Face[], size: Size): Promise<Mask> =>
  faces.length
    ? drawnMask(faces.map((face) => `<polygon points="${polygon(face, rings.oval)}"/>`).join(''), size)
    : new Float32Array(size.width * size.height);

/** Lays new things onto a photo: whole, in its light, with their shadow on it. */
export async function withAdded(
  photo: Photo,
  area: Mask,
  faces: readonly Face[],
  added: readonly Added[],
  style: Style,
): Promise<Photo> {
  const { width: w, height: h } = photo;
  const small = added.filter(({ motif }) => motif.isStrewn);
  const large = added.filter(({ motif }) => !motif.isStrewn);
  const spared = style.spared ?? (await facesOf(faces, photo));
  const drawn =
    (small.length ? await strewn(area, photo, small, style, spared, faces) : '') +
    (large.length ? await single(area, photo, faces, large, style) : '');
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}">${drawn}</svg>`;
  const layer = await sharp(Buffer.from(svg), { unlimited: true }).ensureAlpha().raw().toBuffer();
  const cover = new Float32Array(w * h);
  // Only what is worn lies before a face.
  const isWorn = large.some(({ motif }) => motif.worn);
  let [all, hidden] = [0, 0];
  for (let at = 0; at < cover.length; at++) {
    const own = (layer[at * 4 + 3] as number) / 255;
    const behind = isWorn ? 0 : own * (spared[at] as number);
    all += own;
    hidden += behind;
    cover[at] = own - behind;
    if (style.isGrey) layer.fill(lightness(layer, at * 4), at * 4, at * 4 + 3);
  }
  if (hidden > all * 0.25 || (!all && spared.some((value) => value > 0.5)))
    throw new Refusal('Paint beside the face, not over it.');

  const unit = Math.sqrt(w * h) / 1000;
  const [dx, dy] = style.isDrawn
    ? [Math.round(7 * unit), Math.round(9 * unit)]
    : [Math.round(4 * unit), Math.round(9 * unit)];
  const shade = style.isDrawn ? cover : soften(cover, w, h, 8 * unit);
  // By lamplight nothing is as bright as at noon.
  let [light, count] = [0, 1];
  for (let at = 0; at < cover.length; at += 5)
    if ((shade[at] as number) > 0.02) [light, count] = [light + lightness(photo.data, at * 3), count + 1];
  const level = style.isDrawn ? 1 : clamp(0.84 + light / count / 420, 0.84, 1.18);
  const data = photo.data.slice();
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) {
      const thrown = x >= dx && y >= dy ? (shade[at - dy * w - dx] as number) : 0;
      const own = cover[at] as number;
      if (thrown < 0.004 && own === 0) continue;
      const dark = 1 - (style.isDrawn ? 0.3 : 0.5) * thrown;
      for (let part = 0; part < 3; part++)
        data[at * 3 + part] =
          (photo.data[at * 3 + part] as number) * dark * (1 - own) + (layer[at * 4 + part] as number) * level * own;
    }
  return { ...photo, data };
}
