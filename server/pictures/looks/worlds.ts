import type { Color } from '../../art/kit/color.ts';
import { rain } from '../../art/scenes/air.ts';
import { isColourless } from '../base/colourless.ts';
import type { Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { hardlyOn } from '../places/beside.ts';
import { at, awayToSigns } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import { inView } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
import { type Ink, ink } from '../techniques/inks.ts';

/** Signs shine on faces from both sides, but next to white: skin in their full colours looked ill. */
const signLight = (key: Color, fill: Color, rim: Color): Light => ({
  key,
  from: [-0.6, -0.3, 0.65],
  fill,
  around: [0.43, 0.38, 0.42],
  rim,
  level: 0.9,
});
const streets = [
  signLight([1.12, 0.88, 0.92], [0.48, 0.48, 0.7], [2, 0.7, 1.5]),
  signLight([0.95, 0.94, 1.04], [0.7, 0.44, 0.56], [0.6, 1.4, 2]),
  signLight([1.14, 0.92, 0.76], [0.64, 0.42, 0.48], [2.1, 1.2, 0.6]),
  signLight([1.06, 0.88, 1.02], [0.5, 0.46, 0.7], [1.4, 0.8, 2]),
] as const;

export const neonRain = awayToSigns((turn) => ({
  ...inView(`neon-${turn.turn + 1 + 4 * (turn.round % 2)}`),
  light: at(turn, streets),
  front: [{ draw: async (size, people) => hardlyOn(people, await rain(size, turn.variant + 3)) }],
  finish: { bloom: 0.25, grain: 0.015 },
}));

/** A soft white lamp is on faces, as in a film: neon light left them in patches. Only edges and shadows have the night's colours. */
const lampLight = (around: Color, rim: Color): Light => ({
  key: [1.04, 0.94, 0.96],
  from: [0.35, -0.4, 0.8],
  around,
  rim,
  level: 0.95,
});
const nights = [
  lampLight([0.6, 0.36, 0.56], [2.2, 0.6, 1.4]),
  lampLight([0.34, 0.44, 0.62], [0.9, 0.8, 1.5]),
  lampLight([0.64, 0.4, 0.32], [2.2, 1.05, 0.4]),
  lampLight([0.44, 0.38, 0.68], [0.6, 0.75, 1.6]),
] as const;

const inRetroWave = awayToSigns((turn) => ({
  ...inView(`retro-${turn.turn + 1}`),
  light: at(turn, nights),
  finish: { bloom: 0.3, grain: 0.015 },
}));

/** From shade to light: a black and white photo becomes a poster in the colours of such a night. */
const posters = [
  ['#12062e', '#6a1690', '#f0438c', '#ffc46a', '#fff2c8'],
  ['#050c2c', '#123f8c', '#1fa6c8', '#ff9ad4', '#fff0fa'],
  ['#1a0830', '#7a1c5c', '#f0583c', '#ffc050', '#fff6d0'],
  ['#070620', '#3a1c90', '#a846e0', '#6ad8f4', '#f0fffc'],
].map((hexes) => hexes.map(ink));

function inPoster({ data, ...size }: Photo, inks: readonly Ink[]): Photo {
  const out = new Uint8ClampedArray(data.length);
  for (let at = 0; at < data.length; at += 3) {
    const place = (lightness(data, at) / 255.01) * (inks.length - 1);
    const [low, share] = [Math.floor(place), place % 1];
    const [from, to] = [inks[low] as Ink, inks[low + 1] as Ink];
    for (let part = 0; part < 3; part++)
      out[at + part] = (from[part] as number) * (1 - share) + (to[part] as number) * share;
  }
  return { ...size, data: out };
}

export const retroWave: Recipe = async (brief) => {
  const picture = await inRetroWave(brief);
  const isGrey = isColourless(await brief.photo.at());
  return isGrey && brief.strength >= 0.4 ? inPoster(picture, posters[brief.variant % 4] as Ink[]) : picture;
};
