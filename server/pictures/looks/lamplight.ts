import { type Color, clamp, color, gradient, scale } from '../../art/kit/color.ts';
import { defocus, lights } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { clouds } from '../../art/kit/random.ts';
import { type ReliefLight, relief } from '../../art/kit/relief.ts';
import { fire } from '../../art/scenes/fire.ts';
import { lake } from '../../art/scenes/places.ts';
import { drifting, forest } from '../../art/scenes/things.ts';
import type { People } from '../places/frame.ts';
import { at, awayTo, somebodyAt } from '../places/in-place.ts';
import type { Layer } from '../places/set-before.ts';
import type { Recipe } from '../recipe.ts';
import { burning, candlesAcross, clearOf } from './candles.ts';
import { needCompany } from './company.ts';

/** An evening sky from the top down, with strings of lamps. */
export async function fairyLights(size: Size, sky: readonly string[], seed: number): Promise<Picture> {
  const { width, height } = size;
  const stops = sky.map((hex, index) => [index / (sky.length - 1), color(hex)] as const);
  const scene = Picture.paint(size, (x, y) => {
    const haze = clouds((x / width) * 3.7, (y / height) * 5.6, seed, 4);
    return scale(gradient(stops, y / height + 0.16 * (haze - 0.5)), 0.55 + 0.3 * haze);
  });
  const warm = [color('#ffd27a'), color('#ff9a5a', 0.9), color('#ffe9b8')];
  scene.add(lights(size, 12 + seed, 70, warm, 0.035, [0, 0.5]), 0.9);
  return scene.add(await lampStrings(size, seed), 2.4);
}

async function lampStrings(size: Size, seed: number): Promise<Picture> {
  const strings = [40 + 30 * (seed % 3), 150 + 40 * (seed % 2)].flatMap((top, row) =>
    Array.from({ length: 15 }, (_, bulb) => {
      const y = top + 70 * Math.sin((bulb / 14) * Math.PI) + row * 12;
      return `<circle cx="${bulb * 70 - 10}" cy="${y}" r="9" fill="#fff2c4"/>`;
    }),
  );
  return defocus(await Picture.fromSvg(strings.join(''), size, '0 0 960 960'), size.width * 0.005);
}

const evenings: readonly [string[], string[], string[], string[]] = [
  ['#1a1440', '#4a2470', '#c04a6a', '#f08a4a'],
  ['#0c1c3a', '#1f4a6a', '#4a8a8a', '#e0b070'],
  ['#241038', '#6a1f5a', '#d0405a', '#ffb05a'],
  ['#101430', '#2c2a6a', '#7a4aa0', '#e88ab0'],
];

const party = awayTo((turn) => {
  const seed = 3 + turn.turn + 4 * turn.round;
  const confetti: Layer = {
    draw: (size) =>
      drifting(size, {
        seed,
        count: 60,
        colors: ['#ffd24a', '#ff5a8a', '#4ad0e0', '#ffffff'],
        size: 0.022,
        shape: 'leaf',
      }),
  };
  return {
    name: `friends-${seed}`,
    paint: (size) => fairyLights(size, at(turn, evenings), seed),
    soft: 0.003,
    light: {
      key: [1.08, 0.86, 0.68],
      from: [-0.5, -0.5, 0.65],
      around: [0.4, 0.32, 0.42],
      rim: [1.9, 1.1, 0.65],
    },
    wrap: 0.3,
    front: turn.turn % 2 ? [confetti] : [],
    home: { behind: [{ draw: (size) => lampStrings(size, seed), isLight: true }] },
    finish: { bloom: 0.5, vignette: 0.3 },
  };
});
export const bestFriends: Recipe = async (brief) => {
  await needCompany(brief.photo, 'Choose a photo with friends in it.');
  return party(brief);
};

/** The largest place on the ground where nobody is: its middle, its foot and its height, in pixels. */
function hearthFor({ mask, photo: { width, height } }: People): { x: number; foot: number; tall: number } | undefined {
  const foot = 0.97 * height;
  for (let tall = 0.34 * height; tall > 0.21 * height; tall -= 0.03 * height)
    for (const x of [0.14, 0.86, 0.2, 0.8, 0.5]) {
      let covered = 0;
      for (let v = Math.round(foot - tall); v < height; v += 4)
        for (let u = x * width - tall * 0.42; u < x * width + tall * 0.42; u += 4)
          covered = Math.max(covered, mask[v * width + clamp(Math.round(u), 0, width - 1)] as number);
      if (covered < 0.1) return { x: x * width, foot, tall };
    }
  return undefined;
}

/** It burns where nobody is. Behind somebody's hair or sleeve it would look as if they burnt: then only its light is seen. */
const fireplace: Layer = {
  isLight: true,
  async draw(size, people) {
    const hearth = people
      ? hearthFor(people)
      : { x: size.width * 0.8, foot: size.height * 0.97, tall: size.height * 0.3 };
    if (!hearth) return new Picture(size.width, size.height);
    const { x: middle, foot, tall } = hearth;
    return Picture.paint(size, (x, y) => fire((0.36 * (x - middle)) / tall, (0.36 * (foot - y)) / tall + 0.02));
  },
};
const logs: Layer = {
  async draw(size, people) {
    const hearth = people ? hearthFor(people) : undefined;
    if (!hearth) return new Picture(size.width, size.height);
    const { x, foot, tall } = hearth;
    const drawn = [-16, 14, -4].map(
      (turn, at) =>
        `<rect x="-34" y="${-9 + at * 3}" width="68" height="11" rx="5" transform="rotate(${turn})" fill="#6a3a1c"/>`,
    );
    const place = `translate(${x} ${foot - tall * 0.03}) scale(${tall / 110})`;
    return relief(`<g transform="${place}">${drawn.join('')}</g>`, size, ember, { depth: 1 });
  },
};
const ember: ReliefLight = { key: [1.6, 0.8, 0.3], from: [0, -0.7, 0.6], ambient: [0.2, 0.12, 0.1] };
/** Its light lies on them too. */
const glow = (across: number): Layer => ({
  isLight: true,
  isEverywhere: true,
  async draw(size, people, isMirrored) {
    const middle = (people && hearthFor(people)?.x) ?? size.width * (isMirrored ? 1 - across : across);
    return Picture.paint(size, (x, y) => {
      const far = Math.hypot(x - middle, size.height * 0.96 - y) / size.height;
      return scale([1.2, 0.48, 0.14], Math.exp(-far / 0.22) * 0.5);
    });
  },
});
const tent = (x: number) =>
  `<g transform="translate(${x} 0)"><path d="M0 500L-120 690H130Z" fill="#e07b34"/><path d="M0 500L-30 690H36Z" fill="#ffd28a"/></g>`;

export const campfire = somebodyAt((turn) => {
  const seed = 2 + turn.turn + 4 * turn.round;
  const sparks: Layer = {
    isLight: true,
    draw: (size) => drifting(size, { seed, count: 60, colors: ['#ffb04a', '#ff7a2a'], size: 0.01, shape: 'spark' }),
  };
  const across = at(turn, [0.12, 0.9, 0.85, 0.15]);
  return {
    name: `camp-${seed}`,
    paint: async (size) => {
      const place = lake(size, {
        seed,
        horizon: at(turn, [0.6, 0.54, 0.64, 0.58]),
        sun: { across: at(turn, [0.3, -0.22, 0.16, 0.28]), up: at(turn, [0.42, 0.48, 0.3, 0.5]), size: 0.035 },
      });
      const wood = {
        seed: 12 + seed,
        foot: 0.72,
        tall: at(turn, [0.4, 0.3, 0.5, 0.36]),
        count: 18,
        color: '#0b1426',
      };
      place.over(await Picture.fromSvg(forest(size, wood), size));
      return turn.turn % 2
        ? place.over(await Picture.fromSvg(tent(turn.turn === 1 ? 700 : 200), size, '0 0 960 960'))
        : place;
    },
    light: {
      key: [1.5, 0.82, 0.42],
      from: [across > 0.5 ? 0.5 : -0.5, 0.4, 0.55],
      around: [0.2, 0.2, 0.3],
      rim: [0.5, 0.65, 1.2],
      level: 0.88,
    },
    behind: [logs, fireplace],
    aside: 0.2,
    // No fire burns in a room or a street.
    home: { behind: [] },
    front: [glow(across), sparks],
    finish: { bloom: 0.55, exposure: 1.1 },
  };
});

async function darkRoom(size: Size, tints: readonly Color[], seed: number): Promise<Picture> {
  const { width, height } = size;
  const dark = Picture.paint(size, (x, y) => {
    const [u, v] = [x / width, y / height];
    return scale(color('#3a1a12'), 0.2 + 0.5 * clouds(u * 3, v * 5, seed, 4) * v);
  });
  return dark.add(lights(size, 19 + seed, 46, tints, 0.055, [0.02, 0.62]), 0.85);
}
const amber = [color('#ffb45a'), color('#ff8a3a', 0.9), color('#ffdc9a', 0.8)];
const ruby = [color('#ff8a5a'), color('#e04a4a', 0.9), color('#ffc88a', 0.8)];

export const candlelight = awayTo((turn) => {
  const seed = turn.turn + 4 * turn.round;
  // As many as somebody's years stand in a row, a few at the sides only.
  const candles = turn.age
    ? candlesAcross(turn.age, seed)
    : candlesAcross(at(turn, [7, 4, 7, 6]), seed).filter(({ x }) => Math.abs(x - 0.5) > 0.25);
  return {
    name: `candles-${seed}`,
    paint: (size) => darkRoom(size, turn.turn % 2 ? ruby : amber, 2 + seed),
    soft: 0.004,
    light: {
      key: [1.3, 0.84, 0.52],
      from: [0.45, 0.35, 0.75],
      fill: [0.4, 0.22, 0.12],
      around: [0.2, 0.13, 0.13],
      rim: [1.1, 0.6, 0.26],
      level: 0.88,
    },
    front: [{ draw: async (size, people) => burning(size, await clearOf(people, candles)), isEverywhere: true }],
    finish: { bloom: 0.6, exposure: 1.1, grain: 0.03 },
  };
});

const sheets = [
  ['#e8694a', '#2f7f8a', '#8a8f98', '#d8a24a'],
  ['#5a6a4a', '#7a4a6a', '#c8b8a4', '#34466a'],
] as const;

/** A sheet of coloured paper and a soft lamp from one side. */
export const studioLight = awayTo((turn) => {
  const row = turn.round % sheets.length;
  const sheet = color(at(turn, sheets[row] as (typeof sheets)[0]));
  return {
    name: `studio-${row}-${turn.turn}`,
    paint: ({ width, height }) =>
      Picture.paint({ width, height }, (x, y) => {
        const spot = Math.exp(-(((x / width - 0.66) / 0.55) ** 2 + ((y / height - 0.36) / 0.42) ** 2));
        return scale(sheet, 0.22 + 1.15 * spot);
      }),
    soft: 0,
    light: { key: [1.16, 1.08, 1], from: [-0.6, -0.5, 0.62], around: [0.36, 0.36, 0.4], rim: scale(sheet, 2) },
    finish: { bloom: 0.15, vignette: 0.3 },
    home: 'print',
  };
});
