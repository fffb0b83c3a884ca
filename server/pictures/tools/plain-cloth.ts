import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { Colours } from './colours.ts';

/** From here on a colour beside another is a print, not a shadow. */
const printed = 0.03;

const usual = (some: number[]) => some.sort((a, b) => a - b)[some.length >> 1] ?? 0;

/**
 * How plain cloth is in each place, from 0 to 1: there all that differs in light is sewn or folded. `letters` are single places in
 * quite another colour, also on a plain shirt.
 */
export function plainOf({ light, red, yellow }: Colours, worn: Mask, { width, height }: Size, far: number) {
  const cover = soften(worn, width, height, far);
  const within = (plane: Mask) => {
    const own = plane.slice();
    for (let at = 0; at < own.length; at++) own[at] = (own[at] as number) * (worn[at] as number);
    const near = soften(own, width, height, far);
    for (let at = 0; at < near.length; at++) near[at] = (near[at] as number) / Math.max(1e-3, cover[at] as number);
    return near;
  };
  const [nearLight, nearRed, nearYellow] = [within(light), within(red), within(yellow)];
  const [calm, broad] = [soften(light, width, height, far / 25), soften(light, width, height, far / 10)];
  const [prints, letters] = [new Float32Array(light.length), new Float32Array(light.length)];
  const [threads, ribs]: [number[], number[]] = [[], []];
  let [printedPlaces, places] = [0, 1];
  for (let at = 0; at < prints.length; at++) {
    if ((worn[at] as number) < 0.02) continue;
    const [r, y] = [nearRed[at] as number, nearYellow[at] as number];
    let colour = Math.hypot((red[at] as number) - r, (yellow[at] as number) - y);
    if (Math.hypot(r, y) > 0.12) {
      // Of a bright red or yellow, shadows take as much as of the light.
      const times = clamp((light[at] as number) / Math.max(0.05, nearLight[at] as number), 0.5, 1.5);
      colour = Math.min(colour, Math.hypot((red[at] as number) - r * times, (yellow[at] as number) - y * times));
    }
    prints[at] = smooth(printed * 0.7, printed * 1.3, colour);
    // White letters on black cloth have no colour of their own.
    const isInked = Math.abs((light[at] as number) - (nearLight[at] as number)) > 0.4;
    letters[at] = Number(colour > printed * 1.4 || isInked);
    printedPlaces += prints[at] as number;
    places++;
    if (at % 29 !== 0) continue;
    threads.push(Math.abs((calm[at] as number) - (broad[at] as number)));
    ribs.push(Math.abs((broad[at] as number) - (nearLight[at] as number)));
  }
  // A print in shades of one colour is only told by how much there is of it.
  const [thread, rib] = [usual(threads) * 2.5, usual(ribs) * 0.5];
  const isPlain = smooth(0.4, 0.24, printedPlaces / places) * smooth(0.085, 0.06, thread) * smooth(0.06, 0.035, rib);
  const plain = within(prints);
  for (let at = 0; at < plain.length; at++)
    if ((worn[at] as number) >= 0.02) plain[at] = isPlain * smooth(0.35, 0.1, plain[at] as number);
  return { plain, letters, isPlain };
}

/** More of a garment than this is a pattern all over it. */
const mostLettered = 0.2;
const darkest = 0.4;

/** Cloth as if its letters and badges had never been there: the light and colour of what is around them go on below. */
export function withoutLetters(colours: Colours, letters: Mask, worn: Mask, size: Size, tall: number): Colours {
  const { width: w, height: h } = size;
  const [inked, all] = [letters, worn].map((mask) => mask.reduce((sum, value) => sum + value, 0)) as [number, number];
  if (!inked || inked > all * mostLettered) return colours;
  const there = soften(letters, w, h, tall / 16).map((value) => smooth(0.05, 0.16, value));
  const lights = [...colours.light].filter((_, at) => at % 7 === 0 && (worn[at] as number) > 0.9 && !there[at]);
  const middle = usual(lights);
  // New colours stretch the light of dark cloth: what is filled in would be seen as a stain.
  if (middle < darkest) return colours;
  // The rim of a badge is neither letters nor cloth.
  const free = worn.map((value, at) => {
    const off = Math.abs((colours.light[at] as number) - middle);
    return value * (1 - (there[at] as number)) * (0.01 + smooth(0.16, 0.08, off));
  });
  const [near, far] = [tall / 8, tall / 2];
  const [close, wide] = [soften(free, w, h, near), soften(free, w, h, far)];
  const filled = (plane: Float32Array) => {
    const own = plane.map((value, at) => value * (free[at] as number));
    const [beside, around] = [soften(own, w, h, near), soften(own, w, h, far)];
    return plane.map((value, at) => {
      const share = there[at] as number;
      const weight = (close[at] as number) + 0.03 * (wide[at] as number);
      if (!share || weight < 1e-4) return value;
      return value + (((beside[at] as number) + 0.03 * (around[at] as number)) / weight - value) * share;
    });
  };
  return { light: filled(colours.light), red: filled(colours.red), yellow: filled(colours.yellow) };
}
