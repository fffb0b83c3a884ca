import { smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { ovalOf } from './heads.ts';
import { see, side as shown } from './parts.ts';
import { type Mask, type Photo, resizeMask } from './photo.ts';
import { followEdges, grow, lightness, middleOf, pieces } from './planes.ts';
import { isSeen, towardsGround } from './seen-people.ts';

/** What the net of people's parts gives for the plain ground. */
const ground = 0.09;

/** What the net of people's parts sees from close by: who is somebody, and what of them is hair. */
export interface Closely {
  person: Mask;
  hair: Mask;
}

/** People as the net of their parts sees them from close by, in squares that lie over all of an outline: so it knows what shows between arms and locks. */
export async function seenClosely(photo: Photo, outline: Mask, faces: readonly Face[]): Promise<Closely> {
  const { width, height } = photo;
  const longer = Math.max(width, height);
  const tall = middleOf(faces.map(({ top, bottom }) => bottom - top));
  const side = Math.round(Math.min(longer, Math.max(tall * 4, longer / 4)));
  const placesIn = (room: number) => {
    const count = Math.max(1, Math.ceil((room - side) / (side * 0.6)) + 1);
    return Array.from({ length: count }, (_, turn) =>
      count > 1 ? side / 2 + ((room - side) * turn) / (count - 1) : room / 2,
    );
  };
  const isAnybodyIn = (x: number, y: number) => {
    for (let v = Math.max(0, Math.ceil(y - side / 2)); v < Math.min(height, y + side / 2); v += 4)
      for (let u = Math.max(0, Math.ceil(x - side / 2)); u < Math.min(width, x + side / 2); u += 4)
        if ((outline[v * width + u] as number) > 0.5) return true;
    return false;
  };
  const [sum, hair, weight] = [0, 0, 0].map(() => new Float32Array(width * height)) as [Mask, Mask, Mask];
  for (const x of placesIn(width))
    for (const y of placesIn(height)) {
      if (!isAnybodyIn(x, y)) continue;
      const { person, kinds } = await see(photo, { x, y, width: side, height: side });
      const [seen, locks] = (await Promise.all(
        [person, kinds[0]].map((mask) => resizeMask(mask, { width: shown, height: shown }, side, side)),
      )) as [Mask, Mask];
      const [left, top] = [Math.round(x - side / 2), Math.round(y - side / 2)];
      for (let v = Math.max(0, top); v < Math.min(height, top + side); v++)
        for (let u = Math.max(0, left); u < Math.min(width, left + side); u++) {
          const share = 0.02 + smooth(1, 0.6, (2 * Math.max(Math.abs(u - x), Math.abs(v - y))) / side);
          const [at, from] = [v * width + u, (v - top) * side + u - left];
          sum[at] = (sum[at] as number) + share * (seen[from] as number);
          hair[at] = (hair[at] as number) + share * (locks[from] as number);
          weight[at] = (weight[at] as number) + share;
        }
    }
  for (let at = 0; at < sum.length; at++) {
    const all = (weight[at] as number) || 1;
    sum[at] = Math.max(0, (sum[at] as number) / all - ground) / (1 - ground);
    hair[at] = (hair[at] as number) / all;
  }
  return { person: sum, hair };
}

/** What is smaller than this share of a face's height squared is no opening. */
const least = 0.002;

/**
 * An outline without what shows of a place between arms, locks and friends, and beside them. `seen` is what the net of people's parts sees
 * from close by, `person` from afar: from close by it doesn't know a skirt whose wearer it doesn't see.
 */
export function withOpenings(
  photo: Photo,
  outline: Mask,
  seen: Mask,
  person: Mask,
  foreground: Mask,
  faces: readonly Face[],
): Mask {
  const { width, height } = photo;
  // A drawn face is none to it.
  if (!faces.some((face) => isSeen(seen, photo, face))) return outline;
  const colour = towardsGround(photo.data, photo, outline, seen, 1);
  const heads = faces.map(ovalOf);
  const tall = middleOf(faces.map(({ top, bottom }) => bottom - top));
  const isIn = (at: number) => (outline[at] ?? 0) > 0.5;
  /** What is dark beside a face is hair. */
  const isHair = (at: number) =>
    lightness(photo.data, at * 3) < 55 &&
    heads.some((placeIn) => placeIn(at % width, Math.floor(at / width)).far < 0.85);
  const doubted = new Uint8Array(seen.length);
  for (let at = 0; at < doubted.length; at++)
    doubted[at] = Number((seen[at] as number) < 0.5 && isIn(at) && !isHair(at));
  const open = new Float32Array(outline.length);
  for (const piece of pieces(doubted, width)) {
    if (piece.length < tall * tall * least) continue;
    let [near, own, front, like, below, rim, inner] = [0, 0, 0, 0, 0, 1, 0];
    for (const at of piece) {
      near += (seen[at] as number) / piece.length;
      own += (person[at] as number) / piece.length;
      front += (foreground[at] as number) / piece.length;
      like += (colour[at] as number) / piece.length;
      const [x, y] = [at % width, Math.floor(at / width)];
      if (faces.some(({ left, right, bottom }) => y > bottom && Math.abs(x - (left + right) / 2) < tall * 1.8))
        below += 1 / piece.length;
      for (const beside of [at - 1, at + 1, at - width, at + width]) {
        if (doubted[beside] !== 0) continue;
        rim++;
        if (isIn(beside)) inner++;
      }
    }
    const size = piece.length / tall / tall;
    // From afar, a small gap isn't seen, least of all by the foreground. Of pale skirts only that is sure.
    const sure = 0.5 + 0.7 * smooth(0.05, 0.2, size) + 0.7 * smooth(0.3, 0.8, size) * smooth(0.2, 0.35, own);
    const afar = (sure * (0.5 - front) + 2.2 * (0.5 - own)) * (0.5 + 0.5 * smooth(0.02, 0.1, size));
    const worn = 0.8 * below * smooth(0.05, 0.3, size) * smooth(0.35, 0.6, own);
    const odds = 2 * (0.3 - near) + 1.6 * like + afar - worn;
    if (odds > 0 && (size > 0.012 || inner < rim * 0.9)) for (const at of piece) open[at] = 1;
  }
  if (!open.includes(1)) return outline;
  // Else a thread of it stays along the outer side, and a rim of a bright wall within.
  const isWall = (at: number) => (colour[at] as number) > 0.3 && lightness(photo.data, at * 3) > 130;
  const around = grow(open, width, height, Math.max(2, tall / 25));
  for (let at = 0; at < open.length; at++) if ((around[at] as number) > 0.5 && (!isIn(at) || isWall(at))) open[at] = 1;
  const edged = followEdges(photo, open, 3, 1e-4);
  return outline.map((cover, at) => cover * (1 - smooth(0.1, 0.8, edged[at] as number)));
}
