import { type Color, color, gradient, scale, smooth } from '../../art/kit/color.ts';
import { defocus, lights } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { clouds, seeded } from '../../art/kit/random.ts';
import { rain } from '../../art/scenes/air.ts';
import { paintCity } from '../../art/scenes/city.ts';
import { caustic, water } from '../../art/scenes/deep.ts';
import { fire } from '../../art/scenes/fire.ts';
import { lake, meadow, moon } from '../../art/scenes/places.ts';
import { gridSunset } from '../../art/scenes/retro.ts';
import { drifting, forest } from '../../art/scenes/things.ts';
import { awayTo } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import type { Layer, Scene } from '../places/set-before.ts';
import { burning, candlesAcross } from './candles.ts';
import { helmets, wreaths } from './worn.ts';

const streets = [
  {
    signs: ['#ff3d9a', '#3de0ff', '#ffb03d', '#8a5bff'],
    haze: '#3a2a6a',
    key: [1.1, 0.42, 0.8],
    fill: [0.16, 0.62, 0.85],
  },
  {
    signs: ['#3de0ff', '#3d7aff', '#ff3dd0', '#8affe0'],
    haze: '#12405a',
    key: [0.3, 0.8, 1.05],
    fill: [0.95, 0.3, 0.75],
  },
  {
    signs: ['#ffb03d', '#ff5a3d', '#ff3d9a', '#ffe08a'],
    haze: '#4a2440',
    key: [1.2, 0.66, 0.4],
    fill: [0.6, 0.26, 0.9],
  },
  {
    signs: ['#8a5bff', '#3dffb0', '#ff3d9a', '#3de0ff'],
    haze: '#2a2a6a',
    key: [0.72, 0.5, 1.15],
    fill: [0.2, 0.85, 0.62],
  },
] as const satisfies readonly { signs: string[]; haze: string; key: Color; fill: Color }[];

export const neonRain = awayTo(
  streets.map(
    ({ signs, haze, key, fill }, turn) =>
      (round): Scene => ({
        name: `neon-${turn}-${round}`,
        paint: (size) => {
          const sky = [
            [0, color(haze, 1)],
            [0.8, color('#080a1c')],
          ] as const;
          return paintCity(size, { seed: 3 + turn + 4 * round, signs, haze: color(haze, 0.8), sky });
        },
        soft: 0.012,
        light: {
          key,
          fill,
          from: [-0.85, -0.2, 0.5],
          around: [0.26, 0.26, 0.4],
          rim: fill.map((value) => value * 2) as unknown as Color,
          level: 0.8,
        },
        front: [{ draw: (size) => rain(size, 5 + turn) }],
        finish: { bloom: 0.6, contrast: 1.04 },
      }),
  ),
);

const neon: Light = {
  key: [1.1, 0.42, 0.86],
  from: [-0.8, -0.25, 0.5],
  fill: [0.18, 0.55, 0.95],
  around: [0.34, 0.22, 0.5],
  rim: [2.2, 0.7, 1.7],
  level: 0.85,
};
export const retroWave = awayTo(
  [0, 1, 2, 3].map(
    (turn) => (): Scene => ({
      name: `retro-${turn}`,
      paint: gridSunset,
      soft: 0.002,
      light: neon,
      wrap: 0.4,
      finish: { bloom: 0.7, saturation: 1.12 },
    }),
  ),
);

const hardSun: Light = {
  key: [1.45, 1.36, 1.22],
  from: [-0.75, -0.3, 0.5],
  around: [0.22, 0.26, 0.34],
  rim: [0.3, 0.7, 1.6],
};
export const moonwalker = awayTo(
  [0, 1, 2, 3].map(
    (turn) =>
      (round): Scene => ({
        name: `moon-${turn}-${round}`,
        paint: (size) =>
          moon(size, {
            seed: 4 + turn + 4 * round,
            horizon: 0.62,
            sun: { across: 0.22, up: 0.42, size: 0.14 },
            time: turn,
          }),
        soft: 0.002,
        light: hardSun,
        wrap: 0.08,
        front: [{ draw: helmets, isEverywhere: true }],
        finish: { bloom: 0.3 },
      }),
  ),
);

const underWater: Light = {
  key: [0.8, 1.02, 1],
  from: [0.1, -0.75, 0.6],
  around: [0.2, 0.44, 0.6],
  rim: [0.6, 1.6, 1.8],
  level: 0.85,
};
async function bubbles(size: Size, seed: number): Promise<Picture> {
  const random = seeded(seed);
  const drawn = Array.from({ length: 46 }, () => {
    const [x, y, r] = [random() * 640, random() * 960, 2 + random() ** 3 * 17];
    return `<circle cx="${x}" cy="${y}" r="${r}" fill="#bff4ff" fill-opacity=".14" stroke="#e6fdff" stroke-opacity=".75" stroke-width="${0.6 + r / 12}"/><circle cx="${x - r * 0.35}" cy="${y - r * 0.35}" r="${r * 0.2}" fill="#fff"/>`;
  });
  return Picture.fromSvg(drawn.join(''), size, '0 0 640 960');
}
/** The net of light that waves throw on people. */
const netOfLight: Layer = {
  isLight: true,
  isEverywhere: true,
  draw: async (size, people) =>
    Picture.paint(size, (x, y) => {
      const cover = people ? (people.mask[y * size.width + x] as number) : 1;
      const strength =
        cover &&
        0.2 * cover * smooth(1, 0.2, y / size.height) * caustic((x / size.width) * 640, (y / size.height) * 960);
      return [0.5 * strength, strength, strength];
    }),
};
export const deepBlue = awayTo(
  [0, 1, 2, 3].map(
    (turn) =>
      (round): Scene => ({
        name: `deep-${turn}-${round}`,
        paint: (size) =>
          Picture.paint(size, (x, y) =>
            water(x / size.width, y / size.height, turn * 3 + round, size.height / size.width),
          ),
        soft: 0.004,
        light: underWater,
        front: [netOfLight, { draw: (size) => bubbles(size, 3 + turn) }],
        finish: { bloom: 0.5, exposure: 1.1, saturation: 1.1 },
      }),
  ),
);

const party: Light = {
  key: [1.05, 0.82, 0.62],
  from: [-0.5, -0.5, 0.65],
  around: [0.38, 0.3, 0.42],
  rim: [1.9, 1.1, 0.65],
};
async function fairyLights(size: Size): Promise<Picture> {
  const scene = Picture.paint(size, (x, y) => {
    const haze = clouds((x / size.width) * 3.7, (y / size.height) * 5.6, 3, 4);
    const dusk = [
      [0, color('#1a1440')],
      [0.3, color('#4a2470')],
      [0.62, color('#c04a6a')],
      [1, color('#f08a4a')],
    ] as const;
    return scale(gradient(dusk, y / size.height + 0.16 * (haze - 0.5)), 0.55 + 0.3 * haze);
  });
  scene.add(
    lights(size, 15, 70, [color('#ffd27a', 1), color('#ff9a5a', 0.9), color('#ffe9b8', 1)], 0.035, [0, 0.5]),
    0.9,
  );
  const bulbs = [80, 190].flatMap((top, row) =>
    Array.from({ length: 15 }, (_, at) => {
      const y = top + 70 * Math.sin((at / 14) * Math.PI) + row * 12;
      return `<circle cx="${at * 70 - 10}" cy="${y}" r="9" fill="#fff2c4"/>`;
    }),
  );
  return scene.add(defocus(await Picture.fromSvg(bulbs.join(''), size, '0 0 960 960'), size.width * 0.005), 2.4);
}
export const bestFriends = awayTo(
  [0, 1, 2, 3].map(
    (turn) => (): Scene => ({
      name: `friends-${turn}`,
      paint: fairyLights,
      soft: 0.003,
      light: party,
      wrap: 0.3,
      finish: { bloom: 0.5, vignette: 0.3 },
    }),
  ),
);

const fireLight: Light = {
  key: [1.5, 0.78, 0.36],
  from: [0.5, 0.45, 0.55],
  around: [0.17, 0.18, 0.3],
  rim: [0.5, 0.65, 1.2],
  level: 0.8,
};
const flames: Layer = {
  isLight: true,
  draw: async (size) =>
    Picture.paint(size, (x, y) => {
      const [u, v] = [(x - size.width * 0.5) / size.height, 1.06 - y / size.height];
      const glow = Math.exp(-Math.hypot(u, v - 0.1) / 0.22) * 0.5;
      const [red, green, blue] = fire(u, v);
      return [red + 1.2 * glow, green + 0.48 * glow, blue + 0.14 * glow];
    }),
};
const sparks: Layer = {
  isLight: true,
  draw: (size) => drifting(size, { seed: 3, count: 60, colors: ['#ffb04a', '#ff7a2a'], size: 0.01, shape: 'spark' }),
};
export const campfire = awayTo(
  [0, 1, 2, 3].map(
    (turn) =>
      (round): Scene => ({
        name: `camp-${turn}-${round}`,
        paint: async (size) => {
          const place = lake(size, { seed: 2 + turn, horizon: 0.6, sun: { across: 0.3, up: 0.42, size: 0.035 } });
          const firs = forest(size, { seed: 12 + turn, foot: 0.72, tall: 0.4, count: 18, color: '#0b1426' });
          return place.over(await Picture.fromSvg(firs, size));
        },
        light: fireLight,
        front: [flames, sparks],
        finish: { bloom: 0.55, exposure: 1.1 },
      }),
  ),
);

const candleLight: Light = {
  key: [1.3, 0.8, 0.46],
  from: [0.45, 0.35, 0.75],
  fill: [0.4, 0.2, 0.1],
  around: [0.16, 0.1, 0.11],
  rim: [1.1, 0.6, 0.26],
  level: 0.8,
};
async function darkRoom(size: Size): Promise<Picture> {
  const dark = Picture.paint(size, (x, y) =>
    scale(color('#3a1a12'), 0.2 + 0.5 * clouds((x / size.width) * 3, (y / size.height) * 5, 2, 4) * (y / size.height)),
  );
  return dark.add(
    lights(size, 21, 46, [color('#ffb45a', 1), color('#ff8a3a', 0.9), color('#ffdc9a', 0.8)], 0.055, [0.02, 0.62]),
    0.85,
  );
}
export const candlelight = awayTo(
  [5, 3, 7, 4].map(
    (count, turn) =>
      (round): Scene => ({
        name: 'candle-room',
        paint: darkRoom,
        soft: 0.004,
        light: candleLight,
        front: [{ draw: (size) => burning(size, candlesAcross(count, turn + 4 * round)) }],
        finish: { bloom: 0.6, exposure: 1.1, grain: 0.03 },
      }),
  ),
);

const sheets = ['#e8694a', '#2f7f8a', '#8a8f98', '#d8a24a'];
export const studioLight = awayTo(
  sheets.map(
    (sheet, turn) => (): Scene => ({
      name: `studio-${turn}`,
      paint: (size) =>
        Picture.paint(size, (x, y) => {
          const spot = Math.exp(-(((x / size.width - 0.66) / 0.55) ** 2 + ((y / size.height - 0.36) / 0.42) ** 2));
          return scale(color(sheet), 0.22 + 1.15 * spot);
        }),
      soft: 0,
      light: { key: [1.16, 1.08, 1], from: [-0.6, -0.5, 0.62], around: [0.36, 0.36, 0.4], rim: scale(color(sheet), 2) },
      finish: { bloom: 0.15, vignette: 0.3 },
    }),
  ),
);

const summer: Light = {
  key: [1.12, 0.9, 0.66],
  from: [-0.65, -0.5, 0.55],
  around: [0.48, 0.44, 0.42],
  rim: [2, 1.4, 0.8],
};
export const wildflower = awayTo(
  [0, 1, 2, 3].map(
    (turn) =>
      (round): Scene => ({
        name: `flowers-${turn}-${round}`,
        paint: (size) => {
          const back = meadow(size, { horizon: 0.42, sun: { across: -0.24, up: 0.24, size: 0.04 }, seed: 6 + turn });
          return back.add(
            lights(
              size,
              7 + turn,
              90,
              [color('#ff9ac0', 0.7), color('#fff2b0', 0.8), color('#9ab8ff', 0.6)],
              0.05,
              [0.45, 1],
            ),
            0.8,
          );
        },
        soft: 0.014,
        light: summer,
        wrap: 0.45,
        front: [{ draw: (size, people) => wreaths(size, people, 17 + turn + 4 * round), isEverywhere: true }],
        finish: { bloom: 0.45 },
      }),
  ),
);
