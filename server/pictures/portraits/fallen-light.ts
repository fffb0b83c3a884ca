import { type Color, clamp, smooth } from '../../art/kit/color.ts';
import type { Picture } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';

/** Where a face's eyes are, and how far apart their outer corners, seen from the front. */
function eyesOf({ points, top, bottom }: Face) {
  const [[ax, ay], [bx, by]] = [points[33], points[263]] as [Point, Point];
  return { x: (ax + bx) / 2, y: (ay + by) / 2, wide: Math.max((bottom - top) * 0.45, Math.hypot(bx - ax, by - ay)) };
}

const mixed = (one: Color | Float32Array, other: Color, share: number, to: Float32Array) => {
  for (let part = 0; part < 3; part++)
    to[part] = (one[part] as number) + ((other[part] as number) - (one[part] as number)) * share;
};

const rainbow: readonly Color[] = [
  [0.85, 0.85, 0.85],
  [1.9, 0.85, 0.85],
  [1.95, 1.3, 0.8],
  [1.65, 1.65, 0.8],
  [0.85, 1.7, 1.05],
  [0.85, 1.3, 2],
  [1.3, 0.85, 1.95],
  [0.85, 0.85, 0.85],
];
const [blue, red]: [Color, Color] = [
  [0.25, 0.42, 2.3],
  [2.2, 0.28, 0.75],
];

/**
 * The colour of light at a place of a face: across and down from between its eyes, in distances of their outer corners, and how far back it
 * lies.
 */
const lights = {
  prism: (across: number, down: number, deep: number, to: Float32Array) => {
    const place = clamp(((down - 0.28 + 0.62 * across + deep) / 0.85 + 0.5) * 7, 0, 6.999);
    const first = Math.floor(place);
    mixed(rainbow[first] as Color, rainbow[first + 1] as Color, place - first, to);
  },
  lamps: (across: number, down: number, _: number, to: Float32Array) =>
    mixed(blue, red, smooth(-0.55, 0.6, across - 0.12 * down), to),
};

export type FallenLight = keyof typeof lights;

/** How far the light on a head lies from that on what is behind it. */
const behind = 0.42;

/** Lets light fall from one side on somebody and what is behind them in one go, which no montage has. */
export function fallOn(picture: Picture, { mask, faces }: People, name: FallenLight, side: number): void {
  const { width, height, data } = picture;
  const { x, y, wide } = eyesOf(faces[0] as Face);
  const near = soften(mask, width, height, wide / 70);
  const lit = lights[name];
  const colour = new Float32Array(3);
  for (let at = 0; at < mask.length; at++) {
    const [across, down] = [(((at % width) - x) / wide) * side, (Math.floor(at / width) - y) / wide];
    const cover = near[at] as number;
    // It bends around a head.
    const round = Math.sqrt(Math.max(0, 1 - (across / 1.15) ** 2 - ((down - 0.35) / 1.5) ** 2)) * cover;
    lit(across, down, (1 - round) * 0.15 + (1 - cover) * behind, colour);
    for (let part = 0; part < 3; part++)
      data[at * 4 + part] = (data[at * 4 + part] as number) * (colour[part] as number);
  }
}
