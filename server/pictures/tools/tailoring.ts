import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { Colours } from './colours.ts';

/** From here on a colour beside another is a print, not a shadow. */
const printed = 0.03;

const usual = (some: number[]) => some.sort((a, b) => a - b)[some.length >> 1] ?? 0;

/**
 * How much lighter or darker plain cloth is at its collar, seams, buttons and folds than the cloth around them, and how plain it
 * is there. The weave isn't among it: that belongs to the old cloth. `lettered` is where a few words or a badge are printed.
 */
export function tailoringOf({ light, red, yellow }: Colours, worn: Mask, { width, height }: Size, far: number) {
  const cover = soften(worn, width, height, far);
  const within = (plane: Mask) => {
    const own = plane.slice();
    for (let at = 0; at < own.length; at++) own[at] = (own[at] as number) * (worn[at] as number);
    const near = soften(own, width, height, far);
    for (let at = 0; at < near.length; at++) near[at] = (near[at] as number) / Math.max(1e-3, cover[at] as number);
    return near;
  };
  const [nearLight, nearRed, nearYellow] = [within(light), within(red), within(yellow)];
  // Single threads are grain.
  const [calm, broad, smoothed] = [25, 10, 3.5].map((by) => soften(light, width, height, far / by)) as [
    Mask,
    Mask,
    Mask,
  ];
  const sewn = new Float32Array(light.length);
  const prints = new Float32Array(light.length);
  const letters = new Float32Array(light.length);
  const [threads, ribs, knits]: [number[], number[], number[]] = [[], [], []];
  let [printedPlaces, places] = [0, 1];
  for (let at = 0; at < sewn.length; at++) {
    if ((worn[at] as number) < 0.02) continue;
    const [r, y] = [nearRed[at] as number, nearYellow[at] as number];
    let colour = Math.hypot((red[at] as number) - r, (yellow[at] as number) - y);
    if (Math.hypot(r, y) > 0.12) {
      // Of a bright red or yellow, shadows take as much as of the light.
      const times = clamp((light[at] as number) / Math.max(0.05, nearLight[at] as number), 0.5, 1.5);
      colour = Math.min(colour, Math.hypot((red[at] as number) - r * times, (yellow[at] as number) - y * times));
    }
    prints[at] = smooth(printed * 0.7, printed * 1.3, colour);
    const off = Math.abs((light[at] as number) - (nearLight[at] as number));
    if (off > 0.36 || colour > printed * 2 || (off > 0.08 && colour > printed * 1.05)) letters[at] = 1;
    printedPlaces += prints[at] as number;
    places++;
    if (at % 29 !== 0) continue;
    threads.push(Math.abs((calm[at] as number) - (broad[at] as number)));
    ribs.push(Math.abs((broad[at] as number) - (nearLight[at] as number)));
    if ((worn[at] as number) > 0.99) knits.push(Math.abs((broad[at] as number) - (smoothed[at] as number)));
  }
  // What is everywhere belongs to the cloth itself.
  const [thread, rib] = [usual(threads) * 2.5, usual(ribs) * 0.5];
  // A print in shades of one colour is only told by how much there is of it.
  const isPlain = smooth(0.4, 0.24, printedPlaces / places) * smooth(0.085, 0.06, thread) * smooth(0.06, 0.035, rib);
  // Folds are few and deep, the ribs of a pullover everywhere.
  const knit = smooth(0.27, 0.33, usual(knits) / (knits[Math.floor(knits.length * 0.95)] ?? 1));
  const plain = within(prints);
  const lettered = soften(letters, width, height, far / 4);
  for (let at = 0; at < sewn.length; at++) {
    if ((worn[at] as number) < 0.02) continue;
    const fine = (calm[at] as number) - (broad[at] as number);
    const seen = (broad[at] as number) + ((smoothed[at] as number) - (broad[at] as number)) * knit;
    const wide = seen - (nearLight[at] as number);
    const isLetter = smooth(0.02, 0.15, lettered[at] as number);
    lettered[at] = isLetter * isPlain;
    sewn[at] =
      (1 - isLetter) *
      (Math.sign(fine) * Math.max(0, Math.abs(fine) - thread) + Math.sign(wide) * Math.max(0, Math.abs(wide) - rib));
    plain[at] = isPlain * smooth(0.35, 0.1, plain[at] as number);
  }
  return { sewn, plain, lettered };
}
