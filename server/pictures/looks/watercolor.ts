import { smooth } from '../../art/kit/color.ts';
import { clouds } from '../../art/kit/random.ts';
import { layOver } from '../base/people.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { cutSides, eachMark } from '../places/frame.ts';
import { photographed } from '../places/views.ts';
import { flat } from '../techniques/inks.ts';
import { slowly } from '../techniques/slowly.ts';
import { watercolor as paint } from '../techniques/watercolor.ts';
import { byHand, type Work } from './by-hand.ts';

/** What is painted behind people: flowers, water, streets and hills, all in clear light. */
const places: readonly (readonly string[])[] = [
  ['flowers-day-1', 'flowers-day-2', 'flowers-day-4'],
  ['beach-day-2', 'mountains-day-3', 'beach-day-4'],
  ['village-day-2', 'village-day-1', 'village-day-3'],
  ['petals-dawn-1', 'forest-day-3', 'petals-day-1'],
];

/** How much of a picture is painted: a wide, ragged field whose edge wanders. */
function field(w: number, h: number, turn: number): Mask {
  const unit = Math.sqrt(w * h) / 1000;
  return slowly(w, h, (x, y) => {
    const far = (Math.abs(x / w - 0.5) / 0.44) ** 4 + (Math.abs(y / h - 0.5) / 0.45) ** 4;
    const sway = clouds(x / unit / 90, y / unit / 90, 3 + turn, 4) - 0.5;
    return smooth(1.02, 0.94, far ** 0.25 + 0.3 * sway);
  });
}

async function made({ people, isAway, finer, coarse, turn, round }: Work): Promise<Photo> {
  const { photo, mask } = people;
  const { width: w, height: h } = photo;
  const among = places[turn] as readonly string[];
  const behind = isAway
    ? await photographed({ view: among[round % among.length] as string }, photo, round % 2 === 1)
    : photo;
  // A head that the photo cuts off looked torn on an empty sheet.
  const isTaped = isAway && people.faces.length > 0 && cutSides(mask, photo).top;
  const sheet = flat(photo, [255, 253, 248]);
  // What is around people is painted with much water: a dark room would lie on the paper like a blot.
  const area = isTaped ? new Float32Array(w * h).fill(1) : field(w, h, turn);
  const sway = slowly(w, h, (x, y) => 0.16 * (clouds((9 * x) / w, (9 * y) / w, 5 + turn, 3) - 0.5));
  // Below everybody's shoulders, the paint on people runs out.
  const necks = people.faces.map(({ top, bottom }) => (bottom + 0.55 * (bottom - top)) / h);
  const low = Math.max(0.78, ...necks);
  const left = sway.map((value, at) => (isTaped ? 1 : smooth(low + 0.2, low, Math.floor(at / w) / h + value)));
  const fading = (part: Mask) => part.map((value, at) => value * (left[at] as number));
  const around = area.map(
    (value, at) =>
      value * (people.faces.length || isAway ? 0.68 : 1) * (1 - (mask[at] as number) * (1 - (left[at] as number))),
  );
  const place = layOver(sheet, behind, around);
  const marks = await eachMark(people.marks, async (part) => fading(part));
  const painted = { ...people, marks, photo: layOver(place, photo, fading(mask)) };
  return paint(painted, { finer, coarse, isTaped });
}

export const watercolor = byHand(({ people, finer, coarse }) => paint(people, { finer, coarse }), made);
