import { type Color, clamp, color, gradient, scale } from '../../art/kit/color.ts';
import { defocus, lights } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { clouds, seeded } from '../../art/kit/random.ts';
import { drifting } from '../../art/scenes/things.ts';
import { roomBeside, stood, whole } from '../places/beside.ts';
import { at, awayTo } from '../places/in-place.ts';
import type { Layer } from '../places/set-before.ts';
import type { Recipe } from '../recipe.ts';
import { burning } from './candles.ts';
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
    finish: { bloom: 0.5, vignette: 0.3 },
  };
});
export const bestFriends: Recipe = async (brief) => {
  await needCompany(brief.photo, 'Choose a photo with friends in it.');
  return party(brief);
};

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

/** Candles on both sides of the people, a little out of focus. Before them, they would stand on sleeves and hands. */
const candlesBeside = (seed: number): Layer => ({
  async draw(size, people) {
    if (!people) return new Picture(size.width, size.height);
    const random = seeded(seed + 1);
    const small = { width: Math.round(size.width / 2), height: Math.round(size.height / 2) };
    const candles = ([-1, 1] as const).flatMap((side) => {
      const { x, open } = roomBeside(size, people, side, 0.1);
      return [-0.075, 0, 0.07].map((off) => ({
        x: x / size.width + off + 0.02 * random(),
        y: clamp(open / size.height - 0.05, 0.58, 0.78) + 0.09 * random(),
        size: 0.62 + 0.3 * random(),
      }));
    });
    const burnt = defocus(await burning(small, candles), small.width * 0.006);
    return stood(size, burnt, whole(size), whole(small));
  },
});

export const candlelight = awayTo((turn) => {
  const seed = turn.turn + 4 * turn.round;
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
    behind: [candlesBeside(seed)],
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
  };
});
