import sharp from 'sharp';
import { color } from '../../../server/art/kit/color.ts';
import type { Picture, Size } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import type { Lighting, Person } from '../../../server/art/people/person.ts';
import { arctic, cloudSea, desert, lake, meadow } from '../../../server/art/scenes/places.ts';
import { drifting } from '../../../server/art/scenes/things.ts';
import { type Pose, portrait, snapshot } from '../../art/covers/compose.ts';
import { type AssetFile, encode } from '../picture.ts';

/** What the guides of strength and redraw show. Drawn with the art kit until the looks' own results take their place. */

const whole: Size = { width: 1038, height: 1038 };
/** Once a sample stands beside the photo, each has half of the square. */
const half = { left: 264, top: 0, width: 510, height: 1038 };

const leo: Person = { look: cast.leo, outfit: 'hoodie', colors: ['#5b7fb5', '#46669a', '#f4efe6'] };
const dressed: Person = {
  ...leo,
  outfit: 'sweater',
  colors: ['#d9542f'],
  hat: 'beanie',
  hatColors: ['#e9dccb', '#d9542f'],
};
const pose: Pose = { x: 0.5, y: 0.5, head: 0.34 };
const frost: Lighting = {
  key: { color: [0.5, 0.88, 0.76], from: [-0.5, -0.7, 0.45] },
  sky: [0.26, 0.42, 0.48],
  ground: [0.16, 0.24, 0.36],
  rim: { color: [0.6, 2.4, 1.7], from: [-0.6, -0.8, 0], width: 12 },
};

const kept = new Map<string, Promise<Picture>>();
/** Many samples are mixed of the same few pictures. */
function once(name: string, draw: () => Promise<Picture>): Promise<Picture> {
  const found = kept.get(name) ?? draw();
  kept.set(name, found);
  return found;
}

const photoOf = (person: Person) => once(`photo ${person.outfit}`, () => snapshot(whole, person, pose, 'garden'));
const lookOf = (person: Person) =>
  once(`look ${person.outfit}`, () =>
    portrait(whole, arctic(whole, { horizon: 0.66 }), {
      person,
      pose,
      light: frost,
      isFaceClear: true,
      front: (size) => drifting(size, { seed: 8, count: 70, colors: ['#ffffff'], size: 0.022, shape: 'snow' }),
      finish: { bloom: 0.4, exposure: 1.1 },
    }),
  );

/** The further the strength goes, the less is left of the photo; from 60 on it changes the clothes too. */
async function atStrength(percent: number): Promise<Picture> {
  const person = percent < 60 ? leo : dressed;
  return (await photoOf(person)).copy().over(await lookOf(person), percent / 100);
}

const halfOf = async (picture: Picture) => sharp(await picture.toSharp().removeAlpha().extract(half).png().toBuffer());

const evening: Lighting = {
  key: { color: [1.15, 0.82, 0.58], from: [-0.7, -0.4, 0.55] },
  sky: [0.4, 0.36, 0.42],
  ground: [0.38, 0.28, 0.22],
  rim: { color: [2.6, 1.6, 0.9], from: [-0.8, -0.5, 0], width: 10 },
};
const night: Lighting = {
  key: { color: [0.5, 0.62, 0.9], from: [0.6, -0.6, 0.5] },
  sky: [0.24, 0.3, 0.48],
  ground: [0.12, 0.16, 0.3],
  rim: { color: [1.5, 1.9, 2.8], from: [0.7, -0.7, 0], width: 10 },
};

const tall: Size = { width: 860, height: 1075 };
const rosa: Person = { look: cast.rosa, outfit: 'dress', colors: ['#5f8f7a'], build: 0.84, lean: 3 };

/** Four pictures of one draw: the same woman at other hours and places. */
const draws: { place: (size: Size) => Picture; light: Lighting; pose: Pose; isMirrored?: boolean }[] = [
  {
    place: (size) => meadow(size, { sun: { across: -0.24, up: 0.16, size: 0.05 }, horizon: 0.56 }),
    light: evening,
    pose: { x: 0.5, y: 0.46, head: 0.42 },
  },
  {
    place: (size) => lake(size, { sun: { across: 0.24, up: 0.4 }, horizon: 0.6 }),
    light: night,
    pose: { x: 0.44, y: 0.5, head: 0.34 },
  },
  {
    place: (size) => cloudSea(size, { sun: { across: -0.25, up: 0.24 }, horizon: 0.62 }),
    light: { ...evening, key: { color: [1.02, 0.78, 0.74], from: [-0.6, -0.45, 0.6] }, sky: [0.46, 0.42, 0.58] },
    pose: { x: 0.56, y: 0.5, head: 0.38 },
    isMirrored: true,
  },
  {
    place: (size) => desert(size, { sun: { across: -0.26, up: 0.24 }, horizon: 0.5 }),
    light: evening,
    pose: { x: 0.46, y: 0.42, head: 0.3 },
  },
];

export const guideSampleFiles: AssetFile[] = [
  {
    path: 'images/img_guide_ir_sample.webp',
    make: async () => encode('a.webp', (await photoOf(leo)).toSharp().removeAlpha(), 82),
  },
  {
    path: 'images/img_guide_ir_sample_s.webp',
    make: async () => encode('a.webp', await halfOf(await photoOf(leo)), 82),
  },
  ...Array.from({ length: 10 }, (_, at) => (at + 1) * 10).map((percent) => ({
    path: `images/img_guide_ir_sample_${percent}.webp`,
    make: async () => encode('a.webp', await halfOf(await atStrength(percent)), 80),
  })),
  ...draws.map(({ place, light, pose, isMirrored }, at) => ({
    path: `images/img_guide_redraw_sample_${at + 1}.jpg`,
    make: async () => {
      const person = { ...rosa, mirrored: isMirrored };
      const finish = { bloom: 0.45, exposure: 1.05, shadows: color('#2a1030', 0.4) };
      const drawn = await portrait(tall, place(tall), { person, pose, light, wrap: 0.5, finish });
      return encode('a.jpg', drawn.toSharp().removeAlpha(), 80);
    },
  })),
];
