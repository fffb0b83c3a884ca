import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import { see, side } from '../../base/parts.ts';
import type { Photo } from '../../base/photo.ts';
import { tallOf } from './face.ts';

/** Between the eyes. */
const bridge = [6, 168, 197];

/** Whether a net sees a thing around either eye, or on the nose. Of rims that are hardly there it sees a little. */
export async function wearsGlasses(photo: Photo, face: Face): Promise<boolean> {
  const [x, y, wide] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2, tallOf(face) * 1.8];
  const [, , things] = (await see(photo, { x, y, width: wide, height: wide })).kinds;
  const place = (value: number, middle: number) => Math.round(((value - middle) / wide + 0.5) * side);
  const seenAt = (points: readonly number[]) => {
    const seen = points.map((at) => {
      const [across, down] = face.points[at] as Point;
      return things[place(down, y) * side + place(across, x)] ?? 0;
    });
    return seen.reduce((sum, value) => sum + value, 0) / seen.length;
  };
  return seenAt(bridge) > 0.025 || rings.eyes.some((ring) => seenAt(ring) > 0.05);
}
