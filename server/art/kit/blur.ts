import { Picture } from './picture.ts';
import { shrunk, stretched } from './scaled.ts';

/** One pass along rows or columns; each value becomes the mean of its neighbours. */
function pass(
  from: Float32Array,
  to: Float32Array,
  count: number,
  lines: number,
  step: number,
  stride: number,
  radius: number,
) {
  const share = 1 / (2 * radius + 1);
  for (let line = 0; line < lines; line++) {
    const start = line * stride;
    const last = start + (count - 1) * step;
    let sum = (from[start] as number) * (radius + 1);
    for (let k = 1; k <= radius; k++) sum += from[start + Math.min(k, count - 1) * step] as number;
    for (let k = 0, at = start; k < count; k++, at += step) {
      to[at] = sum * share;
      sum +=
        (from[Math.min(at + (radius + 1) * step, last)] as number) -
        (from[Math.max(at - radius * step, start)] as number);
    }
  }
}

/** Blurs a plane of numbers; three passes of means come close to a soft lens. */
export function blurPlane(plane: Float32Array, width: number, height: number, radius: number): Float32Array {
  // A wide blur has no detail: a small copy does, and takes a part of the time.
  const by = Math.floor(radius / 5);
  if (by > 1 && Math.min(width, height) > 8 * by) {
    const [w, h] = [Math.ceil(width / by), Math.ceil(height / by)];
    return stretched(blurPlane(shrunk(plane, width, height, by), w, h, radius / by), width, height, by);
  }
  const size = Math.round(radius / 1.7);
  const current = plane.slice();
  if (size < 1) return current;
  const spare = new Float32Array(plane.length);
  for (let round = 0; round < 3; round++) {
    pass(current, spare, width, height, 1, width, size);
    pass(spare, current, height, width, width, 1, size);
  }
  return current;
}

export function blur(picture: Picture, radius: number): Picture {
  const { width, height, data } = picture;
  const out = new Picture(width, height);
  const plane = new Float32Array(width * height);
  for (let part = 0; part < 4; part++) {
    for (let at = 0; at < plane.length; at++) plane[at] = data[at * 4 + part] as number;
    const soft = blurPlane(plane, width, height, radius);
    for (let at = 0; at < plane.length; at++) out.data[at * 4 + part] = soft[at] as number;
  }
  return out;
}
