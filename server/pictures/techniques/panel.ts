import { placedFace } from '../base/faces.ts';
import { drawnMask, type Mask, type Photo, resize } from '../base/photo.ts';
import { eachMark, type People } from '../places/frame.ts';
import { flat, type Ink } from './inks.ts';
import { scaled } from './study.ts';

/** Whether people fill a picture so that hardly anything can be seen of a place behind them. */
export const isFull = (mask: Float32Array) => mask.reduce((sum, value) => sum + value, 0) > mask.length * 0.7;

function fill({ data, width, height }: Photo, x: number, y: number, wide: number, tall: number, ink: Ink): void {
  for (let row = Math.max(0, y); row < Math.min(height, y + tall); row++)
    for (let at = (row * width + Math.max(0, x)) * 3; at < (row * width + Math.min(width, x + wide)) * 3; at += 3)
      data.set(ink, at);
}

/** Copies a picture into a larger one, in which it has room. */
export function paste(page: Photo, { data, width, height }: Photo, left: number, top: number): void {
  for (let row = 0; row < height; row++)
    page.data.set(data.subarray(row * width * 3, (row + 1) * width * 3), ((top + row) * page.width + left) * 3);
}

/**
 * Puts a picture into the middle of a page, with borders from the inner to the outer one: people who fill their photo
 * leave no room for a place behind them. `share` is its part of the page's width.
 */
export async function inPanel(
  page: Photo,
  picture: Photo,
  share: number,
  borders: readonly [ink: Ink, width: number][],
): Promise<Photo> {
  const { width: w, height: h } = page;
  const inner = await resize(picture, w * share, h * share);
  const [left, top] = [Math.round((w - inner.width) / 2), Math.round((h - inner.height) / 2)];
  const unit = Math.sqrt(w * h) / 1000;
  const out = { ...page, data: page.data.slice() };
  let side = borders.reduce((sum, [, width]) => sum + Math.round(width * unit), 0);
  for (const [ink, width] of [...borders].reverse()) {
    fill(out, left - side, top - side, inner.width + 2 * side, inner.height + 2 * side, ink);
    side -= Math.round(width * unit);
  }
  paste(out, inner, left, top);
  return out;
}

/** The same people in a smaller picture on a white sheet of the old size. */
export async function withMargin(people: People, share: number): Promise<People> {
  const { width: w, height: h } = people.photo;
  const { photo, mask, faces, marks } = await scaled(people, share);
  const [left, top] = [Math.round((w - photo.width) / 2), Math.round((h - photo.height) / 2)];
  const sheet = flat({ width: w, height: h }, [255, 255, 255]);
  paste(sheet, photo, left, top);
  const placed = async (mark: Mask) => {
    const out = new Float32Array(w * h);
    for (let row = 0; row < photo.height; row++)
      out.set(mark.subarray(row * photo.width, (row + 1) * photo.width), (top + row) * w + left);
    return out;
  };
  return {
    photo: sheet,
    mask: await placed(mask),
    faces: faces.map((face) => placedFace(face, 1, left, top)),
    marks: await eachMark(marks, placed),
  };
}

/** A slab with round corners in the middle of a page, for pictures that leave no room for a place. */
export function slabIn({ width: w, height: h }: Photo, share: number): Promise<Mask> {
  const [x, y] = [(w * (1 - share)) / 2, (h * (1 - share)) / 2];
  return drawnMask(`<rect x="${x}" y="${y}" width="${w * share}" height="${h * share}" rx="${w / 14}"/>`, {
    width: w,
    height: h,
  });
}
