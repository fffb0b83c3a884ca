import { type Color, color, gradient, mix, scale, smooth } from '../../art/kit/color.ts';
import { lights } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { seeded } from '../../art/kit/random.ts';
import { rain } from '../../art/scenes/air.ts';
import { paintCity } from '../../art/scenes/city.ts';
import { caustic, water } from '../../art/scenes/deep.ts';
import { moon } from '../../art/scenes/places.ts';
import { gridSunset } from '../../art/scenes/retro.ts';
import { lightness } from '../base/planes.ts';
import { at, awayTo } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import { openPlace } from '../places/said.ts';
import type { Layer, Scene } from '../places/set-before.ts';
import { helmets } from './worn.ts';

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
    front: [{ draw: (size) => rain(size, seed) }],
    finish: { bloom: 0.6, contrast: 1.04 },
    home: {
      name: `neon-air-${seed}`,
      paint: (size) =>
        Picture.paint(size, (_x, y) => gradient(sky, 1 - y / size.height)).add(
          lights(
            size,
            seed,
            60,
            signs.map((sign) => color(sign)),
            0.05,
            [0.35, 1],
          ),
        ),
    },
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

export const retroWave = awayTo((turn) => {
  const light: Light = at(turn, [pink, turquoise, orange, { ...turquoise, fill: [0.75, 0.36, 1.1] }]);
  return {
    name: `retro-${turn.turn}`,
    paint: (size) => gridSunset(size, at(turn, [undefined, blueNight, lateSun, violet])),
    soft: 0.002,
    light,
    wrap: 0.24,
    finish: { bloom: 0.45, saturation: 1.12 },
    // Only two lamps shine into a room: the sun would be a yellow disc on who sits there.
    home: {
      name: `retro-lamps-${turn.turn}`,
      paint: (size) => Picture.paint(size, (x) => scale(mix(light.key, light.fill ?? light.key, x / size.width), 0.5)),
    },
  };
});

export const moonwalker = awayTo((turn) => {
  const seed = 4 + turn.turn + 4 * turn.round;
  // In a corner: behind a head it would be a halo.
  const planet = {
    across: at(turn, [0.4, -0.4, 0.38, -0.38]),
    up: at(turn, [0.46, 0.4, 0.5, 0.44]),
    size: at(turn, [0.09, 0.12, 0.06, 0.1]),
  };
  return {
    name: `on-the-moon-${seed}`,
    paint: (size) => moon(size, { seed, horizon: at(turn, [0.62, 0.68, 0.56, 0.6]), sun: planet, time: seed }),
    soft: 0.002,
    light: { key: [1.45, 1.36, 1.22], from: [-0.75, -0.3, 0.5], around: [0.24, 0.28, 0.36], rim: [0.3, 0.7, 1.6] },
    wrap: 0.08,
    front: [{ draw: helmets, isEverywhere: true }],
    home: 'print',
    finish: { bloom: 0.3 },
  };
});

async function bubbles(size: Size, seed: number): Promise<Picture> {
  const random = seeded(seed);
  const drawn = Array.from({ length: 46 }, () => {
    const [x, y, r] = [random() * 640, random() * 960, 2 + random() ** 3 * 17];
    const wall = `fill="#bff4ff" fill-opacity=".14" stroke="#e6fdff" stroke-opacity=".75" stroke-width="${0.6 + r / 12}"`;
    return `<circle cx="${x}" cy="${y}" r="${r}" ${wall}/><circle cx="${x - r * 0.35}" cy="${y - r * 0.35}" r="${r * 0.2}" fill="#fff"/>`;
  });
  return Picture.fromSvg(drawn.join(''), size, '0 0 640 960');
}

/** The net of light that waves throw on people; on a face it would look like wrinkles. */
const netOfLight: Layer = {
  isLight: true,
  draw: async (size, people) =>
    Picture.paint(size, (x, y) => {
      const [u, v] = [x / size.width, y / size.height];
      const at = y * size.width + x;
      const lit = people ? ((people.mask[at] as number) * lightness(people.photo.data, at * 3)) / 255 : 0.5;
      const strength = lit && 0.26 * lit ** 2 * smooth(1, 0.2, v) * caustic(u * 640, v * 960);
      return [0.5 * strength, strength, strength];
    }),
};

export const deepBlue = awayTo((turn) => {
  const seed = turn.turn + 4 * turn.round;
  /** From the bright lagoon down to where it gets dark. */
  const depth = at(turn, [0, 0, 0.3, 0.12]);
  const sea: Scene = {
    name: `deep-soft-${seed}`,
    paint: (size) =>
      Picture.paint(size, (x, y) =>
        water(x / size.width, Math.max(0.02, y / size.height + depth), seed * 3, size.height / size.width),
      ),
    soft: 0.014,
    light: {
      key: [0.66, 0.96, 1.02],
      from: [0.1, -0.75, 0.6],
      around: [0.24, 0.44, 0.6],
      rim: [0.4, 1, 1.15],
      level: 0.8,
    },
  };
  const lagoon = { ...openPlace({ place: 'underwater' }), soft: 0.024, light: sea.light };
  return {
    ...at(turn, [sea, lagoon, sea, sea]),
    front: [netOfLight, { draw: (size) => bubbles(size, 3 + seed) }],
    // Water leaves hardly any red.
    home: { light: { ...sea.light, key: [0.52, 0.9, 1.06], around: [0.22, 0.42, 0.62] } },
    finish: { bloom: 0.5, exposure: 1.1, saturation: 1.1 },
  };
});
