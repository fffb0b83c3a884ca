import { smooth } from '../../art/kit/color.ts';
import { Picture } from '../../art/kit/picture.ts';
import { drifting, type Flight } from '../../art/scenes/things.ts';
import type { Hour } from '../../words/table.ts';
import { afar } from '../places/afar.ts';
import { hardlyOn } from '../places/beside.ts';
import { at, awayTo, type Turn } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import type { Layer, Scene } from '../places/set-before.ts';
import { inView } from '../places/views.ts';

const inTheAir = (flight: Flight): Layer => ({
  draw: async (size, people) => hardlyOn(people, await drifting(size, flight)),
});
type Place = Pick<Turn, 'turn' | 'round'> & Partial<Pick<Turn, 'isFlashed' | 'isDim'>>;
/** Each new draw of the same photo finds another piece of land: most places have four views or fewer. */
const seedOf = ({ turn, round }: Place, first: number) => first + turn + 5 * round;

/** What a lens makes of a sun right beside the picture: a warm veil, also over those who stand before it. */
const lowSun: Layer = {
  draw: async ({ width, height }, _, isMirrored) => {
    const veil = new Picture(width, height);
    const sun = isMirrored ? -0.08 * width : 1.08 * width;
    for (let y = 0, at = 0; y < height; y++)
      for (let x = 0; x < width; x++, at += 4) {
        const share = Math.exp(-Math.hypot(x - sun, y - 0.36 * height) / (0.36 * width));
        veil.data[at] = 0.1 * share;
        veil.data[at + 1] = 0.05 * share;
        veil.data[at + 2] = 0.022 * share;
      }
    return veil;
  },
  isLight: true,
  isEverywhere: true,
};

/** Golden rather than pink, whatever the clouds are: that's what skin looks best in. */
const evening: Light = {
  key: [1.24, 0.96, 0.62],
  from: [0.7, -0.45, 0.55],
  around: [0.48, 0.41, 0.31],
  rim: [1.9, 1.3, 0.7],
};

export const goldenHour = awayTo((turn) => {
  const seed = seedOf(turn, 1);
  const flight: Flight = { seed, count: 24, colors: ['#ffdcb0', '#fff0dc'], size: 0.02, shape: 'spark' };
  const place = at(turn, ['meadow', 'beach', 'forest', 'lake'] as const);
  const seeds: Layer = { ...inTheAir(flight), isLight: true };
  return {
    ...afar({ place, hour: 'dusk', season: 'autumn' }, seed),
    light: evening,
    // At the beach the sun itself is seen.
    front: at(turn, [[lowSun, seeds], [], [lowSun, seeds], [lowSun]]),
    wrap: 0.25,
    finish: { bloom: 0.15, vignette: 0.2, grain: 0.01, saturation: 1.04, exposure: 0.9, contrast: 1.08 },
  };
});

export const moonlitLake = awayTo((turn) => afar({ place: 'lake', hour: 'night' }, seedOf(turn, 1)));

/** The land lies in the dark below its northern lights, or snow would be green all around people. */
const dusk: Layer = {
  draw: async ({ width, height }) => {
    const dark = new Picture(width, height);
    for (let at = 0; at < dark.data.length; at += 4) {
      const share = 0.3 + 0.45 * smooth(0.2, 0.55, at / dark.data.length);
      dark.data[at] = 0.012 * share;
      dark.data[at + 1] = 0.03 * share;
      dark.data[at + 2] = 0.075 * share;
      dark.data[at + 3] = share;
    }
    return dark;
  },
};

export const arcticNight = (turn: Place): Scene => {
  const place = at(turn, ['lake', 'lake', 'mountains', 'arctic'] as const);
  return {
    ...afar({ place, hour: 'night', season: 'winter', hasAurora: true }, seedOf(turn, 5)),
    rise: -0.15,
    // A lamp near the camera: only people's edges are green.
    light: {
      key: [1.06, 1, 0.97],
      from: [0.5, -0.4, 0.7],
      around: [0.36, 0.38, 0.4],
      rim: [0.5, 1.5, 1.05],
      level: 0.9,
    },
    behind: [dusk],
  };
};
export const northernLights = awayTo(arcticNight);

export const seaOfClouds = (turn: Place): Scene =>
  afar(
    {
      place: 'clouds',
      hour: at<Hour>(turn, ['dawn', 'day', 'dusk', 'night'], ['night', 'dusk', 'night', 'dusk']),
    },
    seedOf(turn, turn.isFlashed ? 2 : 1),
  );
export const aboveTheClouds = awayTo(seaOfClouds);

export const duneSea = awayTo((turn) =>
  afar(
    { place: 'desert', hour: at<Hour>(turn, ['dusk', 'dawn', 'night', 'dawn'], ['night', 'dusk', 'night', 'dusk']) },
    seedOf(turn, 1),
  ),
);

export const petalSeason = awayTo((turn) => {
  const flight: Flight = {
    seed: seedOf(turn, 12),
    count: 26,
    colors: ['#ffe3ea', '#ffd0dc', '#f9b9cb'],
    size: 0.026,
    shape: 'petal',
  };
  const hour = at<Hour>(turn, ['day', 'dusk', 'dawn', 'night'], ['night', 'dusk', 'dawn', 'day']);
  return { ...inView(`petals-${hour}-1`), front: [inTheAir(flight)] };
});

export const wildflower = awayTo((turn) => ({
  ...afar(
    {
      place: 'flowers',
      hour: at<Hour>(turn, ['dusk', 'day', 'dawn', 'day'], ['dusk', 'dusk', 'dusk', 'dawn']),
      season: 'spring',
    },
    // Poppies would glare behind a flash.
    seedOf(turn, turn.isFlashed ? 7 : 6),
  ),
  rise: 0.2,
}));
