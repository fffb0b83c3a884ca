import { type Color, color, mix, plus, scale, smooth } from '../../art/kit/color.ts';
import { lightness } from '../../art/kit/effects.ts';
import { type Finish, finish } from '../../art/kit/finish.ts';
import type { Picture } from '../../art/kit/picture.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import { rain } from '../../art/scenes/air.ts';
import { fromArt, type Mask, type Photo, toArt } from '../base/photo.ts';
import { afar } from '../places/afar.ts';
import type { People } from '../places/frame.ts';
import { staged, type Turn } from '../places/in-place.ts';
import type { Light } from '../places/light.ts';
import { setBefore } from '../places/set-before.ts';
import { skyOf } from '../places/sky.ts';
import { inView } from '../places/views.ts';

/** How much of a lamp's light there is at a place, in shares of the picture. */
type Pool = (u: number, v: number) => number;
const lamp: Light = { key: [1.3, 1.3, 1.3], from: [0.75, -0.35, 0.55], around: [0.2, 0.2, 0.2], rim: [1.2, 1.2, 1.2] };
const noirFilm: Finish = {
  bloom: 0.5,
  exposure: 1.1,
  contrast: 1.1,
  saturation: 0,
  grain: 0.03,
  vignette: 0.35,
  lights: [1, 0.985, 0.95],
};

/** What smoke there is in the room, where the light falls on it: not before people, whom it would make pale. */
const smoke = (picture: Picture, shine: Pool, round: number, people: Mask) =>
  picture.map((at, x, y) => {
    const [u, v] = [x / picture.width, y / picture.height];
    const thick = 0.08 * (1 - 0.8 * (people[y * picture.width + x] as number));
    const haze = thick * smooth(0.45, 0.8, clouds(u * 5 + round, v * 4.5, 9, 5)) * (0.3 + shine(u, v));
    const grey = lightness(at) + haze;
    return [grey, grey, grey];
  });

/** A photo as it is, in the light of one lamp. Through a real room or a street, stripes would run over everything. */
async function byLamp(photo: Photo, { turn, round }: Turn, people?: People): Promise<Photo> {
  const sky = await skyOf(photo);
  const pool: Pool = (u, v) => smooth(0.95, 0.1, Math.hypot(u - (turn % 2 ? 0.7 : 0.3), (v - 0.35) * 0.9));
  const picture = toArt(photo).map((at, x, y) => {
    const place = y * photo.width + x;
    const dark = sky ? 0.75 * (sky[place] as number) : 0;
    const lit = pool(x / photo.width, y / photo.height);
    return scale(at, (0.4 + 0.65 * Math.max(lit, 0.85 * (people?.mask[place] ?? 0))) * (1 - dark));
  });
  // Outside it rains, but on nobody: who turns away is in no outline.
  if (sky) picture.over((await rain(photo, 3 + turn + 4 * round)).mask(sky));
  return fromArt(finish(people ? smoke(picture, pool, 3 * turn + round, people.mask) : picture, noirFilm));
}

/** A street lamp shines through a blind, into smoke, and there is no colour. */
export const filmNoir = staged({
  people: (people, { turn }) => setBefore(people, { ...inView(`noir-${turn + 1}`), light: lamp, finish: noirFilm }),
  atHome: (people, turn) => byLamp(people.photo, turn, people),
  whole: (photo, turn) => byLamp(photo, turn),
});

const fadedFilm: Finish = {
  bloom: 0.3,
  saturation: 0.8,
  contrast: 0.88,
  exposure: 1.1,
  shadows: color('#4a2a2a', 0.9),
  lights: [1, 0.94, 0.78],
  grain: 0.045,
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
    [0.95, 0.62, 0.2],
    [0.5, 0.2, 0.5],
  ],
];

/** A print that lay in a drawer: light has come into the camera, colours have faded, there is a white border. */
async function asPrint(photo: Photo, turn: number, round: number, people?: Mask): Promise<Photo> {
  const { width, height } = photo;
  const [left, right] = leaks[turn] as [Color, Color];
  const picture = finish(toArt(photo), fadedFilm);
  const shift = round * 7 + turn * 3;
  picture.map((at, x, y) => {
    const [u, v] = [x / width, y / height];
    const near = smooth(0.34, -0.02, u - 0.14 * clouds(v * 5 + shift, 2, 3, 3));
    const far = smooth(0.16, 0, 1 - u + 0.1 * noise(v * 7 + shift, 5));
    // On dark hair and faces, light that has come in is a stain.
    const open = 1 - 0.85 * (people?.[y * width + x] ?? 0);
    return plus(plus(at, scale(left, near * 0.42 * open)), scale(right, far * 0.34 * open));
  });
  const border = Math.min(width, height) * 0.042;
  // An instant print has room to write below the picture.
  const below = turn % 2 ? border * 3.4 : border;
  return fromArt(
    picture.map((at, x, y) => {
      const inside = Math.min(x, width - x, y, height - y - (below - border));
      const paper = 0.95 + 0.05 * noise(x / 3, y / 3, 2);
      return mix([0.8 * paper, 0.76 * paper, 0.66 * paper], at, smooth(border - 1, border + 1, inside));
    }),
  );
}

/** A day at the beach, and its evening. */
export const summerOf77 = staged({
  async people(people, { turn, round }) {
    const place = afar({ place: 'beach', hour: turn > 1 ? 'dusk' : 'day' }, turn + 4 * round);
    return asPrint(await setBefore(people, place), turn, round, people.mask);
  },
  atHome: ({ photo }, { turn, round }) => asPrint(photo, turn, round),
  whole: (photo, { turn, round }) => asPrint(photo, turn, round),
});
