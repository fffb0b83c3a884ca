import { color, gradient, scale } from '../../../server/art/kit/color.ts';
import { finish } from '../../../server/art/kit/finish.ts';
import { Picture } from '../../../server/art/kit/picture.ts';
import { relief } from '../../../server/art/kit/relief.ts';
import { cast } from '../../../server/art/people/cast.ts';
import type { Look } from '../../../server/art/people/head.ts';
import type { Lighting, Person } from '../../../server/art/people/person.ts';
import { paintCity } from '../../../server/art/scenes/city.ts';
import { water } from '../../../server/art/scenes/deep.ts';
import { arctic, desert, moon } from '../../../server/art/scenes/places.ts';
import { forest } from '../../../server/art/scenes/things.ts';
import { type Draw, type Pose, portrait } from './compose.ts';
import { wall } from './tools.ts';

const light: Lighting = {
  key: { color: [0.95, 0.88, 0.8], from: [-0.5, -0.55, 0.65] },
  sky: [0.42, 0.42, 0.46],
  ground: [0.3, 0.26, 0.26],
  rim: { color: [1.3, 1.2, 1.2], from: [0.85, -0.4, 0], width: 9 },
};

const close: Pose = { x: 0.49, y: 0.5, head: 0.68 };
const half: Pose = { x: 0.49, y: 0.34, head: 0.4 };

const shown =
  (person: Person, tint: string, pose = close): Draw =>
  (size) =>
    portrait(size, wall(size, tint), {
      person,
      pose,
      light,
      soft: 0,
      wrap: 0.1,
      finish: { bloom: 0.15, grain: 0.01, vignette: 0.1 },
    });

const model: Look = { ...cast.mia, mouth: 'happy01' };
const inTee = (look: Partial<Look>): Person => ({
  look: { ...model, ...look },
  outfit: 'tee',
  colors: ['#ece6dc'],
  build: 0.86,
});

const hair: Record<string, Partial<Look>> = {
  'copper-bob': { hair: 19, hairColor: '#c2562a' },
  'long-waves': { hair: 35, hairColor: '#7a4a2c' },
  pixie: { hair: 43, hairColor: '#e0b45a' },
  'high-bun': { hair: 38, hairColor: '#3a2522' },
  'natural-curls': { hair: 24, hairColor: '#2a1c1a', skin: '#9a6040' },
  'silver-fringe': { hair: 13, hairColor: '#c9c8d4' },
};

const makeup: Record<string, Partial<Look>> = {
  'bare-glow': { lips: '#c07a6a', blush: 0.3 },
  'red-lip': { lips: '#c4152c', blush: 0.25 },
  'smoky-eye': { lids: '#3a3048', lips: '#a8625c', blush: 0.2 },
  'peach-blush': { lids: '#f2a07a', lips: '#e0705a', blush: 0.95 },
  berry: { lids: '#9a4a8a', lips: '#7a1a4a', blush: 0.5 },
  'stage-gold': { lids: '#e0a82a', lips: '#a8302a', blush: 0.4 },
};

const clothes: Record<string, Pick<Person, 'outfit' | 'colors'>> = {
  'trench-coat': { outfit: 'coat', colors: ['#c9a878', '#f4efe6'] },
  'evening-suit': { outfit: 'suit', colors: ['#1a1c2c', '#f6f2ea', '#8a1f30'] },
  'summer-shirt': { outfit: 'shirt', colors: ['#5fb4c4'] },
  'wool-sweater': { outfit: 'sweater', colors: ['#d8784a'] },
  'leather-jacket': { outfit: 'coat', colors: ['#2c2426', '#d8d4cc'] },
  denim: { outfit: 'shirt', colors: ['#3f5f9a'] },
};

const moods: Record<string, Partial<Look>> = {
  smile: { mouth: 'happy01', eyes: 4 },
  laugh: { mouth: 'happy05', eyes: 1, brows: 5 },
  calm: { mouth: 'happy03', eyes: 19, brows: 7 },
  surprise: { mouth: 'sad01', eyes: 21, brows: 5 },
  wink: { mouth: 'happy02', eyes: 18 },
  serious: { mouth: 'sad09', eyes: 8, brows: 10 },
};

const named = <T>(
  folder: string,
  table: Record<string, T>,
  draw: (value: T, index: number) => Draw,
): Record<string, Draw> =>
  Object.fromEntries(
    Object.entries(table).map(([name, value], index) => [`options/${folder}/${name}`, draw(value, index)]),
  );

const strong: Record<string, number> = {
  toned: 0.84,
  athletic: 0.92,
  swimmer: 1,
  boxer: 1.07,
  power: 1.14,
  champion: 1.22,
};

/** A lay figure of clay; shoulders, waist and height are shares of the usual. */
const layFigure =
  (shoulders: number, waist: number, tall: number): Draw =>
  async (size) => {
    const s = 92 * shoulders;
    const w = 52 * waist;
    const svg = `<g transform="translate(320 600) scale(${0.55 + 0.45 * tall} ${tall}) translate(-320 -600)">
      <path d="M${320 - 34} 330L${320 - 44} 596H${320 - 10}L318 400L${320 + 10} 596H${320 + 44}L${320 + 34} 330Z" fill="#e8a888"/>
      <path d="M${320 - s} 190C${320 - s} 168 ${320 - 40} 158 320 158S${320 + s} 168 ${320 + s} 190C${320 + s} 230 ${320 + w} 250 ${320 + w} 290S${320 + 70} 350 ${320 + 64} 372H${320 - 64}C${320 - 70} 350 ${320 - w} 330 ${320 - w} 290S${320 - s} 230 ${320 - s} 190Z" fill="#7a5be0"/>
      <path d="M${320 - s + 8} 184C${320 - s - 34} 220 ${320 - s - 36} 290 ${320 - s - 26} 356M${320 + s - 8} 184C${320 + s + 34} 220 ${320 + s + 36} 290 ${320 + s + 26} 356" stroke="#e8a888" stroke-width="34" stroke-linecap="round" fill="none"/>
      <ellipse cx="320" cy="92" rx="48" ry="58" fill="#e8a888"/></g>`;
    const picture = wall(size, '#cfd6ea').over(
      await relief(
        svg,
        size,
        { key: [0.95, 0.88, 0.8], from: [-0.5, -0.6, 0.6], ambient: [0.42, 0.4, 0.46] },
        { viewBox: '0 0 640 640', depth: 1.3 },
      ),
    );
    return finish(picture, { bloom: 0.15, grain: 0.01, vignette: 0.1 });
  };

const bodies: Record<string, Draw> = {};
for (const [step, name] of ['', '-light', '-medium', '-strong'].entries()) {
  const by = step === 0 ? 2 : step;
  bodies[`options/body-contour/waist${name}`] = layFigure(1, 1.18 - 0.16 * by, 0.94);
  bodies[`options/body-contour/shoulders${name}`] = layFigure(0.86 + 0.12 * by, 1, 0.94);
  bodies[`options/body-contour/height${name}`] = layFigure(0.96, 0.96, 0.7 + 0.1 * by);
}

const woods: Draw = async (size) => {
  const picture = Picture.paint(size, (_x, y) =>
    gradient(
      [
        [0, color('#f4d9a8')],
        [1, color('#8fb8a8')],
      ],
      y / size.height,
    ),
  );
  for (const [seed, foot, tint] of [
    [3, 0.62, '#7aa898'],
    [5, 0.78, '#3f7468'],
    [8, 1, '#153f3a'],
  ] as const) {
    picture.over(await Picture.fromSvg(forest(size, { seed, foot, tall: 0.5, count: 9, color: tint }), size));
  }
  return finish(picture);
};

const themes: Record<string, Draw> = {
  space: (size) => finish(moon(size, { horizon: 0.72, sun: { across: 0.08, up: 0.4, size: 0.24 } })),
  forest: woods,
  city: (size) =>
    finish(
      paintCity(size, {
        seed: 3,
        signs: ['#ff3d9a', '#3de0ff', '#ffb03d'],
        haze: color('#3a2a6a', 0.8),
        sky: [
          [0, color('#4a2a7a', 0.8)],
          [1, scale(color('#080a1c'), 1)],
        ],
      }),
    ),
  ocean: (size) => finish(Picture.paint(size, (x, y) => water(x / size.width, y / size.height, 0, 1))),
  desert: (size) => finish(desert(size, { horizon: 0.5, sun: { across: -0.2, up: 0.28, size: 0.08 } })),
  winter: (size) => finish(arctic(size, { horizon: 0.66 })),
};

export const optionCovers: Record<string, Draw> = {
  ...named('hair', hair, (look, at) => shown(inTee(look), ['#7fa8a0', '#c9a08a', '#8a9ac0'][at % 3] as string)),
  ...named('makeup', makeup, (look) => shown(inTee({ hair: 29, ...look }), '#d8a8b0')),
  ...named('expression', moods, (look) => shown({ ...inTee({ ...cast.kai, ...look }), build: 0.94 }, '#e8b85a')),
  ...named('dress-up', clothes, (worn) => shown({ ...inTee({ ...cast.yuki }), ...worn }, '#a8b4a0', half)),
  ...named('muscle', strong, (build) =>
    shown({ look: cast.sam, outfit: 'tank', colors: ['#2a3040', '#5a3422'], build }, '#b0a490', half),
  ),
  ...bodies,
  ...named('diy-theme', themes, (draw) => draw),
};
