import { type Color, clamp, scale } from '../../server/art/kit/color.ts';
import { lightness } from '../../server/art/kit/effects.ts';
import type { Picture } from '../../server/art/kit/picture.ts';
import type { Light } from '../../server/pictures/places/light.ts';

/** A colour of that brightness; the smaller the power, the closer to white. */
const toned = (colour: Color, power: number, bright: number): Color => {
  const calm = colour.map((value) => Math.max(value, 1e-4) ** power) as unknown as Color;
  return scale(calm, bright / lightness(calm));
};

/** Light that flatters: in a green one people look ill, and without red they are grey. */
const kindly = ([red, green, blue]: Color): Color => {
  const calm = Math.min(green, Math.max(red, blue));
  return [Math.max(red, 0.84 * Math.max(calm, blue)), calm, blue];
};

const round = (value: number) => Math.round(value * 100) / 100;
const rounded = ([red, green, blue]: Color): Color => [round(red), round(green), round(blue)];

/**
 * How somebody is lit who stands in a view. Skin takes on less colour than the land: eyes and cameras get used to the light
 * of a place, and nobody likes to be green. Where the sun is across is only known for some views.
 */
export function lightIn({ width, height, data }: Picture, sun?: number): Light {
  let [across, all, most] = [0, 1e-6, 1e-6];
  const [around, bright] = [
    [0, 0, 0],
    [0, 0, 0],
  ] as [number[], number[]];
  for (let at = 0; at < width * height; at++) {
    const own: Color = [data[at * 4] as number, data[at * 4 + 1] as number, data[at * 4 + 2] as number];
    const light = lightness(own);
    const strong = light ** 3;
    across += strong * ((2 * (at % width)) / width - 1);
    most += strong;
    all += light;
    for (let part = 0; part < 3; part++) {
      around[part] = (around[part] as number) + (own[part] as number);
      bright[part] = (bright[part] as number) + (own[part] as number) * light ** 2;
    }
  }
  const level = round(clamp(0.3 + 1.12 * (all / width / height) ** 0.5, 0.62, 1.1));
  const side = clamp(sun ?? (across / most) * 2.5, -0.8, 0.8);
  const sunny = bright as unknown as Color;
  return {
    key: rounded(toned(kindly(toned(sunny, 0.42, 1)), 1, 1)),
    from: [round(side || 0.2), -0.45, 0.55],
    around: rounded(toned(kindly(toned(around as unknown as Color, 0.36, 1)), 1, 0.42)),
    rim: rounded(toned(sunny, 0.5, 1.3)),
    level,
  };
}
