import { clamp, smooth } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { type Seen, shown } from '../base/seen.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { garmentOf } from './bodies/garment-of.ts';
import { coloursOf, hazeOf, inHaze } from './colours.ts';

/** The garment on somebody's trunk, without what is worn over it or held before it. */
export const garmentIn = async (user: UserPhoto, longest: number): Promise<Mask> =>
  (await garmentOf(user, longest)).worn;

/** The light that has this share of some lights below it. */
const lightAt = (sorted: Float32Array, share: number) => sorted[Math.floor(share * (sorted.length - 1))] as number;

/**
 * Clothes in another colour, as if they had been dyed: what is sewn, folded or printed still shows, in shades of the new
 * one. `tall` is the height of the face.
 */
export function dyedCloth(photo: Photo, tall: number, worn: Mask, [wanted, red, yellow]: Seen): Photo {
  const { width: w, height: h } = photo;
  const colours = coloursOf(photo);
  const own = colours.light.filter((_, at) => at % 5 === 0 && (worn[at] as number) > 0.6).sort();
  if (own.length * 5 < Math.min(w * h * 0.01, tall * tall * 0.2))
    throw new Refusal('Choose a photo that shows clothes.');
  const usual = lightAt(own, 0.5);
  // White cloth in the dark isn't white, and the lights on its folds need something left above it.
  const lights = colours.light.filter((_, at) => at % 23 === 0).sort();
  const base = Math.min(wanted, 0.92) * clamp(lightAt(lights, 0.96) * 1.12, 0.6, 1);
  const [up, down] = [Math.min(0.3, 1 - base), 0.42 * base];
  // On dark cloth folds differ less in light than on a bright one.
  const depth = clamp((0.35 + base) / (0.35 + usual), 0.6, 1.5);
  const haze = hazeOf(colours);
  const round = soften(worn, w, h, tall / 7);
  const data = photo.data.slice();
  for (let at = 0; at < worn.length; at++) {
    const cover = worn[at] as number;
    if (cover < 0.01) continue;
    const off = ((colours.light[at] as number) - usual) * depth - 0.1 * smooth(0.95, 0.45, round[at] as number);
    const room = off > 0 ? up : down;
    const light = base + room * Math.tanh(off / room);
    const rich = clamp(light / base, 0.5, 1.05);
    const painted = shown(inHaze([light, red * rich, yellow * rich], haze));
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - cover) + (painted[part] as number) * cover;
  }
  return { ...photo, data };
}
