import { Picture } from '../../art/kit/picture.ts';
import { shrunk, stretched } from '../../art/kit/scaled.ts';

/** Light above this is a lamp or the sun, which a lens makes a bright disc of. */
const brightest = 6;

/** The means of discs around each pixel. */
function inDiscs(plane: Float32Array, width: number, height: number, radius: number): Float32Array {
  const reach = Math.ceil(radius);
  // Sums along rows, with the outermost pixels going on beyond the sides: each row of a disc is a difference of two.
  const wide = width + 2 * reach + 1;
  const sums = new Float64Array(wide * height);
  for (let y = 0; y < height; y++)
    for (let x = 1, sum = 0; x < wide; x++) {
      const column = Math.min(width - 1, Math.max(0, x - 1 - reach));
      sum += plane[y * width + column] as number;
      sums[y * wide + x] = sum;
    }
  const out = new Float32Array(width * height);
  let all = 0;
  for (let down = -reach; down <= reach; down++) {
    const half = Math.round(Math.sqrt(Math.max(0, radius * radius - down * down)));
    all += 2 * half + 1;
    for (let y = 0, at = 0; y < height; y++) {
      const row = Math.min(height - 1, Math.max(0, y + down)) * wide + reach;
      for (let x = 0; x < width; x++, at++)
        out[at] = (out[at] as number) + (sums[row + x + half + 1] as number) - (sums[row + x - half] as number);
    }
  }
  for (let at = 0; at < out.length; at++) out[at] = (out[at] as number) / all;
  return out;
}

/** A place out of focus, as behind somebody who stands close to the lens: lamps become discs of light. */
export function outOfFocus(picture: Picture, radius: number): Picture {
  if (radius < 0.7) return picture;
  const { width, height, data } = picture;
  // Nothing finer than a disc is left.
  const by = Math.max(1, Math.floor(radius / 4));
  const [w, h] = [Math.ceil(width / by), Math.ceil(height / by)];
  const out = new Picture(width, height);
  const plane = new Float32Array(width * height);
  for (let part = 0; part < 3; part++) {
    for (let at = 0; at < plane.length; at++) plane[at] = Math.min(brightest, data[at * 4 + part] as number);
    const soft = inDiscs(by > 1 ? shrunk(plane, width, height, by) : plane, w, h, radius / by);
    const full = by > 1 ? stretched(soft, width, height, by) : soft;
    for (let at = 0; at < plane.length; at++) out.data[at * 4 + part] = full[at] as number;
  }
  for (let at = 3; at < out.data.length; at += 4) out.data[at] = data[at] as number;
  return out;
}
