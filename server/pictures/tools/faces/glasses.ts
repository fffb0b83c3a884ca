import { clamp } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import { see, side } from '../../base/parts.ts';
import type { Photo } from '../../base/photo.ts';
import { lightness } from '../../base/planes.ts';
import { skinOf, tallOf } from './face.ts';

/** Between the eyes. */
const bridge = [6, 168, 197];

/** Pixels across: closer by, the net takes nobody for a person. */
export const leastView = 150;

/** Whether a net sees a thing around either eye, or on the nose. Of rims that are hardly there it sees a little. */
export async function wearsGlasses(photo: Photo, face: Face): Promise<boolean> {
  const [x, y, wide] = [
    (face.left + face.right) / 2,
    (face.top + face.bottom) / 2,
    Math.max(tallOf(face) * 1.8, leastView),
  ];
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

/** Whether eyes show through glasses: between white and pupil, light differs more than on a dark or shining lens. */
export function showsEyes(photo: Photo, face: Face): boolean {
  const lightAt = (x: number, y: number) =>
    lightness(
      photo.data,
      (clamp(Math.round(y), 0, photo.height - 1) * photo.width + clamp(Math.round(x), 0, photo.width - 1)) * 3,
    );
  const skin = lightness(skinOf(photo, face), 0);
  return rings.eyes.every((ring) => {
    const places = ring.map((at) => face.points[at] as Point);
    const [cx, cy] = [0, 1].map((axis) =>
      places.reduce((sum, place) => sum + (place[axis] as number) / places.length, 0),
    ) as [number, number];
    const lights = places
      .flatMap(([x, y]) => [0, 0.25, 0.5, 0.75, 1, 1.3].map((by) => lightAt(cx + (x - cx) * by, cy + (y - cy) * by)))
      .sort((a, b) => a - b);
    const [dark, light] = [0.1, 0.9].map((share) => lights[Math.floor(lights.length * share)]) as [number, number];
    return light - dark > 0.2 * Math.max(light, skin);
  });
}
