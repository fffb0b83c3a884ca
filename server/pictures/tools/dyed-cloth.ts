import { clamp, smooth } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import { Refusal } from '../refusal.ts';
import { edged } from './cloth-edge.ts';
import { brightest, hazeOf, inHaze } from './colours.ts';

/** From 0 to 1, how much a print jumps between light and dark. In a single colour large ones are stains. */
function boldness(lights: Mask, worn: Mask, { width, height }: Photo, tall: number): number {
  const [near, cover] = [lights, worn].map((plane) => soften(plane, width, height, tall / 7)) as [Mask, Mask];
  // Knitting has a grain of its own.
  const calm = soften(lights, width, height, tall / 50);
  let [jumps, all] = [0, 1];
  for (let at = 0; at < lights.length; at += 3) {
    if ((worn[at] as number) < 0.95 || (cover[at] as number) < 0.95) continue;
    all++;
    if (Math.abs((calm[at] as number) - (near[at] as number)) > 0.1) jumps++;
  }
  return smooth(0.1, 0.2, jumps / all);
}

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
  const { cover, own: cloth } = edged(photo, worn, tall);
  const lights = new Float32Array(w * h);
  const own: number[] = [];
  for (let at = 0; at < lights.length; at++) {
    if ((cover[at] as number) < 0.01) continue;
    const light = seen(cloth.data, at * 3)[0];
    lights[at] = light;
    if (at % 5 === 0 && (worn[at] as number) > 0.6) own.push(light);
  }
  if (own.length * 5 < Math.min(around.width * around.height * 0.01, tall * tall * 0.2))
    throw new Refusal('Choose a photo that shows clothes.');
  const bold = boldness(lights, worn, photo, tall);
  const usual = own.sort((a, b) => a - b)[(own.length - 1) >> 1] as number;
  // White cloth in the dark isn't white, and the lights on its folds need something left above it.
  const dim = clamp(brightest(around) * 1.12, 0.6, 1);
  const base = Math.min(wanted, 0.92) * dim;
  const [up, down] = [Math.min(0.3, 1 - base), 0.42 * base];
  // On dark cloth folds differ less in light than on a bright one.
  const depth = print * clamp((0.35 + base) / (0.35 + usual), 0.6, 1.5);
  const haze = hazeOf(around);
  const round = soften(worn, w, h, tall / 7);
  const data = photo.data.slice();
  for (let at = 0; at < worn.length; at++) {
    const share = cover[at] as number;
    if (share < 0.01) continue;
    const own = (lights[at] as number) - usual;
    const calm = own - Math.sign(own) * Math.max(0, Math.abs(own) - 0.06) * 0.85 * bold;
    const off = calm * depth - 0.1 * smooth(0.95, 0.45, round[at] as number);
    const room = off > 0 ? up : down;
    const light = base + room * Math.tanh(off / room);
    // In a dark photo a full colour would glow.
    const rich = clamp(light / base, 0.5, 1.05) * dim;
    const painted = shown(inHaze([light, red * rich, yellow * rich], haze));
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] =
        (photo.data[at * 3 + part] as number) +
        share * ((painted[part] as number) - (cloth.data[at * 3 + part] as number));
  }
  return { ...photo, data };
}
