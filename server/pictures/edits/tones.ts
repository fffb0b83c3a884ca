import { smooth } from '../../art/kit/color.ts';
import { colorOf } from '../../words/colors.ts';
import type { Color, Edit } from '../../words/table.ts';
import type { Photo } from '../base/photo.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import { ofHex } from '../tools/colours.ts';

type Tone = (colour: Seen) => Seen;

const lit = (light: number, power: number) => Math.min(1, Math.max(0, light)) ** power;

export const grey: Tone = ([light]) => [light, 0, 0];

/** What words about light and colours do to each pixel. */
export const tones: Partial<Record<Edit, Tone>> = {
  brighter: ([light, red, yellow]) => [lit(light, 0.72), red * 1.04, yellow * 1.04],
  darker: ([light, red, yellow]) => [lit(light, 1.45) * 0.96, red * 0.95, yellow * 0.95],
  richer: ([light, red, yellow]) => [light, red * 1.5, yellow * 1.5],
  contrast: ([light, red, yellow]) => [light - 0.09 * Math.sin(light * Math.PI * 2), red * 1.12, yellow * 1.12],
  paler: ([light, red, yellow]) => [0.12 + light * 0.86, red * 0.5, yellow * 0.5],
  colorless: ([light]) => [light + 0.06 * Math.sin((light - 0.5) * Math.PI * 2), 0, 0],
  warmer: ([light, red, yellow]) => [
    light,
    red + 0.014 * smooth(0, 0.4, light),
    yellow + 0.036 * smooth(0, 0.4, light),
  ],
  cooler: ([light, red, yellow]) => [light, red - 0.01 * smooth(0, 0.4, light), yellow - 0.036 * smooth(0, 0.4, light)],
};

/** All in shades of one colour, with a little of each own one left. */
export function shadesOf(name: Color): Tone {
  const [, red, yellow] = ofHex(colorOf[name]);
  return ([light, a, b]) => {
    const share = smooth(0, 0.35, light) * smooth(1.08, 0.7, light);
    return [light, a * 0.35 + red * 0.75 * share, b * 0.35 + yellow * 0.75 * share];
  };
}

export function toned(photo: Photo, tone: Tone): Photo {
  const data = new Uint8ClampedArray(photo.data.length);
  for (let at = 0; at < data.length; at += 3) data.set(shown(tone(seen(photo.data, at))), at);
  return { ...photo, data };
}
