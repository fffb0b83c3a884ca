import { type Seen, shown } from '../../base/seen.ts';
import { ofHex } from '../../tools/colours.ts';

/** How the four pictures of one wish differ in colour: lighter, richer, and turned towards the next colour. */
const turns = [
  [0, 1, 0],
  [0.05, 0.92, 0.08],
  [-0.07, 1.05, -0.08],
  [0.03, 0.85, 0.05],
] as const;

/** A colour as the picture of this turn has it. */
export function inTurn(hex: string, turn: number): Seen {
  const [light, red, yellow] = ofHex(hex);
  const [lighter, richer, angle] = turns[turn % 4] as (typeof turns)[number];
  const [cos, sin] = [Math.cos(angle) * richer, Math.sin(angle) * richer];
  return [Math.min(0.97, Math.max(0.06, light + lighter)), red * cos - yellow * sin, red * sin + yellow * cos];
}

export const lit = ([light, red, yellow]: Seen, by: number, richer = 1): Seen => [
  Math.min(0.99, Math.max(0.03, light + by)),
  red * richer,
  yellow * richer,
];

export const cssOf = (colour: Seen): string =>
  `#${shown(colour)
    .map((value) => Math.round(value).toString(16).padStart(2, '0'))
    .join('')}`;

/** A colour on its way to another one. */
export function mixed(hex: string, other: string, share: number): string {
  const [own, to] = [ofHex(hex), ofHex(other)];
  return cssOf(own.map((value, part) => value + ((to[part] as number) - value) * share) as unknown as Seen);
}
