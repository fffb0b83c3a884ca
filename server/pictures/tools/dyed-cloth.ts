import { clamp, smooth } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import { Refusal } from '../refusal.ts';
import { brightest, hazeOf, inHaze } from './colours.ts';

/**
 * Clothes in another colour, as if they had been dyed: what is sewn, folded or printed still shows, in shades of the new
 * one. `tall` is the height of the face, `around` the photo that this one is a part of, `print` how much of all that shows.
 */
export function dyedCloth(
  photo: Photo,
  tall: number,
  worn: Mask,
  [wanted, red, yellow]: Seen,
  around = photo,
  print = 1,
): Photo {
  const { width: w, height: h } = photo;
  const lights = new Float32Array(w * h);
  const own: number[] = [];
  for (let at = 0; at < lights.length; at++) {
    if ((worn[at] as number) < 0.01) continue;
    const light = seen(photo.data, at * 3)[0];
    lights[at] = light;
    if (at % 5 === 0 && (worn[at] as number) > 0.6) own.push(light);
  }
  if (own.length * 5 < Math.min(around.width * around.height * 0.01, tall * tall * 0.2))
    throw new Refusal('Choose a photo that shows clothes.');
  const usual = own.sort((a, b) => a - b)[(own.length - 1) >> 1] as number;
  // White cloth in the dark isn't white, and the lights on its folds need something left above it.
  const base = Math.min(wanted, 0.92) * clamp(brightest(around) * 1.12, 0.6, 1);
  const [up, down] = [Math.min(0.3, 1 - base), 0.42 * base];
  // On dark cloth folds differ less in light than on a bright one.
  const depth = print * clamp((0.35 + base) / (0.35 + usual), 0.6, 1.5);
  const haze = hazeOf(around);
  const round = soften(worn, w, h, tall / 7);
  const data = photo.data.slice();
  for (let at = 0; at < worn.length; at++) {
    const cover = worn[at] as number;
    if (cover < 0.01) continue;
    const off = ((lights[at] as number) - usual) * depth - 0.1 * smooth(0.95, 0.45, round[at] as number);
    const room = off > 0 ? up : down;
    const light = base + room * Math.tanh(off / room);
    const rich = clamp(light / base, 0.5, 1.05);
    const painted = shown(inHaze([light, red * rich, yellow * rich], haze));
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - cover) + (painted[part] as number) * cover;
  }
  return { ...photo, data };
}
