import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';

/** Fills what a mask covers with the colours around it, which run into each other; `from` says which of them may. */
export function runIn({ data, width: w, height: h }: Photo, hole: Mask, from?: Mask): Float32Array {
  const out = Float32Array.from(data);
  const done = hole.map((value) => (value > 0.02 ? 0 : 1));
  const known = from ? done.map((on, at) => on * (from[at] as number)) : done.slice();
  for (let radius = 2, left = 1; left && radius < Math.max(w, h); radius *= 1.6) {
    const near = soften(known, w, h, radius);
    const planes = [0, 1, 2].map((part) =>
      soften(
        known.map((on, at) => on * (data[at * 3 + part] as number)),
        w,
        h,
        radius,
      ),
    );
    left = 0;
    for (let at = 0; at < w * h; at++) {
      if (done[at]) continue;
      const share = near[at] as number;
      if (share < 0.04) left++;
      else {
        done[at] = 1;
        for (const [part, plane] of planes.entries()) out[at * 3 + part] = (plane[at] as number) / share;
      }
    }
  }
  // The rings of the steps vanish in a blur that only reaches as far as the hole.
  for (let part = 0; part < 3; part++) {
    const plane = hole.map((_, at) => out[at * 3 + part] as number);
    const soft = soften(plane, w, h, Math.max(1.5, w / 30));
    for (let at = 0; at < w * h; at++) if ((hole[at] as number) > 0.02) out[at * 3 + part] = soft[at] as number;
  }
  return out;
}
