import { rings } from '../../base/mesh.ts';
import type { Photo } from '../../base/photo.ts';
import { ask, look, outputOf } from '../../base/vision.ts';
import type { Place } from './cut.ts';
import type { Side } from './eyes.ts';
import type { FaceCanvas } from './face-canvas.ts';
import { lineThrough } from './lowered-lid.ts';

/** The square that the net sees, and how much wider than an eye that is. */
const [viewed, room] = [64, 2.3];

/** The edges of both lids, from corner to corner; the mesh only knows them roughly. The net takes the eye on the picture's left. */
async function edgesOf(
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

/** An eye that lies level, begins at its outer corner, and is 1 long. */
export interface LevelEye {
  /** Both lids and the brow, from corner to corner. */
  top(u: number): number;
  bottom(u: number): number;
  brow(u: number): number;
  /** From the photo's pixels, and back. */
  level(place: Place): Place;
  back(u: number, v: number): readonly [x: number, y: number];
  middle: Place;
  /** In pixels of the photo. */
  long: number;
}

export async function levelEye(canvas: Pick<FaceCanvas, 'photo' | 'points' | 'face'>, side: Side): Promise<LevelEye> {
  const [upper, lower] = await edgesOf(canvas, side);
  const [[ax, ay], [bx, by]] = [upper[0] as Place, upper[8] as Place];
  const long = Math.hypot(bx - ax, by - ay);
  const [cos, sin] = [(bx - ax) / long, (by - ay) / long];
  const up = side ? -1 : 1;
  const level = ([x, y]: Place): Place => [
    ((x - ax) * cos + (y - ay) * sin) / long,
    (up * ((y - ay) * cos - (x - ax) * sin)) / long,
  ];
  return {
    top: lineThrough(upper.map(level)),
    bottom: lineThrough(lower.map(level)),
    brow: lineThrough(rings.brows[side].slice(5).map((at) => level(canvas.points[at] as Place))),
    level,
    back: (u, v) => [ax + (u * cos - up * v * sin) * long, ay + (u * sin + up * v * cos) * long],
    middle: [(ax + bx) / 2, (ay + by) / 2],
    long,
  };
}
