import type { Photo } from '../base/photo.ts';
import type { Flow } from './flow.ts';

/** One pass of a smoothing that stops at edges, across the flow or along it. */
function pass({ data, width: w, height: h }: Photo, flow: Flow, reach: number, range: number, isAcross: boolean): Photo {
  const out = new Uint8ClampedArray(data.length);
  const near = Float32Array.from({ length: 766 }, (_, off) => Math.exp(-((off / 3 / range) ** 2)));
  for (let y = 0; y < h; y++) {
    for (let x = 0; x < w; x++) {
      const start = y * w + x;
      const [r, g, b] = [data[start * 3] as number, data[start * 3 + 1] as number, data[start * 3 + 2] as number];
      let [sr, sg, sb, weight] = [r, g, b, 1];
      for (const way of [1, -1]) {
        let [px, py, at] = [x, y, start];
        let dx = (isAcross ? -(flow.y[at] as number) : (flow.x[at] as number)) * way;
        let dy = (isAcross ? (flow.x[at] as number) : (flow.y[at] as number)) * way;
        for (let step = 1; step <= reach; step++) {
          px += dx;
          py += dy;
          const [column, row] = [Math.round(px), Math.round(py)];
          if (column < 0 || row < 0 || column >= w || row >= h) break;
          at = row * w + column;
          const [or, og, ob] = [data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number];
          const share = near[Math.abs(or - r) + Math.abs(og - g) + Math.abs(ob - b)] as number;
          sr += or * share;
          sg += og * share;
          sb += ob * share;
          weight += share;
          if (isAcross) continue;
          const turn = (flow.x[at] as number) * dx + (flow.y[at] as number) * dy < 0 ? -1 : 1;
          [dx, dy] = [(flow.x[at] as number) * turn, (flow.y[at] as number) * turn];
        }
      }
      out[start * 3] = sr / weight;
      out[start * 3 + 1] = sg / weight;
      out[start * 3 + 2] = sb / weight;
    }
  }
  return { data: out, width: w, height: h };
}

/** Flattens skin, cloth and walls; forms keep their edges, which become longer and smoother. */
export function calmed(photo: Photo, flow: Flow, reach: number, range: number, rounds: number): Photo {
  let found = photo;
  for (let round = 0; round < rounds; round++)
    found = pass(pass(found, flow, reach, range, true), flow, reach, range, false);
  return found;
}
