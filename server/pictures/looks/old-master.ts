import { blur } from '../../art/kit/blur.ts';
import { type Color, color, mix, scale, smooth, times } from '../../art/kit/color.ts';
import { embed } from '../../art/kit/effects.ts';
import { finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import { fromArt, type Photo, toArt } from '../base/photo.ts';
import { backdrop } from '../places/backdrop.ts';
import { type Light, relit } from '../places/light.ts';
import { gilded } from '../techniques/frame.ts';
import { oil } from '../techniques/oil.ts';
import { byHand, type Work } from './by-hand.ts';

type Wall = (size: Size, round: number) => Picture;

const dark =
  (low: string, high: string): Wall =>
  (size, round) => {
    const [a, b] = [color(low), color(high)];
    const { width: w, height: h } = size;
    const unit = Math.sqrt(w * h) / 1000;
    return Picture.paint(size, (x, y) => {
      const cloud = clouds(x / unit / 190, y / unit / 240, 4 + round * 3, 4);
      const spot = Math.exp(-(((x / w - 0.28) / 0.5) ** 2 + ((y / h - 0.36) / 0.45) ** 2));
      return scale(mix(a, b, cloud * 0.75), 0.3 + 1.1 * spot);
    });
  };

/** Heavy folds of velvet. */
const curtain =
  (deep: string, bright: string): Wall =>
  (size, round) => {
    const [a, b] = [color(deep), color(bright)];
    const { width: w, height: h } = size;
    return Picture.paint(size, (x, y) => {
      const [u, v] = [x / w, y / h];
      const sway = u * 7.5 + 0.5 * Math.sin(v * 3 + u * 4 + round) + 1.2 * (noise(u * 3, v * 1.4, 3 + round) - 0.5);
      const fold = (0.5 + 0.5 * Math.sin(sway * 2 * Math.PI)) ** 1.6;
      const spot = 0.35 + 0.9 * Math.exp(-(((u - 0.25) / 0.55) ** 2 + ((v - 0.35) / 0.5) ** 2));
      return scale(mix(a, b, fold), spot);
    });
  };

/** A wide valley in the haze, as behind old portraits: blue far away, brown near. */
const valley: Wall = (size, round) => {
  const { width: w, height: h } = size;
  const [sky, low, far, near] = ['#7f8f86', '#ecd9a0', '#6f8a86', '#3f3218'].map((hex) => color(hex)) as [
    Color,
    Color,
    Color,
    Color,
  ];
  const seed = 7 * round;
  const picture = Picture.paint(size, (x, y) => {
    const [u, v] = [(x / w) * 1.6, y / h];
    let found = scale(mix(sky, low, smooth(0.05, 0.45, v)), 0.85 + 0.35 * clouds(u * 2, v * 6, seed, 4));
    for (let row = 0; row < 8; row++) {
      const share = row / 7;
      const ridge =
        0.36 +
        0.5 * share ** 1.4 -
        (0.16 - 0.06 * share) * clouds(u * (1.6 + row * 0.8) + row * 9, row * 7 + seed, row, 4);
      const land = smooth(ridge - 0.012, ridge + 0.02, v);
      if (land === 0) continue;
      const trees = 0.62 + 0.75 * clouds(u * (9 + row * 3), v * 22, row + seed, 4);
      found = mix(found, scale(mix(mix(far, low, 0.5 * (1 - share)), near, share ** 0.7), trees), land);
    }
    return scale(found, 0.8);
  });
  return blur(picture, w / 260);
};

const window: Light = { key: [1.45, 1.1, 0.7], from: [-0.74, -0.42, 0.56], around: [0.3, 0.23, 0.155], level: 0.9 };
const soft: Light = { key: [1.15, 0.98, 0.72], from: [-0.5, -0.6, 0.6], around: [0.4, 0.36, 0.27], level: 0.88 };

/** Old varnish: how it colours lights and shades, and how it lets a landscape shine. */
interface Varnish {
  lights: Color;
  shadows: string;
  day: Color;
}

interface Portrait extends Varnish {
  wall: Wall;
  light: Light;
}
const portraits: Portrait[] = [
  {
    wall: dark('#1c110a', '#7a5a30'),
    light: window,
    lights: [1, 0.9, 0.66],
    shadows: '#1c0f06',
    day: [1.08, 0.86, 0.5],
  },
  { wall: valley, light: soft, lights: [0.98, 0.98, 0.84], shadows: '#0f1612', day: [0.62, 0.72, 0.8] },
  {
    wall: curtain('#2a0508', '#8c1f1c'),
    light: window,
    lights: [1, 0.84, 0.64],
    shadows: '#2c0c08',
    day: [1.1, 0.72, 0.56],
  },
  {
    wall: dark('#10140f', '#5a6a48'),
    light: window,
    lights: [0.86, 0.89, 0.8],
    shadows: '#0a1018',
    day: [0.95, 0.95, 0.84],
  },
];

async function made({ people, isAway, finer, coarse, turn, round }: Work): Promise<Photo> {
  const { wall, light, lights, shadows, day } = portraits[turn] as Portrait;
  const behind = { name: `wall-${turn}-${round}`, paint: (size: Size) => wall(size, round), soft: 0.002 };
  const lit = isAway
    ? embed(await backdrop(behind, people.photo), relit(people, light), 0.1)
    : toArt(people.photo).map((at) => times(at, day));
  const aged = finish(lit, {
    ...{ bloom: 0.06, grain: 0, vignette: 0.7, saturation: 0.92, contrast: 1.04 },
    ...{ exposure: isAway ? 1.1 : 0.95, lights, shadows: color(shadows, 0.8) },
  });
  const painted = await oil({ ...people, photo: await fromArt(aged) }, { finer, coarse, cracks: 0.34 });
  return turn === 3 ? gilded(painted) : painted;
}

export const oldMaster = byHand(({ people, finer, coarse }) => oil(people, { finer, coarse }), made);
