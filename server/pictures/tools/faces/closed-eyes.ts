import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { colourAt } from '../bend.ts';
import type { Side } from './eyes.ts';
import { skinOf } from './face.ts';
import { lashesAt } from './lashes.ts';
import { type LevelEye, levelEye } from './level-eye.ts';
import { skinAround } from './skin-around.ts';

/** How fast each colour goes below lashes, which are brown on warm skin. */
const brown = [0.85, 1.1, 1.2] as const;

const sumOf = ([r = 0, g = 0, b = 0]: readonly number[]) => r + g + b;

/** How far a place lies within what shows of an eye and its lashes, in lengths of the eye. */
function withinEye({ top, bottom, brow }: LevelEye, u: number, v: number): number {
  const inside = clamp(u);
  const above = clamp((top(inside) - brow(inside)) * 0.7, 0.1, 0.33);
  const beyond = u < 0 ? -u / 0.3 : u > 1 ? (u - 1) / 0.14 : 0;
  const slim = Math.sqrt(Math.max(0, 1 - beyond ** 4));
  const [upper, lower] = [top(inside), bottom(inside)];
  const [middle, half] = [(upper + lower) / 2, Math.abs(lower - upper) / 2];
  return Math.min(v - middle + (half + above) * slim, middle + (half + 0.14) * slim - v);
}

interface Socket {
  eye: LevelEye;
  skinAt: (u: number, v: number, colour: number[]) => void;
  /** How much darker than the face skin is beside its outer corner: made up. */
  madeUp: number;
  /** How dark the lashes are: of most men they hardly show. */
  lashed: number;
}

async function socketOf(photo: Photo, face: Face, side: Side): Promise<Socket> {
  const eye = await levelEye({ photo, points: face.points, face }, side);
  const [r, g, b] = skinOf(photo, face);
  const skinAt = skinAround(photo, eye, (u, v) => withinEye(eye, u, v) > 0, r + g + b);
  const light = (of: (u: number, v: number, colour: number[]) => void, u: number, v: number) => {
    const colour = [0, 0, 0];
    of(u, v, colour);
    return sumOf(colour) / Math.max(1, r + g + b);
  };
  const own = (u: number, v: number, colour: number[]) => colourAt(photo, ...eye.back(u, v), colour);
  const lines = [0.25, 0.4, 0.55, 0.7].map((u) =>
    Math.min(...[-0.09, -0.06, -0.03, 0].map((by) => light(own, u, eye.top(u) + by))),
  );
  const beside = light(skinAt, -0.4, (eye.top(0) + eye.bottom(0)) / 2 - 0.1);
  return {
    ...{ eye, skinAt, madeUp: clamp(0.72 - beside, 0, 0.6) },
    lashed: smooth(
      0.65,
      0.35,
      lines.reduce((sum, line) => sum + line / lines.length, 0),
    ),
  };
}

/** Closes an eye: the skin around it goes on over it, round as a lid is, down to the lashes. */
function closeEye(photo: Photo, { eye, skinAt, madeUp, lashed }: Socket, data: Uint8ClampedArray): void {
  const { bottom, level, back, middle, long } = eye;
  const seamAt = (u: number) => 0.01 + bottom(clamp(u)) + 0.02 * (1 - (2 * clamp(u) - 1) ** 2);
  const [skin, cheek, calm] = [
    [0, 0, 0],
    [0, 0, 0],
    [0, 0, 0],
  ] as [number[], number[], number[]];
  const thick = Math.max(0.042, 1.5 / long);
  const reach = long * 1.2;
  const [cx, cy] = middle;
  for (let y = Math.max(0, Math.floor(cy - reach)); y < Math.min(photo.height, cy + reach); y++)
    for (let x = Math.max(0, Math.floor(cx - reach)); x < Math.min(photo.width, cx + reach); x++) {
      const [u, v] = level([x, y]);
      const edge = seamAt(u);
      const isLid = smooth(0, 0.09, withinEye(eye, u, v));
      const fine = thick * (0.75 + 0.45 * smooth(0.5, 0, Math.abs(u - 0.38)));
      const isLine = smooth(fine, fine * 0.1, Math.abs(v - edge)) * smooth(-0.1, 0.08, u) * smooth(1.02, 0.85, u);
      const lined = Math.max(0.85 * isLine, (0.2 + 0.65 * lashed) * lashesAt(u, v - edge, long));
      if (!isLid && !lined) continue;
      skinAt(u, v, skin);
      // A lid has the pores and freckles of the cheek.
      const below = edge + 0.12 + Math.abs(edge - v) * 0.6;
      colourAt(photo, ...back(u, below), cheek);
      skinAt(u, below, calm);
      const crease = eye.top(clamp(u)) - 0.06;
      // It has most light in its middle, and least where it ends.
      const light =
        1 -
        madeUp * smooth(0.75, 0, u) +
        0.1 * smooth(0.3, 0, Math.hypot(edge - 0.13 - v, (u - 0.5) * 0.7)) * smooth(0, 0.05, edge - v) -
        0.07 * smooth(0.07, 0, Math.abs(edge - v)) -
        0.12 * smooth(0.06, 0, Math.abs(crease - v)) * smooth(0, 0.25, u) * smooth(1, 0.75, u);
      const at = (y * photo.width + x) * 3;
      for (let part = 0; part < 3; part++) {
        const pore = clamp((cheek[part] as number) - (calm[part] as number), -12, 12);
        const lid = (skin[part] as number) * light + pore;
        const kept = data[at + part] as number;
        const closed = kept + (lid - kept) * isLid;
        data[at + part] = closed + ((skin[part] as number) * 0.32 ** (brown[part] as number) - closed) * lined;
      }
    }
}

export async function withClosedEyes(photo: Photo, face: Face): Promise<Photo> {
  const sockets = await Promise.all(([0, 1] as const).map((side) => socketOf(photo, face, side)));
  // Hair or a shadow beside one of them is no makeup.
  const [madeUp, lashed] = [
    Math.min(...sockets.map((socket) => socket.madeUp)),
    Math.min(...sockets.map((socket) => socket.lashed)),
  ];
  const data = photo.data.slice();
  for (const socket of sockets) closeEye(photo, { ...socket, madeUp, lashed }, data);
  return { ...photo, data };
}
