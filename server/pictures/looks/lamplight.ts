import { color, gradient, scale } from '../../art/kit/color.ts';
import { defocus, lights } from '../../art/kit/effects.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { clouds } from '../../art/kit/random.ts';
import { drifting } from '../../art/scenes/things.ts';
import { at, awayTo } from '../places/in-place.ts';
import type { Layer } from '../places/set-before.ts';
import { inView } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';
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

/** A dark room full of candles, which light the faces as well. */
export const candlelight = awayTo((turn) => ({
  ...inView(`candles-${turn.turn + 1}`),
  light: {
    key: [1.2, 0.88, 0.6],
    from: [0.5, -0.05, 0.8],
    fill: [0.42, 0.27, 0.16],
    around: [0.27, 0.18, 0.12],
    rim: [1.6, 0.9, 0.42],
    level: 0.82,
  },
  finish: { bloom: 0.25, vignette: 0.2, grain: 0.015, saturation: 1 },
}));

/** A canvas painted by hand, a large soft lamp on one side, and a little light from behind on the other. */
export const studioLight = awayTo((turn) => ({
  ...inView(`studio-${turn.turn + 1 + 4 * (turn.round % 2)}`),
  light: {
    key: [1.06, 1.02, 0.98],
    from: [0.55, -0.45, 0.7],
    fill: [0.2, 0.2, 0.21],
    around: [0.3, 0.3, 0.31],
    rim: [0.7, 0.68, 0.66],
  },
  wrap: 0.1,
  finish: { bloom: 0.08, vignette: 0.2, grain: 0.006, saturation: 1 },
}));
