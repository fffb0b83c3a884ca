import { type Color, color, plus, scale, smooth } from '../../art/kit/color.ts';
import { type Finish, finish } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import { fromArt, type Photo, toArt } from '../base/photo.ts';
import { afar } from '../places/afar.ts';
import { awayTo, staged } from '../places/in-place.ts';
import { setBefore } from '../places/set-before.ts';
import { inView } from '../places/views.ts';
import type { Recipe } from '../recipe.ts';

/** A street lamp shines through a blind, into smoke, and there is no colour. */
export const filmNoir = awayTo(({ turn }) => ({
  ...inView(`noir-${turn + 1}`),
  light: {
    key: [1.5, 1.5, 1.5],
    from: [0.9, -0.3, 0.3],
    around: [0.07, 0.07, 0.07],
    rim: [1.6, 1.6, 1.6],
    level: 0.75,
  },
  finish: {
    bloom: 0.3,
    exposure: 1.3,
    // More of it would leave nothing of dark faces.
    contrast: 1.12,
    saturation: 0,
    grain: 0.02,
    vignette: 0.45,
    lights: [1, 0.985, 0.95],
  },
}));

const fadedFilm: Finish = {
  bloom: 0.2,
  saturation: 0.95,
  contrast: 1.05,
  exposure: 1,
  shadows: color('#4a2e2a', 0.28),
  lights: [1, 0.94, 0.8],
  grain: 0.02,
  vignette: 0.2,
};
const leaks: [Color, Color][] = [
  [
    [0.95, 0.3, 0.07],
    [0.9, 0.55, 0.1],
  ],
  [
    [0.9, 0.5, 0.12],
    [0.8, 0.2, 0.2],
  ],
  [
    [0.85, 0.22, 0.24],
    [0.95, 0.45, 0.1],
  ],
  [
    [0.95, 0.46, 0.14],
    [0.5, 0.2, 0.5],
  ],
];

/** Paper around a print. An instant one has room to write below the picture. */
function borderOf({ width, height }: Size, turn: number) {
  const border = Math.round(Math.min(width, height) * 0.042);
  return { border, below: Math.round(turn % 2 ? border * 3.4 : border) };
}

/** What lay in a drawer: light has come into the camera at the sides, and colours have faded. */
function faded(photo: Photo, turn: number, round: number): Picture {
  const { width, height } = photo;
  const [left, right] = leaks[turn] as [Color, Color];
  const shift = round * 7 + turn * 3;
  return finish(toArt(photo), fadedFilm).map((at, x, y) => {
    const [u, v] = [x / width, y / height];
    // Slowly, or it would be a bar that hides a shoulder.
    const near = smooth(0.34, -0.04, u - 0.09 * clouds(v * 5 + shift, 2, 3, 3)) ** 2;
    const far = smooth(0.1, 0, 1 - u + 0.07 * noise(v * 7 + shift, 5));
    return plus(plus(at, scale(left, near * 0.4)), scale(right, far * 0.3));
  });
}

/** A day at the beach, and its evening. Who belongs to another place stays there. */
const summer = staged({
  takesPets: true,
  people: (people, { turn, round }) =>
    setBefore(people, afar({ place: 'beach', hour: turn > 1 ? 'dusk' : 'day' }, turn + 4 * round)),
  atHome: async ({ photo }) => photo,
  whole: async (photo) => photo,
});

/** The white border goes around the picture: laid over it, it would cut people off. */
export const summerOf77: Recipe = async (brief) => {
  const { photo, variant } = brief;
  const [turn, round] = [variant % 4, Math.floor(variant / 4)];
  const size = brief.size ?? (await photo.at());
  const { border, below } = borderOf(size, turn);
  const inner = { width: size.width - 2 * border, height: size.height - border - below };
  const picture = faded(await summer({ ...brief, size: inner }), turn, round);
  const print = Picture.paint(size, (x, y) => {
    const paper = 0.95 + 0.05 * noise(x / 3, y / 3, 2);
    return [0.8 * paper, 0.76 * paper, 0.66 * paper];
  });
  for (let y = 0; y < inner.height; y++)
    print.data.set(
      picture.data.subarray(y * inner.width * 4, (y + 1) * inner.width * 4),
      ((y + border) * size.width + border) * 4,
    );
  return fromArt(print);
};
