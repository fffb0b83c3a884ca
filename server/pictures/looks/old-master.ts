import { type Color, clamp, color, smooth } from '../../art/kit/color.ts';
import { type Finish, finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { clouds } from '../../art/kit/random.ts';
import { fromArt, type Mask, type Photo, toArt } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import type { Light } from '../places/light.ts';
import { type Layer, setBefore } from '../places/set-before.ts';
import { inView } from '../places/views.ts';
import { gilded } from '../techniques/frame.ts';
import { oil } from '../techniques/oil.ts';
import { lightIn } from '../techniques/own-tone.ts';
import { richnessOf } from '../techniques/pop.ts';
import { slowly } from '../techniques/slowly.ts';
import { headsOf, partsIn } from '../techniques/study.ts';
import { byHand, type Work } from './by-hand.ts';

/** Where somebody sits for a portrait: before a dark canvas, or before an evening's landscape. */
interface Sitting {
  views: readonly [string, string];
  /** How bright it is behind them, or the colour of their canvas. */
  behind: number | Color;
  light: Light;
}

/** A high window in a dark room, and the last sun. */
const window: Light = { key: [1.3, 1.12, 0.88], from: [-0.8, -0.42, 0.45], around: [0.22, 0.19, 0.16], level: 0.86 };
const evening: Light = { key: [1.26, 1.06, 0.82], from: [-0.7, -0.5, 0.5], around: [0.3, 0.27, 0.25], level: 0.87 };

const sittings: readonly Sitting[] = [
  { views: ['studio-1', 'studio-8'], behind: [0.125, 0.1, 0.05], light: window },
  { views: ['forest-dusk-1', 'lake-dawn-1'], behind: 0.6, light: evening },
  { views: ['studio-4', 'studio-5'], behind: [0.16, 0.062, 0.034], light: window },
  { views: ['meadow-dusk-2', 'mountains-dawn-1'], behind: 0.6, light: evening },
];

/** Old varnish, a little warm. */
const varnish: Finish = {
  bloom: 0,
  grain: 0,
  vignette: 0.32,
  saturation: 0.98,
  contrast: 1.03,
  exposure: 0.98,
  lights: [1, 0.965, 0.88],
  shadows: color('#1c120a', 0.6),
};

/** Thicker paint looks like fur. */
const thick = 0.4;

/** How near a place is to somebody's head, from 0 to 1. */
function nearHeads({ width, height }: Size, people: People | undefined, reach: number): Mask {
  const heads = people ? headsOf(people) : [];
  return slowly(width, height, (x, y) => {
    let nearest = Number.POSITIVE_INFINITY;
    for (const { left, right, top, bottom } of heads)
      nearest = Math.min(nearest, Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) / (bottom - top));
    return Math.exp(-((nearest / reach) ** 2));
  });
}

/** What is behind people has become dark and brown with age, but for the light that painters leave around heads. */
const age = (level: number): Layer => ({
  draw: async (size, people) => {
    const brown = Picture.paint(size, () => [0.05, 0.036, 0.02]);
    return brown.mask(nearHeads(size, people, 1.9).map((near) => 1 - Math.min(1, level * (0.85 + 0.9 * near))));
  },
});

/** A canvas in one warm colour, rubbed thin around heads. */
const canvas = ([red, green, blue]: Color): Layer => ({
  draw: async (size, people) => {
    const near = nearHeads(size, people, 2.3);
    const unit = Math.sqrt(size.width * size.height) / 1000;
    const rubbed = slowly(size.width, size.height, (x, y) => clouds(x / unit / 190, y / unit / 190, 4, 4));
    return Picture.paint(size, (x, y) => {
      const at = Math.floor(y) * size.width + Math.floor(x);
      const light = (0.16 + 0.95 * (near[at] as number)) * (0.55 + 0.9 * (rubbed[at] as number));
      return [red * light, green * light, blue * light];
    });
  },
});

/** Faces are the brightest of such a picture: as light as in the photo or a little more, while hands and clothes stay in the dusk. */
function withLitFaces(lit: Photo, people: People): Photo {
  const near = nearHeads(lit, people, 1.15);
  const [now, own] = [lit, people.photo].map((photo) =>
    people.faces.map((face) => clamp(lightIn(photo, face), 0.05, 0.9)),
  ) as [number[], number[]];
  const wanted = now.map((light, at) => clamp(Math.min(0.76, (own[at] as number) * 1.05) / light, 1, 1.6));
  if (!wanted.length) return lit;
  const more = wanted.reduce((sum, one) => sum + one, 0) / wanted.length - 1;
  const data = lit.data.slice();
  for (let at = 0; at < near.length; at++) {
    const much = (people.mask[at] as number) * (0.25 + 0.75 * (near[at] as number)) * more;
    if (much < 0.01) continue;
    // White stays white.
    const gain = (1 + much) / (1 + much * (lightness(lit.data, at * 3) / 255) ** 3);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * gain;
  }
  return { ...lit, data };
}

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
  const { views, behind, light } = sittings[turn] as Sitting;
  const scene = {
    ...inView(views[round % 2] as string),
    light,
    behind: [typeof behind === 'number' ? age(behind) : canvas(behind)],
    wrap: 0,
    finish: varnish,
  };
  const lit = isAway
    ? withLitFaces(await dressed(await setBefore(people, scene), people), people)
    : await fromArt(finish(toArt(people.photo), varnish));
  const painted = await oil({ ...people, photo: lit }, { finer, coarse, thick });
  return turn === 2 ? gilded(painted, 0.86) : painted;
}

export const oldMaster = byHand(({ people, finer, coarse }) => oil(people, { finer, coarse, thick }), made, {
  isInked: true,
});
