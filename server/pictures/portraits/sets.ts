import type { Pose, Wear } from './dressed.ts';

/** How a portrait is made: somebody in these clothes becomes the photo that a look works on. */
export interface Sitting {
  /** The look's template, and which of its pictures. */
  look: number;
  variant?: number;
  pose: Pose;
  wear: Wear;
}

// The face is the only real thing in a portrait: the closer, the better.
const far: Pose = { chin: 0.56, face: 0.34 };
const half: Pose = { chin: 0.6, face: 0.4 };
const near: Pose = { chin: 0.65, face: 0.45 };
const close: Pose = { chin: 0.7, face: 0.5 };

const journeys: Sitting[] = [
  { look: 109, pose: half, wear: { outfit: 'coat', colors: ['#b8402f', '#f0e6d8'] } },
  { look: 101, pose: near, wear: { outfit: 'shirt', colors: ['#f1ece0'] } },
  { look: 115, pose: far, wear: { outfit: 'space', colors: ['#e9e6e0', '#c9ccd4', '#e25b3a'] } },
  { look: 102, pose: half, wear: { outfit: 'hoodie', colors: ['#3a3f55', '#2a2e42', '#f4efe6'] } },
  { look: 108, pose: half, wear: { outfit: 'kimono', colors: ['#3f5f9a', '#f2d9c9', '#c9485a'] } },
  { look: 104, pose: far, wear: { outfit: 'hero', colors: ['#2f5aa8', '#c9382f', '#f2c14e'] } },
  { look: 128, pose: near, wear: { outfit: 'sweater', colors: ['#d9a13a'] } },
  { look: 116, pose: half, wear: { outfit: 'coat', colors: ['#c9a878', '#f6efe2'] } },
  { look: 112, pose: half, wear: { outfit: 'suit', colors: ['#2a2248', '#f4efff', '#ff4fa8'] } },
  { look: 107, pose: near, wear: { outfit: 'tee', colors: ['#7fa8a0'] } },
];

const artists: Sitting[] = [
  { look: 118, pose: near, wear: { outfit: 'hoodie', colors: ['#3f8fd9', '#2f6fb0', '#ffe9c9'] } },
  { look: 119, pose: half, wear: { outfit: 'sweater', colors: ['#d97a4a'] } },
  { look: 113, pose: near, wear: { outfit: 'coat', colors: ['#7a2a26', '#e6d3a8'] } },
  { look: 124, pose: half, wear: { outfit: 'hero', colors: ['#c9382f', '#2f5aa8', '#f2c14e'] } },
  { look: 122, pose: near, wear: { outfit: 'shirt', colors: ['#dcd6ca'] } },
  { look: 106, pose: half, wear: { outfit: 'kimono', colors: ['#2f7f6a', '#f2c14e', '#b83a4a'] } },
  { look: 111, pose: half, wear: { outfit: 'suit', colors: ['#34507f', '#fafaff', '#b83a4a'] } },
  { look: 105, pose: close, wear: { outfit: 'sweater', colors: ['#4f9a6a'] } },
  { look: 121, pose: near, wear: { outfit: 'tee', colors: ['#f2b03a'] } },
  { look: 114, pose: half, wear: { outfit: 'suit', colors: ['#3a4f8f', '#f4f1ea', '#d9382f'] } },
];

const women: Sitting[] = [
  { look: 120, pose: near, wear: { outfit: 'coat', colors: ['#c9485a', '#fff4ee'] } },
  { look: 105, pose: close, wear: { outfit: 'coat', colors: ['#3a3a3f', '#e9e9e9'] } },
  { look: 101, pose: half, wear: { outfit: 'shirt', colors: ['#f2d8c2'] } },
  { look: 121, pose: half, wear: { outfit: 'shirt', colors: ['#e9a13b'] } },
  { look: 126, pose: near, wear: { outfit: 'kimono', colors: ['#8f2436', '#d9a86a', '#5a1a2a'] } },
  { look: 102, variant: 1, pose: near, wear: { outfit: 'tee', colors: ['#4a4f55'] } },
  { look: 107, pose: half, wear: { outfit: 'sweater', colors: ['#dfe6f2'] } },
  { look: 117, pose: half, wear: { outfit: 'tee', colors: ['#f2c14e'] } },
  { look: 108, variant: 1, pose: near, wear: { outfit: 'kimono', colors: ['#f2e6da', '#d98a7a', '#8f4a5a'] } },
  { look: 112, variant: 1, pose: near, wear: { outfit: 'hoodie', colors: ['#f28aa8', '#d96a8a', '#fff4ee'] } },
];
const menswear: Wear[] = [
  { outfit: 'suit', colors: ['#2b3a55', '#f4f1ea', '#8f2f36'] },
  { outfit: 'sweater', colors: ['#55555c'] },
  { outfit: 'shirt', colors: ['#f2e8d2'] },
  { outfit: 'shirt', colors: ['#3f98a4'] },
  { outfit: 'sweater', colors: ['#9a6a52'] },
  { outfit: 'tee', colors: ['#4a4f55'] },
  { outfit: 'hoodie', colors: ['#6f7f9f', '#56668a', '#f4efe6'] },
  { outfit: 'tee', colors: ['#e8553a'] },
  { outfit: 'coat', colors: ['#6f5a44', '#f4efe6'] },
  { outfit: 'hoodie', colors: ['#3fa88f', '#2f8a74', '#f4efe6'] },
];

export interface PortraitTemplate extends Sitting {
  id: number;
  sex?: 'female' | 'male';
}

const numbered = (first: number, row: readonly Sitting[], sex?: PortraitTemplate['sex']): PortraitTemplate[] =>
  row.map((sitting, place) => ({ ...sitting, id: first + place, ...(sex && { sex }) }));

/** Any two portraits of a set differ in clothes, in place or ground, and in framing or technique. */
export const portraitSets = [
  { name: 'Ten Journeys', templates: numbered(241, journeys) },
  { name: 'Ten Artists', templates: numbered(211, artists) },
  {
    name: 'New Profile Pictures',
    templates: [
      ...numbered(
        221,
        women.map((sitting) => ({ ...sitting, wear: { ...sitting.wear, build: 0.68 } })),
        'female',
      ),
      ...numbered(
        231,
        women.map((sitting, place) => ({ ...sitting, wear: menswear[place] as Wear })),
        'male',
      ),
    ],
  },
];

export const portraitTemplates = portraitSets.flatMap(({ templates }) => templates);
