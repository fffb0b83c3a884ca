/*
 * Cuts a window out of a larger picture at a fractional position by mixing four neighbouring
 * pixels: a left of 2.25 takes 0.75 of column 2 and 0.25 of column 3.
 */
import { Picture, type Size } from '../../../server/art/kit/picture.ts';

/** The part of a larger picture that a camera sees; it may stand between two pixels. */
export function pan(picture: Picture, { width, height }: Size, left: number, top: number): Picture {
  const out = new Picture(width, height);
  const { data } = picture;
  const [x, y] = [Math.floor(left), Math.floor(top)];
  const [u, v] = [left - x, top - y];
  const right = 4;
  const below = picture.width * 4;
  for (let row = 0, to = 0; row < height; row++) {
    // The picture must reach one column and one row beyond the window, even at whole positions.
    for (let from = ((row + y) * picture.width + x) * 4, end = to + width * 4; to < end; to++, from++) {
      const upper = (data[from] as number) * (1 - u) + (data[from + right] as number) * u;
      const lower = (data[from + below] as number) * (1 - u) + (data[from + below + right] as number) * u;
      out.data[to] = upper * (1 - v) + lower * v;
    }
  }
  return out;
}
