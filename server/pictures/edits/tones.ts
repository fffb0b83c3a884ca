import { smooth } from '../../art/kit/color.ts';
import { colorOf } from '../../words/colors.ts';
import type { Color, Edit } from '../../words/table.ts';
import type { Photo } from '../base/photo.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import { mixPhotos } from '../base/tone.ts';
import { addGrain } from '../looks/enhance.ts';
import { ofHex } from '../tools/colours.ts';
import { blurredAround } from './background.ts';

type Tone = (colour: Seen) => Seen;

const lit = (light: number, power: number) => Math.min(1, Math.max(0, light)) ** power;

export const grey: Tone = ([light]) => [light, 0, 0];

/** Where the colours of any skin lie between red and yellow, as an angle. Much richer, faces would be orange. */
const skinTone = 0.88;
const richer: Tone = ([light, red, yellow]) => {
  const more = 1.5 - 0.36 * smooth(0.5, 0.2, Math.abs(Math.atan2(yellow, red) - skinTone));
  return [light, red * more, yellow * more];
};

/** What words about light and colours do to each pixel. */
export const tones: Partial<Record<Edit, Tone>> = {
  brighter: ([light, red, yellow]) => [lit(light, 0.72), red * 1.04, yellow * 1.04],
  darker: ([light, red, yellow]) => [lit(light, 1.45) * 0.96, red * 0.95, yellow * 0.95],
  richer,
  contrast: ([light, red, yellow]) => [light - 0.09 * Math.sin(light * Math.PI * 2), red * 1.12, yellow * 1.12],
  paler: ([light, red, yellow]) => [0.12 + light * 0.86, red * 0.5, yellow * 0.5],
  colorless: ([light]) => [light + 0.06 * Math.sin((light - 0.5) * Math.PI * 2), 0, 0],
  sepia: ([light]) => [light, 0.026 * smooth(1.05, 0.6, light), 0.056 * smooth(1.1, 0.6, light)],
  neon: ([light, red, yellow]) => [
    light - 0.07 * Math.sin(light * Math.PI * 2) - 0.04,
    red * 0.95 + 0.035 * smooth(0, 0.5, light) * smooth(1.1, 0.7, light),
    yellow * 0.7 - 0.07 * smooth(0, 0.3, light) * smooth(1.3, 0.4, light),
  ],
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

/** As in the cinema: cold shadows that never get quite black, below warm lights. */
const projected: Tone = ([light, red, yellow]) => {
  const [low, high] = [smooth(0.62, 0.2, light), smooth(0.45, 0.8, light) * smooth(1.08, 0.85, light)];
  return [
    0.035 + (light - 0.065 * Math.sin(light * Math.PI * 2)) * 0.95 - 0.03 * high,
    red * (0.9 - 0.25 * low) - 0.028 * low + 0.012 * high,
    yellow * (0.9 - 0.25 * low) - 0.034 * low + 0.034 * high,
  ];
};

/** Darker towards the corners, as through the lens of a film camera. */
function vignetted(photo: Photo, deep: number): Photo {
  const { width: w, height: h } = photo;
  const data = photo.data.slice();
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at += 3) {
      const light = 1 - deep * smooth(0.3, 0.78, Math.hypot(x / w - 0.5, y / h - 0.45));
      for (let part = at; part < at + 3; part++) data[part] = (data[part] as number) * light;
    }
  return { ...photo, data };
}

/** What words do to a photo beyond its single pixels. */
export const effects: Partial<Record<Edit, (photo: Photo) => Photo>> = {
  dreamy: (photo) => toned(mixPhotos(photo, blurredAround(photo), 0.45), ([l, a, b]) => [lit(l, 0.82), a * 1.08, b]),
  cinematic(photo) {
    const film = vignetted(toned(photo, projected), 0.5);
    addGrain(film, 2.5);
    return film;
  },
  grain: (photo) => {
    const grainy = { ...photo, data: photo.data.slice() };
    addGrain(grainy, 5);
    return grainy;
  },
};

export function toned(photo: Photo, tone: Tone): Photo {
  const data = new Uint8ClampedArray(photo.data.length);
  for (let at = 0; at < data.length; at += 3) data.set(shown(tone(seen(photo.data, at))), at);
  return { ...photo, data };
}
