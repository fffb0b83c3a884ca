import { clamp, smooth } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { type Seen, shown } from '../base/seen.ts';
import { Refusal } from '../refusal.ts';
import { edged } from './cloth-edge.ts';
import { brightest, coloursOf, inHaze, veilOn } from './colours.ts';
import { plainOf, withoutLetters } from './plain-cloth.ts';
import { lightOnPrint } from './unprinted.ts';

/** How much of an old print still shows, as if it were woven in: without any of it cloth is plaster. */
const woven = 0.05;

/**
 * Clothes in another colour, as if they had been dyed: what is sewn, folded or printed still shows, in shades of the new
 * one. `tall` is the height of the face, `around` the photo that this one is a part of, `print` how much of all that shows.
 * `patternOn` gives the colours of a new pattern, which is in the dye's colour on the whole, on cloth that is more or less plain.
 */
export function dyedCloth(
  photo: Photo,
  tall: number,
  worn: Mask,
  [wanted, red, yellow]: Seen,
  around = photo,
  print = 1,
  patternOn?: (light: Mask, plain: number) => (pixel: number) => Seen,
): Photo {
  const { width: w, height: h } = photo;
  const { cover, own: cloth, beside } = edged(photo, worn, tall);
  const lettered = coloursOf(cloth);
  const before = plainOf(lettered, worn, photo, tall / 5);
  const colours = before.isPlain > 0.5 ? withoutLetters(lettered, before.letters, worn, photo, tall) : lettered;
  const own: number[] = [];
  for (let at = 0; at < worn.length; at += 5) if ((worn[at] as number) > 0.6) own.push(colours.light[at] as number);
  if (own.length * 5 < Math.min(around.width * around.height * 0.01, tall * tall * 0.2))
    throw new Refusal('Choose a photo that shows clothes.');
  const usual = own.sort((a, b) => a - b)[(own.length - 1) >> 1] as number;
  // White cloth in the dark isn't white, and the lights on its folds need something left above it. Navy would be black there.
  const dim = clamp(brightest(around) * 1.12, 0.74 - 0.14 * smooth(0.5, 0.8, wanted), 1);
  const base = Math.min(wanted, 0.92) * dim;
  const [up, down] = [Math.min(0.34, 1 - base), 0.6 * base];
  // A fold takes as large a share of the light from any cloth. Of black cloth, single pixels are mostly noise.
  const depth = print * clamp(base / Math.max(0.16, usual), 0.62, 2.6);
  const grain = print * Math.min(depth, 1);
  const broad = soften(colours.light, w, h, Math.max(2.5, tall / 70));
  const haze = veilOn(around);
  const round = soften(worn, w, h, tall / 7);
  const { plain, letters } = plainOf(colours, worn, photo, tall / 5);
  // White gloves to a black dress get its colour, not a pale one.
  for (let at = 0; at < worn.length; at++)
    plain[at] = (plain[at] as number) * smooth(0.34, 0.2, Math.abs((broad[at] as number) - usual));
  for (const [at, value] of soften(letters, w, h, tall / 25).entries())
    plain[at] = (plain[at] as number) * smooth(0.12, 0.02, value);
  const prints = plain.reduce((sum, value, at) => sum + (value < 0.9 && (worn[at] as number) > 0.5 ? 1 : 0), 0);
  const printed = prints > own.length * 0.1 ? lightOnPrint(colours, worn, photo, tall) : undefined;
  // On white cloth all that is left of a print is a stain.
  const calm = smooth(1.15, 0.6, base);
  const edges =
    printed &&
    soften(
      broad.map((value, at) => Math.abs((colours.light[at] as number) - value)),
      w,
      h,
      tall / 18,
    );
  const colourAt = patternOn?.(colours.light, 1 - prints / own.length / 5);
  const left = patternOn ? 0 : 1;
  const data = beside.data.slice();
  for (let at = 0; at < worn.length; at++) {
    const share = cover[at] as number;
    if (share < 0.01) continue;
    const fine = (colours.light[at] as number) - (broad[at] as number);
    const wide = (broad[at] as number) - usual;
    let fold = wide * depth + fine * grain;
    if (printed) {
      // Threads are fainter than the edges of a print.
      const weave = fine * smooth(0.03, 0.01, edges?.[at] ?? 0);
      const broadly = 0.2 * Math.tanh(((printed[at] as number) - 1) / 0.2);
      const below = (broadly * base * 1.5 + print * left * (woven * wide + weave)) * calm;
      fold = below + (fold - below) * (plain[at] as number);
    }
    // A body is round, but a hood above it is only narrow.
    const side = smooth(0.95, 0.45, round[at] as number) * smooth(0.1, 0.4, round[at] as number);
    const off = fold - 0.1 * side;
    const room = off > 0 ? up : down;
    const lit = (base + room * Math.tanh(off / room)) / base;
    const [own, r, y] = colourAt?.(at) ?? [base / dim, red, yellow];
    // In a dark photo a full colour would glow.
    const rich = clamp(lit, 0.5, 1.05) * dim;
    const painted = shown(inHaze([Math.min(0.98, own * dim * lit), r * rich, y * rich], haze));
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] =
        (beside.data[at * 3 + part] as number) +
        share * ((painted[part] as number) - (cloth.data[at * 3 + part] as number));
  }
  return { ...photo, data };
}
