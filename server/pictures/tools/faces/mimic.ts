import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import type { Photo } from '../../base/photo.ts';
import { lightness } from '../../base/planes.ts';
import { Refusal } from '../../refusal.ts';
import { colourAt } from '../bend.ts';
import { closeEye } from './close-eye.ts';
import type { Place } from './cut.ts';
import type { Side } from './eyes.ts';
import { isDrawn, skinOf } from './face.ts';
import { Lips, type MouthForm } from './lips.ts';
import { insideDrawnMouth, insideMouth } from './mouth.ts';
import { type Pull, rubber } from './rubber.ts';
import { type Upright, upright } from './upright.ts';

export interface Mimic extends MouthForm {
  /** How much of the teeth the upper lip hides, in widths of a mouth at rest. */
  hides?: number;
  /** How far the brows rise, and how far their inner ends fall, in distances of the eyes' outer corners. */
  brows?: number;
  frown?: number;
  /** How open the eyes are, in times of now: 0 is closed. The one on the picture's left comes first. */
  eyes: readonly [number, number];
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

/** Whether teeth can be seen: between the lips a drawn mouth may be nothing but ink. */
function showsTeeth({ data, width }: Photo, { points }: Face, skin: readonly [number, number, number]): boolean {
  const pairs = [
    [81, 178],
    [13, 14],
    [311, 402],
  ] as const;
  const isTooth = pairs.flatMap(([upper, lower]) => {
    const [a, b] = [points[upper] as Place, points[lower] as Place];
    return [0.2, 0.35, 0.5, 0.65, 0.8].map((way) => {
      const [x, y] = [a[0] + (b[0] - a[0]) * way, a[1] + (b[1] - a[1]) * way];
      const at = (Math.round(y) * width + Math.round(x)) * 3;
      const off = skin.map((value, part) => (data[at + part] ?? value) - value);
      return Math.hypot(...off) > 70 && lightness(off, 0) > 0;
    });
  });
  return isTooth.filter(Boolean).length > isTooth.length / 2;
}

/** Closes what is to be closed. A wink is that of the eye which is nearer, unless hair lies over it. */
async function closeEyes(photo: Photo, face: Face, wanted: Mimic['eyes'], drawn: boolean) {
  const [a, b, c, d] = [33, 133, 362, 263].map((at) => (face.points[at] as Place)[0]) as [
    number,
    number,
    number,
    number,
  ];
  const [left, right] = wanted;
  const isSwapped = left !== right && b - a > d - c;
  const eyes: [number, number] = isSwapped ? [right, left] : [left, right];
  let result = photo;
  const close = async (side: Side) => {
    const closed = await closeEye(result, face, side, drawn);
    result = closed ?? result;
    return closed !== undefined;
  };
  for (const side of [0, 1] as const) {
    const other = side ? 0 : 1;
    if (!eyes[side] && !(await close(side)) && eyes[other]) await close(other);
  }
  return { photo: result, eyes };
}

/** What lids, brows, cheeks and jaw do, on a head that is upright. */
function pullsAround(
  { points, span }: Upright,
  { frown = 0, brows = 0 }: Mimic,
  eyes: Mimic['eyes'],
  lips: Lips,
): Pull[] {
  const at = (point: number) => points[point] as Place;
  const moved = (point: number, across: number, down: number): Pull => {
    const from = at(point);
    return { from, to: [from[0] + across, from[1] + down] };
  };
  const lidPulls = lids.flatMap(({ upper, lower, crease }, eye) => {
    const open = eyes[eye] || 1;
    const tall = at(lower[4])[1] - at(upper[4])[1];
    const middles = upper.map((point, place) => (at(point)[1] + at(lower[place] as number)[1]) / 2);
    const ring = (line: readonly number[]) =>
      line.map((point, place) => moved(point, 0, (at(point)[1] - (middles[place] as number)) * (open - 1)));
    return [...ring(upper), ...ring(lower), ...crease.map((point) => moved(point, 0, (1 - open) * tall * 0.4))];
  });
  const browPulls = rings.brows.flatMap((brow, eye) =>
    brow.map((point) => {
      const inner = smooth(0.5, 0.15, Math.abs(at(point)[0] - at(168)[0]) / span) * frown;
      return moved(point, (eye ? -0.5 : 0.5) * inner * span, (inner - brows) * span);
    }),
  );
  const chin = at(152)[0];
  return [
    ...still.map((point) => moved(point, 0, 0)),
    ...lidPulls,
    ...browPulls,
    ...jaw.map((point) => {
      const near = smooth(1.3, 0.2, Math.abs(at(point)[0] - chin) / (lips.width * 1.1));
      return moved(point, 0, lips.open * 0.45 * near);
    }),
    ...[205, 425].map((point) => moved(point, 0, -lips.lift * 0.45)),
    ...[50, 280].map((point) => moved(point, 0, -lips.lift * 0.25)),
  ];
}

/** Gives a face another expression. What a mouth shows when it opens is painted; eyes close behind their own lids. */
export async function mimic(original: Photo, face: Face, wanted: Mimic): Promise<Photo> {
  const drawn = await isDrawn(original, face);
  const { photo, eyes } = await closeEyes(original, face, wanted.eyes, drawn);
  const head = upright(face, drawn);
  const skin = skinOf(photo, face);
  const lips = new Lips(head, wanted, showsTeeth(photo, face, skin));
  // What was stretched around teeth becomes a grimace without them.
  if (wanted.open === 0 && lips.isOpen && !drawn)
    throw new Refusal('The mouth is open too wide to close. Try a photo with closed lips.');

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
  const around = pullsAround(head, wanted, eyes, lips);
  // The two halves of the face part between the lips; beside the mouth they run into each other.
  const [above, below] = ([0, 1] as const).map((lip) => {
    const pulls = [...around, ...lips.pulls(lip)].map(({ from, to }) => ({ from: head.back(from), to: head.back(to) }));
    return rubber(photo, [...pulls, ...corners.map((place) => ({ from: place, to: place }))], area);
  }) as [ReturnType<typeof rubber>, ReturnType<typeof rubber>];

  // Paint has to look as if it were in the same light, and in a grey photo it is grey.
  const bright = Math.min(1, Math.max(0.4, 0.35 + lightness(skin, 0) / 300));
  const colourful = smooth(4, 24, Math.max(...skin) - Math.min(...skin)) * bright;
  const rest = head.span * 0.56;
  const hidden = wanted.hides ?? 0;
  const inner = drawn ? insideDrawnMouth : insideMouth;
  const { width, height } = photo;
  const data = photo.data.slice();
  const [one, two, shift] = [
    [0, 0, 0],
    [0, 0, 0],
    [0, 0],
  ] as [number[], number[], number[]];
  const read = (half: typeof above, x: number, y: number, into: number[]) => {
    half(x, y, shift);
    return colourAt(photo, x + (shift[0] as number), y + (shift[1] as number), into);
  };
  for (let y = Math.max(0, Math.ceil(area.top)); y < Math.min(height, area.bottom); y++)
    for (let x = Math.max(0, Math.ceil(area.left)); x < Math.min(width, area.right); x++) {
      const [u, v] = head.to(x, y);
      const { high, low, beside } = lips.at(u);
      const under = smooth(-0.7 - beside * 0.5, 0.7 + beside * 0.5, v - (high + low) / 2);
      read(under > 0.5 ? below : above, x, y, one);
      const other = Math.min(under, 1 - under);
      if (other > 0) {
        read(under > 0.5 ? above : below, x, y, two);
        for (let part = 0; part < 3; part++)
          one[part] = (one[part] as number) * (1 - other) + (two[part] as number) * other;
      }
      const inside = beside ? 0 : smooth(-0.7, 0.7, v - high) * smooth(-0.7, 0.7, low - v) * smooth(0.5, 2, low - high);
      if (inside > 0) {
        const { place, left } = lips.before(u, v - high);
        const kept = smooth(0.5, 2.5, left);
        const [ox, oy] = head.back(place);
        colourAt(photo, ox, oy, two);
        const deep = (low - high) / rest + hidden;
        const painted = inner((u - lips.middle) / rest, (v - high) / rest + hidden, deep, 1 / rest);
        const grey = lightness(painted, 0);
        for (let part = 0; part < 3; part++) {
          const paint = grey * bright + ((painted[part] as number) - grey) * colourful;
          const shown = (two[part] as number) * kept + paint * (1 - kept);
          one[part] = (one[part] as number) * (1 - inside) + shown * inside;
        }
      }
      data.set(one, (y * width + x) * 3);
    }
  return { ...photo, data };
}
