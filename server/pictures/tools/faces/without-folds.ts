import { clamp } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { drawnMask, type Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { shareAt } from '../bend.ts';
import { cutOut, type Place } from './cut.ts';

/** Where a laugh folds the skin: beside the nose, past the corners of the mouth. */
const folds = [
  [129, 203, 206, 216, 212],
  [358, 423, 426, 436, 432],
] as const;
const size = 220;

/** Takes the folds of a laugh off the cheeks: what is darker there than the skin on both sides. Pores and stubble stay. */
export async function withoutFolds(photo: Photo, face: Face, by: number): Promise<Photo> {
  const tall = face.bottom - face.top;
  const cut = await cutOut(photo, face.points[2] as Place, tall * 0.9, size, size);
  const place = (at: number) =>
    cut
      .inside(face.points[at] as Place)
      .slice(0, 2)
      .map((value) => value.toFixed(1))
      .join(',');
  const line = (points: readonly number[], wide: number, colour: string) =>
    `<polyline points="${points.map(place).join(' ')}" fill="none" stroke="${colour}" stroke-width="${wide}" stroke-linejoin="round" stroke-linecap="round"/>`;
  const drawn = await drawnMask(folds.map((fold) => line(fold, size * 0.13, '#000')).join(''), cut.photo);
  const lips = await drawnMask(
    `<polygon points="${[61, 40, 37, 0, 267, 270, 291, 321, 314, 17, 84, 91].map(place).join(' ')}"/>${line([98, 2, 327], size * 0.05, '#000')}`,
    cut.photo,
  );
  const [where, not] = [soften(drawn, size, size, size * 0.025), soften(lips, size, size, size * 0.012)];
  // Skin is redder in a fold: each colour gets as much as it lacks.
  const lifts = [0, 1, 2].map((part) => {
    const own = new Float32Array(size * size).map((_, at) => cut.photo.data[at * 3 + part] as number);
    const [fine, wide] = [soften(own, size, size, 0.7), soften(own, size, size, size * 0.05)];
    return fine.map((value, at) => {
      const lacks = clamp((wide[at] as number) - value, 0, 80);
      return lacks * (where[at] as number) * clamp(1 - 2 * (not[at] as number)) * 1.2 * by;
    });
  });
  const data = photo.data.slice();
  const { left, top, side } = cut;
  const last = size - 1.01;
  for (let v = 0; v < side; v++)
    for (let u = 0; u < side; u++) {
      const at = ((top + v) * photo.width + left + u) * 3;
      const [x, y] = [Math.min(last, (u * size) / side), Math.min(last, (v * size) / side)];
      for (const [part, lift] of lifts.entries())
        data[at + part] = (data[at + part] as number) + shareAt(lift, size, x, y);
    }
  return { ...photo, data };
}
