import type { Size } from '../../art/kit/picture.ts';
import { type Face, placedFace } from '../base/faces.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';

/** People of a photo, in its pixels. */
export interface People {
  photo: Photo;
  mask: Mask;
  faces: Face[];
}

/** Where the camera stands: 1 as in the photo, more is closer; `aside` moves the people, in widths of the picture. */
export interface Framing {
  zoom: number;
  aside?: number;
}

/** How a photo lies in a picture: its size there, and its upper left corner. */
export interface Spot {
  scale: number;
  x: number;
  y: number;
}

interface Sides {
  left: boolean;
  right: boolean;
  top: boolean;
  bottom: boolean;
}

/** The sides where the photo cuts people off. There they have to end at the new picture's edge too. */
export function cutSides(mask: Mask, { width, height }: Size): Sides {
  const covered = (count: number, at: (step: number) => number) => {
    let sum = 0;
    for (let step = 0; step < count; step++) sum += Number((mask[at(step)] as number) > 0.5);
    return sum > count * 0.02;
  };
  return {
    left: covered(height, (y) => y * width + 1),
    right: covered(height, (y) => (y + 1) * width - 2),
    top: covered(width, (x) => width + x),
    bottom: covered(width, (x) => (height - 2) * width + x),
  };
}

/** Where one side of a photo begins, so that no cut edge comes into the picture. */
export function begin(wanted: number, room: number, cutAtStart: boolean, cutAtEnd: boolean): number {
  if (cutAtStart && cutAtEnd) return Math.max(Math.min(0, wanted), Math.min(0, room));
  if (cutAtStart) return Math.min(0, wanted);
  return cutAtEnd ? Math.max(room, wanted) : wanted;
}

/** The lowest row where somebody is. */
function lowest(mask: Mask, width: number): number {
  for (let at = mask.length - 1; at >= 0; at--) if ((mask[at] as number) > 0.5) return Math.floor(at / width);
  return 0;
}

/** The most that a photo is enlarged for a closer look. */
const closest = 2.4;

function spotOf({ photo, mask, faces }: People, size: Size, { zoom, aside = 0 }: Framing): Spot {
  const cut = cutSides(mask, photo);
  const [across, down] = [size.width / photo.width, size.height / photo.height];
  const cover = Math.max(across, down);
  const crown = Math.min(...faces.map(({ top, bottom }) => top - (bottom - top) * 0.6));
  const middle = faces.reduce((sum, { left, right }) => sum + left + right, 0) / 2 / faces.length;
  if (!cut.bottom) {
    // Nobody stands in the air: who is seen down to the feet is taken from closer by, without them.
    const end = crown + (lowest(mask, photo.width) - crown) * 0.8;
    const wanted = (size.height * 0.84) / (end - crown);
    const scale = Math.min(cover * closest, Math.max(cover, wanted) * Math.max(1, zoom));
    return { scale, x: size.width * (0.5 + aside) - middle * scale, y: size.height - end * scale };
  }
  let scale = cover * zoom;
  if (cut.left && cut.right) scale = Math.max(scale, across);
  if (cut.top) scale = Math.max(scale, down);
  // What doesn't fit is cut off around the faces.
  const [roomX, roomY] = [size.width - photo.width * scale, size.height - photo.height * scale];
  const x = (roomX > 0 ? roomX / 2 : (roomX * middle) / photo.width) + aside * size.width;
  const y = roomY > 0 ? roomY : Math.max(roomY, Math.min(0, -crown * scale));
  return { scale, x: begin(x, roomX, cut.left, cut.right), y: begin(y, roomY, cut.top, cut.bottom) };
}

/** Copies pixels of `parts` numbers into a larger or smaller picture. */
function put(
  from: Uint8ClampedArray | Mask,
  to: Uint8ClampedArray | Mask,
  parts: number,
  old: Size,
  size: Size,
  { x, y }: Spot,
) {
  for (let row = Math.max(0, y); row < Math.min(size.height, y + old.height); row++) {
    const [first, last] = [Math.max(0, x), Math.min(size.width, x + old.width)];
    const start = ((row - y) * old.width + first - x) * parts;
    if (last > first) to.set(from.subarray(start, start + (last - first) * parts), (row * size.width + first) * parts);
  }
}

/** Puts people into a picture of another size, as near as wanted. */
export const framed = (people: People, size: Size, framing: Framing): Promise<People> =>
  laid(people, size, spotOf(people, size, framing));

/** Lays people at a place of an empty picture. */
export async function laid({ photo, mask, faces }: People, { width, height }: Size, spot: Spot): Promise<People> {
  const size = { width, height };
  const { scale } = spot;
  const place = { scale, x: Math.round(spot.x), y: Math.round(spot.y) };
  const scaled = { width: Math.round(photo.width * scale), height: Math.round(photo.height * scale) };
  const [large, cover] = await Promise.all([
    resize(photo, scaled.width, scaled.height),
    resizeMask(mask, photo, scaled.width, scaled.height),
  ]);
  const data = new Uint8ClampedArray(width * height * 3);
  const covered = new Float32Array(width * height);
  put(large.data, data, 3, scaled, size, place);
  put(cover, covered, 1, scaled, size, place);
  return {
    photo: { ...size, data },
    mask: covered,
    faces: faces.map((face) => placedFace(face, scale, place.x, place.y)),
  };
}
