import type { Mask, Photo } from '../base/photo.ts';
import { grow } from '../base/planes.ts';
import { skyOf } from '../places/sky.ts';

/** How steep a skyline may be from one side of a hole to the other, and how far off a straight line beside it, in shares of the photo. */
const [steepest, mostRagged] = [0.35, 0.012];

interface Side {
  height: number;
  slope: number;
}

/** Where a skyline ends beside a gap, and how it runs there; nothing where it is a roof, a tree or too short to tell. */
function sideOf(line: Int32Array, from: number, step: 1 | -1, long: number): Side | undefined {
  const seen: [number, number][] = [];
  for (let turn = 0, x = from; turn < long && (line[x] ?? -1) >= 0; turn++, x += step)
    seen.push([x, line[x] as number]);
  if (seen.length < long / 3) return undefined;
  const middle = (part: 0 | 1) => seen.reduce((sum, one) => sum + one[part], 0) / seen.length;
  const [x, y] = [middle(0), middle(1)];
  const rise = seen.reduce((sum, one) => sum + (one[0] - x) * (one[1] - y), 0);
  const slope = rise / seen.reduce((sum, one) => sum + (one[0] - x) ** 2, 0);
  const off = seen.reduce((sum, one) => sum + Math.abs(one[1] - y - slope * (one[0] - x)), 0) / seen.length;
  if (off > long * 10 * mostRagged) return undefined;
  const last = seen.slice(0, Math.ceil(long / 12));
  const height = last.reduce((sum, one) => sum + one[1] + slope * (from - one[0]), 0) / last.length;
  return { height, slope };
}

/**
 * The sky behind a hole as well as beside it, where a ridge or a horizon goes on from one side of the hole to the other. Nothing
 * where no such line is. `ground`: 1 for what isn't somebody.
 */
export async function skyBehind(photo: Photo, hole: Mask, ground: Mask): Promise<Uint8Array | undefined> {
  const { width: w, height: h } = photo;
  const seen = await skyOf(photo);
  if (!seen) return undefined;
  const taken = grow(hole, w, h, Math.max(w, h) / 150);
  const line = new Int32Array(w).fill(-1);
  for (let x = 0; x < w; x++)
    for (let y = 0; y < h; y++) {
      const at = y * w + x;
      if ((taken[at] as number) > 0.02 || (ground[at] as number) < 0.9) break;
      if ((seen[at] as number) > 0.5) continue;
      line[x] = y;
      break;
    }
  const long = Math.round(Math.max(w, h) / 10);
  let isAny = false;
  for (let x = 1; x < w; x++) {
    if ((line[x] as number) >= 0 || (line[x - 1] as number) < 0) continue;
    const end = line.findIndex((y, at) => at > x && y >= 0);
    if (end < 0) break;
    const [left, right] = [sideOf(line, x - 1, -1, long), sideOf(line, end, 1, long)];
    const wide = end - x + 1;
    if (left && right && Math.abs(left.height - right.height) < wide * steepest) {
      isAny = true;
      for (let at = x; at < end; at++) {
        const t = (at - x + 1) / wide;
        const [a, b] = [t * (1 - t) ** 2 * wide, t * t * (t - 1) * wide];
        const level = left.height + (right.height - left.height) * t * t * (3 - 2 * t);
        line[at] = Math.round(level + a * left.slope + b * right.slope);
      }
    }
    x = end;
  }
  if (!isAny) return undefined;
  return Uint8Array.from(seen, (value, at) => {
    const y = line[at % w] as number;
    return Number((hole[at] as number) > 0 && y >= 0 ? Math.floor(at / w) < y : value > 0.5);
  });
}
