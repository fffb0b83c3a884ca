import { seeded } from '../../art/kit/random.ts';
import { layOver } from '../base/people.ts';
import { type Photo, resizeMask } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { skyOf } from '../places/sky.ts';
import { drawnOver, ground, type Sheet } from '../techniques/ground.ts';
import { flat, ink } from '../techniques/inks.ts';
import { inPanel } from '../techniques/panel.ts';
import { unitOf } from '../techniques/study.ts';
import { printed, woodcut } from '../techniques/woodcut.ts';
import { byHand, type Work } from './by-hand.ts';

const line = '#1f2438';
const sky = (stops: readonly (readonly [number, string])[], { w, h }: Sheet) =>
  `<defs><linearGradient id="sky" x2="0" y2="1">${stops.map(([at, colour]) => `<stop offset="${at}" stop-color="${colour}"/>`).join('')}</linearGradient></defs><rect width="${w}" height="${h}" fill="url(#sky)"/>`;

const mountain = ({ w, h }: Sheet, top: number, fill: string, snow: string) => {
  const [x, y] = [w * 0.34, h * top];
  return `<path d="M${-w * 0.3} ${h * 0.86}C${w * 0.02} ${h * 0.74} ${x - 110} ${y + 110} ${x - 44} ${y}Q${x} ${y - 16} ${x + 44} ${y}C${x + 130} ${y + 120} ${w * 0.74} ${h * 0.74} ${w * 1.2} ${h * 0.86}V${h}H${-w * 0.3}Z" fill="${fill}" stroke="${line}" stroke-width="4"/>
    <path d="M${x - 44} ${y}Q${x} ${y - 16} ${x + 44} ${y}L${x + 102} ${y + 82}L${x + 74} ${y + 104}L${x + 52} ${y + 78}L${x + 34} ${y + 136}L${x + 10} ${y + 88}L${x - 16} ${y + 128}L${x - 34} ${y + 82}L${x - 70} ${y + 116}L${x - 96} ${y + 76}Z" fill="${snow}"/>`;
};

const band = (x: number, y: number, w: number, fill: string) =>
  `<path d="M${x} ${y}h${w}a15 15 0 0 1 0 30h${-w * 0.2}a15 15 0 0 0 0 30h${-w * 0.5}a15 15 0 0 1 0 -30h${-w * 0.3}a15 15 0 0 1 0 -30Z" fill="${fill}"/>`;

/** Rows of arcs, as the sea is printed. */
function sea({ w, h }: Sheet, top: number, r: number): string {
  let out = '';
  for (let row = 0; h * top + row * r * 0.52 < h + r; row++)
    for (let x = row % 2 ? 0 : -r; x < w + r; x += r * 2)
      for (const [share, fill] of [
        [1, '#1d3557'],
        [0.93, '#f4ead2'],
        [0.77, '#2f5d86'],
        [0.6, '#f4ead2'],
        [0.46, '#5f93ad'],
        [0.28, '#f4ead2'],
        [0.17, '#1d3557'],
      ] as const)
        out += `<circle cx="${x}" cy="${h * top + r + row * r * 0.52}" r="${r * share}" fill="${fill}"/>`;
  return out;
}

/** A branch that comes in from a corner, with blossoms or maple leaves. */
function branch({ w, h }: Sheet, seed: number, colours: readonly string[], isLeaf: boolean): string {
  const random = seeded(seed);
  const twig = (x: number, y: number, turn: number, long: number, wide: number): string => {
    const [toX, toY] = [x + long * Math.cos(turn), y + long * Math.sin(turn)];
    let out = `<path d="M${x} ${y}Q${x + long * 0.5 * Math.cos(turn - 0.3)} ${y + long * 0.5 * Math.sin(turn - 0.3)} ${toX} ${toY}" fill="none" stroke="#3a2a26" stroke-width="${wide}" stroke-linecap="round"/>`;
    if (wide > 4)
      for (const side of [-0.55, 0.15, 0.6])
        out += twig(toX, toY, turn + side + 0.2 * (random() - 0.5), long * 0.66, wide * 0.55);
    for (let k = 0; k < 3; k++) {
      const share = 0.35 + 0.65 * random();
      const [cx, cy, r] = [
        x + (toX - x) * share + 30 * (random() - 0.5),
        y + (toY - y) * share + 30 * (random() - 0.5),
        13 + 9 * random(),
      ];
      const fill = colours[Math.floor(random() * colours.length)];
      const petal = isLeaf
        ? 'M0 4L-3 -6L-11 -9L-5 -12L-8 -20L-2 -17L0 -26L2 -17L8 -20L5 -12L11 -9L3 -6Z'
        : 'M0 0C-9 -6 -8 -17 -2 -17L0 -14L2 -17C8 -17 9 -6 0 0Z';
      const one = Array.from(
        { length: isLeaf ? 1 : 5 },
        (_, at) => `<path d="${petal}" transform="rotate(${at * 72})"/>`,
      ).join('');
      out += `<g transform="translate(${cx} ${cy}) rotate(${random() * 360}) scale(${r / 13})" fill="${fill}" stroke="${line}" stroke-width="1">${one}${isLeaf ? '' : '<circle r="3" fill="#e3b04a" stroke="none"/>'}</g>`;
    }
    return out;
  };
  return twig(w * 1.03, h * 0.02, 2.72, w * 0.34, 17);
}

type Spot = readonly [x: number, y: number];

interface Print {
  /** The colour of what stays behind people. */
  room: string;
  /** Where its sun or moon is, and how large. */
  sun: readonly [x: number, y: number, r: number];
  behind: (sheet: Sheet, round: number, sun: Spot) => string;
  front?: (sheet: Sheet) => string;
  /** Comes in from a corner behind people, if they leave it free. */
  hung?: (sheet: Sheet, round: number) => string;
  /** What hangs or falls before a picture without people. */
  air?: (sheet: Sheet, round: number) => string;
}
const disc = ({ w, h }: Sheet, [x, y]: Spot, r: number, fill: string) =>
  `<circle cx="${w * x}" cy="${h * y}" r="${r}" fill="${fill}"/>`;
const snow = ({ w, h }: Sheet, seed: number) => {
  const random = seeded(seed);
  return Array.from(
    { length: 130 },
    () => `<circle cx="${random() * w}" cy="${random() * h}" r="${2.5 + 6 * random() ** 2}" fill="#f7f1e2"/>`,
  ).join('');
};

const blossoms = (sheet: Sheet, round: number) => branch(sheet, 4 + round, ['#f7d3d0', '#f0a8a8', '#fbeee4'], false);
const maple = (sheet: Sheet, round: number) => branch(sheet, 9 + round, ['#c23a2a', '#e0742f', '#a8281f'], true);

const prints: Print[] = [
  {
    room: '#4b7a90',
    sun: [0.74, 0.2, 128],
    behind: (sheet, _round, sun) =>
      sky(
        [
          [0, '#27496d'],
          [0.16, '#7aa3ad'],
          [0.42, '#f1ddb4'],
          [1, '#eec48f'],
        ],
        sheet,
      ) +
      disc(sheet, sun, 128, '#d1432f') +
      mountain(sheet, 0.34, '#4a6b83', '#f7f0de') +
      band(30, sheet.h * 0.2, 210, '#f7efdb') +
      band(sheet.w * 0.62, sheet.h * 0.38, 260, '#f7efdb'),
    front: (sheet) => sea(sheet, 0.9, 58),
  },
  {
    room: '#7fa08f',
    sun: [0.28, 0.24, 110],
    behind: (sheet, _round, sun) =>
      sky(
        [
          [0, '#f0b9a0'],
          [0.4, '#f6e3c6'],
          [1, '#a9c3b4'],
        ],
        sheet,
      ) +
      disc(sheet, sun, 110, '#f7f0de') +
      mountain(sheet, 0.5, '#8fa99a', '#f7f0de'),
    hung: blossoms,
    air: blossoms,
  },
  {
    room: '#3f6488',
    sun: [0.7, 0.2, 118],
    behind: (sheet, round, sun) =>
      sky(
        [
          [0, '#10203c'],
          [0.5, '#35607f'],
          [1, '#a9bcb8'],
        ],
        sheet,
      ) +
      disc(sheet, sun, 118, '#f6e7b8') +
      band(sheet.w * 0.5, sheet.h * 0.24, 330, '#4a728a') +
      mountain(sheet, 0.42, '#dfe4dc', '#f7f1e2') +
      snow(sheet, round),
    air: snow,
  },
  {
    room: '#c07a4a',
    sun: [0.26, 0.22, 120],
    behind: (sheet, _round, sun) =>
      sky(
        [
          [0, '#c9543a'],
          [0.22, '#eeb070'],
          [0.6, '#f4e2b8'],
          [1, '#e0c38c'],
        ],
        sheet,
      ) +
      disc(sheet, sun, 120, '#b8322a') +
      band(sheet.w * 0.08, sheet.h * 0.42, 300, '#f7efdb'),
    hung: maple,
    air: maple,
    front: (sheet) => sea(sheet, 0.92, 46),
  },
];

/** The maker's red seal. */
const seal = ({ w, h }: Sheet, [x, y]: Spot) =>
  `<g transform="translate(${w * x} ${h * y})"><rect width="50" height="66" rx="6" fill="#b8322a"/><path d="M12 14H38M25 14V32M12 24V32H38V24M14 44H36M25 38V56M14 56H36" fill="none" stroke="#f4ead2" stroke-width="4.5"/></g>`;

/** How much of a part of the picture people cover; its sides are shares of the picture's. */
function coveredIn(
  { mask, photo: { width, height } }: People,
  left: number,
  top: number,
  right: number,
  bottom: number,
) {
  let [all, covered] = [0, 0];
  for (let y = Math.round(height * top); y < height * bottom; y += 4)
    for (let x = Math.round(width * left); x < width * right; x += 4) {
      all++;
      covered += mask[y * width + x] as number;
    }
  return covered / Math.max(1, all);
}

/** How large a branch may be that doesn't reach a head: it would grow out of it, like antlers. */
const branchFor = (people: People) =>
  [1, 0.8, 0.62].find((size) => coveredIn(people, 1 - 0.72 * size, 0, 1, 0.5 * size) < 0.01);

/** Where a sun hangs free: on somebody's crown it would be a hat. Else it is a halo. */
function sunSpot(people: People, [x, y, r]: Print['sun']): Spot {
  const { faces, photo } = people;
  const unit = unitOf(photo);
  const [a, b] = [(1.08 * r * unit) / photo.width, (1.08 * r * unit) / photo.height];
  const coveredAt = ([u, v]: Spot) =>
    coveredIn(people, Math.max(0, u - a), Math.max(0, v - b), Math.min(1, u + a), v + b);
  const spots = [y, 0.15].flatMap((v) => [x, 1 - x, 0.5, 0.14, 0.86].map((u): Spot => [u, v]));
  const free = spots.find((spot) => coveredAt(spot) < 0.005);
  const [face] = faces;
  if (free || !face || coveredAt([x, y]) > 0.3) return free ?? [x, y];
  return [(face.left + face.right) / 2 / photo.width, (face.top * 0.7 + face.bottom * 0.3) / photo.height];
}

/** Where the seal lies on nobody, and on no sun, if there is such a corner. */
function sealSpot(people: People, turn: number, [u, v]: Spot): Spot {
  const [near, far] = turn % 2 ? [0.06, 0.88] : [0.88, 0.06];
  const spots: Spot[] = [
    [near, 0.86],
    [far, 0.86],
    [near, 0.06],
    [far, 0.06],
  ];
  const isFree = ([x, y]: Spot) =>
    coveredIn(people, x, y, x + 0.06, y + 0.08) < 0.05 &&
    (Math.abs(x + 0.03 - u) > 0.2 || Math.abs(y + 0.04 - v) > 0.2);
  return spots.find(isFree) ?? (spots[0] as Spot);
}

async function made({ people, isAway, finer, coarse, turn, round }: Work): Promise<Photo> {
  const { room, sun, behind, hung, front, air } = prints[turn] as Print;
  const spot = sunSpot(people, sun);
  const size = hung && branchFor(people);
  const place = await ground({ width: people.photo.width * finer, height: people.photo.height * finer }, (sheet) => {
    const branch = size
      ? `<g transform="translate(${sheet.w * (1 - size)} 0) scale(${size})">${hung(sheet, round)}</g>`
      : '';
    return behind(sheet, round, spot) + branch;
  });
  let picture = await woodcut(people, { finer, coarse, isAway, room });
  if (isAway) {
    const mask = finer === 1 ? people.mask : await resizeMask(people.mask, people.photo, picture.width, picture.height);
    picture = layOver(place, picture, mask);
  }
  const isLow = people.faces.some(({ bottom }) => bottom > people.photo.height * 0.8);
  // A branch hangs from the sky, never before an eye.
  const isOpen = !isAway && !people.mask.some((value) => value > 0.5) && (await skyOf(people.photo)) !== undefined;
  const over = await drawnOver(picture, (sheet) => {
    const near = isAway ? (isLow ? '' : front?.(sheet)) : isOpen && air?.(sheet, round);
    return (near || '') + seal(sheet, isAway ? sealSpot(people, turn, spot) : [turn % 2 ? 0.06 : 0.88, 0.86]);
  });
  const whole = layOver(picture, over.photo, over.mask);
  return printed(await inPanel(flat(whole, ink('#f0e5cc')), whole, 0.93, [[ink(line), 3]]));
}

export const woodblock = byHand(
  async ({ people, finer, coarse }) => printed(await woodcut(people, { finer, coarse })),
  made,
  { isInked: true },
);
