import { clamp, smooth } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { type Seen, shown } from '../base/seen.ts';
import { Refusal } from '../refusal.ts';
import { edged } from './cloth-edge.ts';
import { brightest, coloursOf, inHaze, veilOn } from './colours.ts';
import { tailoringOf } from './tailoring.ts';
import { lightOnPrint } from './unprinted.ts';

/** How much of an old print still shows, as if it were woven in: without any of it cloth is plaster. */
const woven = 0.1;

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
  const { cover, own: cloth, beside } = edged(photo, worn, tall);
  const colours = coloursOf(cloth);
  const own: number[] = [];
  for (let at = 0; at < worn.length; at += 5) if ((worn[at] as number) > 0.6) own.push(colours.light[at] as number);
  if (own.length * 5 < Math.min(around.width * around.height * 0.01, tall * tall * 0.2))
    throw new Refusal('Choose a photo that shows clothes.');
  const usual = own.sort((a, b) => a - b)[(own.length - 1) >> 1] as number;
  // White cloth in the dark isn't white, and the lights on its folds need something left above it.
  const dim = clamp(brightest(around) * 1.12, 0.6, 1);
  const base = Math.min(wanted, 0.92) * dim;
  const [up, down] = [Math.min(0.3, 1 - base), 0.42 * base];
  // On dark cloth folds differ less in light than on a bright one.
  const depth = print * clamp((0.35 + base) / (0.35 + usual), 0.6, 1.5);
  const haze = veilOn(around);
  const round = soften(worn, w, h, tall / 7);
  const { plain } = tailoringOf(colours, worn, photo, tall / 5);
  const prints = plain.reduce((sum, value, at) => sum + (value < 0.9 && (worn[at] as number) > 0.5 ? 1 : 0), 0);
  const printed = prints > own.length * 0.1 ? lightOnPrint(colours, worn, photo, tall) : undefined;
  const smoothed = printed && soften(colours.light, w, h, Math.max(1, tall / 90));
  // On white cloth all that is left of a print is a stain.
  const calm = smooth(1.15, 0.6, base);
  const data = beside.data.slice();
  for (let at = 0; at < worn.length; at++) {
    const share = cover[at] as number;
    if (share < 0.01) continue;
    let own = (colours.light[at] as number) - usual;
    if (printed && smoothed) {
      // Threads are fainter than the edges of a print.
      const thread = (colours.light[at] as number) - (smoothed[at] as number);
      const weave = thread * Math.exp(-((thread / 0.05) ** 2));
      const folds = (((printed[at] as number) - 1) * usual * 1.3 + woven * own + weave) * calm;
      own = folds + (own - folds) * (plain[at] as number);
    }
    // A body is round, but a hood above it is only narrow.
    const side = smooth(0.95, 0.45, round[at] as number) * smooth(0.1, 0.4, round[at] as number);
    const off = own * depth - 0.1 * side;
    const room = off > 0 ? up : down;
    const light = base + room * Math.tanh(off / room);
    // In a dark photo a full colour would glow.
    const rich = clamp(light / base, 0.5, 1.05) * dim;
    const painted = shown(inHaze([light, red * rich, yellow * rich], haze));
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] =
        (beside.data[at * 3 + part] as number) +
        share * ((painted[part] as number) - (cloth.data[at * 3 + part] as number));
  }
  return { ...photo, data };
}
