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
    const plane = Float32Array.from(hole, (_, at) => out[at * 3 + part] as number);
    const soft = soften(plane, w, h, Math.max(1.5, w / 30));
    for (let at = 0; at < w * h; at++) if ((hole[at] as number) > 0.02) out[at * 3 + part] = soft[at] as number;
  }
  return out;
}

/** Where a photo has nearly a colour: 1 or 0. */
export function alike({ data, width, height }: Photo, colour: readonly [number, number, number]): Mask {
  const mask = new Float32Array(width * height);
  for (let at = 0; at < mask.length; at++) {
    const [r, g, b] = [data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number];
    mask[at] = Math.hypot(r - colour[0], g - colour[1], b - colour[2]) < 70 ? 1 : 0;
  }
  return mask;
}

/** An eye or a mouth: all within reach that hangs together with its ring of the mesh and isn't skin. */
export function unlikeSkin(
  { data, width: w }: Photo,
  ring: Mask,
  reach: Mask,
  skin: Float32Array,
  least: number,
): Mask {
  const isOdd = ring.map((_, at) => {
    const [r, g, b] = [0, 1, 2].map((part) => (data[at * 3 + part] as number) - (skin[at * 3 + part] as number)) as [
      number,
      number,
      number,
    ];
    return (reach[at] as number) > 0.5 && Math.hypot(r, g, b) > least ? 1 : 0;
  });
  const found = new Float32Array(ring.length);
  const open = [...isOdd.keys()].filter((at) => isOdd[at] && (ring[at] as number) > 0.5);
  for (const at of open) found[at] = 1;
  for (let at = open.pop(); at !== undefined; at = open.pop())
    for (const to of [at - 1, at + 1, at - w, at + w])
      if (isOdd[to] && !found[to]) {
        found[to] = 1;
        open.push(to);
      }
  return found;
}
