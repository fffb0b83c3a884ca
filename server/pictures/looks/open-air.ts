import { color } from '../../art/kit/color.ts';
import { defocus } from '../../art/kit/effects.ts';
import { blossoms, grass } from '../../art/scenes/air.ts';
import { arctic, cloudSea, desert, lake, meadow } from '../../art/scenes/places.ts';
import { drifting, type Flight } from '../../art/scenes/things.ts';
import { awayTo } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import { openPlace } from '../places/said.ts';
import type { Layer, Scene } from '../places/set-before.ts';

const inTheAir = (flight: Flight, more?: Partial<Layer>): Layer => ({
  draw: (size) => drifting(size, flight),
  ...more,
});

const evening: Light = {
  key: [1.15, 0.8, 0.5],
  from: [0.75, -0.3, 0.5],
  around: [0.42, 0.34, 0.36],
  rim: [2.4, 1.4, 0.65],
};
const eveningFilm: Scene['finish'] = { bloom: 0.5, exposure: 0.95, shadows: color('#2a1030', 0.5) };
const blades = (seed: number): Layer => ({
  draw: async (size) => defocus(await grass(size, seed, 0.15), size.width * 0.006),
});
const seeds: Layer = inTheAir({ seed: 3, count: 60, colors: ['#ffe2a0', '#fff3cf'], size: 0.014, shape: 'spark' });

export const goldenHour = awayTo([
  (round) => ({
    name: `golden-meadow-${round}`,
    paint: (size) => meadow(size, { seed: 3 + round, sun: { across: 0.22, up: 0.16, size: 0.05 }, horizon: 0.56 }),
    soft: 0.008,
    light: evening,
    wrap: 0.5,
    front: [blades(4 + round)],
    finish: eveningFilm,
  }),
  () => ({ ...openPlace({ place: 'sea', hour: 'dusk' }), light: evening, wrap: 0.5, finish: eveningFilm }),
  (round) => ({
    name: `golden-hills-${round}`,
    paint: (size) => meadow(size, { seed: 7 + round, sun: { across: 0.1, up: 0.04, size: 0.06 }, horizon: 0.5 }),
    soft: 0.014,
    light: { ...evening, key: [1.2, 0.72, 0.42] },
    wrap: 0.6,
    front: [seeds],
    finish: eveningFilm,
  }),
  () => ({ ...openPlace({ place: 'lake', hour: 'dusk' }), light: evening, wrap: 0.5, finish: eveningFilm }),
]);

const moonlight: Light = {
  key: [0.62, 0.74, 1],
  from: [0.4, -0.75, 0.5],
  around: [0.26, 0.32, 0.5],
  rim: [0.9, 1.15, 1.7],
  level: 0.62,
};
const fireflies = (seed: number) =>
  inTheAir({ seed, count: 30, colors: ['#ffe9a8', '#fff4cf'], size: 0.012, shape: 'spark' }, { isLight: true });

export const moonlitLake = awayTo(
  [0.24, -0.1, 0.3, 0.16].map(
    (across, turn) =>
      (round): Scene => ({
        name: `moon-lake-${turn}-${round}`,
        paint: (size) =>
          lake(size, {
            seed: 2 + turn + 4 * round,
            horizon: 0.52 + 0.03 * turn,
            sun: { across, up: 0.4 - 0.05 * turn },
          }),
        soft: 0.005,
        light: { ...moonlight, from: [Math.sign(across) * 0.5, -0.7, 0.5] },
        front: [fireflies(4 + turn)],
        finish: { bloom: 0.5, exposure: 1.1 },
      }),
  ),
);

const frost: Light = {
  key: [0.5, 0.95, 0.82],
  from: [-0.5, -0.7, 0.5],
  around: [0.26, 0.36, 0.46],
  rim: [0.4, 1.4, 1],
  level: 0.7,
};
const snow = (seed: number, count: number): Layer =>
  inTheAir({ seed, count, colors: ['#ffffff'], size: 0.026, shape: 'snow' });

export const northernLights = awayTo(
  [0.66, 0.58, 0.7, 0.62].map(
    (horizon, turn) =>
      (round): Scene => ({
        name: `north-${turn}-${round}`,
        paint: (size) => arctic(size, { seed: 5 + turn + 4 * round, horizon, time: turn * 2.3 + round }),
        light: frost,
        front: [snow(8 + turn, [90, 30, 160, 60][turn] as number)],
        finish: { bloom: 0.4, exposure: 1.1 },
      }),
  ),
);

const aboveLight: Light = {
  key: [1.05, 0.76, 0.64],
  from: [0.7, -0.35, 0.5],
  around: [0.46, 0.42, 0.56],
  rim: [2.2, 1.4, 1],
};
export const aboveTheClouds = awayTo(
  [0.2, 0.26, 0.12, 0.24].map(
    (up, turn) =>
      (round): Scene => ({
        name: `clouds-${turn}-${round}`,
        paint: (size) =>
          cloudSea(size, {
            seed: 1 + turn + 4 * round,
            sun: { across: 0.2 + 0.03 * turn, up },
            horizon: 0.62 - 0.04 * turn,
          }),
        light: aboveLight,
        wrap: 0.5,
        finish: { bloom: 0.45 },
      }),
  ),
);

const sand: Light = {
  key: [1.3, 0.98, 0.68],
  from: [-0.75, -0.4, 0.55],
  around: [0.4, 0.36, 0.42],
  rim: [2, 1.35, 0.8],
};
export const duneSea = awayTo(
  [0.5, 0.46, 0.54, 0.42].map(
    (horizon, turn) =>
      (round): Scene => ({
        name: `dunes-${turn}-${round}`,
        paint: (size) =>
          desert(size, { seed: 1 + turn + 4 * round, horizon, sun: { across: -0.24, up: 0.14 + 0.06 * turn } }),
        light: sand,
        wrap: 0.5,
        finish: { bloom: 0.4 },
      }),
  ),
);

const spring: Light = {
  key: [1.08, 0.92, 0.88],
  from: [-0.5, -0.6, 0.6],
  around: [0.5, 0.42, 0.46],
  rim: [1.5, 1.05, 1.1],
};
const petals = (seed: number, count: number) =>
  inTheAir({ seed, count, colors: ['#ffd3e0', '#ffb3cd', '#ff94b8'], size: 0.045, shape: 'petal' });
export const petalSeason = awayTo(
  [0, 1, 2, 3].map(
    (turn) =>
      (round): Scene => ({
        name: 'blossoms',
        paint: blossoms,
        soft: 0.012,
        light: spring,
        front: [petals(12 + turn + round, 40 + 20 * turn)],
        finish: { bloom: 0.35 },
      }),
  ),
);
