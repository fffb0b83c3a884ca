import { byteOf } from '../../art/kit/color.ts';
import type { Picture } from '../../art/kit/picture.ts';
import type { Mask, Photo } from '../../pictures/base/photo.ts';
import type { Size } from '../frame.ts';
import { mixed } from '../pixels.ts';

/** A photo, or a part of one, that is laid over others; its colours are already multiplied by its outline. */
export interface Sheet extends Size {
  pixels: Int32Array;
}

export function sheetOf({ data, width, height }: Photo, mask?: Mask): Sheet {
  const bytes = new Uint8Array(width * height * 4);
  for (let at = 0; at < width * height; at++) {
    const cover = mask ? (mask[at] as number) : 1;
    for (let part = 0; part < 3; part++) bytes[at * 4 + part] = (data[at * 3 + part] as number) * cover;
    bytes[at * 4 + 3] = 255 * cover;
  }
  return { pixels: new Int32Array(bytes.buffer), width, height };
}

/** The same of a picture in linear light. */
export function sheetOfArt({ data, width, height }: Picture): Sheet {
  const bytes = new Uint8Array(width * height * 4);
  for (let at = 0; at < data.length; at += 4) {
    const cover = data[at + 3] as number;
    if (cover <= 0) continue;
    for (let part = at; part < at + 3; part++) bytes[part] = cover * byteOf((data[part] as number) / cover);
    bytes[at + 3] = 255 * Math.min(1, cover);
  }
  return { pixels: new Int32Array(bytes.buffer), width, height };
}

/** Where the way from the frame to the sheet is worked out; in between it is straight. */
const step = 16;
/** Gives the place in the sheet that is seen at a place of the frame. */
export type Bend = (x: number, y: number) => readonly [x: number, y: number];

/** Lays a sheet over the frame, moved, turned and bent; from 0 to 256 solid. */
export function lay(sheet: Sheet, bend: Bend, size: Size, into: Int32Array, solid = 256): void {
  const { width, height } = sheet;
  const cornersAt = (y: number) =>
    Array.from({ length: Math.ceil(size.width / step) + 1 }, (_, column) => bend(column * step, y));
  let upper = cornersAt(0);
  for (let top = 0; top < size.height; top += step) {
    const lower = cornersAt(top + step);
    for (let column = 0; column + 1 < upper.length; column++) {
      const corners = [upper[column], upper[column + 1], lower[column], lower[column + 1]] as Corners;
      const isOut =
        corners.every(([x]) => x < 0) ||
        corners.every(([x]) => x >= width - 1) ||
        corners.every(([, y]) => y < 0) ||
        corners.every(([, y]) => y >= height - 1);
      if (!isOut) layTile(sheet, corners, column * step, top, size, into, solid);
    }
    upper = lower;
  }
}

type Corner = readonly [x: number, y: number];
type Corners = [Corner, Corner, Corner, Corner];

function layTile(
  { pixels, width, height }: Sheet,
  [a, b, c, d]: Corners,
  left: number,
  top: number,
  size: Size,
  into: Int32Array,
  solid: number,
): void {
  const end = Math.min(step, size.width - left);
  const rows = Math.min(step, size.height - top);
  for (let row = 0; row < rows; row++) {
    const down = row / step;
    let x = a[0] + (c[0] - a[0]) * down;
    let y = a[1] + (c[1] - a[1]) * down;
    const dx = (b[0] + (d[0] - b[0]) * down - x) / step;
    const dy = (b[1] + (d[1] - b[1]) * down - y) / step;
    for (let column = 0, to = (top + row) * size.width + left; column < end; column++, to++, x += dx, y += dy) {
      if (x < 0 || y < 0 || x >= width - 1 || y >= height - 1) continue;
      const at = (y | 0) * width + (x | 0);
      const p = pixels[at] as number;
      const q = pixels[at + 1] as number;
      const r = pixels[at + width] as number;
      const s = pixels[at + width + 1] as number;
      if ((p | q | r | s) === 0) continue;
      const share = ((x - (x | 0)) * 256) | 0;
      let seen = mixed(mixed(p, q, share), mixed(r, s, share), ((y - (y | 0)) * 256) | 0);
      if (solid < 256) seen = mixed(0, seen, solid);
      into[to] = over(seen, into[to] as number);
    }
  }
}

/** A pixel whose colours are multiplied by its cover, over another one. */
function over(seen: number, below: number): number {
  const cover = seen >>> 24;
  return cover === 255 ? seen : seen + mixed(0, below, 256 - cover - (cover >> 7));
}

/** Lays a small sheet over the frame as it is, its middle at a place. */
export function stamp({ pixels, width, height }: Sheet, x: number, y: number, size: Size, into: Int32Array): void {
  const [left, top] = [Math.round(x - width / 2), Math.round(y - height / 2)];
  const [first, last] = [Math.max(0, -left), Math.min(width, size.width - left)];
  for (let row = Math.max(0, -top); row < Math.min(height, size.height - top); row++) {
    for (let column = first; column < last; column++) {
      const seen = pixels[row * width + column] as number;
      if (seen === 0) continue;
      const to = (top + row) * size.width + left + column;
      into[to] = over(seen, into[to] as number);
    }
  }
}

/** Shows all of a sheet's middle part that fits, closer by `zoom` and moved aside by a share of the width. */
export function covering(sheet: Size, size: Size, zoom = 1, aside = 0): Bend {
  const scale = Math.min((sheet.width - 2) / size.width, (sheet.height - 2) / size.height) / zoom;
  const [x0, y0] = [sheet.width / 2 - 0.5 - aside * size.width * scale, sheet.height / 2 - 0.5];
  return (x, y) => [x0 + (x - size.width / 2) * scale, y0 + (y - size.height / 2) * scale];
}
