import { clamp, smooth } from '../../art/kit/color.ts';
import { type Face, placedFace } from '../base/faces.ts';
import type { Mask } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { stretchedBack } from '../places/stretched.ts';

/** How much wider and higher a picture becomes around a close face. */
const most = 0.24;
/** Of each side, so much may be stretched: there are shoulders and the place. */
const band = 0.24;

/** From where to where somebody is in a row. */
function sidesAt(mask: Mask, width: number, row: number, middle: number): [number, number] {
  const isIn = (x: number) => (mask[row * width + x] as number) > 0.5;
  let [from, to] = [middle, middle];
  while (from > 0 && isIn(from - 1)) from--;
  while (to < width - 1 && isIn(to + 1)) to++;
  return [from, to];
}

/** What is missing of a head that the selfie cuts off just below the crown: where, and how high it would be. */
function missingCrown({ mask, photo: { width, height } }: People) {
  let [from, to] = [width, -1];
  for (let x = 0; x < width; x++)
    if ((mask[2 * width + x] as number) > 0.5) {
      from = Math.min(from, x);
      to = x;
    }
  if (to < 0) return { from: 0, to: 0, high: 0 };
  const deep = Math.round(height * 0.05);
  const [left, right] = sidesAt(mask, width, deep, (from + to) >> 1);
  const slope = (right - left - (to - from)) / 2 / deep;
  const wide = to - from;
  return { from, to, high: Math.min(wide * 0.21, wide / 4 / Math.max(0.01, slope)) };
}

/** Whether a side of the selfie only cuts off a shoulder. */
function isFree({ mask, photo: { width }, faces }: People, x: number): boolean {
  const [{ top, bottom }] = faces as [Face];
  for (let y = 0; y < top + (bottom - top) * 0.65; y++) if ((mask[y * width + x] as number) > 0.4) return false;
  return true;
}

/** Room around a close face: shoulders grow to the new sides, and hair that the selfie has cut off closely is rounded off. */
export function withRoom(people: People): People {
  const { photo, mask, faces } = people;
  const { width, height, data } = photo;
  const crown = missingCrown(people);
  const [left, right] = [isFree(people, 1), isFree(people, width - 2)];
  if (crown.to - crown.from > width * 0.66 || !(left || right)) return people;
  const more = Math.round((left && right ? most : most * 0.75) * width);
  const before = left && right ? more >> 1 : left ? more : 0;
  const size = { width: width + more, height: height + Math.round((more * height) / width) };
  const above = size.height - height;
  const wide = band * width;
  // Where each column comes from: close to the face as it is, farther out ever more stretched.
  const columns = Float32Array.from({ length: size.width }, (_, x) => {
    const at = x - before;
    if (at < wide) return wide - stretchedBack(wide - at, wide, before);
    const after = more - before;
    if (at > width - 1 - wide) return width - 1 - wide + stretchedBack(at - (width - 1 - wide), wide, after);
    return at;
  });
  const out = { ...size, data: new Uint8ClampedArray(size.width * size.height * 3) };
  const cover = new Float32Array(size.width * size.height);
  // Hair between the crown and the face is drawn upwards.
  const deep = Math.max(height * 0.08, (faces as [Face])[0].top * 0.9);
  const [middle, half] = [(crown.from + crown.to) / 2, (crown.to - crown.from) / 2 + 1];
  // How far the crown rises above the selfie in each column. At its ends it sinks a little, or heads would have corners.
  const high = Math.min(crown.high, above * 0.8);
  const risen = columns.map((x) => {
    const aside = Math.abs((x - middle) / half);
    return high * (Math.max(0, 1 - aside ** 2) - 0.3 * Math.exp(-(((aside - 1) / 0.2) ** 2)));
  });
  for (let to = 0; to < cover.length; to++) {
    const x = to % size.width;
    const y = Math.floor(to / size.width) - above;
    const rise = risen[x] as number;
    const column = clamp(columns[x] as number, 0, width - 1.001);
    const row = clamp(deep - stretchedBack(deep - y, deep, rise), 0, height - 1.001);
    const across = column % 1;
    const down = row % 1;
    const upper = Math.floor(row) * width + Math.floor(column);
    const lower = upper + width;
    for (let part = 0; part < 3; part++) {
      const here = (data[upper * 3 + part] as number) * (1 - across) + (data[upper * 3 + 3 + part] as number) * across;
      const below = (data[lower * 3 + part] as number) * (1 - across) + (data[lower * 3 + 3 + part] as number) * across;
      out.data[to * 3 + part] = here * (1 - down) + below * down;
    }
    const seen = (mask[upper] as number) * (1 - across) + (mask[upper + 1] as number) * across;
    cover[to] = seen * smooth(-1.5, 1.5, y + rise);
  }
  return { photo: out, mask: cover, faces: faces.map((face) => placedFace(face, 1, before, above)) };
}
