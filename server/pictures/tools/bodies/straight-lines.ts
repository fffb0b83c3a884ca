import { smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { grow, lightness, soften } from '../../base/planes.ts';
import { shareAt } from '../bend.ts';

/** Photos are hardly ever held quite straight. */
const leans = [-0.12, -0.06, 0, 0.06, 0.12];
/** Pixels of a photo for each one that is looked at. */
const coarse = 3;

/** How clearly an edge runs down through each place, from 0 to 1: `plane` has the light, and `free` what is nobody's. */
function edgesDown(plane: Mask, free: Mask, w: number, h: number): Mask {
  const far = Math.round(Math.max(w, h) * 0.05);
  const found = new Float32Array(w * h);
  const steps = new Float32Array(w * h);
  for (let at = 1; at < w * h - 1; at++) {
    const isFree = free[at - 1] && free[at] && free[at + 1];
    steps[at] = isFree ? (plane[at + 1] as number) - (plane[at - 1] as number) : 0;
  }
  for (let y = far; y < h - far; y++)
    for (let x = 0; x < w; x++) {
      if (Math.abs(steps[y * w + x] as number) < 5) continue;
      let most = 0;
      for (const lean of leans) {
        let sum = 0;
        for (let off = -far; off <= far; off += 2) {
          const beside = Math.round(x + off * lean);
          if (beside >= 0 && beside < w) sum += steps[(y + off) * w + beside] as number;
        }
        most = Math.max(most, Math.abs(sum));
      }
      found[y * w + x] = smooth(8, 20, most / (far + 1));
    }
  return found;
}

/** With its columns as rows. */
const turned = (plane: Mask, w: number, h: number) =>
  new Float32Array(w * h).map((_, at) => plane[(at % h) * w + Math.floor(at / h)] as number);

/** From 0 to 1, for a place in the photo. */
type Cover = (x: number, y: number) => number;

/** Where door frames or shelves are close, which must not bend. `reach`: how far what moves takes others along. */
export function straightLines(photo: Photo, people: Mask, reach: number): { upright: Cover; level: Cover } {
  const [w, h] = [Math.floor(photo.width / coarse), Math.floor(photo.height / coarse)];
  const [plane, taken] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const at = y * coarse * photo.width + x * coarse;
      plane[y * w + x] = lightness(photo.data, at * 3);
      taken[y * w + x] = people[at] as number;
    }
  // Beside somebody lie their own outline and single hairs.
  const free = grow(taken, w, h, 2).map((value) => (value > 0.1 ? 0 : 1));
  const wide = (found: Mask) => soften(grow(found, w, h, Math.ceil(reach / coarse)), w, h, (reach * 1.5) / coarse);
  const upright = wide(edgesDown(plane, free, w, h));
  const level = turned(wide(edgesDown(turned(plane, w, h), turned(free, w, h), h, w)), h, w);
  return {
    upright: (x, y) => shareAt(upright, w, x / coarse, y / coarse),
    level: (x, y) => shareAt(level, w, x / coarse, y / coarse),
  };
}
