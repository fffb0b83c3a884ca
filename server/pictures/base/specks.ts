import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Mask } from './photo.ts';
import { soften } from './planes.ts';
import type { Box } from './things.ts';

/** A veil that hangs far out over the place is no hair. */
export function withoutHaze(mask: Mask, { width, height }: Size): Mask {
  const solid = mask.map((value) => smooth(0.7, 0.95, value));
  const near = soften(solid, width, height, Math.max(width, height) / 90);
  return mask.map((value, at) => value * smooth(0.01, 0.12, near[at] as number));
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
    let touchesEdge = false;
    done[start] = 1;
    for (let next = 0; next < area.length; next++) {
      const at = area[next] as number;
      const x = at % width;
      if (x === 0 || x === width - 1 || at < width || at >= mask.length - width) touchesEdge = true;
      for (const beside of [x > 0 ? at - 1 : at, x < width - 1 ? at + 1 : at, at - width, at + width]) {
        if (beside < 0 || beside >= mask.length || done[beside] || isIn(beside) !== inside) continue;
        done[beside] = 1;
        area.push(beside);
      }
    }
    const isSmall = area.length < mask.length * (inside ? 0.012 : largestHole);
    const belongs = inside ? noses.some((nose) => area.includes(nose)) : touchesEdge;
    if (isSmall && !belongs) for (const at of area) out[at] = inside ? 0 : 1;
  }
  return out;
}
