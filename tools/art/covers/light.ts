import { cast } from '../../../server/art/people/cast.ts';
import type { Person } from '../../../server/art/people/person.ts';
import { made } from './by-recipe.ts';
import { type Draw, type Pose, photo, snapshot } from './compose.ts';

/** Photos of drawn people, which the looks then take to their places: so a cover shows what comes. */
const of =
  (person: Person, pose: Pose, kind: 'room' | 'garden' | 'street' = 'garden'): Draw =>
  (size) =>
    snapshot(size, person, pose, kind);
const two =
  (...people: { person: Person; pose: Pose }[]): Draw =>
  (size) =>
    photo(size, people, 'garden');

const rosa: Person = { look: cast.rosa, outfit: 'dress', colors: ['#f4e3c8', '#f4e3c8'], lean: 4, build: 0.86 };
const otto: Person = { look: cast.otto, outfit: 'sweater', colors: ['#d9a02e'], lean: -4, mirrored: true };
const yuki: Person = {
  look: cast.yuki,
  outfit: 'coat',
  colors: ['#2b2f45', '#c9a8e8', '#ff4f9a'],
  lean: -3,
  build: 0.88,
};
const leo: Person = {
  look: cast.leo,
  outfit: 'coat',
  colors: ['#d9542f', '#e9dccb', '#b8402f'],
  hat: 'beanie',
  hatColors: ['#2f6f7a', '#e8e2d6'],
  lean: -2,
  mirrored: true,
};
const ada: Person = {
  look: { ...cast.ada, mouth: 'happy01' },
  outfit: 'hoodie',
  colors: ['#e2572e', '#c24420', '#f4efe6'],
  lean: -3,
  build: 0.88,
};
const nia: Person = {
  look: cast.nia,
  outfit: 'kimono',
  colors: ['#f3d6de', '#c9406e', '#7d2a52'],
  lean: -6,
  build: 0.8,
};
const noor: Person = {
  look: { ...cast.noor, mouth: 'happy03' },
  outfit: 'dress',
  colors: ['#ffcf7a'],
  lean: -6,
  build: 0.86,
};
const olga: Person = {
  look: { ...cast.olga, eyes: 19, earrings: 3 },
  outfit: 'sweater',
  colors: ['#7a2a2c'],
  lean: 6,
  build: 0.88,
};
const tom: Person = {
  look: { ...cast.tom, glasses: 0, mouth: 'sad09', hair: 1, skin: '#d9b49a', eyes: 8, blush: 0 },
  outfit: 'coat',
  colors: ['#6f675c', '#e6e2da', '#222222'],
  hat: 'fedora',
  hatColors: ['#5c554d', '#171412'],
  lean: -4,
  mirrored: true,
};
const father: Person = {
  look: cast.sam,
  outfit: 'kimono',
  colors: ['#f0e2c8', '#b5482e', '#7a2f22'],
  lean: 3,
  mirrored: true,
};
const daughter: Person = { look: cast.nia, outfit: 'kimono', colors: ['#d9772f', '#f0e2c8', '#7a2f22'], build: 0.7 };

const rosaAlone = of(rosa, { x: 0.45, y: 0.46, head: 0.4 });
const ottoAlone = of(otto, { x: 0.56, y: 0.52, head: 0.32 }, 'room');
const yukiAlone = of(yuki, { x: 0.49, y: 0.46, head: 0.41 }, 'street');
const inTheSand = (x: number, head: number) =>
  two(
    { person: father, pose: { x: x + 0.3, y: 0.5, head } },
    { person: daughter, pose: { x, y: 0.66, head: head * 0.9 } },
  );

export const lightCovers: Record<string, Draw> = {
  'golden-hour': made({ template: 101 }, rosaAlone),
  'golden-hour-before': rosaAlone,
  'golden-hour-wide': made({ template: 101, variant: 2 }, of(rosa, { x: 0.36, y: 0.46, head: 0.46 })),
  'neon-rain': made({ template: 102 }, yukiAlone),
  'neon-rain-before': yukiAlone,
  'above-the-clouds': made({ template: 104 }, ottoAlone),
  'above-the-clouds-before': ottoAlone,
  'film-noir': made({ template: 105 }, of(tom, { x: 0.47, y: 0.47, head: 0.37 }, 'room')),
  'moonlit-lake': made(
    { template: 107 },
    two(
      {
        person: { look: cast.sam, outfit: 'shirt', colors: ['#dfe5f4'], lean: -6, mirrored: true },
        pose: { x: 0.66, y: 0.52, head: 0.3 },
      },
      {
        person: { look: cast.noor, outfit: 'dress', colors: ['#b9c6ea'], lean: 8, build: 0.8 },
        pose: { x: 0.34, y: 0.58, head: 0.29 },
      },
    ),
  ),
  'petal-season': made({ template: 108 }, of(nia, { x: 0.45, y: 0.5, head: 0.36 })),
  'northern-lights': made({ template: 109 }, of(leo, { x: 0.48, y: 0.52, head: 0.34 }, 'street')),
  'northern-lights-wide': made({ template: 109, variant: 1 }, of(leo, { x: 0.32, y: 0.52, head: 0.38 }, 'street')),
  moonwalker: made({ template: 115, variant: 1 }, of(ada, { x: 0.55, y: 0.5, head: 0.34 }, 'room')),
  'dune-sea': made({ template: 116 }, inTheSand(0.34, 0.3)),
  'dune-sea-wide': made({ template: 116, variant: 2 }, inTheSand(0.42, 0.36)),
  'deep-blue': made({ template: 117 }, of(noor, { x: 0.48, y: 0.5, head: 0.36 }, 'room')),
  candlelight: made({ template: 126 }, of(olga, { x: 0.49, y: 0.44, head: 0.4 }, 'room')),
  campfire: made(
    { template: 128, variant: 1 },
    two(
      {
        person: {
          look: { ...cast.leo, mouth: 'happy05' },
          outfit: 'hoodie',
          colors: ['#b8442f', '#98341f', '#f4efe6'],
          hat: 'beanie',
          hatColors: ['#2f6f7a', '#e8e2d6'],
          lean: 4,
        },
        pose: { x: 0.27, y: 0.48, head: 0.42 },
      },
      {
        person: {
          look: { ...cast.mia, mouth: 'happy05', eyes: 19 },
          outfit: 'sweater',
          colors: ['#e0c9a0'],
          lean: -4,
          build: 0.88,
        },
        pose: { x: 0.5, y: 0.56, head: 0.42 },
      },
    ),
  ),
};
