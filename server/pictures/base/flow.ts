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
    const rows = [Math.max(0, y - 1) * w, y * w, Math.min(h - 1, y + 1) * w] as const;
    for (let x = 0; x < w; x++) {
      const [left, right] = [x > 0 ? x - 1 : 0, x < w - 1 ? x + 1 : x];
      let a = 0;
      let b = 0;
      let c = 0;
      for (let part = 0; part < 3; part++) {
        const nw = data[(rows[0] + left) * 3 + part] as number;
        const ne = data[(rows[0] + right) * 3 + part] as number;
        const sw = data[(rows[2] + left) * 3 + part] as number;
        const se = data[(rows[2] + right) * 3 + part] as number;
        const beside = (data[(rows[1] + right) * 3 + part] as number) - (data[(rows[1] + left) * 3 + part] as number);
        const upright = (data[(rows[2] + x) * 3 + part] as number) - (data[(rows[0] + x) * 3 + part] as number);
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
    const [a, b, c] = [E[at] as number, F[at] as number, G[at] as number];
    const root = Math.sqrt((a - c) ** 2 + 4 * b * b);
    const most = (a + c + root) / 2;
    // Two ways to the same direction; the longer one is the surer.
    const [ax, ay, bx, by] = [most - a, -b, b, c - most];
    const isFirst = ax * ax + ay * ay > bx * bx + by * by;
    const [dx, dy] = isFirst ? [ax, ay] : [-bx, -by];
    const length = Math.hypot(dx, dy);
    flow.x[at] = length > 1e-6 ? dx / length : 1;
    flow.y[at] = length > 1e-6 ? dy / length : 0;
    flow.sure[at] = clamp(root / (a + c + 600));
  }
  return flow;
}

/** The mean of a plane along its flow, over `reach` pixels each way. */
export function along(
  plane: Float32Array,
  { x: flowX, y: flowY }: Flow,
  w: number,
  h: number,
  reach: number,
): Float32Array {
  const out = new Float32Array(w * h);
  const steps = Math.max(1, Math.round(reach));
  for (let y = 0, start = 0; y < h; y++) {
    for (let x = 0; x < w; x++, start++) {
      let sum = plane[start] as number;
      let weight = 1;
      for (let way = -1; way < 2; way += 2) {
        let px = x + 0.5;
        let py = y + 0.5;
        let dx = (flowX[start] as number) * way;
        let dy = (flowY[start] as number) * way;
        for (let step = 1; step <= steps; step++) {
          px += dx;
          py += dy;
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
