import { type Color, clamp, color, mix, plus, scale, smooth } from '../../art/kit/color.ts';
import { lightness } from '../../art/kit/effects.ts';
import { type Finish, finish } from '../../art/kit/finish.ts';
import { Picture } from '../../art/kit/picture.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import { rain } from '../../art/scenes/air.ts';
import { cloudSea, desert, lake } from '../../art/scenes/places.ts';
import { mistyWoods } from '../../art/scenes/woods.ts';
import { fromArt, type Mask, type Photo, toArt } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { afar } from '../places/afar.ts';
import { type Backdrop, backdrop } from '../places/backdrop.ts';
import { coloured } from '../places/coloured.ts';
import type { People } from '../places/frame.ts';
import { staged, type Turn } from '../places/in-place.ts';
import { type Light, relit } from '../places/light.ts';
import { setBefore } from '../places/set-before.ts';
import { skyOf } from '../places/sky.ts';
import { inView } from '../places/views.ts';
import { Refusal } from '../refusal.ts';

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

/** What else is on the film. No sun or moon: its disc would lie on somebody's face. */
const hidden = { size: 1e-6 };
const exposures: Backdrop[] = [
  { name: 'woods', paint: mistyWoods, soft: 0 },
  {
    name: 'film-still-lake',
    paint: (size) => lake(size, { horizon: 0.6, sun: hidden }).map((at) => scale(at, 2.4)),
    soft: 0,
  },
  { name: 'film-open-clouds', paint: (size) => cloudSea(size, { horizon: 0.5, sun: hidden }), soft: 0 },
  { name: 'film-dunes', paint: (size) => desert(size, { horizon: 0.5, sun: hidden }), soft: 0 },
];
const papers: [string, string][] = [
  ['#f3ede2', '#dfe3de'],
  ['#e6ebf0', '#cfd9e2'],
  ['#f7e9e0', '#ecd8d2'],
  ['#f5ecd8', '#ecdcc0'],
];
const paleFilm: Finish = {
  bloom: 0.15,
  exposure: 1.4,
  vignette: 0.12,
  saturation: 1.1,
  shadows: color('#0c2430', 0.6),
};

/** People with a landscape in them, on white paper. */
async function exposed(cut: People, { turn, round }: Turn): Promise<Photo> {
  const people = await coloured(cut);
  const { photo, mask, faces } = people;
  const { width, height } = photo;
  const second = await backdrop(exposures[turn] as Backdrop, photo);
  const [high, low] = (papers[(turn + round) % papers.length] as [string, string]).map((hex) => color(hex)) as [
    Color,
    Color,
  ];
  const lit = relit(people, { key: [1.2, 1.2, 1.2], from: [-0.6, -0.4, 0.6], around: [0.36, 0.4, 0.42] });
  const clear = nearFaces(people);
  const foot = Math.max(...faces.map(({ bottom }) => bottom)) / height;
  return fromArt(
    finish(
      Picture.paint(photo, (x, y) => {
        const at = y * width + x;
        const paper = mix(high, low, y / height);
        const cover = mask[at] as number;
        if (cover < 0.01) return paper;
        const own = [0, 1, 2].map((part) => (lit.data[at * 4 + part] as number) / cover) as unknown as Color;
        const other = [0, 1, 2].map((part) => second.data[at * 4 + part] as number) as unknown as Color;
        const tone = lightness(own);
        // The dark parts of the first picture leave room for the second.
        const filled = mix(scale(other, 0.25 + 1.1 * clamp(tone * 1.6)), other, smooth(0.3, 0, tone) * 0.55);
        const shown = mix(filled, mix(scale(own, 1.1), filled, 0.1), clear[at] as number);
        const dissolve = smooth(
          1.02,
          Math.max(0.7, foot),
          y / height + 0.08 * clouds((x / width) * 10, (y / height) * 15, 4, 3),
        );
        return mix(paper, shown, cover * dissolve);
      }),
      paleFilm,
    ),
  );
}

/** A face and a landscape on one piece of film. Over a whole room, a landscape would only be fog. */
export const doubleExposure = staged({
  people: exposed,
  atHome() {
    throw new Refusal('Choose a close photo that shows the face from the front.');
  },
  whole: overlaid,
});

async function overlaid(photo: Photo, { turn }: Turn): Promise<Photo> {
  const second = await backdrop(exposures[turn] as Backdrop, photo);
  const picture = toArt(photo).map((at, x, y) => {
    const from = (y * photo.width + x) * 4;
    const other = [0, 1, 2].map((part) => second.data[from + part] as number) as unknown as Color;
    const tone = lightness(at);
    return mix(scale(other, 0.3 + 1.5 * tone), at, 0.3 + 0.3 * smooth(0.05, 0.5, tone));
  });
  return fromArt(finish(picture, paleFilm));
}

/** 1 on faces, falling off around them. */
function nearFaces({ photo: { width, height }, faces }: People): Float32Array {
  const near = new Float32Array(width * height);
  for (const { left, right, top, bottom } of faces) {
    const [cx, cy, r] = [(left + right) / 2, (top + bottom) / 2, (bottom - top) / 2];
    for (let y = Math.max(0, Math.floor(cy - r * 1.5)); y < Math.min(height, cy + r * 1.5); y++)
      for (let x = Math.max(0, Math.floor(cx - r * 1.5)); x < Math.min(width, cx + r * 1.5); x++)
        near[y * width + x] = Math.max(
          near[y * width + x] as number,
          smooth(1.5, 0.95, Math.hypot((x - cx) * 1.15, y - cy) / r),
        );
  }
  return soften(near, width, height, width / 100);
}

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
