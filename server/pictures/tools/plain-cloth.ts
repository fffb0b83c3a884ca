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
    letters[at] = Number(colour > printed * 2);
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
  return { plain, letters };
}
