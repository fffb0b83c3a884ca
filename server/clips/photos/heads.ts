import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../../pictures/base/faces.ts';
import type { Photo } from '../../pictures/base/photo.ts';
import { closeEye } from '../../pictures/tools/faces/close-eye.ts';
import { isDrawn, turned } from '../../pictures/tools/faces/face.ts';
import type { Bend } from './sheet.ts';

/** From here on an eye is too far round the head to be closed well. */
const mostTurned = 1.2;

/** All faces with their eyes closed; nothing when one of the eyes can't be closed well. */
export async function asleep(photo: Photo, faces: readonly Face[]): Promise<Photo | undefined> {
  let found: Photo | undefined = photo;
  for (const face of faces) {
    if (turned(face) > mostTurned) return undefined;
    const drawn = await isDrawn(photo, face);
    for (const side of [0, 1] as const) found = found && (await closeEye(found, face, side, drawn));
  }
  return found;
}

/** Leans heads about their necks, each by its own angle; shoulders stay. */
export function leaning(faces: readonly Face[], angles: readonly number[]): Bend {
  const heads = faces.map(({ left, right, top, bottom }, index) => {
    const tall = bottom - top;
    return { middle: (left + right) / 2, neck: bottom + tall * 0.22, tall, angle: angles[index] ?? 0 };
  });
  return (x, y) => {
    let [u, v] = [x, y];
    for (const { middle, neck, tall, angle } of heads) {
      const share =
        angle * smooth(neck + tall * 0.35, neck - tall * 0.4, y) * smooth(tall * 2, tall, Math.abs(x - middle));
      u += share * (y - neck);
      v -= share * (x - middle);
    }
    return [u, v];
  };
}

/** Whether eyes are closed for a moment. */
export const blinks = (second: number): boolean => {
  const since = second % 3.7;
  return [1.15, 3.05].some((start) => since >= start && since < start + 0.15);
};
