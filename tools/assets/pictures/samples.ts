import type { Sharp } from 'sharp';
import { blur } from '../../../server/art/kit/blur.ts';
import { color } from '../../../server/art/kit/color.ts';
import { defocus, embed } from '../../../server/art/kit/effects.ts';
import { type Finish, finish } from '../../../server/art/kit/finish.ts';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import { type Lighting, type Person, paintPerson } from '../../../server/art/people/person.ts';
import { arctic, desert, meadow } from '../../../server/art/scenes/places.ts';
import { type Pose, photo } from '../../art/covers/compose.ts';
import { type AssetFile, encode } from '../picture.ts';

type Kind = Parameters<typeof photo>[2];

const clear: Finish = { saturation: 1, grain: 0.012, bloom: 0.15 };
const people = {
  mia: { look: cast.mia, outfit: 'sweater', colors: ['#d98a6a'], build: 0.86 },
  noor: { look: cast.noor, outfit: 'shirt', colors: ['#e9dfd0'], build: 0.84 },
  ada: { look: cast.ada, outfit: 'tee', colors: ['#e5b03c'], build: 0.86 },
  yuki: { look: cast.yuki, outfit: 'tee', colors: ['#9fb7d9'], build: 0.84 },
  rosa: { look: cast.rosa, outfit: 'dress', colors: ['#5f8f7a'], build: 0.84 },
  leo: { look: cast.leo, outfit: 'hoodie', colors: ['#5b7fb5', '#46669a', '#f4efe6'] },
  sam: { look: cast.sam, outfit: 'shirt', colors: ['#c7d6e2'] },
  kai: { look: cast.kai, outfit: 'tee', colors: ['#e8e4da'] },
  tom: { look: cast.tom, outfit: 'sweater', colors: ['#58705c'] },
} satisfies Record<string, Person>;

type Name = keyof typeof people;
type Pictured = [name: Name, pose: Pose, change?: Partial<Person>];

/** A plain photo of people of the cast. */
export const photoOf = (size: Size, kind: Kind, who: Pictured[], look: Finish = clear) =>
  photo(
    size,
    who.map(([name, pose, change]) => ({ person: { ...people[name], ...change }, pose })),
    kind,
    look,
  );

const sun: Lighting = {
  key: { color: [1.2, 0.92, 0.66], from: [0.6, -0.5, 0.6] },
  sky: [0.44, 0.42, 0.48],
  ground: [0.36, 0.28, 0.2],
  rim: { color: [2, 1.3, 0.8], from: [0.8, -0.5, 0], width: 8 },
};
const polar: Lighting = {
  key: { color: [0.72, 0.95, 0.95], from: [-0.4, -0.6, 0.6] },
  sky: [0.34, 0.5, 0.52],
  ground: [0.24, 0.32, 0.4],
};

interface Figure {
  person: Person;
  /** Where the soles are, in shares of the size; the head's height too. */
  x: number;
  feet: number;
  head: number;
}

/** People from head to foot in a landscape. */
async function outdoors(size: Size, place: Picture, light: Lighting, figures: Figure[], extra = ''): Promise<Picture> {
  const { width, height } = size;
  const shadows = figures.map(({ x, feet, head }) => {
    const r = head * height;
    return `<ellipse cx="${x * width - r * 0.3}" cy="${feet * height}" rx="${r * 0.95}" ry="${r * 0.13}" fill="#1a0f14" opacity=".55"/>`;
  });
  let picture = defocus(place.over(await Picture.fromSvg(shadows.join(''), size)), width * 0.003);
  if (extra) picture.over(await Picture.fromSvg(extra, size));
  for (const { person, x, feet, head } of figures) {
    const at = { x: x * width, y: (feet - (head * (2190 - 470)) / 570) * height, head: head * height };
    picture = embed(picture, await paintPerson({ ...person, outfit: 'standing' }, size, at, light), 0.2);
  }
  return finish(picture, { ...clear, bloom: 0.3 });
}

const dressed = (name: Name, ...colors: [string, string, string]): Person => ({ ...people[name], colors });

/** A traffic cone that somebody left in the view. */
const cone = (x: number, y: number, side: number) => `<g transform="translate(${x} ${y}) scale(${side / 100})">
  <ellipse cx="-16" cy="2" rx="62" ry="9" fill="#1a0f14" opacity=".5"/>
  <path d="M-46 -6H46L42 4H-42Z" fill="#b8431a"/><path d="M-30 -6L-8 -98H8L30 -6Z" fill="#f0641e"/>
  <path d="M-23 -36L-17 -60H17L23 -36Z" fill="#fff4e6"/><path d="M6 -98H8L30 -6H14Z" fill="#000" opacity=".18"/></g>`;

const half: Pose = { x: 0.48, y: 0.33, head: 0.27 };
const size = (width: number, height: number): Size => ({ width, height });

const pictures: Record<string, () => Promise<Picture>> = {
  1: () => photoOf(size(1200, 1600), 'garden', [['mia', { x: 0.47, y: 0.42, head: 0.36 }]]),
  2: () => photoOf(size(1200, 1600), 'room', [['kai', { x: 0.48, y: 0.42, head: 0.36 }]]),
  3: () =>
    photoOf(size(768, 1024), 'garden', [
      ['leo', { x: 0.5, y: 0.31, head: 0.21 }],
      ['rosa', { x: 0.25, y: 0.45, head: 0.21 }, { lean: -3 }],
      ['ada', { x: 0.73, y: 0.46, head: 0.21 }, { mirrored: true, lean: -3 }],
    ]),
  4: () =>
    photoOf(size(768, 1024), 'room', [
      ['tom', { x: 0.29, y: 0.34, head: 0.23 }],
      ['noor', { x: 0.69, y: 0.38, head: 0.23 }, { mirrored: true, lean: -4 }],
    ]),
  5: () =>
    photoOf(size(768, 1024), 'street', [
      ['sam', { x: 0.3, y: 0.32, head: 0.2 }],
      ['yuki', { x: 0.69, y: 0.36, head: 0.2 }, { mirrored: true }],
      ['mia', { x: 0.48, y: 0.54, head: 0.22 }, { lean: 3 }],
    ]),
  6: () => {
    const all = size(960, 1280);
    const person = dressed('rosa', '#e9d3a4', '#7b5a46', '#f4efe6');
    return outdoors(all, meadow(all, { horizon: 0.5 }), sun, [{ person, x: 0.48, feet: 0.93, head: 0.21 }]);
  },
  7: () => {
    const all = size(960, 1280);
    const person = dressed('leo', '#b5482e', '#2f3a4f', '#f4efe6');
    return outdoors(all, arctic(all, { horizon: 0.6 }), polar, [{ person, x: 0.5, feet: 0.94, head: 0.21 }]);
  },
  21: async () =>
    blur(
      await photoOf(
        size(480, 360),
        'garden',
        [
          ['noor', { x: 0.34, y: 0.44, head: 0.42 }],
          ['tom', { x: 0.66, y: 0.42, head: 0.42 }, { mirrored: true }],
        ],
        { saturation: 0.6, contrast: 0.85, bloom: 0.5, grain: 0.04, shadows: color('#3a3026', 0.6) },
      ),
      1,
    ),
  23: async () =>
    blur(
      await photoOf(size(480, 720), 'room', [['ada', { x: 0.48, y: 0.42, head: 0.34 }]], {
        saturation: 0.12,
        contrast: 0.85,
        grain: 0.05,
        shadows: color('#4a3826', 0.7),
        lights: [1, 0.93, 0.8],
      }),
      1,
    ),
  25: () => photoOf(size(605, 847), 'garden', [['yuki', { x: 0.48, y: 0.38, head: 0.32 }]]),
  27: () => photoOf(size(605, 847), 'street', [['sam', { x: 0.48, y: 0.38, head: 0.32 }]]),
  29: () => {
    const all = size(880, 661);
    const figures = [{ person: dressed('mia', '#f0e6d8', '#4f6d8f', '#ffffff'), x: 0.36, feet: 0.94, head: 0.2 }];
    return outdoors(all, desert(all, { horizon: 0.5 }), sun, figures, cone(650, 560, 120));
  },
  31: () => {
    const all = size(480, 673);
    const figures = [
      { person: dressed('sam', '#77808c', '#33363d', '#c9c4bb'), x: 0.82, feet: 0.7, head: 0.085 },
      { person: dressed('yuki', '#e9b44c', '#3d5a80', '#ffffff'), x: 0.42, feet: 0.94, head: 0.2 },
    ];
    return outdoors(all, meadow(all, { horizon: 0.5, seed: 5 }), sun, figures);
  },
  33: () => photoOf(size(768, 1024), 'room', [['rosa', half, { outfit: 'tee', colors: ['#f1ece2'] }]]),
  34: () => photoOf(size(768, 1024), 'garden', [['sam', half, { outfit: 'tee', colors: ['#7f95ad'] }]]),
  35: () => photoOf(size(768, 1024), 'street', [['noor', half, { outfit: 'tee', colors: ['#cf8d9c'] }]]),
};

/** The people of the first wish that chat edit proposes. */
const friends = () =>
  photoOf(size(1024, 1024), 'room', [
    ['leo', { x: 0.26, y: 0.34, head: 0.25 }],
    ['noor', { x: 0.74, y: 0.37, head: 0.25 }, { mirrored: true, lean: -3 }],
    ['ada', { x: 0.49, y: 0.52, head: 0.27 }, { lean: 2 }],
  ]);

/** Those whose tile in the photo picker is a file of its own. */
const withTile = ['21', '23', '25', '27', '29', '31'];

const drawn = new Map<string, Promise<Sharp>>();

/** A photo and its tile are drawn once. */
function draw(number: string): Promise<Sharp> {
  const found =
    drawn.get(number) ?? (pictures[number] as () => Promise<Picture>)().then((it) => it.toSharp().removeAlpha());
  drawn.set(number, found);
  return found;
}

const sampleFile = (number: string, from: string, quality: number): AssetFile => {
  const path = `images/history_sample${number}.jpg`;
  return { path, make: async () => encode(path, (await draw(from)).clone(), quality) };
};

export const sampleFiles: AssetFile[] = [
  ...Object.keys(pictures).flatMap((number) => [
    sampleFile(number, number, 82),
    ...(withTile.includes(number) ? [sampleFile(`${Number(number) + 1}`, number, 62)] : []),
  ]),
  {
    path: 'images/img_polaroid_preset.jpg',
    make: async () => encode('a.jpg', (await friends()).toSharp().removeAlpha(), 80),
  },
];
