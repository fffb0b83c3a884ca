import { clamp, smooth } from '../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { lightness, mean } from '../base/planes.ts';
import { isAlike } from '../tools/changed.ts';

/** How much stronger than in the photo its fine lines may become, as with more contrast. */
const strongest = 2;

/** How strongly each place of a changed photo still shows what was there: not at all where something else lies now. */
function likeness(photo: Photo, changed: Photo): Mask {
  const { width: w, height: h } = photo;
  const planes = Array.from({ length: 5 }, () => new Float32Array(w * h)) as [Mask, Mask, Mask, Mask, Mask];
  const [before, after, squares, afterSquares, products] = planes;
  for (let at = 0; at < w * h; at++) {
    const [a, b] = [lightness(photo.data, at * 3), lightness(changed.data, at * 3)];
    [before[at], after[at], squares[at], afterSquares[at], products[at]] = [a, b, a * a, b * b, a * b];
  }
  const [a, b, aa, bb, ab] = planes.map((plane) => mean(plane, w, h, 4)) as typeof planes;
  for (let at = 0; at < w * h; at++) {
    const [x, y] = [a[at] as number, b[at] as number];
    const together = (ab[at] as number) - x * y;
    const own = (aa[at] as number) - x * x + 0.5;
    const alike = together / Math.sqrt(own * Math.max(0.5, (bb[at] as number) - y * y));
    before[at] = clamp(together / own / strongest) * smooth(0.5, 0.8, alike);
  }
  return before;
}

/** Brings a photo that was changed on a small copy back to its own size, and what is left of it back to its sharpness. */
export async function inFullSize(changed: Photo, small: Photo, whole: Photo): Promise<Photo> {
  if (isAlike(small, changed, 0.0001)) return whole;
  const { width: w, height: h } = whole;
  if (w === small.width) return changed;
  const [before, after] = [await resize(small, w, h), await resize(changed, w, h)];
  const share = await resizeMask(likeness(small, changed), small, w, h);
  for (let at = 0; at < share.length; at++) {
    const fine = lightness(whole.data, at * 3) - lightness(before.data, at * 3);
    const more = (share[at] as number) * strongest * fine;
    for (let part = at * 3; part < at * 3 + 3; part++) after.data[part] = (after.data[part] as number) + more;
  }
  return after;
}
