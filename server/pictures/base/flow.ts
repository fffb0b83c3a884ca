import { clamp } from '../../art/kit/color.ts';
import type { Photo } from './photo.ts';
import { soften } from './planes.ts';

/** Which way the forms of a picture run at each pixel: along hair, lips and folds. */
export interface Flow {
  x: Float32Array;
  y: Float32Array;
  /** From 0 where there is no direction to 1 where there is only one. */
  sure: Float32Array;
}

/** `radius`: over how many pixels a direction is agreed on. */
export function flowOf({ data, width: w, height: h }: Photo, radius: number): Flow {
  const [xx, xy, yy] = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)];
  for (let y = 0; y < h; y++) {
    const above = Math.max(0, y - 1) * w;
    const below = Math.min(h - 1, y + 1) * w;
    for (let x = 0; x < w; x++) {
      const left = x > 0 ? x - 1 : 0;
      const right = x < w - 1 ? x + 1 : x;
      let a = 0;
      let b = 0;
      let c = 0;
      for (let part = 0; part < 3; part++) {
        const nw = data[(above + left) * 3 + part] as number;
        const ne = data[(above + right) * 3 + part] as number;
        const sw = data[(below + left) * 3 + part] as number;
        const se = data[(below + right) * 3 + part] as number;
        const beside = (data[(y * w + right) * 3 + part] as number) - (data[(y * w + left) * 3 + part] as number);
        const upright = (data[(below + x) * 3 + part] as number) - (data[(above + x) * 3 + part] as number);
        const across = ne + se - nw - sw + 2 * beside;
        const down = sw + se - nw - ne + 2 * upright;
        a += across * across;
        b += across * down;
        c += down * down;
      }
      xx[y * w + x] = a;
      xy[y * w + x] = b;
      yy[y * w + x] = c;
    }
  }
  const [E, F, G] = [xx, xy, yy].map((plane) => soften(plane, w, h, radius)) as [
    Float32Array,
    Float32Array,
    Float32Array,
  ];
  const flow = { x: new Float32Array(w * h), y: new Float32Array(w * h), sure: new Float32Array(w * h) };
  for (let at = 0; at < w * h; at++) {
    const a = E[at] as number;
    const b = F[at] as number;
    const c = G[at] as number;
    const root = Math.sqrt((a - c) * (a - c) + 4 * b * b);
    const most = (a + c + root) / 2;
    // Two ways to the same direction; the longer one is the surer.
    const isFirst = Math.abs(most - a) > Math.abs(c - most);
    const dx = isFirst ? most - a : -b;
    const dy = isFirst ? -b : most - c;
    const length = Math.sqrt(dx * dx + dy * dy);
    flow.x[at] = length > 1e-6 ? dx / length : 1;
    flow.y[at] = length > 1e-6 ? dy / length : 0;
    flow.sure[at] = clamp(root / (a + c + 600));
  }
  return flow;
}

/**
 * The mean of a plane along its flow, over `reach` pixels each way. With a `stride`, only every second or third counts; with
 * `within`, only where that is anything.
 */
export function along(
  plane: Float32Array,
  { x: flowX, y: flowY }: Flow,
  w: number,
  h: number,
  reach: number,
  { stride = 1, within }: { stride?: number; within?: Float32Array } = {},
): Float32Array {
  const out = new Float32Array(w * h);
  const steps = Math.max(1, Math.round(reach / stride));
  for (let y = 0, start = 0; y < h; y++) {
    for (let x = 0; x < w; x++, start++) {
      if (within && !within[start]) continue;
      let sum = plane[start] as number;
      let weight = 1;
      for (let way = -1; way < 2; way += 2) {
        let px = x + 0.5;
        let py = y + 0.5;
        let dx = (flowX[start] as number) * way;
        let dy = (flowY[start] as number) * way;
        for (let step = 1; step <= steps; step++) {
          px += dx * stride;
          py += dy * stride;
          if (px < 0 || py < 0 || px >= w || py >= h) break;
          const at = (py | 0) * w + (px | 0);
          const share = 1 - step / (steps + 1);
          sum += (plane[at] as number) * share;
          weight += share;
          const fx = flowX[at] as number;
          const fy = flowY[at] as number;
          const turn = fx * dx + fy * dy < 0 ? -1 : 1;
          dx = fx * turn;
          dy = fy * turn;
        }
      }
      out[start] = sum / weight;
    }
  }
  return out;
}
