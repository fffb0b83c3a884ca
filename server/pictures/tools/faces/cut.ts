import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Size } from '../../../art/kit/picture.ts';
import { crop, type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { lightness, soften } from '../../base/planes.ts';

export type Place = readonly [x: number, y: number, ...rest: number[]];

/** A square of a photo, in a size that's good to work on. */
export interface Cut {
  photo: Photo;
  /** Where it lies in its photo, in whole pixels. */
  left: number;
  top: number;
  side: number;
  /** Finds a place of the photo in the cut. */
  inside(place: Place): Place;
}

/** Cuts a square out around a place. Fine lines need room to be drawn, and large photos time. */
export async function cutOut(photo: Photo, [x, y]: Place, wanted: number, least = 1, most = 1000): Promise<Cut> {
  const side = Math.max(1, Math.round(Math.min(wanted, photo.width, photo.height)));
  const left = Math.round(clamp(x - side / 2, 0, photo.width - side));
  const top = Math.round(clamp(y - side / 2, 0, photo.height - side));
  const piece = await crop(photo, { left, top, width: side, height: side });
  const size = Math.round(clamp(side, least, most));
  const scale = size / side;
  return {
    photo: size === side ? piece : await resize(piece, size, size),
    ...{ left, top, side },
    inside: ([u, v]) => [(u - left) * scale, (v - top) * scale],
  };
}

/**
 * Lays back what has changed in a cut, and nothing else; its edges never change. Fine detail that the cut didn't have is
 * kept. Where something else was painted, that would shine through: `isTinted` says that there is no such place.
 */
export async function putBack(photo: Photo, cut: Cut, painted: Photo, isTinted = false): Promise<Photo> {
  const { left, top, side } = cut;
  const [old, fresh] = await Promise.all([resize(cut.photo, side, side), resize(painted, side, side)]);
  const change = new Float32Array(side * side);
  for (let at = 0; at < side * side; at++)
    change[at] = Math.abs(lightness(fresh.data, at * 3) - lightness(old.data, at * 3));
  const near = isTinted ? undefined : soften(change, side, side, 2.5);
  const data = photo.data.slice();
  for (let y = 0; y < side; y++)
    for (let x = 0; x < side; x++) {
      const share = smooth(0, side / 20, Math.min(x, y, side - 1 - x, side - 1 - y));
      const detail = near ? smooth(24, 4, near[y * side + x] as number) : 1;
      const [from, to] = [(y * side + x) * 3, ((top + y) * photo.width + left + x) * 3];
      for (let part = 0; part < 3; part++) {
        const own = photo.data[to + part] as number;
        const lost = own - (old.data[from + part] as number);
        data[to + part] = own + ((fresh.data[from + part] as number) - own + lost * detail) * share;
      }
    }
  return { ...photo, data };
}

/** A mask of a cut as one of its photo. */
export async function maskBack(mask: Mask, { photo, left, top, side }: Cut, { width, height }: Size): Promise<Mask> {
  const own = await resizeMask(mask, photo, side, side);
  const out = new Float32Array(width * height);
  for (let y = 0; y < side; y++) out.set(own.subarray(y * side, (y + 1) * side), (top + y) * width + left);
  return out;
}
