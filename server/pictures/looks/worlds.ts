import { type Color, color, scale } from '../../art/kit/color.ts';
import { rain } from '../../art/scenes/air.ts';
import { paintCity } from '../../art/scenes/city.ts';
import { gridSunset } from '../../art/scenes/retro.ts';
import { isColourless } from '../base/colourless.ts';
import type { Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { hardlyOn } from '../places/beside.ts';
import { at, awayTo } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import type { Recipe } from '../recipe.ts';
import { type Ink, ink } from '../techniques/inks.ts';

/**
 * The signs of a street, the air between them, and their light on a face from both sides. Under green light skin looks ill, so
 * blue takes its place.
 */
interface Street {
  signs: string[];
  haze: string;
  key: Color;
  fill: Color;
}
const pinkStreet: Street = {
  signs: ['#ff3d9a', '#3de0ff', '#ffb03d', '#8a5bff'],
  haze: '#3a2a6a',
  key: [1.1, 0.42, 0.8],
  fill: [0.34, 0.5, 1],
};
const blueStreet: Street = {
  signs: ['#3de0ff', '#3d7aff', '#ff3dd0', '#8affe0'],
  haze: '#12405a',
  key: [0.44, 0.64, 1.15],
  fill: [0.95, 0.3, 0.75],
};
const amberStreet: Street = {
  signs: ['#ffb03d', '#ff5a3d', '#ff3d9a', '#ffe08a'],
  haze: '#4a2440',
  key: [1.2, 0.66, 0.4],
  fill: [0.6, 0.26, 0.9],
};
const greenStreet: Street = {
  signs: ['#8a5bff', '#3dffb0', '#ff3d9a', '#3de0ff'],
  haze: '#2a2a6a',
  key: [0.72, 0.5, 1.15],
  fill: [0.36, 0.52, 1.02],
};

export const neonRain = awayTo((turn) => {
  const { signs, haze, key, fill } = at(turn, [pinkStreet, blueStreet, amberStreet, greenStreet]);
  const seed = 3 + turn.turn + 4 * turn.round;
  const sky = [
    [0, color(haze)],
    [0.8, color('#080a1c')],
  ] as const;
  return {
    name: `neon-${seed}`,
    paint: (size) => paintCity(size, { seed, signs, haze: color(haze, 0.8), sky }),
    soft: 0.012,
    light: { key, fill, from: [-0.85, -0.2, 0.5], around: [0.28, 0.27, 0.38], rim: scale(fill, 2), level: 0.85 },
    front: [{ draw: async (size, people) => hardlyOn(people, await rain(size, seed)) }],
    finish: { bloom: 0.6, contrast: 1.04 },
  };
});

const pink: Light = {
  key: [1.1, 0.42, 0.86],
  from: [-0.8, -0.25, 0.5],
  fill: [0.18, 0.55, 0.95],
  around: [0.34, 0.22, 0.5],
  rim: [2.2, 0.7, 1.7],
  level: 0.9,
};
const turquoise: Light = { ...pink, key: [0.44, 0.66, 1.1], fill: [1, 0.36, 0.7], rim: [0.6, 1.9, 2.1] };
const orange: Light = { ...pink, key: [1.2, 0.66, 0.36], fill: [0.5, 0.3, 1], rim: [2.3, 1.1, 0.6] };

type Tints = NonNullable<Parameters<typeof gridSunset>[1]>;
const blueNight: Tints = {
  sky: ['#040a26', '#0a2a5a', '#1a7aa0', '#7ae0d0'],
  sun: ['#ffd0f0', '#ff7ac8', '#a03af0'],
  grid: '#3de0ff',
};
const lateSun: Tints = {
  sky: ['#1a0a3a', '#5a1a5a', '#d0503a', '#ffc05a'],
  sun: ['#fff4c0', '#ffc23d', '#ff5a2a'],
  grid: '#ffa03d',
};
const violet: Tints = {
  sky: ['#05051c', '#1c1060', '#5a2ac0', '#e06ae0'],
  sun: ['#d0fff4', '#5ae0ff', '#5a5aff'],
  grid: '#b06aff',
};

const inRetroWave = awayTo((turn) => {
  const light: Light = at(turn, [pink, turquoise, orange, { ...turquoise, fill: [0.75, 0.36, 1.1] }]);
  return {
    name: `retro-${turn.turn}`,
    paint: (size) => gridSunset(size, at(turn, [undefined, blueNight, lateSun, violet])),
    soft: 0.002,
    light,
    wrap: 0.24,
    finish: { bloom: 0.45, saturation: 1.12 },
  };
});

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
