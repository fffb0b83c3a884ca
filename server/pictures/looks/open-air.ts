import { type Color, color, mix, smooth, times } from '../../art/kit/color.ts';
import { defocus, lights } from '../../art/kit/effects.ts';
import type { Size } from '../../art/kit/picture.ts';
import { blossoms, grass } from '../../art/scenes/air.ts';
import { arctic, cloudSea, desert, lake, meadow } from '../../art/scenes/places.ts';
import { drifting, type Flight } from '../../art/scenes/things.ts';
import { at, awayTo, type Turn } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import { openPlace } from '../places/said.ts';
import type { Layer, Scene } from '../places/set-before.ts';
import { flowerBed } from './worn.ts';

const inTheAir = (flight: Flight): Layer => ({ draw: (size) => drifting(size, flight) });
type Place = Pick<Turn, 'turn' | 'round'>;
/** Each new draw of the same photo finds another piece of land. */
const seedOf = ({ turn, round }: Place, first: number) => first + turn + 4 * round;

const evening: Light = {
  key: [1.15, 0.8, 0.5],
  from: [0.75, -0.3, 0.5],
  around: [0.42, 0.34, 0.36],
  rim: [2.4, 1.4, 0.65],
};
const eveningFilm: Scene['finish'] = { bloom: 0.5, exposure: 0.95, shadows: color('#2a1030', 0.5) };

/** The same place when the sun is lower. */
const gilded = (scene: Scene): Scene => ({
  ...scene,
  name: `${scene.name}-gold`,
  paint: async (size) => (await scene.paint(size)).map((at) => times(at, [1.2, 0.92, 0.6])),
});

export const goldenHour = awayTo((turn) => {
  const { round } = turn;
  const blades = async (size: Size) => defocus(await grass(size, 4 + round, 0.15), size.width * 0.006);
  const seeds = inTheAir({ seed: 3 + round, count: 60, colors: ['#ffe2a0', '#fff3cf'], size: 0.014, shape: 'spark' });
  const field: Scene = {
    name: `golden-field-${round}`,
    paint: (size) => meadow(size, { seed: 3 + round, sun: { across: 0.22, up: 0.16, size: 0.05 }, horizon: 0.56 }),
    soft: 0.008,
    light: evening,
    front: [{ draw: blades }],
    home: { front: [seeds] },
  };
  const hills: Scene = {
    name: `golden-hills-${round}`,
    paint: (size) => meadow(size, { seed: 7 + (round % 2), sun: { across: 0.27, up: 0.06, size: 0.06 }, horizon: 0.5 }),
    soft: 0.014,
    light: { ...evening, key: [1.2, 0.72, 0.42] },
    front: [seeds],
  };
  const sea = { ...gilded(openPlace({ place: 'sea', hour: 'dusk' })), light: evening };
  const mountains = { ...gilded(openPlace({ place: 'lake', hour: 'dusk' })), light: evening, front: [seeds] };
  return { ...at(turn, [field, sea, hills, mountains]), wrap: 0.5, finish: eveningFilm };
});

export const moonlitLake = awayTo((turn) => {
  const across = at(turn, [0.24, -0.1, 0.3, -0.2]);
  const seed = seedOf(turn, 2);
  const fireflies: Layer = {
    ...inTheAir({ seed, count: 40, colors: ['#ffe9a8', '#fff4cf'], size: 0.014, shape: 'spark' }),
    isLight: true,
  };
  return {
    name: `moon-lake-${seed}`,
    paint: (size) =>
      lake(size, {
        seed,
        horizon: at(turn, [0.52, 0.58, 0.6, 0.5]),
        sun: { across, up: at(turn, [0.4, 0.3, 0.36, 0.24]) },
      }),
    soft: at(turn, [0.004, 0.007, 0.004, 0.01]),
    light: {
      key: [0.66, 0.78, 1],
      from: [Math.sign(across) * 0.5, -0.7, 0.5],
      around: [0.3, 0.34, 0.48],
      rim: [0.9, 1.15, 1.7],
      level: 0.72,
    },
    front: [fireflies],
    finish: { bloom: 0.5, exposure: 1.1 },
  };
});

export const arcticNight = (turn: Place): Scene => {
  const seed = seedOf(turn, 5);
  return {
    name: `north-${seed}`,
    paint: (size) => arctic(size, { seed, horizon: at(turn, [0.66, 0.58, 0.7, 0.62]), time: (seed - 5) * 2.3 }),
    light: {
      key: [0.68, 0.95, 0.84],
      from: [-0.5, -0.7, 0.5],
      around: [0.32, 0.36, 0.44],
      rim: [0.4, 1.4, 1],
      level: 0.8,
    },
    front: [inTheAir({ seed, count: at(turn, [90, 30, 160, 60]), colors: ['#ffffff'], size: 0.026, shape: 'snow' })],
    finish: { bloom: 0.4, exposure: 1.1 },
  };
};
export const northernLights = awayTo(arcticNight);

export const seaOfClouds = (turn: Place): Scene => {
  const seed = seedOf(turn, 1);
  const sun = { across: at(turn, [0.2, 0.26, 0.14, 0.3]), up: at(turn, [0.2, 0.28, 0.06, 0.14]) };
  return {
    name: `clouds-${seed}`,
    paint: (size) => cloudSea(size, { seed, sun, horizon: at(turn, [0.62, 0.56, 0.5, 0.68]) }),
    light: {
      key: [1.05, 0.76, 0.64],
      from: [0.7, -0.35, 0.5],
      around: [0.46, 0.42, 0.56],
      rim: [2.2, 1.4, 1],
    },
    wrap: 0.5,
    finish: { bloom: 0.45 },
    home: 'print',
  };
};
export const aboveTheClouds = awayTo(seaOfClouds);

export const duneSea = awayTo((turn) => {
  const seed = seedOf(turn, 1);
  const horizon = at(turn, [0.44, 0.5, 0.38, 0.47]);
  const sun = { across: -0.24, up: at(turn, [0.2, 0.3, 0.08, 0.24]) };
  /** The sky over the sand is clear, and turns blue above. */
  const clear = (y: number) => smooth(horizon, 0.05, y);
  return {
    name: `dunes-${seed}`,
    paint: (size) =>
      desert(size, { seed, horizon, sun }).map((at, _x, y) =>
        times(at, mix([1, 1, 1], [0.62, 0.98, 1.5], clear(y / size.height))),
      ),
    soft: 0.003,
    light: {
      key: [1.34, 1.06, 0.78],
      from: [-0.75, -0.4, 0.55],
      around: [0.4, 0.4, 0.48],
      rim: [2, 1.45, 0.95],
    },
    wrap: 0.4,
    finish: { bloom: 0.4 },
    home: 'print',
  };
});

export const petalSeason = awayTo((turn) => {
  const flight: Flight = {
    seed: seedOf(turn, 12),
    count: at(turn, [50, 90, 30, 70]),
    colors: ['#ffd3e0', '#ffb3cd', '#ff94b8'],
    size: at(turn, [0.045, 0.035, 0.06, 0.04]),
    shape: 'petal',
  };
  const skies: readonly (readonly [Color, Color])[] = [
    [
      [0.95, 0.66, 0.72],
      [0.7, 0.46, 0.6],
    ],
    [
      [0.42, 0.68, 0.98],
      [0.84, 0.8, 0.9],
    ],
    [
      [0.86, 0.5, 0.5],
      [1.02, 0.72, 0.46],
    ],
    [
      [0.6, 0.56, 0.86],
      [0.95, 0.7, 0.76],
    ],
  ];
  return {
    name: `blossoms-${flight.seed}`,
    paint: (size) => blossoms(size, 19 + flight.seed, skies[turn.turn]),
    soft: 0.012,
    light: {
      key: [1.08, 0.92, 0.88],
      from: [-0.5, -0.6, 0.6],
      around: [0.5, 0.42, 0.46],
      rim: [1.5, 1.05, 1.1],
    },
    front: [inTheAir(flight)],
    finish: { bloom: 0.35 },
  };
});

export const wildflower = awayTo((turn) => {
  const seed = seedOf(turn, 6);
  const flowers = [color('#ff9ac0', 0.7), color('#fff2b0', 0.8), color('#9ab8ff', 0.6)];
  return {
    name: `flowers-${seed}`,
    paint: (size) =>
      meadow(size, { horizon: 0.42, sun: { across: -0.24, up: 0.24, size: 0.04 }, seed: 6 }).add(
        lights(size, seed, 90, flowers, 0.05, [0.45, 1]),
        0.8,
      ),
    soft: 0.014,
    light: {
      key: [1.12, 0.9, 0.66],
      from: [-0.65, -0.5, 0.55],
      around: [0.48, 0.44, 0.42],
      rim: [2, 1.4, 0.8],
    },
    wrap: 0.45,
    behind: [{ draw: (size) => flowerBed(size, seed + 40, 0.42) }],
    home: { behind: [] },
    front: [{ draw: (size) => flowerBed(size, seed) }],
    finish: { bloom: 0.45 },
  };
});
