import { type Color, scale, smooth } from '../../art/kit/color.ts';
import { Picture } from '../../art/kit/picture.ts';
import { noise } from '../../art/kit/random.ts';
import { drifting, type Flight } from '../../art/scenes/things.ts';
import type { Hour } from '../../words/table.ts';
import { afar } from '../places/afar.ts';
import { hardlyOn } from '../places/beside.ts';
import { at, awayTo, awayToSigns, type Row, type Turn } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import type { Layer, Scene } from '../places/set-before.ts';
import { horizonOf, inView } from '../places/views.ts';

const inTheAir = (flight: Flight): Layer => ({
  draw: async (size, people) => hardlyOn(people, await drifting(size, flight)),
});
type Place = Pick<Turn, 'turn' | 'round'> & Partial<Pick<Turn, 'isFlashed' | 'isDim'>>;
/** Each new draw of the same photo finds another piece of land: most places have four views or fewer. */
const seedOf = ({ turn, round }: Place, first: number) => first + turn + 5 * round;

/** What a lens makes of a light right beside the picture: a veil, also over those who stand before it. It joins them with the place. */
export const lightBeside = ([red, green, blue]: Color): Layer => ({
  draw: async ({ width, height }, _, isMirrored) => {
    const veil = new Picture(width, height);
    const sun = isMirrored ? -0.08 * width : 1.08 * width;
    for (let y = 0, at = 0; y < height; y++)
      for (let x = 0; x < width; x++, at += 4) {
        const share = Math.exp(-Math.hypot(x - sun, y - 0.36 * height) / (0.36 * width));
        veil.data[at] = red * share;
        veil.data[at + 1] = green * share;
        veil.data[at + 2] = blue * share;
      }
    return veil;
  },
  isLight: true,
  isEverywhere: true,
});
const lowSun = lightBeside([0.1, 0.05, 0.022]);

/** Golden rather than pink, whatever the clouds are: that's what skin looks best in. */
const evening: Light = {
  key: [1.24, 0.96, 0.62],
  from: [0.7, -0.45, 0.55],
  around: [0.48, 0.41, 0.31],
  rim: [1.9, 1.3, 0.7],
};

/** Two views for each turn, the second one for a new draw. */
type Views = readonly [string, string];
const among = (turn: Place, row: Row<Views>, evening = row) => inView(at(turn, row, evening)[turn.round % 2 ? 1 : 0]);

/** Nothing dark stands at the height of people's heads, or it would seem to grow out of them. */
const evenings: Row<Views> = [
  ['meadow-dusk-1', 'forest-dusk-autumn-2'],
  ['beach-dusk-3', 'beach-dusk-1'],
  ['flowers-dusk-3', 'forest-dusk-autumn-1'],
  ['village-dusk-1', 'village-dusk-3'],
];

export const goldenHour = awayTo((turn) => {
  const seed = seedOf(turn, 1);
  const flight: Flight = { seed, count: 24, colors: ['#ffdcb0', '#fff0dc'], size: 0.02, shape: 'spark' };
  const seeds: Layer = { ...inTheAir(flight), isLight: true };
  return {
    ...among(turn, evenings),
    light: evening,
    // At the beach the sun itself is seen.
    front: at(turn, [[lowSun, seeds], [], [lowSun, seeds], [lowSun]]),
    finish: { bloom: 0.15, vignette: 0.2, grain: 0.01, saturation: 1.04, exposure: 0.9, contrast: 1.08 },
  };
});

export const moonlitLake = awayToSigns((turn) => ({
  ...afar({ place: 'lake', hour: 'night' }, seedOf(turn, 1)),
  rise: -0.08,
  sight: 0.71,
}));

/** The land lies in the dark below its northern lights, or snow would be green all around people. */
const dusk: Layer = {
  draw: async ({ width, height }) => {
    const dark = new Picture(width, height);
    for (let at = 0; at < dark.data.length; at += 4) {
      const share = 0.3 + 0.45 * smooth(0.35, 0.65, at / dark.data.length);
      dark.data[at] = 0.012 * share;
      dark.data[at + 1] = 0.03 * share;
      dark.data[at + 2] = 0.075 * share;
      dark.data[at + 3] = share;
    }
    return dark;
  },
};

export const arcticNight = (turn: Place): Scene => {
  const place = at(turn, ['lake', 'lake', 'lake', 'arctic'] as const);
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
export const northernLights = awayToSigns(arcticNight);

/** Pale places lie in so much light as leaves people the brightest: else they are pasted in. Behind a flash there is little light anyway. */
const exposed = ({ isFlashed, isDim }: Place) => (isFlashed || isDim ? 1 : 0.6);

/** No mountain stands right in the middle, or it would be a hat. */
const heights: Row<Views> = [
  ['clouds-dawn-2', 'clouds-dawn-3'],
  ['clouds-day-3', 'clouds-day-1'],
  ['clouds-dusk-1', 'clouds-dusk-2'],
  ['clouds-day-2', 'clouds-dawn-2'],
];
/** By night there are no clouds to be seen behind a large head. */
const lateHeights: Row<Views> = [
  ['clouds-dusk-1', 'clouds-dawn-2'],
  ['clouds-dusk-2', 'clouds-dawn-3'],
  ['clouds-dawn-2', 'clouds-dusk-1'],
  ['clouds-dawn-3', 'clouds-dusk-2'],
];
export const seaOfClouds = (turn: Place): Scene => ({
  ...among(turn, heights, lateHeights),
  rise: 0.18,
  exposure: exposed(turn),
  front: [
    lightBeside(
      at(turn, [
        [0.07, 0.045, 0.025],
        [0.05, 0.05, 0.05],
        [0.08, 0.045, 0.025],
        [0.05, 0.05, 0.05],
      ]),
    ),
  ],
});
export const aboveTheClouds = awayTo(seaOfClouds);

/** Nobody would know the desert by night: its sand is grey then. */
const dunes: Row<Views> = [
  ['desert-dusk-2', 'desert-dusk-1'],
  ['desert-dawn-2', 'desert-day-2'],
  ['desert-day-4', 'desert-dusk-3'],
  ['desert-dawn-3', 'desert-dawn-1'],
];
export const duneSea = awayTo((turn) => among(turn, dunes));

/** How light and how pink the fallen petals are at each hour. */
const fallen: Readonly<Record<Hour, Color>> = {
  dawn: [0.95, 0.5, 0.54],
  day: [0.95, 0.7, 0.78],
  dusk: [0.95, 0.47, 0.48],
  night: [0.26, 0.16, 0.34],
};
/** So much lower than eyes the land ends: blossoms tell the place. */
const lower = 0.22;

/** Petals lie on the ground in drifts: out of focus, earth with shadows on it was mud. */
const carpet = (hour: Hour, isEvening: boolean): Layer => ({
  draw: async ({ width, height }, people) => {
    const petals = new Picture(width, height);
    const horizon = Math.floor((people ? horizonOf(people) + lower : 0.5) * height);
    const colour = scale(fallen[hour], isEvening && hour !== 'night' ? 0.4 : 1);
    for (let y = horizon, at = horizon * width * 4; y < height; y++) {
      const far = (0.05 * height) / (y - horizon + 0.05 * height);
      const most = 0.5 * smooth(0, 0.12 * height, y - horizon);
      for (let x = 0; x < width; x++, at += 4) {
        const share = most * (0.75 + 0.6 * noise((x / width - 0.5) * 22 * far, 40 * far));
        for (let part = 0; part < 3; part++) petals.data[at + part] = (colour[part] as number) * share;
        petals.data[at + 3] = share;
      }
    }
    return petals;
  },
});

export const petalSeason = awayTo((turn) => {
  const flight: Flight = {
    seed: seedOf(turn, 12),
    count: 26,
    colors: ['#ffe3ea', '#ffd0dc', '#f9b9cb'],
    size: 0.026,
    shape: 'petal',
  };
  const hour = at<Hour>(turn, ['day', 'dusk', 'dawn', 'night'], ['night', 'dusk', 'dawn', 'day']);
  return {
    ...inView(`petals-${hour}-1`),
    rise: -lower,
    exposure: hour === 'night' ? 1 : exposed(turn),
    behind: [carpet(hour, turn.isFlashed || turn.isDim)],
    front: [lightBeside([0.07, 0.04, 0.035]), inTheAir(flight)],
  };
});

/** Lavender only in the mist, and poppies far away: out of focus, both would glare. */
const blossoms: Row<Views> = [
  ['flowers-dawn-2', 'flowers-dusk-3'],
  ['flowers-day-5', 'flowers-day-1'],
  ['flowers-dawn-3', 'flowers-dawn-1'],
  ['flowers-dawn-1', 'flowers-day-4'],
];
/** No flash is needed at noon. */
const lateBlossoms: Row<Views> = [
  ['flowers-dawn-2', 'flowers-dawn-3'],
  ['flowers-dusk-3', 'flowers-dawn-1'],
  ['flowers-dawn-3', 'flowers-dawn-2'],
  ['flowers-dawn-1', 'flowers-dusk-3'],
];
export const wildflower = awayTo((turn) => ({ ...among(turn, blossoms, lateBlossoms), rise: 0.2 }));
