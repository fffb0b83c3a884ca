import { type Color, clamp, color, linearOfByte, smooth } from '../../art/kit/color.ts';
import { beforeFilm } from '../../art/kit/finish.ts';
import { Picture } from '../../art/kit/picture.ts';
import type { Hour } from '../../words/table.ts';
import { ownColours } from '../base/clean-cut.ts';
import { mixPhotos, wellLit } from '../base/tone.ts';
import { areGrey, strangeness } from '../places/coloured.ts';
import type { People } from '../places/frame.ts';
import type { Scene } from '../places/set-before.ts';
import { type Print, studioIn } from '../places/studio.ts';

/** From here on a coloured lamp has left hardly anything of a face's own colours. */
const mostStrange = 0.095;

/** Whether the light of a coloured lamp lies on people. Black and white photos have none. */
export const areInLampLight = (people: People): boolean =>
  people.faces.length > 0 && strangeness(people) > mostStrange && !areGrey(people);

/** People in the light of a coloured lamp, if no white light can be made of it. New colours would be those of somebody else. */
export function inLampLight({ photo, mask, faces }: People, suited: People): People | undefined {
  if (!areInLampLight(suited)) return undefined;
  return { photo: ownColours(mixPhotos(photo, wellLit(photo, mask, faces), 0.5), mask), mask, faces };
}

/** When such lamps shine. */
export const hourOfLamps = (hour: Hour | undefined): Hour => (hour === 'dusk' ? hour : 'night');

/** What the lamps throw on one side of people, as bright as a wall would be in it. */
function lampAt({ photo: { data, width }, mask }: People, isRight: boolean): Color {
  const found: [light: number, at: number][] = [];
  const columns = [...mask.keys()].filter((at) => at % 7 === 0 && (mask[at] as number) > 0.9).map((at) => at % width);
  const middle = columns.sort((a, b) => a - b)[Math.floor(columns.length * (isRight ? 0.75 : 0.25))] ?? 0;
  for (let at = 0; at < mask.length; at += 7) {
    if ((mask[at] as number) < 0.9 || at % width > middle !== isRight) continue;
    const light = Math.max(data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number);
    found.push([light, at]);
  }
  const bright = found.sort(([a], [b]) => b - a).slice(0, Math.ceil(found.length / 4));
  const sum = [0, 1, 2].map((part) =>
    bright.reduce((all, [, at]) => all + (linearOfByte[data[at * 3 + part] as number] as number), 1e-4),
  );
  const most = Math.max(...sum);
  // Walls are kept: few colours do for all lamps.
  return sum.map((value) => Math.round((value / most) * 8) / 8) as unknown as Color;
}

/** A wall of any colour, or with a print on it, in the light that falls on the people before it. */
export function wallInLampLight(people: People, hex: string, print?: Print): Scene {
  const [left, right] = [lampAt(people, false), lampAt(people, true)];
  const paper = color(hex);
  return {
    ...studioIn(hex, print),
    name: `lamp-wall-2-${hex}${print?.name ?? ''}-${[...left, ...right].map((value) => value * 8).join('')}`,
    isSignLit: true,
    isMirrored: false,
    paint: async (size) => {
      const { width, height } = size;
      const drawn = await print?.draw(size);
      return Picture.paint(size, (x, y) => {
        const side = smooth(0.05, 0.95, x / width);
        const near = 0.75 - 0.5 * clamp(Math.hypot(x / width - 0.5, y / height - 0.35));
        const from = (Math.floor(y) * width + Math.floor(x)) * 3;
        const [red, green, blue] = paper.map((value, part) => {
          const own = drawn ? (linearOfByte[drawn.data[from + part] as number] as number) : value;
          const lamp = (left[part] as number) * (1 - side) + (right[part] as number) * side;
          return beforeFilm(clamp((0.15 + 0.85 * own) * lamp * near));
        }) as [number, number, number];
        return [red, green, blue];
      });
    },
  };
}
