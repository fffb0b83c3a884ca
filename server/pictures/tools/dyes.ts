import { color } from '../../art/kit/color.ts';
import { seenLight } from '../base/seen.ts';

export interface Shades {
  /** How light the colour on the box is. */
  light: number;
  /** How red and yellow hair of this colour is where it is so light. */
  tint(light: number): readonly [red: number, yellow: number];
}

/**
 * What a dye looks like in light and shade. It is a filter: the more hair light goes through, the deeper and richer the
 * colour; single strands in the sun are pale.
 */
export function shadesOf(hex: string): Shades {
  const [r, g, b] = color(hex);
  const steps = 64;
  const [own, depths] = [seenLight([r, g, b]), Array.from({ length: steps }, (_, step) => 0.3 * 1.045 ** step)];
  const shades = depths.map((depth) => seenLight([r ** depth, g ** depth, b ** depth]));
  const table = Array.from({ length: 256 }, (_, light): [number, number] => {
    // Part of all shade is less light on the same colour, and part of what shines is more.
    const off = light / 255 - own[0];
    const asDeep = own[0] + 0.5 * off;
    const [l, red, yellow] = shades.find((shade) => shade[0] <= asDeep) ?? (shades.at(-1) as typeof own);
    // Shine on top of it is white.
    const by = Math.min(1.15, light / 255 / Math.max(0.05, l));
    return [red * by, yellow * by];
  });
  return { light: own[0], tint: (light) => table[Math.round(light * 255)] as [number, number] };
}
