import type { Mask, Photo } from '../../base/photo.ts';
import { strokeWidth } from '../../base/planes.ts';
import { type Seen, seen } from '../../base/seen.ts';
import { ofHex } from '../../tools/colours.ts';
import { between, type Fall, painted, shaded } from './laid.ts';
import type { Stuff } from './materials.ts';
import { printed } from './pattern.ts';
import { inTurn, lit } from './shades.ts';
import type { Wish } from './wish.ts';

/** What each picture sees of a material: how large its grain is. */
const grains = [1, 1.5, 0.7, 1.15] as const;

/** How much lighter and yellower a material is, picture by picture. */
const shadesOfStuff = [
  [0, 0],
  [0.04, -0.012],
  [-0.05, 0.014],
  [0.02, 0.02],
] as const;

/** The colours of a material, from dark to light. */
function coloursOf({ colours }: Stuff, { spoken }: Wish, turn: number): Seen[] {
  const [, red, yellow] = inTurn(spoken ?? '#000000', turn);
  const [lighter, warmer] = shadesOfStuff[turn % 4] as (typeof shadesOfStuff)[number];
  return colours.map((colour) => {
    const [light, a, b] = ofHex(colour);
    return spoken ? [light, red, yellow] : [Math.min(0.98, light + lighter), a + warmer / 2, b + warmer];
  });
}

/** The same thing in another colour or material: folds, hair and shadows stay. */
export function recoloured(photo: Photo, area: Mask, fall: Fall, wish: Wish, turn: number): Photo {
  const { light, middle } = fall;
  if (wish.stuff) {
    const row = coloursOf(wish.stuff, wish, turn);
    return painted(photo, area, fall, (at) => between(row, 0.5 + (light[at] as number) * 1.35));
  }
  const colour = inTurn(wish.colour, turn);
  // Dark things only become as bright as can be believed.
  const base = lit(colour, (middle - colour[0]) * 0.22);
  return painted(photo, area, fall, (at) => shaded(base, (light[at] as number) * 0.72));
}

/** A material or a print, lying in the photo's own light. */
export async function covered(photo: Photo, area: Mask, fall: Fall, wish: Wish, turn: number): Promise<Photo> {
  const { width, height } = photo;
  const { light, folds } = fall;
  const { stuff } = wish;
  if (stuff) {
    const row = coloursOf(stuff, wish, turn);
    const step = 100 / Math.max(width, height) / (grains[turn % 4] as number);
    return painted(photo, area, fall, (at) => {
      const grain = stuff.grain((at % width) * step + turn * 41, Math.floor(at / width) * step + turn * 23);
      return between(row, stuff.own * grain + (1 - stuff.own) * 0.5 + (folds[at] as number) * (1.1 - 0.6 * stuff.own));
    });
  }
  const far = Math.max(width, height);
  const step = Math.min(far / 8, Math.max(far / 30, strokeWidth(area, photo.width) * 0.55));
  const { print, cover } = await printed(photo, wish.added, step, turn, fall.ink ? 0.013 : 0, false);
  const open = area.map((value, at) => value * (cover[at] as number));
  return painted(photo, open, fall, (at) =>
    shaded(
      seen(print.data, at * 3),
      (folds[at] as number) * 0.6 + ((light[at] as number) - (folds[at] as number)) * 0.25,
    ),
  );
}
