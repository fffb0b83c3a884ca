import { color } from '../../art/kit/color.ts';
import { type Finish, finish } from '../../art/kit/finish.ts';
import { Picture } from '../../art/kit/picture.ts';
import { fromArt, type Photo, toArt } from '../base/photo.ts';
import type { Light } from '../places/light.ts';
import { type Layer, setBefore } from '../places/set-before.ts';
import { inView } from '../places/views.ts';
import { gilded } from '../techniques/frame.ts';
import { oil } from '../techniques/oil.ts';
import { byHand, type Work } from './by-hand.ts';

/** Where somebody sits for a portrait: before a dark canvas, or before an evening's landscape. */
interface Sitting {
  views: readonly [string, string];
  /** How bright it is behind them. */
  level: number;
  light: Light;
}

/** A high window in a dark room, and the last sun. */
const window: Light = { key: [1.25, 1.12, 0.94], from: [-0.62, -0.42, 0.62], around: [0.34, 0.3, 0.27], level: 0.96 };
const evening: Light = { key: [1.2, 1.06, 0.88], from: [-0.5, -0.5, 0.65], around: [0.42, 0.39, 0.38], level: 0.95 };

const sittings: readonly Sitting[] = [
  { views: ['studio-1', 'studio-8'], level: 0.3, light: window },
  { views: ['forest-dusk-1', 'lake-dawn-1'], level: 0.42, light: evening },
  { views: ['studio-4', 'studio-5'], level: 0.42, light: window },
  { views: ['meadow-dusk-2', 'mountains-dawn-1'], level: 0.5, light: evening },
];

/** Old varnish, a little warm. */
const varnish: Finish = {
  bloom: 0.06,
  grain: 0,
  vignette: 0.5,
  saturation: 0.98,
  contrast: 1.03,
  exposure: 0.98,
  lights: [1, 0.965, 0.88],
  shadows: color('#1c120a', 0.6),
};

/** Thicker paint looks like fur. */
const thick = 0.4;

/** What is behind people has become dark and brown with age. */
const age = (level: number): Layer => ({
  draw: async (size) => {
    const brown = Picture.paint(size, () => [0.05, 0.036, 0.02]);
    return brown.mask(new Float32Array(size.width * size.height).fill(1 - level));
  },
});

async function made({ people, isAway, finer, coarse, turn, round }: Work): Promise<Photo> {
  const { views, level, light } = sittings[turn] as Sitting;
  const scene = { ...inView(views[round % 2] as string), light, behind: [age(level)], finish: varnish };
  const lit = isAway ? await setBefore(people, scene) : await fromArt(finish(toArt(people.photo), varnish));
  const painted = await oil({ ...people, photo: lit }, { finer, coarse, thick });
  return turn === 2 ? gilded(painted, 0.86) : painted;
}

export const oldMaster = byHand(({ people, finer, coarse }) => oil(people, { finer, coarse, thick }), made, {
  isInked: true,
});
