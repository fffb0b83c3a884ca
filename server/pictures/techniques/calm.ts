import type { Flow } from '../base/flow.ts';
import type { Photo } from '../base/photo.ts';

/**
 * One pass of a smoothing that stops at edges, across the flow or along it. It takes most of the time of a drawing, hence
 * the plain loops: taking values apart by brackets made it half as fast.
 */
function pass(
  { data, width: w, height: h }: Photo,
  flow: Flow,
  reach: number,
  near: Float32Array,
  isAcross: boolean,
): Photo {
  const out = new Uint8ClampedArray(data.length);
  const { x: flowX, y: flowY } = flow;
  for (let y = 0, start = 0; y < h; y++) {
    for (let x = 0; x < w; x++, start++) {
      const r = data[start * 3] as number;
      const g = data[start * 3 + 1] as number;
      const b = data[start * 3 + 2] as number;
      let sumR = r;
      let sumG = g;
      let sumB = b;
      let weight = 1;
      for (let way = -1; way < 2; way += 2) {
        let px = x + 0.5;
        let py = y + 0.5;
        let dx = (isAcross ? -(flowY[start] as number) : (flowX[start] as number)) * way;
        let dy = (isAcross ? (flowX[start] as number) : (flowY[start] as number)) * way;
        for (let step = 0; step < reach; step++) {
          px += dx;
          py += dy;
          if (px < 0 || py < 0 || px >= w || py >= h) break;
          const at = (py | 0) * w + (px | 0);
          const red = data[at * 3] as number;
          const green = data[at * 3 + 1] as number;
          const blue = data[at * 3 + 2] as number;
          const share = near[Math.abs(red - r) + Math.abs(green - g) + Math.abs(blue - b)] as number;
          sumR += red * share;
          sumG += green * share;
          sumB += blue * share;
          weight += share;
          if (isAcross) continue;
          const fx = flowX[at] as number;
          const fy = flowY[at] as number;
          const turn = fx * dx + fy * dy < 0 ? -1 : 1;
          dx = fx * turn;
          dy = fy * turn;
        }
      }
      out[start * 3] = sumR / weight;
      out[start * 3 + 1] = sumG / weight;
      out[start * 3 + 2] = sumB / weight;
    }
  }
  return { data: out, width: w, height: h };
}

/** Flattens skin, cloth and walls; forms keep their edges, which become longer and smoother. */
export function calmed(photo: Photo, flow: Flow, reach: number, range: number, rounds: number): Photo {
  const near = Float32Array.from({ length: 766 }, (_, off) => Math.exp(-((off / 3 / range) ** 2)));
  let found = photo;
  for (let round = 0; round < rounds; round++)
    found = pass(pass(found, flow, reach, near, true), flow, reach, near, false);
  return found;
}
