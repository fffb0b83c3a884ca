import { cast } from '../../../server/art/people/cast.ts';
import type { Person } from '../../../server/art/people/person.ts';
import { made } from './by-recipe.ts';
import { type Draw, photoOf } from './compose.ts';

const rosa: Person = { look: cast.rosa, outfit: 'dress', colors: ['#f4e3c8', '#f4e3c8'], lean: 4, build: 0.86 };
const otto: Person = {
  look: { ...cast.otto, brows: 5, eyes: 20, mouth: 'happy05' },
  outfit: 'sweater',
  colors: ['#d9a02e'],
  lean: -4,
  mirrored: true,
};
const yuki: Person = {
  look: cast.yuki,
  outfit: 'coat',
  colors: ['#2b2f45', '#c9a8e8', '#ff4f9a'],
  lean: -3,
  build: 0.88,
};
const leo: Person = {
  look: { ...cast.leo, hairColor: '#7a4a2a', skin: '#f79f88', eyes: 4, mouth: 'happy05', blush: 0.8 },
  outfit: 'coat',
  colors: ['#d9542f', '#e9dccb', '#b8402f'],
  hat: 'beanie',
  hatColors: ['#c9483a', '#f0e8da'],
  lean: -2,
  mirrored: true,
};
const ada: Person = {
  look: { ...cast.ada, mouth: 'happy05' },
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
const noorsLook = { ...cast.noor, hairColor: '#4e2c22' };
const noor: Person = {
  look: noorsLook,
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
const kai: Person = {
  look: { ...cast.kai, hair: 8, glasses: 2, mouth: 'happy02' },
  outfit: 'suit',
  colors: ['#f4f0ff', '#ff5ab8', '#ff5ab8'],
  lean: -4,
};
const mia: Person = { look: cast.mia, outfit: 'coat', colors: ['#b8402f', '#f0e2c8'], build: 0.86 };
const inSuit: Person = {
  look: { ...cast.mia, hair: 15, mouth: 'happy03', lips: '#b03a40', earrings: 2 },
  outfit: 'suit',
  colors: ['#23283c', '#f4efe8', '#f4efe8'],
  lean: -4,
  build: 0.86,
};
const sam: Person = {
  look: cast.sam,
  outfit: 'sweater',
  colors: ['#b5532f'],
  lean: 3,
  mirrored: true,
};
const amongFlowers: Person = {
  look: { ...cast.rosa, hair: 33, hairColor: '#5a2a14', mouth: 'happy01' },
  outfit: 'shirt',
  colors: ['#5f93c4'],
  lean: 3,
  build: 0.86,
};
const father: Person = {
  look: cast.sam,
  outfit: 'kimono',
  colors: ['#f0e2c8', '#b5482e', '#7a2f22'],
  lean: 3,
  mirrored: true,
};
const daughter: Person = { look: cast.nia, outfit: 'kimono', colors: ['#d9772f', '#f0e2c8', '#7a2f22'], build: 0.7 };
const inTheSand = (x: number, head: number) =>
  photoOf([father, { x: x + 0.28, y: 0.45, head }], [daughter, { x, y: 0.58, head: head * 0.92 }]);

const rosaAlone = photoOf([rosa, { x: 0.4, y: 0.37, head: 0.43 }]);
const yukiAlone = photoOf([yuki]);
const ottoAlone = photoOf([otto]);
const noorAlone = photoOf([
  { ...noor, colors: ['#c9485a'], lean: 0 },
  { x: 0.4, y: 0.45, head: 0.4 },
]);

export const lightCovers: Record<string, Draw> = {
  'golden-hour': made({ template: 101, variant: 1 }, rosaAlone),
  'golden-hour-before': rosaAlone,
  'golden-hour-wide': made({ template: 101 }, photoOf([rosa, { x: 0.36, y: 0.46, head: 0.46 }])),
  'neon-rain': made({ template: 102, variant: 7 }, yukiAlone),
  'neon-rain-before': yukiAlone,
  'above-the-clouds': made({ template: 104 }, ottoAlone),
  'above-the-clouds-before': ottoAlone,
  'film-noir': made({ template: 105, variant: 2 }, photoOf([tom, { x: 0.47, y: 0.47, head: 0.32 }])),
  'moonlit-lake': made(
    { template: 107 },
    photoOf(
      [
        { look: cast.sam, outfit: 'shirt', colors: ['#dfe5f4'], lean: -6, mirrored: true },
        { x: 0.66, y: 0.46, head: 0.3 },
      ],
      [
        { look: noorsLook, outfit: 'dress', colors: ['#b9c6ea'], lean: 8, build: 0.8 },
        { x: 0.35, y: 0.52, head: 0.29 },
      ],
    ),
  ),
  'petal-season': made({ template: 108 }, photoOf([nia])),
  'northern-lights': made(
    { template: 109, variant: 1, strength: 0.4 },
    photoOf([leo, { x: 0.42, y: 0.5, head: 0.36 }]),
  ),
  'northern-lights-wide': made(
    { template: 109, variant: 6, strength: 0.4 },
    photoOf([leo, { x: 0.3, y: 0.56, head: 0.34 }]),
  ),
  'retro-wave': made({ template: 112 }, photoOf([kai])),
  moonwalker: made({ template: 115 }, photoOf([ada, { x: 0.52, y: 0.5, head: 0.34 }])),
  'dune-sea': made({ template: 116, variant: 1 }, inTheSand(0.31, 0.33)),
  'dune-sea-wide': made({ template: 116, variant: 1 }, inTheSand(0.36, 0.38)),
  'deep-blue': made({ template: 117, variant: 2 }, photoOf([noor, { x: 0.47, y: 0.45, head: 0.32 }])),
  'studio-light': made({ template: 120, variant: 3 }, photoOf([inSuit, { x: 0.52, y: 0.46, head: 0.46 }])),
  'studio-light-man': made({ template: 120, variant: 1 }, photoOf([sam, { x: 0.42, y: 0.46, head: 0.48 }])),
  'summer-of-77': made(
    { template: 121 },
    photoOf(
      [
        {
          look: { ...cast.kai, glasses: 2, mouth: 'happy05' },
          outfit: 'shirt',
          colors: ['#3f98a4'],
          lean: -5,
          mirrored: true,
        },
        { x: 0.66, y: 0.45, head: 0.29 },
      ],
      [
        {
          look: { ...cast.mia, hair: 21, hairColor: '#b06a2c', glasses: 1, mouth: 'happy05', freckles: true },
          outfit: 'shirt',
          colors: ['#e9a13b'],
          hat: 'band',
          hatColors: ['#c9482f'],
          lean: 7,
          build: 0.84,
        },
        { x: 0.35, y: 0.51, head: 0.28 },
      ],
    ),
  ),
  wildflower: made({ template: 125 }, photoOf([amongFlowers])),
  candlelight: made({ template: 126 }, photoOf([olga])),
  campfire: made(
    { template: 128, variant: 1 },
    photoOf(
      [
        {
          look: { ...cast.leo, mouth: 'happy05' },
          outfit: 'hoodie',
          colors: ['#b8442f', '#98341f', '#f4efe6'],
          hat: 'beanie',
          hatColors: ['#2f6f7a', '#e8e2d6'],
          lean: 4,
        },
        { x: 0.27, y: 0.48, head: 0.42 },
      ],
      [
        {
          look: { ...cast.mia, mouth: 'happy05', eyes: 19 },
          outfit: 'sweater',
          colors: ['#e0c9a0'],
          lean: -4,
          build: 0.88,
        },
        { x: 0.5, y: 0.56, head: 0.42 },
      ],
    ),
  ),
  'anywhere-you-say': made({ template: 132, prompt: 'the Eiffel Tower at night', variant: 3 }, noorAlone),
  'anywhere-you-say-before': noorAlone,
  'snow-day': made({ template: 133, variant: 6 }, photoOf([mia, { x: 0.47, y: 0.45, head: 0.4 }])),
};
