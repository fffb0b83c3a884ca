import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import { see, side } from '../../base/parts.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { Refusal } from '../../refusal.ts';
import { colourAt, shareAt } from '../bend.ts';
import { withClosedLips } from './closed-lips.ts';
import type { Place } from './cut.ts';
import { isClear, isDrawn, tallOf, turned } from './face.ts';
import { wearsGlasses } from './glasses.ts';
import { type Pull, rubber } from './rubber.ts';
import { type Spot, type Upright, upright } from './upright.ts';

/** All sizes are in distances of the eyes' outer corners. */
export interface Mimic {
  /** How far the corners of the mouth lie above its middle, at least or at most: 0 is level. */
  smile?: readonly [least: number, most: number];
  /** How much farther the corners rise, whatever they do already. */
  lift?: number;
  /** How wide the mouth is, at least and at most. */
  wide: readonly [least: number, most: number];
  /** How thick lips are, in times of now. */
  lips?: number;
  /** How far the lower lip and the chin fall. */
  jaw?: number;
  /** How far cheeks and lower lids rise. */
  cheeks?: number;
  /** How far the brows rise, and how far their inner ends come together. */
  brows?: number;
  frown?: number;
  /** How open the eyes are, in times of now. */
  eyes: number;
  /** From the upper lid, 0, to the lower one, 1: where they would meet. */
  meet?: number;
  /** Whether the mouth is closed. */
  closed?: true;
}

const lids = [
  {
    upper: [33, 246, 161, 160, 159, 158, 157, 173, 133],
    lower: [33, 7, 163, 144, 145, 153, 154, 155, 133],
    crease: [247, 30, 29, 27, 28, 56, 190],
  },
  {
    upper: [362, 398, 384, 385, 386, 387, 388, 466, 263],
    lower: [362, 382, 381, 380, 374, 373, 390, 249, 263],
    crease: [414, 286, 258, 257, 259, 260, 467],
  },
] as const;
const jaw = [58, 172, 136, 150, 149, 176, 148, 152, 377, 400, 378, 379, 365, 397, 288];
const still = [
  1, 2, 4, 5, 6, 168, 197, 195, 98, 327, 64, 294, 48, 278, 10, 109, 338, 67, 297, 54, 284, 127, 356, 234, 454, 93, 323,
  132, 361,
];
/** Brows take the forehead along: half of the way up it moves half as far. */
const forehead = [9, 151, 108, 337, 69, 299, 104, 333, 68, 298] as const;

/** What lids, brows, cheeks and lips do. Lips and what can be seen between them go together. */
function pullsIn({ points, back }: Upright, wanted: Mimic): Pull[] {
  const { lift = 0, cheeks = 0, frown = 0, brows = 0, eyes, meet = 0.5, lips = 1, jaw: fall = 0 } = wanted;
  const at = (point: number) => points[point] as Spot;
  const moved = (point: number, across: number, down: number, away = 0): Pull => {
    const [u, v, w] = at(point);
    return { from: back([u, v, w]), to: back([u + across, v + down, w + away]) };
  };
  const lidPulls = lids.flatMap(({ upper, lower, crease }) => {
    const tall = at(lower[4])[1] - at(upper[4])[1];
    const middle = (at(upper[0])[0] + at(upper[8])[0]) / 2;
    const ring = (line: readonly number[]) =>
      line.map((point, place) => {
        const [top, bottom] = [at(upper[place] as number)[1], at(lower[place] as number)[1]];
        const by = (at(point)[1] - top - (bottom - top) * meet) * (eyes - 1);
        // Eyes that only get taller are those of a doll.
        return moved(point, (at(point)[0] - middle) * Math.max(0, eyes - 1) * 0.3, by);
      });
    return [...ring(upper), ...ring(lower), ...crease.map((point) => moved(point, 0, (1 - eyes) * tall * 0.6))];
  });
  const browPulls = rings.brows.flatMap((brow, eye) =>
    brow.map((point) => {
      const inner = smooth(0.5, 0.1, Math.abs(at(point)[0])) * frown;
      return moved(point, eye ? -inner * 0.5 : inner * 0.5, inner * 0.4 - brows);
    }),
  );
  const [left, right] = [at(61), at(291)];
  const [middle, lower] = [(left[0] + right[0]) / 2, (at(13)[1] + at(14)[1]) / 2];
  const smile = lower - (left[1] + right[1]) / 2;
  const [least, most] = wanted.smile ?? [-1, 1];
  const aim = clamp(smile + lift, least, most);
  const now = right[0] - left[0];
  // Pulled farther, or pushed together, lips are rubber.
  const wider = clamp(clamp(now, ...wanted.wide) / now, 0.84, 1.08) - 1;
  const lipPulls = [...rings.lips, ...rings.mouth].map((point) => {
    const [x, y] = at(point);
    const out = clamp((2 * Math.abs(x - middle)) / now);
    const corner = x < middle ? left : right;
    // Both corners come to lie equally high.
    const rise = corner[1] - (lower - aim);
    const thinner = (y - lower) * (lips - 1) * (1 - out);
    const hang = y > lower ? fall * (1 - out ** 2) : 0;
    return moved(
      point,
      (x - middle) * wider,
      thinner + hang - rise * (out ** 1.8 - 0.15),
      Math.max(0, wider) * 0.1 * out,
    );
  });
  return [
    ...still.map((point) => moved(point, 0, 0)),
    ...forehead.map((point, place) => moved(point, 0, brows * (place ? -0.5 : -0.8))),
    ...lidPulls,
    ...browPulls,
    ...lipPulls,
    ...jaw.map((point) => moved(point, 0, fall * smooth(0.35, 0, Math.abs(at(point)[0])))),
    ...[205, 425, 50, 280, 101, 330].map((point) => moved(point, 0, -cheeks)),
  ];
}

/** The mesh sees a little between closed lips, too. */
const leastGap = 0.045;
/** Lips that are thin beside what shows between them look toothless when they close over it. */
const mostClosed = 0.65;
/** Pixels of a face whose lips can be closed. */
const leastTall = 120;

/** How far aside somebody may look whose open lips move. */
const mostAside = 1.05;

const gapOf = ({ points }: Upright) => (points[14] as Spot)[1] - (points[13] as Spot)[1];

/** Of both lips. */
function thicknessOf({ points }: Upright): number {
  const [top, above, below, bottom] = [0, 13, 14, 17].map((at) => (points[at] as Spot)[1]) as [
    number,
    number,
    number,
    number,
  ];
  return bottom - below + above - top;
}

type Cover = (x: number, y: number) => number;

/** What of a head can move: skin and hair, but neither hats and glasses nor the wall beside it. And where hair is. */
async function looseIn(photo: Photo, { left, top, right, bottom }: Face): Promise<{ loose: Cover; hairy: Cover }> {
  const [x, y, wide] = [(left + right) / 2, (top + bottom) / 2, (bottom - top) * 1.8];
  const { kinds, person } = await see(photo, { x, y, width: wide, height: wide });
  const [hair, skin] = kinds;
  const soft = soften(
    person.map((value, at) => value * Math.min(1, (hair[at] as number) + (skin[at] as number))),
    side,
    side,
    6,
  ).map((value) => smooth(0.35, 0.95, value));
  const [fromX, fromY] = [x - wide / 2, y - wide / 2];
  const coverOf =
    (mask: Mask): Cover =>
    (u, v) =>
      shareAt(mask, side, ((u - fromX) / wide) * side, ((v - fromY) / wide) * side);
  return { loose: coverOf(soft), hairy: coverOf(hair) };
}

/** Whether lips are pursed for a kiss: pulled into a smile, they would be those of a fish. */
function arePursed(face: Upright): boolean {
  const at = (point: number) => face.points[point] as Spot;
  return thicknessOf(face) > (at(291)[0] - at(61)[0]) * 0.42;
}

/** Whether both eyes are open, and not behind hair. */
const areOpen = ({ points, back }: Upright, hairy: Cover) =>
  lids.every(({ upper, lower }) => {
    const ring = [...upper, ...lower].map((point) => points[point] as Spot);
    const [across, down] = [0, 1].map((axis) => ring.map((place) => place[axis] as number)) as [number[], number[]];
    const open = (Math.max(...down) - Math.min(...down)) / (Math.max(...across) - Math.min(...across));
    const hidden = ring.map(back).reduce((sum, [x, y]) => sum + hairy(x, y), 0);
    return open > 0.2 && hidden < ring.length * 0.3;
  });

/** Gives a face another expression,: skin, lips and lids move, nothing is painted. */
export async function mimic(photo: Photo, face: Face, wanted: Mimic): Promise<Photo> {
  const drawn = await isDrawn(photo, face);
  const hasGlasses = !drawn && (await wearsGlasses(photo, face));
  const seen = upright(face);
  if (wanted.lift && !drawn && arePursed(seen)) throw new Refusal('Choose a photo with relaxed lips.');
  const isSurprised = (wanted.brows ?? 0) > 0;
  // They would bend with the brows behind them.
  if (isSurprised && hasGlasses) throw new Refusal('Choose a photo without glasses.');
  const gap = gapOf(seen);
  // Drawn, in a blur or of a few pixels, closed lips are a scar.
  // Of a mouth that is seen from aside, the mesh guesses how far it is open.
  if ((wanted.closed || wanted.lift) && !drawn && gap > leastGap && turned(face) > mostAside)
    throw new Refusal('Choose a photo that shows the face from the front.');
  const closes = wanted.closed && gap > leastGap;
  const canClose =
    !drawn && gap < mostClosed * thicknessOf(seen) && tallOf(face) > leastTall && (await isClear(photo, face));
  if (closes && !canClose) throw new Refusal('Choose a photo with the mouth closed.');
  // Teeth pushed together are a grimace: who shows them stays as glad.
  const isGlad = isSurprised && gap > leastGap;
  const mouth = wanted.closed ? withClosedLips(photo, face) : { photo, face };
  const head = upright(mouth.face);
  const tall = face.bottom - face.top;
  const area = {
    left: face.left - tall * 0.2,
    top: face.top - tall * 0.2,
    right: face.right + tall * 0.2,
    bottom: face.bottom + tall * 0.25,
  };
  const corners = [area.left, (area.left + area.right) / 2, area.right].flatMap((x) =>
    [area.top, area.bottom].map((y): Place => [x, y]),
  );
  // Hats, and hair beside the face, stay.
  const [cx, cy] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
  const around = rings.oval
    .filter((_, place) => place % 3 === 0)
    .map((point): Place => {
      const [x, y] = face.points[point] as Place;
      return [cx + (x - cx) * 1.2, cy + (y - cy) * 1.2];
    });
  const { loose, hairy } = drawn ? { loose: () => 1, hairy: () => 0 } : await looseIn(photo, face);
  if (wanted.eyes > 1 && !drawn && !hasGlasses && !areOpen(head, hairy))
    throw new Refusal('Choose a photo that shows both eyes open.');
  // Below a hat brows have no room to rise.
  const room = Math.min(
    ...[105, 334].map((point) => {
      const [x, y] = face.points[point] as Place;
      return loose(x, y - tall * 0.08);
    }),
  );
  const own = { ...wanted, eyes: hasGlasses ? 1 : wanted.eyes, brows: (wanted.brows ?? 0) * room };
  if (isGlad) Object.assign(own, { smile: undefined, wide: [0, 1] });
  // A laugh stretches lips: relaxed, they are fuller.
  if (closes) own.lips = 1 + 2.5 * gap;
  const bent = rubber(
    photo,
    [...pullsIn(head, own), ...[...corners, ...around].map((place) => ({ from: place, to: place }))],
    area,
  );
  const { width, height } = photo;
  const data = photo.data.slice();
  const [colour, shift] = [
    [0, 0, 0],
    [0, 0],
  ] as [number[], number[]];
  for (let y = Math.max(0, Math.ceil(area.top)); y < Math.min(height, area.bottom); y++)
    for (let x = Math.max(0, Math.ceil(area.left)); x < Math.min(width, area.right); x++) {
      const by = loose(x, y);
      if (by < 0.01) continue;
      bent(x, y, shift);
      colourAt(mouth.photo, x + (shift[0] as number) * by, y + (shift[1] as number) * by, colour);
      data.set(colour, (y * width + x) * 3);
    }
  return { ...photo, data };
}
