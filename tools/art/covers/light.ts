import { color } from '../../../server/art/kit/color.ts';
import { defocus } from '../../../server/art/kit/effects.ts';
import { Picture } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import type { Lighting, Person } from '../../../server/art/people/person.ts';
import { blossoms, grass, rain } from '../../../server/art/scenes/air.ts';
import { paintCity } from '../../../server/art/scenes/city.ts';
import { arctic, cloudSea, desert, lake, meadow, moon } from '../../../server/art/scenes/places.ts';
import { drifting } from '../../../server/art/scenes/things.ts';
import { type Draw, type Pose, portrait, snapshot } from './compose.ts';

const evening: Lighting = {
  key: { color: [0.95, 0.62, 0.4], from: [0.72, -0.3, 0.5] },
  sky: [0.5, 0.36, 0.42],
  ground: [0.36, 0.24, 0.16],
  rim: { color: [3.4, 1.9, 0.85], from: [0.85, -0.5, 0], width: 13 },
};

const rosa: Person = { look: cast.rosa, outfit: 'dress', colors: ['#f4e3c8', '#f4e3c8'], lean: 4, build: 0.86 };
const rosaPose: Pose = { x: 0.45, y: 0.46, head: 0.4 };

const otto: Person = { look: cast.otto, outfit: 'sweater', colors: ['#4f6474'], lean: -4, mirrored: true };
const ottoPose: Pose = { x: 0.56, y: 0.57, head: 0.29 };

const neon: Lighting = {
  key: { color: [0.85, 0.24, 0.5], from: [-0.85, -0.15, 0.35] },
  fill: { color: [0.06, 0.4, 0.62], from: [0.85, -0.1, 0.4] },
  sky: [0.2, 0.18, 0.34],
  ground: [0.16, 0.1, 0.24],
  rim: { color: [0.4, 2.2, 3], from: [0.9, -0.25, 0], width: 12 },
};
const yuki: Person = {
  look: cast.yuki,
  outfit: 'coat',
  colors: ['#2b2f45', '#c9a8e8', '#ff4f9a'],
  lean: -3,
  build: 0.88,
};
const yukiPose: Pose = { x: 0.49, y: 0.46, head: 0.41 };

const leo: Person = {
  look: cast.leo,
  outfit: 'parka',
  colors: ['#d9542f', '#d9542f', '#e9dccb'],
  lean: -2,
  mirrored: true,
};
const leoPose: Pose = { x: 0.48, y: 0.52, head: 0.34 };

const frost: Lighting = {
  key: { color: [0.42, 0.85, 0.72], from: [-0.5, -0.75, 0.42] },
  sky: [0.22, 0.42, 0.48],
  ground: [0.14, 0.22, 0.34],
  rim: { color: [0.6, 2.4, 1.7], from: [-0.6, -0.8, 0], width: 12 },
};

const sand: Lighting = {
  key: { color: [1.25, 0.92, 0.62], from: [-0.75, -0.35, 0.55] },
  sky: [0.36, 0.34, 0.44],
  ground: [0.42, 0.28, 0.18],
  rim: { color: [2.6, 1.7, 0.95], from: [-0.85, -0.5, 0], width: 11 },
};

const father: Person = {
  look: cast.sam,
  outfit: 'kimono',
  colors: ['#f0e2c8', '#b5482e', '#7a2f22'],
  lean: 3,
  mirrored: true,
};
const daughter: Person = { look: cast.nia, outfit: 'kimono', colors: ['#d9772f', '#f0e2c8', '#7a2f22'], build: 0.7 };

/** Glass of a helmet: a soft shine and a reflected sun, drawn over the face. */
function helmet(): string {
  return `<defs><radialGradient id="g" cx=".5" cy=".5" r=".5"><stop offset=".72" stop-color="#bfe0ff" stop-opacity="0"/><stop offset=".93" stop-color="#bfe0ff" stop-opacity=".22"/><stop offset="1" stop-color="#eaf6ff" stop-opacity=".75"/></radialGradient>
    <linearGradient id="s" x1="0" y1="0" x2="1" y2="1"><stop offset="0" stop-color="#fff" stop-opacity=".75"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient></defs>
    <ellipse cx="480" cy="470" rx="415" ry="425" fill="url(#g)"/>
    <path d="M150 430C160 250 270 130 420 100C300 190 230 300 215 450C205 520 150 520 150 430Z" fill="url(#s)"/>
    <path d="M770 640C740 720 690 780 620 815C700 740 735 690 750 630Z" fill="#bfe0ff" fill-opacity=".5"/>`;
}

export const lightCovers: Record<string, Draw> = {
  'golden-hour': (size) =>
    portrait(size, meadow(size, { sun: { across: 0.2, up: 0.16, size: 0.05 }, horizon: 0.56 }), {
      person: rosa,
      pose: rosaPose,
      light: evening,
      soft: 0.008,
      wrap: 0.6,
      front: async (s) => defocus(await grass(s, 4, 0.17), s.width * 0.005),
      finish: { bloom: 0.6, exposure: 0.95, shadows: color('#2a1030', 0.5) },
    }),
  'golden-hour-before': (size) => snapshot(size, { ...rosa, outfit: 'tee', colors: ['#d8d2c6'] }, rosaPose, 'garden'),
  'golden-hour-wide': (size) =>
    portrait(size, meadow(size, { sun: { across: 0.34, up: 0.13, size: 0.05 }, horizon: 0.58 }), {
      person: rosa,
      pose: { x: 0.33, y: 0.44, head: 0.46 },
      light: evening,
      wrap: 0.6,
      finish: { bloom: 0.6, exposure: 0.95, shadows: color('#2a1030', 0.5) },
    }),

  'neon-rain': (size) =>
    portrait(
      size,
      paintCity(size, {
        seed: 3,
        signs: ['#ff3d9a', '#3de0ff', '#ffb03d', '#8a5bff'],
        haze: color('#3a2a6a', 0.8),
        sky: [
          [0, color('#4a2a7a', 0.8)],
          [0.8, color('#080a1c')],
        ],
      }),
      {
        person: yuki,
        pose: yukiPose,
        light: neon,
        soft: 0.014,
        front: (s) => rain(s, 5),
        finish: { bloom: 0.7, contrast: 1.06 },
      },
    ),
  'neon-rain-before': (size) => snapshot(size, { ...yuki, outfit: 'sweater', colors: ['#8a96a0'] }, yukiPose, 'street'),

  'above-the-clouds': (size) =>
    portrait(size, cloudSea(size, { sun: { across: 0.2, up: 0.2 }, horizon: 0.62 }), {
      person: { ...otto, outfit: 'coat', colors: ['#d9a02e', '#4f6474'] },
      pose: ottoPose,
      light: {
        key: { color: [0.9, 0.6, 0.52], from: [0.7, -0.35, 0.5] },
        sky: [0.46, 0.42, 0.6],
        ground: [0.48, 0.4, 0.5],
        rim: { color: [3, 1.8, 1.2], from: [0.85, -0.5, 0], width: 12 },
      },
      wrap: 0.55,
      finish: { bloom: 0.5 },
    }),
  'above-the-clouds-before': (size) => snapshot(size, otto, ottoPose, 'room'),

  'moonlit-lake': (size) =>
    portrait(size, lake(size, { sun: { across: 0.05, up: 0.42 }, horizon: 0.56 }), {
      person: { look: cast.noor, outfit: 'dress', colors: ['#b9c6ea'], lean: 8, build: 0.8 },
      pose: { x: 0.34, y: 0.62, head: 0.27 },
      others: [
        {
          person: { look: cast.sam, outfit: 'shirt', colors: ['#dfe5f4'], lean: -6, mirrored: true },
          pose: { x: 0.66, y: 0.56, head: 0.28 },
        },
      ],
      light: {
        key: { color: [0.5, 0.6, 0.85], from: [0.3, -0.7, 0.6] },
        sky: [0.22, 0.28, 0.46],
        ground: [0.1, 0.14, 0.28],
        rim: { color: [1.5, 1.9, 2.8], from: [0.1, -0.95, 0], width: 10 },
      },
      front: (s) => drifting(s, { seed: 4, count: 26, colors: ['#ffe9a8', '#fff4cf'], size: 0.012, shape: 'spark' }),
      finish: { bloom: 0.6, exposure: 1.15 },
    }),

  'northern-lights': (size) =>
    portrait(size, arctic(size, { horizon: 0.66 }), {
      person: leo,
      pose: leoPose,
      light: frost,
      isFaceClear: true,
      front: (s) => drifting(s, { seed: 8, count: 90, colors: ['#ffffff'], size: 0.03, shape: 'snow' }),
      finish: { bloom: 0.4, exposure: 1.1 },
    }),
  'northern-lights-wide': (size) =>
    portrait(size, arctic(size, { horizon: 0.72, seed: 7 }), {
      person: leo,
      pose: { x: 0.3, y: 0.52, head: 0.38 },
      light: frost,
      finish: { bloom: 0.4, exposure: 1.1 },
    }),

  moonwalker: (size) =>
    portrait(size, moon(size, { horizon: 0.62, sun: { across: 0.17, up: 0.42, size: 0.15 } }), {
      person: { look: { ...cast.ada, mouth: 'happy01' }, outfit: 'space', colors: ['#e9e6e0', '#c9ccd4', '#e2572e'] },
      pose: { x: 0.46, y: 0.5, head: 0.3 },
      soft: 0.003,
      wrap: 0.1,
      light: {
        key: { color: [1.35, 1.28, 1.15], from: [-0.7, -0.35, 0.6] },
        sky: [0.16, 0.2, 0.32],
        ground: [0.24, 0.23, 0.23],
        rim: { color: [0.3, 0.8, 2.2], from: [0.8, -0.5, 0], width: 9 },
      },
      front: (s) => {
        const unit = (0.3 * s.height) / 570;
        return Picture.fromSvg(
          `<g transform="translate(${0.46 * s.width} ${0.5 * s.height}) scale(${unit}) translate(-490 -470)">${helmet()}</g>`,
          s,
        );
      },
      finish: { bloom: 0.35 },
    }),

  'dune-sea': (size) =>
    portrait(size, desert(size, { horizon: 0.5 }), {
      person: daughter,
      pose: { x: 0.32, y: 0.69, head: 0.26 },
      others: [{ person: father, pose: { x: 0.66, y: 0.52, head: 0.29 } }],
      light: sand,
      wrap: 0.5,
      finish: { bloom: 0.4 },
    }),
  'dune-sea-wide': (size) =>
    portrait(size, desert(size, { horizon: 0.5, seed: 3, sun: { across: -0.4, up: 0.24 } }), {
      person: daughter,
      pose: { x: 0.5, y: 0.69, head: 0.3 },
      others: [{ person: father, pose: { x: 0.7, y: 0.5, head: 0.35 } }],
      light: sand,
      wrap: 0.5,
      finish: { bloom: 0.4 },
    }),

  'petal-season': async (size) =>
    portrait(size, await blossoms(size), {
      person: {
        look: cast.nia,
        outfit: 'kimono',
        colors: ['#f3d6de', '#c9406e', '#7d2a52'],
        lean: -10,
        build: 0.7,
      },
      pose: { x: 0.4, y: 0.64, head: 0.3 },
      soft: 0.012,
      light: {
        key: { color: [1, 0.84, 0.8], from: [-0.5, -0.65, 0.55] },
        sky: [0.5, 0.38, 0.44],
        ground: [0.4, 0.28, 0.34],
        rim: { color: [2, 1.3, 1.4], from: [0.75, -0.65, 0], width: 11 },
      },
      isFaceClear: true,
      front: (s) =>
        drifting(s, { seed: 12, count: 70, colors: ['#ffd3e0', '#ffb3cd', '#ff94b8'], size: 0.055, shape: 'petal' }),
      finish: { bloom: 0.4 },
    }),
};
