import type { Size } from '../../art/kit/picture.ts';
import { type Flow, flowOf } from '../base/flow.ts';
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
          // Dark blue beside black differs in one part only, and would run out into it.
          const hue = 3 * Math.abs(red - r - blue + b);
          const share = near[Math.abs(red - r) + Math.abs(green - g) + Math.abs(blue - b) + hue] as number;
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

/** Half the size. */
export function halved({ data, width, height }: Photo): Photo {
  const [w, h] = [Math.ceil(width / 2), Math.ceil(height / 2)];
  const out = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, to = 0; y < h; y++) {
    const row = 2 * y * width * 3;
    const below = 2 * y + 1 < height ? width * 3 : 0;
    for (let x = 0; x < w; x++) {
      const at = row + x * 6;
      const beside = 2 * x + 1 < width ? 3 : 0;
      for (let part = at; part < at + 3; part++, to++)
        out[to] =
          ((data[part] as number) +
            (data[part + beside] as number) +
            (data[part + below] as number) +
            (data[part + below + beside] as number)) /
          4;
    }
  }
  return { data: out, width: w, height: h };
}

/** The same flow in twice as many pixels a side. */
export function doubled(flow: Flow, { width: sw }: Size, { width: w, height: h }: Size): Flow {
  const out = { x: new Float32Array(w * h), y: new Float32Array(w * h), sure: new Float32Array(w * h) };
  for (let y = 0, at = 0; y < h; y++) {
    const row = (y >> 1) * sw;
    for (let x = 0; x < w; x++, at++) {
      const from = row + (x >> 1);
      out.x[at] = flow.x[from] as number;
      out.y[at] = flow.y[from] as number;
      out.sure[at] = flow.sure[from] as number;
    }
  }
  return out;
}

/** Brings what was done to half the size back to the whole photo: each pixel takes after those near it that had its colour. */
function broughtBack({ data, width: w, height: h }: Photo, small: Photo, calm: Photo, near: Float32Array): Photo {
  const { width: sw, height: sh } = small;
  const out = new Uint8ClampedArray(data.length);
  for (let y = 0, at = 0; y < h; y++) {
    const v = Math.min(sh - 1, Math.max(0, y / 2 - 0.25));
    const top = Math.min(sh - 2, Math.floor(v));
    const down = v - top;
    for (let x = 0; x < w; x++, at += 3) {
      const u = Math.min(sw - 1, Math.max(0, x / 2 - 0.25));
      const left = Math.min(sw - 2, Math.floor(u));
      const across = u - left;
      const r = data[at] as number;
      const g = data[at + 1] as number;
      const b = data[at + 2] as number;
      let red = 0;
      let green = 0;
      let blue = 0;
      let all = 0;
      for (let corner = 0; corner < 4; corner++) {
        const from = ((top + (corner >> 1)) * sw + left + (corner & 1)) * 3;
        const off =
          Math.abs((small.data[from] as number) - r) +
          Math.abs((small.data[from + 1] as number) - g) +
          Math.abs((small.data[from + 2] as number) - b);
        const share =
          (corner & 1 ? across : 1 - across) * (corner >> 1 ? down : 1 - down) * (0.004 + (near[off] as number));
        red += share * (calm.data[from] as number);
        green += share * (calm.data[from + 1] as number);
        blue += share * (calm.data[from + 2] as number);
        all += share;
      }
      out[at] = red / all;
      out[at + 1] = green / all;
      out[at + 2] = blue / all;
    }
  }
  return { data: out, width: w, height: h };
}

/** A photo in calm areas, and how their forms run. */
interface Calmed {
  photo: Photo;
  flow: Flow;
}

/**
 * Flattens skin, cloth and walls; forms keep their edges, which become longer and smoother. A copy of half the size does for that:
 * on the whole photo it took most of a drawing's time.
 */
export function calmed(photo: Photo, unit: number, range: number, rounds: number): Calmed {
  const near = Float32Array.from({ length: 2296 }, (_, off) => Math.exp(-((off / 3 / range) ** 2)));
  const isHalf = unit > 0.7;
  const small = isHalf ? halved(photo) : photo;
  const fine = isHalf ? unit / 2 : unit;
  const flow = flowOf(small, 4 * fine);
  const reach = Math.max(2, Math.round(5 * fine));
  let found = small;
  for (let round = 0; round < rounds; round++)
    found = pass(pass(found, flow, reach, near, true), flow, reach, near, false);
  const forms = flowOf(found, 4 * fine);
  if (!isHalf) return { photo: found, flow: forms };
  return { photo: broughtBack(photo, small, found, near), flow: doubled(forms, small, photo) };
}
