import { smooth } from '../../art/kit/color.ts';
import { finish } from '../../art/kit/finish.ts';
import type { Size } from '../../art/kit/picture.ts';
import { fromArt, type Photo, resize, toArt } from '../base/photo.ts';
import { viewed } from '../places/views.ts';

/** Where the ball is in all views with one: its middle and its radius, in shares of the longer side. */
const [low, wide] = [-0.035, 0.255];

/** How large a picture in the ball is. */
export const sideInGlass = ({ width, height }: Size): number => Math.round(2 * wide * Math.max(width, height));

/** A rendered ball of glass on a table, with a square picture in it. */
export async function inGlass(view: string, inside: Photo, size: Size): Promise<Photo> {
  const { width, height } = size;
  const [place, cover] = await Promise.all([
    viewed({ view }, size, false),
    viewed({ view: `${view}-cover` }, size, false),
  ]);
  // The photo has been on film before.
  const picture = finish(place, { bloom: 0.1, vignette: 0.15, grain: 0.006, saturation: 1 });
  const side = sideInGlass(size);
  const shown = toArt(await resize(inside, side, side));
  const [radius, x0, y0] = [side / 2, width / 2, height / 2 + low * Math.max(width, height)];
  for (let y = Math.max(0, Math.ceil(y0 - radius)); y < Math.min(height, y0 + radius); y++)
    for (let x = Math.max(0, Math.ceil(x0 - radius)); x < Math.min(width, x0 + radius); x++) {
      const to = (y * width + x) * 4;
      const open = smooth(0.04, 0.5, cover.data[to] as number);
      if (open === 0) continue;
      const u = (x - x0) / radius;
      const v = (y - y0) / radius;
      // Glass makes the middle larger, and what is at the rim smaller and darker.
      const far = u * u + v * v;
      const bend = 0.88 + 0.12 * far * far;
      const light = open * (1.06 - 0.6 * far ** 3);
      const column = Math.min(side - 1.001, Math.max(0, radius * (1 + u * bend) - 0.5));
      const row = Math.min(side - 1.001, Math.max(0, radius * (1 + v * bend) - 0.5));
      const from = 4 * (Math.floor(row) * side + Math.floor(column));
      const [right, below] = [column % 1, row % 1];
      for (let part = from; part < from + 3; part++) {
        const upper = (shown.data[part] as number) * (1 - right) + (shown.data[part + 4] as number) * right;
        const next = part + 4 * side;
        const lower = (shown.data[next] as number) * (1 - right) + (shown.data[next + 4] as number) * right;
        picture.data[to + part - from] =
          (picture.data[to + part - from] as number) + light * (upper * (1 - below) + lower * below);
      }
    }
  return fromArt(picture);
}
