import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import type { Mask } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { partsOf } from '../tools/bodies/parts.ts';

/** How much hair, or a hand at the cheek, a selfie cuts off at a side. */
export function cutBeside({ mask, photo, faces }: People, side: 'left' | 'right', edge = photo.width): number {
  const [{ top, bottom }] = faces as [Face];
  const { width } = photo;
  const x = side === 'left' ? 2 : edge - 3;
  let rows = 0;
  for (let y = 0; y < bottom - (bottom - top) * 0.1; y++) rows += Number((mask[y * width + x] as number) > 0.4);
  return rows;
}

/** Whether that is no more than a shoulder. */
export const isFree = (people: People, side: 'left' | 'right', edge?: number): boolean =>
  cutBeside(people, side, edge) === 0;

/** Whether a hand or an arm ends with the selfie beside the face. */
export async function hasHandBeside({ photo, mask, faces }: People): Promise<boolean> {
  const { skin } = await partsOf(photo, mask, faces);
  const [{ top, bottom }] = faces as [Face];
  return [2, photo.width - 3].some((x) => {
    let bare = 0;
    for (let y = Math.max(0, Math.round(top)); y < bottom; y++) bare += skin[y * photo.width + x] as number;
    return bare > (bottom - top) * 0.15;
  });
}

/** Of the height. What is lower at the edge of a selfie would be a dark line along the lower edge of the picture. */
const leastShoulder = 0.04;

function withoutScrap(people: People, last: number): People {
  const { width, height } = people.photo;
  const mask = people.mask.slice();
  const above = Math.floor(height * (1 - leastShoulder)) * width;
  for (let x = last + 3; x > 0 && (mask[above + x] as number) < 0.1; x--)
    for (let at = above + x; at < mask.length; at += width) mask[at] = 0;
  return { ...people, mask };
}

/** Lets the shoulder that ends with the selfie, at column `edge`, go on to the right, `room` pixels more, and down out of the picture. */
export function withShoulder(people: People, edge: number, room: number): People {
  const { photo, mask, faces } = people;
  const { width, height, data } = photo;
  const last = edge - 3;
  // A nose or a beard stays as it is.
  let head = 0;
  const [{ bottom }] = faces as [Face];
  for (let y = 0; y < bottom; y++)
    for (let x = last; x > head; x--) if ((mask[y * width + x] as number) > 0.3) head = x;
  const from = Math.max(last - room * 1.2, Math.min(head + 4, last - 20));
  const more = Math.min(room, (last - from) * 2);
  let top = height - 1;
  while (top > 0 && (mask[top * width + last] as number) > 0.5) top--;
  if (top < height - 2 && top > height * (1 - leastShoulder)) return withoutScrap(people, last);
  const out = { width, height, data: data.slice() };
  const cover: Mask = mask.slice();
  const to = Math.min(width, edge + more);
  for (let x = Math.ceil(from); x < to; x++) {
    const far = (x - from) / (edge + more - from);
    // Cloth may be stretched some, but not drawn out to lines.
    const column = Math.round(from + (last - from) * far * (1.3 - 0.3 * far));
    const down = Math.round((height - top + 4) * far * far);
    for (let y = 0; y < height; y++) {
      const at = Math.max(0, y - down) * width + column;
      const here = y * width + x;
      cover[here] = mask[at] as number;
      for (let part = 0; part < 3; part++) out.data[here * 3 + part] = data[at * 3 + part] as number;
    }
  }
  return { ...people, photo: out, mask: cover };
}

/** Hair that ends with the selfie, at column `edge`, gets a rounded outline of single locks there. */
export function withLocks(people: People, edge: number): People {
  const { photo, mask, faces } = people;
  const { width, height, data } = photo;
  const [{ right }] = faces as [Face];
  const from = Math.min(right, edge - height / 16);
  const light = new Float32Array(width * height).map((_, at) => lightness(data, at * 3) + 0.02);
  const usual = soften(light, width, height, height / 70);
  const cover: Mask = mask.slice();
  for (let y = 0; y < height; y++) {
    const down = y / height;
    const wave = 0.05 * Math.sin(down * 19) + 0.03 * Math.sin(down * 43 + 1);
    const round = 0.44 + 0.34 * Math.sin(Math.PI * clamp(0.12 + down * 0.8)) + wave;
    for (let x = Math.ceil(from); x < width; x++) {
      const at = y * width + x;
      const lock = clamp((light[at] as number) / (usual[at] as number) - 1, -0.35, 0.35);
      cover[at] = (cover[at] as number) * smooth(round + 0.07, round - 0.07, (x - from) / (edge - from) - 0.3 * lock);
    }
  }
  return { ...people, mask: cover };
}
