import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { colourAt } from '../bend.ts';
import { type LevelEye, levelEye } from './level-eye.ts';

/** How much of an eye's height its upper lid sinks: farther down, a face is sleepy. */
const sunk = 0.24;
/** What moves as it is: the lashes above the edge of a lid, and its wet rim below. Sizes are in lengths of the eye. */
const [lashes, rim] = [0.13, 0.025];

function lowerLid(photo: Photo, { top, bottom, brow, level, back, middle, long }: LevelEye, data: Photo['data']): void {
  const [cx, cy] = middle;
  const reach = long * 1.1;
  const colour = [0, 0, 0];
  const soft = 0.8 / long;
  for (let y = Math.max(0, Math.floor(cy - reach)); y < Math.min(photo.height, cy + reach); y++)
    for (let x = Math.max(0, Math.floor(cx - reach)); x < Math.min(photo.width, cx + reach); x++) {
      const [u, v] = level([x, y]);
      const inside = clamp(u);
      const [lid, low] = [top(inside), bottom(inside)];
      // At the corners both lids stay together.
      const fall = Math.max(0, low - lid) * sunk * smooth(-0.25, 0.15, u) * smooth(1.15, 0.85, u);
      if (fall * long < 0.2) continue;
      const edge = lid + rim + fall;
      const start = lid - Math.max(lashes + 0.05, (lid - brow(inside)) * 0.8);
      if (v <= start || v > edge + 0.14) continue;
      const at = (y * photo.width + x) * 3;
      const isLid = smooth(edge + soft, edge - soft, v);
      // A lid throws a soft shadow on the eye.
      const shade = 1 - 0.2 * smooth(edge + 0.1, edge, v);
      const along = clamp((v - start) / (edge - lashes - start));
      colourAt(photo, ...back(u, v - fall * smooth(0, 1, along)), colour);
      for (let part = 0; part < 3; part++) {
        const eye = (photo.data[at + part] as number) * shade;
        data[at + part] = eye + ((colour[part] as number) - eye) * isLid;
      }
    }
}

/** Lets the upper lids sink a little, as those of somebody at ease: skin and lashes follow, the eyes stay as they are. */
export async function withRelaxedLids(photo: Photo, face: Face): Promise<Photo> {
  const eyes = await Promise.all(([0, 1] as const).map((side) => levelEye({ photo, points: face.points, face }, side)));
  const data = photo.data.slice();
  for (const eye of eyes) lowerLid(photo, eye, data);
  return { ...photo, data };
}
