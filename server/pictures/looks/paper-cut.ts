import { seeded } from '../../art/kit/random.ts';
import { drawnMask, type Photo } from '../base/photo.ts';
import { ink } from '../techniques/inks.ts';
import { type Collage, collage, lay } from '../techniques/paper.ts';
import { layPeople, layPet, layPicture } from '../techniques/paper-people.ts';
import { byHand, type Work } from './by-hand.ts';

/** A shape in a sheet whose area is a million. */
type Piece = readonly [shape: (w: number, h: number, round: number) => string, colour: string, lift: number];

const hill =
  (top: number, sway: number) =>
  (w: number, h: number, round: number): string => {
    const s = sway * (round % 2 ? -1 : 1);
    return `<path d="M-20 ${h * top}C${w * 0.2} ${h * top - s} ${w * 0.35} ${h * top + s} ${w * 0.56} ${h * top - s * 0.6}S${w * 0.88} ${h * top + s * 0.4} ${w + 30} ${h * top - s}V${h + 30}H-20Z"/>`;
  };
const disc = (x: number, y: number, r: number) => (w: number, h: number, round: number) =>
  `<circle cx="${w * (round % 2 ? 1 - x : x)}" cy="${h * y}" r="${r}"/>`;
const cloud = (x: number, y: number, size: number) => (w: number, h: number) =>
  `<path transform="translate(${w * x} ${h * y}) scale(${size})" d="M0 40C10 0 70 0 85 25C110 -10 170 0 170 40C200 40 202 72 176 74H10C-20 72 -24 42 0 40Z"/>`;
const firs = (top: number, tall: number, seed: number) => (w: number, h: number, round: number) => {
  const random = seeded(seed + round);
  const trees = Array.from({ length: 14 }, () => {
    const [x, y, t] = [w * random(), h * (top + 0.03 * random()), tall * (0.6 + 0.6 * random())];
    return `M${x} ${y - t}L${x + t * 0.16} ${y - t * 0.62}H${x + t * 0.08}L${x + t * 0.22} ${y - t * 0.28}H${x + t * 0.1}L${x + t * 0.28} ${y + 30}H${x - t * 0.28}L${x - t * 0.1} ${y - t * 0.28}H${x - t * 0.22}L${x - t * 0.08} ${y - t * 0.62}H${x - t * 0.16}Z`;
  });
  return `<path d="${trees.join('')}"/>${hill(top, 24)(w, h, round)}`;
};
const stars = (count: number, seed: number) => (w: number, h: number, round: number) => {
  const random = seeded(seed + round);
  const star = 'M0 -10L2.6 -3L10 -3L4 1.6L6.2 9L0 4.6L-6.2 9L-4 1.6L-10 -3L-2.6 -3Z';
  return Array.from(
    { length: count },
    () =>
      `<path d="${star}" transform="translate(${w * random()} ${h * 0.55 * random()}) scale(${0.6 + 1.2 * random()})"/>`,
  ).join('');
};
const waves = (top: number, r: number) => (w: number, h: number) => {
  let path = `M-20 ${h + 20}V${h * top}`;
  for (let x = -20; x < w + 2 * r; x += 2 * r) path += `a${r} ${r * 0.8} 0 0 0 ${2 * r} 0`;
  return `<path d="${path}V${h + 20}Z"/>`;
};
const leaves = (seed: number) => (w: number, h: number, round: number) => {
  const random = seeded(seed + round);
  const leaf = 'M0 0C40 -50 44 -130 0 -200C-44 -130 -40 -50 0 0Z';
  return Array.from({ length: 17 }, (_, at) => {
    const side = at % 2 ? 1 : -1;
    const [x, y] = [side > 0 ? w + 20 : -20, h * (0.02 + 0.98 * (at / 17))];
    return `<path d="${leaf}" transform="translate(${x} ${y}) rotate(${-side * (40 + 70 * random())}) scale(${(0.6 + 0.4 * random()) * Math.min(1, w / 850)})"/>`;
  }).join('');
};
/** A sheet with a wavy hole, through which everything is seen. */
const ring = (size: number, turn: number) => (w: number, h: number, round: number) => {
  const points = Array.from({ length: 72 }, (_, at) => {
    const a = (at / 72) * 2 * Math.PI;
    const far = size * (1 + 0.02 * Math.cos(a * 6 + turn * 2 + round) + 0.012 * Math.cos(a * 10));
    return `${w / 2 + (w / 2) * far * Math.sign(Math.cos(a)) * Math.abs(Math.cos(a)) ** 0.72} ${h / 2 + (h / 2) * far * Math.sign(Math.sin(a)) * Math.abs(Math.sin(a)) ** 0.72}`;
  });
  return `<path fill-rule="evenodd" d="M-30 -30H${w + 30}V${h + 30}H-30ZM${points.join('L')}Z"/>`;
};

interface Scene {
  ground: string;
  behind: readonly Piece[];
  front: readonly Piece[];
}

const scenes: Scene[] = [
  {
    ground: '#fbe3c0',
    behind: [
      [disc(0.72, 0.24, 104), '#f0603a', 7],
      [cloud(0.06, 0.24, 1.1), '#fff6e6', 7],
      [hill(0.54, 80), '#f2a65a', 8],
      [firs(0.64, 110, 5), '#e0763f', 8],
    ],
    front: [
      [ring(0.97, 0), '#7d3b5e', 10],
      [ring(1.05, 1), '#4a2a5e', 12],
      [ring(1.13, 2), '#2a1f4a', 13],
    ],
  },
  {
    ground: '#1f2a5a',
    behind: [
      [stars(34, 3), '#ffe9a8', 3],
      [disc(0.26, 0.2, 92), '#fff3c4', 8],
      [hill(0.5, 110), '#3d5a9a', 8],
      [hill(0.62, -70), '#3f83a8', 8],
      [waves(0.78, 60), '#5fc0c0', 8],
    ],
    front: [
      [ring(1, 1), '#4a3a8a', 10],
      [ring(1.08, 2), '#33286a', 12],
      [ring(1.16, 0), '#1a1640', 13],
    ],
  },
  {
    ground: '#d8f0e4',
    behind: [
      [disc(0.3, 0.22, 96), '#ffd166', 7],
      [cloud(0.62, 0.16, 1.2), '#ffffff', 7],
      [hill(0.5, 60), '#8fd0a0', 8],
      [hill(0.64, -80), '#4fae86', 8],
    ],
    front: [
      [leaves(4), '#2f8a6a', 9],
      [leaves(9), '#1c5f52', 11],
    ],
  },
  {
    ground: '#ffe1d6',
    behind: [
      [disc(0.5, 0.36, 330), '#ffc2b0', 6],
      [disc(0.5, 0.36, 250), '#ff9f8f', 7],
      [disc(0.5, 0.36, 170), '#f57a78', 8],
      [cloud(0.02, 0.5, 1.3), '#fff4ee', 8],
      [cloud(0.68, 0.6, 1.2), '#fff4ee', 8],
    ],
    front: [
      [waves(0.9, 52), '#d8546a', 9],
      [waves(0.95, 52), '#9a3358', 10],
    ],
  },
];

async function layAll(page: Collage, pieces: readonly Piece[], round: number): Promise<void> {
  const { width, height, unit } = page;
  for (const [shape, colour, lift] of pieces) {
    const drawn = `<g transform="scale(${unit})">${shape(width / unit, height / unit, round)}</g>`;
    lay(page, await drawnMask(drawn, page), ink(colour), lift);
  }
}

async function plain({ people, finer, coarse }: Work): Promise<Photo> {
  const page = collage(people.photo.width * finer, people.photo.height * finer, [255, 255, 255]);
  await layPicture(page, people, finer, coarse);
  return page;
}

async function made({ people, isAway, isPet, finer, coarse, turn, round }: Work): Promise<Photo> {
  const { ground, behind, front } = scenes[turn] as Scene;
  const page = collage(people.photo.width * finer, people.photo.height * finer, ink(ground));
  // All of it lies behind people: a leaf before somebody would lie on an eye some day.
  await layAll(page, [...behind, ...front], round);
  if (isAway) await (isPet ? layPet : layPeople)(page, people, finer, coarse);
  else await layPicture(page, people, finer, coarse, true);
  return page;
}

export const paperCut = byHand(plain, made, { most: 5, isInked: true });
