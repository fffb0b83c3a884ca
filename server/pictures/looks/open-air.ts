import { type Color, color } from '../../art/kit/color.ts';
import { defocus } from '../../art/kit/effects.ts';
import { blossoms } from '../../art/scenes/air.ts';
import { drifting, type Flight } from '../../art/scenes/things.ts';
import { afar } from '../places/afar.ts';
import { hardlyOn } from '../places/beside.ts';
import { at, awayTo, type Turn } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import type { Layer, Scene } from '../places/set-before.ts';
import { flowerBed } from './worn.ts';

const inTheAir = (flight: Flight): Layer => ({
  draw: async (size, people) => hardlyOn(people, await drifting(size, flight)),
});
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

export const goldenHour = awayTo((turn) => {
  const seed = seedOf(turn, 1);
  const seeds = inTheAir({ seed, count: 60, colors: ['#ffe2a0', '#fff3cf'], size: 0.014, shape: 'spark' });
  const place = at(turn, ['meadow', 'beach', 'forest', 'lake'] as const);
  return {
    ...afar({ place, hour: 'dusk', season: 'summer' }, seed),
    light: evening,
    front: turn.turn === 1 ? [] : [seeds],
    wrap: 0.5,
    finish: eveningFilm,
  };
});

export const moonlitLake = awayTo((turn) => {
  const seed = seedOf(turn, 1);
  const fireflies: Layer = {
    ...inTheAir({ seed, count: 40, colors: ['#ffe9a8', '#fff4cf'], size: 0.014, shape: 'spark' }),
    isLight: true,
  };
  const season = at(turn, ['summer', 'summer', 'winter', 'autumn'] as const);
  return {
    ...afar({ place: at(turn, ['lake', 'beach', 'lake', 'lake'] as const), hour: 'night', season }, seed),
    front: [fireflies],
    finish: { bloom: 0.5, exposure: 1.1 },
  };
});

export const arcticNight = (turn: Place): Scene => {
  const seed = seedOf(turn, 5);
  const place = at(turn, ['meadow', 'lake', 'mountains', 'meadow'] as const);
  return {
    ...afar({ place, hour: 'night', season: 'winter', hasAurora: true }, seed),
    light: {
      key: [0.66, 0.86, 0.84],
      from: [-0.5, -0.7, 0.5],
      around: [0.28, 0.35, 0.46],
      rim: [0.3, 0.9, 0.7],
      level: 0.76,
    },
    front: [inTheAir({ seed, count: at(turn, [60, 30, 90, 45]), colors: ['#ffffff'], size: 0.02, shape: 'snow' })],
    finish: { bloom: 0.4, exposure: 1.1 },
  };
};
export const northernLights = awayTo(arcticNight);

export const seaOfClouds = (turn: Place): Scene => ({
  ...afar({ place: 'clouds', hour: at(turn, ['dawn', 'day', 'night', 'dawn'] as const) }, seedOf(turn, 1)),
  wrap: 0.3,
  finish: { bloom: 0.4 },
});
export const aboveTheClouds = awayTo(seaOfClouds);

export const duneSea = awayTo((turn) => ({
  ...afar({ place: 'desert', hour: at(turn, ['day', 'night', 'day', 'dusk'] as const) }, seedOf(turn, 1)),
  wrap: 0.3,
  finish: { bloom: 0.4 },
}));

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
  /** Right before the lens. */
  const near: Layer = { draw: async (size) => defocus(await flowerBed(size, seed), size.width * 0.014) };
  return {
    ...afar({ place: 'flowers', hour: at(turn, ['dusk', 'day', 'dawn', 'day'] as const), season: 'spring' }, seed),
    front: [near],
    wrap: 0.3,
    finish: { bloom: 0.4 },
  };
});
