import { clamp, smooth } from '../../../art/kit/color.ts';
import { rings } from '../../base/mesh.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { ask, look, outputOf } from '../../base/vision.ts';
import type { Place } from './cut.ts';
import type { Side } from './eyes.ts';
import type { FaceCanvas } from './face-canvas.ts';
import { lineThrough } from './lowered-lid.ts';

/** The square that the net sees, and how much wider than an eye that is. */
const [viewed, room] = [64, 2.3];

/** Where makeup for an eye goes: from 0 to 1 each. */
export interface Eyelid {
  /** From the lashes to above the crease, ever softer. */
  shadow: Mask;
  /** Those of it that give an eye its depth: the outer corner and the crease. */
  deep: Mask;
  /** The middle of the lid, which catches the light. */
  shine: Mask;
  lashes: Mask;
  /** Below the lower lashes. */
  under: Mask;
  /** From corner to corner, in pixels of the photo. */
  long: number;
}

/** The edges of both lids, from corner to corner; the mesh only knows them roughly. The net takes the eye on the picture's left. */
export async function edgesOf(
  { photo, points, face }: Pick<FaceCanvas, 'photo' | 'points' | 'face'>,
  side: Side,
): Promise<[upper: Place[], lower: Place[]]> {
  const ring = rings.eyes[side];
  const [[ax, ay], [bx, by]] = [points[ring[0]] as Place, points[ring[8]] as Place];
  const width = Math.hypot(bx - ax, by - ay) * room;
  let middle: Place = [(ax + bx) / 2, (ay + by) / 2];
  let found = await edgesAt(photo, middle, width, face.roll, side);
  // Where the mesh has an eye too high or too low, the net only sees it right once it is in the middle.
  for (let more = 3; more > 0; more--) {
    const [from, to] = [found[0][0] as Place, found[0][8] as Place];
    const now: Place = [(from[0] + to[0]) / 2, (from[1] + to[1]) / 2];
    if (Math.hypot(now[0] - middle[0], now[1] - middle[1]) * room < width * 0.15) break;
    middle = now;
    const way = side ? -1 : 1;
    const slant = Math.atan2((to[1] - from[1]) * way, (to[0] - from[0]) * way);
    found = await edgesAt(photo, middle, width, slant, side);
  }
  return found;
}

async function edgesAt(
  photo: Photo,
  [x, y]: Place,
  width: number,
  angle: number,
  side: Side,
): Promise<[upper: Place[], lower: Place[]]> {
  const seen = look(photo, { x, y, width, height: width, angle }, viewed);
  const shown = side
    ? seen.map((_, at) => {
        const place = Math.floor(at / 3);
        return seen[(place - (place % viewed) + viewed - 1 - (place % viewed)) * 3 + (at % 3)] as number;
      })
    : seen;
  const found = outputOf(await ask('iris', viewed, shown), 228);
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  const placeOf = (at: number): Place => {
    const u = ((found[at * 3] as number) / viewed - 0.5) * width * (side ? -1 : 1);
    const v = ((found[at * 3 + 1] as number) / viewed - 0.5) * width;
    return [x + u * cos - v * sin, y + u * sin + v * cos];
  };
  const lower = [0, 1, 2, 3, 4, 5, 6, 7, 8].map(placeOf);
  return [[lower[0] as Place, ...[9, 10, 11, 12, 13, 14, 15].map(placeOf), lower[8] as Place], lower];
}

/** Follows the lid of an eye. `height`: how far up towards the brow colour goes, 1 is usual. */
export async function eyelidOf(canvas: FaceCanvas, side: Side, height: number): Promise<Eyelid> {
  const { photo, points } = canvas;
  const { width } = photo;
  const [upper, lower] = await edgesOf(canvas, side);
  // From here on the eye lies level, and begins at its outer corner.
  const [[ax, ay], [bx, by]] = [upper[0] as Place, upper[8] as Place];
  const long = Math.hypot(bx - ax, by - ay);
  const [cos, sin] = [(bx - ax) / long, (by - ay) / long];
  const up = side ? -1 : 1;
  const level = ([x, y]: Place): Place => [
    ((x - ax) * cos + (y - ay) * sin) / long,
    (up * ((y - ay) * cos - (x - ax) * sin)) / long,
  ];
  const [top, bottom] = [lineThrough(upper.map(level)), lineThrough(lower.map(level))];
  const brow = lineThrough(rings.brows[side].slice(5).map((at) => level(points[at] as Place)));
  const mask = (): Mask => new Float32Array(photo.data.length / 3);
  const [shadow, deep, shine, lashes, under] = [mask(), mask(), mask(), mask(), mask()];
  const [cx, cy, reach] = [(ax + bx) / 2, (ay + by) / 2, long * 1.3];
  for (let y = Math.max(0, Math.floor(cy - reach)); y < Math.min(photo.height, cy + reach); y++)
    for (let x = Math.max(0, Math.floor(cx - reach)); x < Math.min(width, cx + reach); x++) {
      const u = ((x - ax) * cos + (y - ay) * sin) / long;
      if (u < -0.35 || u > 1.05) continue;
      const v = (up * ((y - ay) * cos - (x - ax) * sin)) / long;
      // Beyond the outer corner the line goes on upwards, as lashes do.
      const edge = top(u) + Math.min(0, u) * 0.45;
      const above = edge - v;
      const at = y * width + x;
      const isOpen = v < bottom(u) && u > 0 ? smooth(0.005, -0.025, above) : 0;
      const far = clamp(edge - brow(u), 0.18, 0.48) * height;
      const corners = smooth(-0.3, 0.12, u) * smooth(1.02, 0.62, u);
      const up01 = above / far;
      const soft = above > 0 ? smooth(0.98, 0.18, up01) : smooth(-0.06, 0, above);
      shadow[at] = soft * corners * (1 - isOpen);
      deep[at] = (shadow[at] as number) * Math.max(smooth(0.5, 0.05, u), 0.7 * smooth(0.16, 0, Math.abs(up01 - 0.42)));
      shine[at] = soft * smooth(0.28, 0, Math.abs(u - 0.52)) * smooth(0.32, 0, Math.abs(up01 - 0.2)) * (1 - isOpen);
      const below = v - bottom(u);
      if (above < 0)
        under[at] =
          smooth(-0.015, 0.01, below) * smooth(0.16, 0.01, below) * smooth(-0.12, 0.1, u) * smooth(0.95, 0.45, u);
      const thick = 0.028 + 0.04 * smooth(0.9, 0.1, u);
      lashes[at] =
        smooth(thick, thick * 0.3, Math.abs(above - thick * 0.4)) * smooth(-0.14, 0.02, u) * smooth(1, 0.8, u);
    }
  return { shadow, deep, shine, lashes, under, long: long * canvas.scale };
}
