import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import { see, side } from '../../base/parts.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { Refusal } from '../../refusal.ts';
import { colourAt, shareAt } from '../bend.ts';
import type { Place } from './cut.ts';
import { isDrawn } from './face.ts';
import { wearsGlasses } from './glasses.ts';
import { type Pull, rubber } from './rubber.ts';
import { type Upright, upright } from './upright.ts';

/** All sizes are in distances of the eyes' outer corners. */
export interface Mimic {
  /** How far the corners of the mouth rise, and move outwards. */
  lift: number;
  /** How much of a smile goes. */
  sober?: number;
  wider?: number;
  /** How far the brows rise, and how far their inner ends fall. */
  brows?: number;
  frown?: number;
  /** How open the eyes are, in times of now. */
  eyes: number;
  /** From the upper lid, 0, to the lower one, 1: where they would meet. */
  meet?: number;
  /** How thick lips are, in times of now. */
  lips?: number;
  /** Lips alone are enough: behind glasses eyes stay as they are. */
  isInLips?: boolean;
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
  1, 2, 4, 5, 6, 168, 197, 195, 98, 327, 64, 294, 48, 278, 9, 151, 10, 109, 338, 67, 297, 54, 284, 21, 251, 162, 389,
  127, 356, 234, 454, 93, 323, 132, 361,
];

/** What lids, brows, cheeks and lips do, on a head that is upright. Lips and what can be seen between them go together. */
function pullsIn({ points, span, aside }: Upright, wanted: Mimic): Pull[] {
  const { frown = 0, brows = 0, eyes, meet = 0.5, lips = 1 } = wanted;
  const at = (point: number) => points[point] as Place;
  const smile = Math.max(0, at(13)[1] - (at(61)[1] + at(291)[1]) / 2);
  const lift = wanted.lift * span * (1 - 0.3 * aside) - (wanted.sober ?? 0) * smile;
  const wider = (wanted.wider ?? 0) * span * (1 - 0.7 * aside);
  const moved = (point: number, across: number, down: number): Pull => {
    const from = at(point);
    return { from, to: [from[0] + across, from[1] + down] };
  };
  const lidPulls = lids.flatMap(({ upper, lower, crease }) => {
    const tall = at(lower[4])[1] - at(upper[4])[1];
    const middles = upper.map((point, place) => {
      const [top, bottom] = [at(point)[1], at(lower[place] as number)[1]];
      return top + (bottom - top) * meet;
    });
    const ring = (line: readonly number[]) =>
      line.map((point, place) => moved(point, 0, (at(point)[1] - (middles[place] as number)) * (eyes - 1)));
    return [...ring(upper), ...ring(lower), ...crease.map((point) => moved(point, 0, (1 - eyes) * tall * 0.4))];
  });
  const browPulls = rings.brows.flatMap((brow, eye) =>
    brow.map((point) => {
      const inner = smooth(0.5, 0.15, Math.abs(at(point)[0] - at(168)[0]) / span) * frown;
      return moved(point, (eye ? -0.5 : 0.5) * inner * span, (inner - brows) * span);
    }),
  );
  const middle = at(13)[0];
  const [left, right] = [middle - at(61)[0], at(291)[0] - middle].map((half) => Math.max(1, half)) as [number, number];
  const lipPulls = [...rings.lips, ...rings.mouth].map((point) => {
    const x = at(point)[0] - middle;
    const out = Math.min(1, Math.abs(x) / (x < 0 ? left : right));
    const thinner = (at(point)[1] - at(13)[1]) * (lips - 1) * (1 - out);
    return moved(point, Math.sign(x) * out * wider, thinner - lift * (out ** 1.8 - 0.15));
  });
  return [
    ...still.map((point) => moved(point, 0, 0)),
    ...lidPulls,
    ...browPulls,
    ...lipPulls,
    ...jaw.map((point) => moved(point, 0, 0)),
    ...[205, 425].map((point) => moved(point, 0, -lift * 0.5)),
    ...[50, 280].map((point) => moved(point, 0, -lift * 0.3)),
  ];
}

/** Whether a mouth is open in laughter: its lower lip hangs far below its corners. */
const isLaughing = ({ points, span }: Upright) => {
  const [lower, left, right] = [14, 61, 291].map((point) => (points[point] as Place)[1]) as [number, number, number];
  return lower - (left + right) / 2 > span * 0.13;
};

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
function arePursed({ points, aside }: Upright): boolean {
  const at = (point: number) => points[point] as Place;
  const thick = at(17)[1] - at(14)[1] + at(13)[1] - at(0)[1];
  return thick > (at(291)[0] - at(61)[0]) * (0.42 + 0.15 * aside);
}

/** Whether both eyes are open, and not behind hair. */
const areOpen = ({ points, back }: Upright, hairy: Cover) =>
  lids.every(({ upper, lower }) => {
    const ring = [...upper, ...lower].map((point) => points[point] as Place);
    const [across, down] = [0, 1].map((axis) => ring.map((place) => place[axis] as number)) as [number[], number[]];
    const open = (Math.max(...down) - Math.min(...down)) / (Math.max(...across) - Math.min(...across));
    const hidden = ring.map(back).reduce((sum, [x, y]) => sum + hairy(x, y), 0);
    return open > 0.17 && hidden < ring.length * 0.3;
  });

/** Gives a face another expression, of nothing but what the photo has: skin, lips and lids move, none are painted. */
export async function mimic(photo: Photo, face: Face, wanted: Mimic): Promise<Photo> {
  const drawn = await isDrawn(photo, face);
  const hasGlasses = !drawn && (await wearsGlasses(photo, face));
  if (hasGlasses && !wanted.isInLips) throw new Refusal('Choose a photo without glasses.');
  const head = upright(face);
  // With its teeth showing it would be a grimace.
  if (wanted.sober && isLaughing(head)) throw new Refusal('Choose a photo with the mouth closed.');
  if (wanted.lift > 0 && !drawn && arePursed(head)) throw new Refusal('Choose a photo with relaxed lips.');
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
  if (wanted.eyes > 1 && !drawn && !areOpen(head, hairy))
    throw new Refusal('Choose a photo that shows both eyes open.');
  // Below a hat brows have no room to rise.
  const room = Math.min(
    ...[105, 334].map((point) => {
      const [x, y] = face.points[point] as Place;
      return loose(x, y - tall * 0.08);
    }),
  );
  const own = hasGlasses
    ? { ...wanted, brows: 0, frown: 0, eyes: 1 }
    : { ...wanted, brows: (wanted.brows ?? 0) * room };
  const pulls = pullsIn(head, own).map(({ from, to }) => ({
    from: head.back(from),
    to: head.back(to),
  }));
  const bent = rubber(photo, [...pulls, ...[...corners, ...around].map((place) => ({ from: place, to: place }))], area);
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
      colourAt(photo, x + (shift[0] as number) * by, y + (shift[1] as number) * by, colour);
      data.set(colour, (y * width + x) * 3);
    }
  return { ...photo, data };
}
