import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { colourAt } from '../bend.ts';

/** How far off a place's colour comes from. */
export type Shift = (x: number, y: number) => readonly [x: number, y: number];

export interface Head {
  x: number;
  y: number;
  /** Half of its width and height. */
  wide: number;
  high: number;
  /** What it becomes, as a share of its size; its lower end stays. */
  size: number;
}

/**
 * Makes a photo broader or narrower in some places, as a soft sheet gives way: nothing is cut out, so nothing can tear. What
 * lies beside such a place is moved along, ever less, and the sides of the photo stay. `wider` says for each place by how much of
 * itself it grows, `loose` over how many pixels a push is lost there; `shift` adds what else moves. Heads are moved as a whole.
 */
export function stretched(photo: Photo, wider: Mask, loose: Mask, shift: Shift, heads: readonly Head[] = []): Photo {
  const { width, height } = photo;
  const [across, down] = [new Float32Array(width * height), new Float32Array(width * height)];
  for (let y = 0; y < height; y++) {
    const row = y * width;
    let sum = 0;
    for (let x = 0; x < width; x++) {
      const by = wider[row + x] as number;
      sum -= sum / (loose[row + x] as number) + by / (1 + by);
      across[row + x] = sum / 2;
    }
    sum = 0;
    for (let x = width - 1; x >= 0; x--) {
      const by = wider[row + x] as number;
      sum -= sum / (loose[row + x] as number) + by / (1 + by);
      const [addX, addY] = shift(x, y);
      across[row + x] = (across[row + x] as number) - sum / 2 + addX;
      down[row + x] = addY;
    }
  }
  if (heads.length) stiffen(across, down, width, height, heads);
  return moved(photo, (x, y) => {
    const at = y * width + x;
    return [within(across[at] as number, x, width - 1 - x), within(down[at] as number, y, height - 1 - y)];
  });
}

/** Takes each colour from somewhere near. */
export function moved(photo: Photo, shift: Shift): Photo {
  const { width, height } = photo;
  const data = photo.data.slice();
  const colour = [0, 0, 0];
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const [u, v] = shift(x, y);
      if (Math.abs(u) + Math.abs(v) < 0.02) continue;
      colourAt(photo, clamp(x + u, 0, width - 1), clamp(y + v, 0, height - 1), colour);
      for (let part = 0; part < 3; part++) data[(y * width + x) * 3 + part] = colour[part] as number;
    }
  return { ...photo, data };
}

/** Moves all of a head as far as its middle, so it keeps its form. What lies around it follows softly. */
function stiffen(across: Mask, down: Mask, width: number, height: number, heads: readonly Head[]): void {
  const reach = 2;
  const [sumX, sumY, sum, most] = [0, 0, 0, 0].map(() => new Float32Array(across.length)) as [Mask, Mask, Mask, Mask];
  for (const { x: midX, y: midY, wide, high, size } of heads) {
    const places: [at: number, far: number][] = [];
    for (let y = Math.max(0, Math.ceil(midY - high * reach)); y < Math.min(height, midY + high * reach); y++)
      for (let x = Math.max(0, Math.ceil(midX - wide * reach)); x < Math.min(width, midX + wide * reach); x++) {
        // Below a chin is a neck, not a wall.
        const far = Math.hypot((x - midX) / wide, ((y - midY) / high) * (y > midY ? 1.25 : 1));
        if (far < reach) places.push([y * width + x, far]);
      }
    const inside = places.filter(([, far]) => far < 0.7);
    const [meanX, meanY] = [across, down].map(
      (way) => inside.reduce((all, [at]) => all + (way[at] as number), 0) / Math.max(1, inside.length),
    ) as [number, number];
    // Near a side, one half of a head would go farther than the other.
    const byX = within(meanX, Math.max(0, midX - wide), Math.max(0, width - 1 - midX - wide));
    const byY = within(meanY, Math.max(0, midY - high), Math.max(0, height - 1 - midY - high));
    const more = 1 / size - 1;
    for (const [at, far] of places) {
      const share = smooth(reach, 1, far);
      // Between two heads, each place goes with the nearer one.
      const weight = share ** 4;
      sumX[at] = (sumX[at] as number) + weight * (byX + ((at % width) - midX) * more);
      sumY[at] = (sumY[at] as number) + weight * (byY + (Math.floor(at / width) - midY - high) * more);
      sum[at] = (sum[at] as number) + weight;
      most[at] = Math.max(most[at] as number, share);
    }
  }
  for (const [at, share] of most.entries()) {
    if (!sum[at]) continue;
    across[at] = (across[at] as number) * (1 - share) + (share * (sumX[at] as number)) / (sum[at] as number);
    down[at] = (down[at] as number) * (1 - share) + (share * (sumY[at] as number)) / (sum[at] as number);
  }
}

/** Nothing lies beyond the sides of a photo: near them, colours can come from farther inside, and hardly from farther out. */
function within(by: number, before: number, after: number): number {
  const room = by < 0 ? Math.min(before * 0.6, after * 0.9) : Math.min(after * 0.6, before * 0.9);
  return room ? by / (1 + (by / room) ** 4) ** 0.25 : 0;
}
