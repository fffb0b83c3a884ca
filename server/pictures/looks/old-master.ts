import { clamp, color, smooth } from '../../art/kit/color.ts';
import { type Finish, finish } from '../../art/kit/finish.ts';
import { Picture } from '../../art/kit/picture.ts';
import { fromArt, type Photo, toArt } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import type { Light } from '../places/light.ts';
import { type Layer, setBefore } from '../places/set-before.ts';
import { inView } from '../places/views.ts';
import { gilded } from '../techniques/frame.ts';
import { oil } from '../techniques/oil.ts';
import { richnessOf } from '../techniques/pop.ts';
import { partsIn } from '../techniques/study.ts';
import { byHand, type Work } from './by-hand.ts';

/** Where somebody sits for a portrait: before a dark canvas, or before an evening's landscape. */
interface Sitting {
  views: readonly [string, string];
  /** How bright it is behind them. */
  level: number;
  light: Light;
}

/** A high window in a dark room, and the last sun. */
const window: Light = { key: [1.3, 1.12, 0.88], from: [-0.8, -0.42, 0.45], around: [0.22, 0.19, 0.16], level: 0.86 };
const evening: Light = { key: [1.26, 1.06, 0.82], from: [-0.7, -0.5, 0.5], around: [0.3, 0.27, 0.25], level: 0.87 };

const sittings: readonly Sitting[] = [
  { views: ['studio-1', 'studio-8'], level: 0.3, light: window },
  { views: ['forest-dusk-1', 'lake-dawn-1'], level: 0.42, light: evening },
  { views: ['studio-4', 'studio-5'], level: 0.42, light: window },
  { views: ['meadow-dusk-2', 'mountains-dawn-1'], level: 0.5, light: evening },
];

/** Old varnish, a little warm. */
const varnish: Finish = {
  bloom: 0,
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

/** In an old picture's light, brown cloth would have the colour of skin: it stays as rich as it was. */
async function dressed(lit: Photo, people: People): Promise<Photo> {
  const { photo } = people;
  const { clothes } = await partsIn(people, people);
  const [wanted, left] = [richnessOf(photo), richnessOf(lit)];
  const data = lit.data.slice();
  for (let at = 0; at < clothes.length; at++) {
    const cover = clothes[at] as number;
    if (cover < 0.05) continue;
    const own = wanted[at] as number;
    const more =
      1 + cover * smooth(0.45, 0.6, own) * (clamp((1.2 * own) / Math.max(0.1, left[at] as number), 1, 1.8) - 1);
    const most = Math.max(data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = most - (most - (data[part] as number)) * more;
  }
  return { ...lit, data };
}

async function made({ people, isAway, finer, coarse, turn, round }: Work): Promise<Photo> {
  const { views, level, light } = sittings[turn] as Sitting;
  const scene = { ...inView(views[round % 2] as string), light, behind: [age(level)], wrap: 0, finish: varnish };
  const lit = isAway
    ? await dressed(await setBefore(people, scene), people)
    : await fromArt(finish(toArt(people.photo), varnish));
  const painted = await oil({ ...people, photo: lit }, { finer, coarse, thick });
  return turn === 2 ? gilded(painted, 0.86) : painted;
}

export const oldMaster = byHand(({ people, finer, coarse }) => oil(people, { finer, coarse, thick }), made, {
  isInked: true,
});
