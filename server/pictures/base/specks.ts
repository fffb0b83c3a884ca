import type { Size } from '../../art/kit/picture.ts';
import type { Mask } from './photo.ts';
import { flood, ramp, soften, times } from './planes.ts';
import type { Box } from './things.ts';

/** A veil that hangs far out over the place is no hair. */
export function withoutHaze(mask: Mask, { width, height }: Size): Mask {
  const near = soften(ramp(mask, 0.7, 0.95), width, height, Math.max(width, height) / 90);
  return times(mask, ramp(near, 0.01, 0.12));
}

/** Fills small holes, such as reflections, and takes away what hangs together with nobody. */
export function withoutSpecks(mask: Mask, { width }: Size, faces: readonly Box[], largestHole = 0.004): Mask {
  const noses = faces.map(
    ({ left, right, top, bottom }) => Math.round((top + bottom) / 2) * width + Math.round((left + right) / 2),
  );
  const out = mask.slice();
  const done = new Uint8Array(mask.length);
  const isIn = (at: number) => (mask[at] as number) > 0.5;
  for (let start = 0; start < mask.length; start++) {
    if (done[start]) continue;
    const inside = isIn(start);
    const area = [start];
    done[start] = 1;
    flood(area, done, width, (_, beside) => isIn(beside) === inside);
    const touchesEdge = area.some(
      (at) => at % width === 0 || at % width === width - 1 || at < width || at >= mask.length - width,
    );
    const isSmall = area.length < mask.length * (inside ? 0.012 : largestHole);
    const belongs = inside ? noses.some((nose) => area.includes(nose)) : touchesEdge;
    if (isSmall && !belongs) for (const at of area) out[at] = inside ? 0 : 1;
  }
  return out;
}
