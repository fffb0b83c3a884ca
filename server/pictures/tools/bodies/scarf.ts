import type { Mask } from '../../base/photo.ts';
import { pieces } from '../../base/planes.ts';
import type { Colours } from '../colours.ts';

/**
 * A scarf that is as light as the jacket below it, and of nearly the same colour: all of a plain jacket has one hue, in the sun and in
 * the shade, and from the neck down there hangs something of another.
 */
export function scarfIn(
  { light, red, yellow }: Colours,
  worn: Uint8Array,
  w: number,
  [chinX, chinY]: readonly [number, number],
  tall: number,
): number[] {
  const off = (at: number) => Math.abs((at % w) - chinX) / tall;
  const down = (at: number) => (at / w - chinY) / tall;
  const places = [...worn.keys()].filter((at) => worn[at]);
  const sides = places.filter((at) => off(at) > 0.6 && off(at) < 1.6 && down(at) > 0.5 && down(at) < 2.5);
  if (sides.length < tall * tall * 0.4) return [];
  const usual = (plane: Mask) =>
    Float32Array.from(sides, (at) => plane[at] as number).sort()[sides.length >> 1] as number;
  const [r, y] = [usual(red), usual(yellow)];
  const unlike = (at: number) => Math.hypot((red[at] as number) - r, (yellow[at] as number) - y);
  // A rich colour changes in the sun.
  if (Math.hypot(r, y) > 0.07) return [];
  // A scarf hangs before plain cloth: the light parts of a print aren't one.
  const below = Math.max(2, Math.round(tall / 10)) * w;
  const steps = sides.filter((at) => Math.abs((light[at] as number) - (light[at + below] ?? 0)) > 0.1);
  if (steps.length > sides.length * 0.35) return [];
  // Light through leaves, or a print, has many hues.
  if (sides.filter((at) => unlike(at) < 0.016).length < sides.length * 0.7) return [];
  const isOther = new Uint8Array(worn.length);
  for (const at of places) if (unlike(at) > 0.02 && off(at) < 1) isOther[at] = 1;
  const found = pieces(isOther, w).filter(({ length }) => length > tall * tall * 0.15 && length < tall * tall * 2.5);
  const isHanging = (piece: readonly number[]) =>
    piece.some((at) => down(at) < 0.35) && piece.some((at) => down(at) > 1);
  // Its ends may come out again below a button.
  return found.some(isHanging) ? found.flat() : [];
}
