import { clamp } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { type Face, type Point, placedFace } from '../base/faces.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';

/** People of a photo, in its pixels. */
export interface People {
  photo: Photo;
  mask: Mask;
  faces: Face[];
  /** Masks that lie on them, and go where they go. */
  marks?: Readonly<Record<string, Mask>> | undefined;
}

/** Where the camera stands: 1 as in the photo, more is closer; `aside` moves the people, in widths of the picture. */
export interface Framing {
  zoom: number;
  aside?: number;
  /** People come as close as in a portrait, and a group fills the picture; else they stay as far away as they were. */
  isClose?: boolean;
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

/** Whether somebody whom the photo doesn't cut off below is seen down to the feet. Who has no face only goes along if so. */
export function isOnFeet({ photo, mask, faces }: People): boolean {
  const [first] = faces;
  return first === undefined || lowest(mask, photo.width) - first.top > 7 * (first.bottom - first.top);
}

/** Where something lies in its photo, but for its outermost pixels. */
export function boxOf({ mask, photo: { width, height } }: People) {
  const [across, down] = [new Float32Array(width), new Float32Array(height)];
  for (const [at, cover] of mask.entries()) {
    const [x, y] = [at % width, Math.floor(at / width)];
    across[x] = (across[x] as number) + cover;
    down[y] = (down[y] as number) + cover;
  }
  const ends = (sums: Mask): [number, number] => {
    const least = Math.max(...sums) * 0.06;
    return [sums.findIndex((sum) => sum > least), sums.findLastIndex((sum) => sum > least)];
  };
  const [[left, right], [top, bottom]] = [ends(across), ends(down)];
  return { left, right, top, bottom };
}

/** The highest place where somebody is, and the middle between their sides. */
export function topOf({ photo: { width }, mask, faces }: People): { crown: number; middle: number } {
  const highest = Math.floor(mask.findIndex((value) => value > 0.5) / width);
  if (faces.length)
    return {
      // Hats and piled up hair are higher than heads.
      crown: Math.min(highest, ...faces.map(({ top, bottom }) => top - (bottom - top) * 0.6)),
      middle: faces.reduce((sum, { left, right }) => sum + left + right, 0) / 2 / faces.length,
    };
  let [sum, all] = [0, 1e-6];
  for (let at = 0; at < mask.length; at++) {
    sum += (mask[at] as number) * (at % width);
    all += mask[at] as number;
  }
  return { crown: highest, middle: sum / all };
}

/** How far the outline reaches to both sides of the highest head: somebody who looks aside there has no face for the nets. */
function besideTheHighest({ photo: { width, height }, mask, faces }: People): readonly [left: number, right: number] {
  const { top, bottom } = faces.reduce((high, face) => (face.top < high.top ? face : high));
  const across = new Float32Array(width);
  const from = Math.max(0, Math.round(top));
  const to = Math.min(height, Math.round(bottom + (bottom - top) / 2));
  for (let at = from * width; at < to * width; at++)
    across[at % width] = (across[at % width] as number) + (mask[at] as number);
  const least = (to - from) * 0.3;
  return [across.findIndex((sum) => sum > least), across.findLastIndex((sum) => sum > least)];
}

/** From the first to the last of a group, shoulders included; in a tall picture their heads need all of its width. */
export function sidesOf(people: People, size: Size): { left: number; right: number } {
  const { faces, mask, photo } = people;
  const wide = Math.max(...faces.map(({ top, bottom }) => bottom - top)) * (size.height > size.width ? 0.4 : 0.7);
  const cut = cutSides(mask, photo);
  const [first, last] = besideTheHighest(people);
  const [left, right] = [
    Math.min(...faces.map(({ left }) => left)) - wide,
    Math.max(...faces.map(({ right }) => right)) + wide,
  ];
  return {
    left: cut.left ? left : Math.min(left, first - wide / 4),
    right: cut.right ? right : Math.max(right, last + wide / 4),
  };
}

/** Where a photo begins so that all of a group is in the picture, if there is room for it. */
function aroundGroup(wanted: number, width: number, { left, right }: { left: number; right: number }, scale: number) {
  const [least, most] = [-left * scale, width - right * scale];
  return least > most ? (least + most) / 2 : clamp(wanted, least, most);
}

/**
 * Between which shares of a picture's width somebody belongs: near its middle, or before the free side if they look there. Their
 * own photo may have had something beside them that isn't there any more.
 */
function spanFor([face, ...others]: readonly Face[]): [least: number, most: number] {
  if (!face || others.length) return [0.46, 0.54];
  const [left, nose, right] = [234, 1, 454].map((at) => (face.points[at] as Point)[0]) as [number, number, number];
  const looks = (2 * nose - left - right) / Math.max(1, right - left);
  if (Math.abs(looks) < 0.35) return [0.44, 0.56];
  return looks > 0 ? [0.36, 0.5] : [0.5, 0.64];
}

/** The most that a group, and somebody alone, come closer than in their photo. */
const [nearer, nearest] = [1.5, 1.25];

/** How much of a picture is free above somebody's head, at least. */
const headroom = 0.03;

/** The most that a photo is enlarged for a closer look. */
export const closest = 2.4;
/** The same for who is seen down to the feet or the knees: a face of a few pixels has no more to show. */
export const closestStanding = 1.7;

/** Between which shares of a standing body the picture ends that is taken from closer by: from the thighs to the knees. */
const [thighs, knees] = [0.64, 0.72];
/** From this width on, in heights of a body, somebody reaches out or rides: that is what the photo is about. */
const sprawling = 0.42;
/** How many pixels tall a body is that can be looked at from closer by. */
const clear = 600;

/**
 * Whoever stands, from so close by that their feet lie below the picture: those belong to the ground of the photo, above all on wheels, and
 * hover above any other. Nothing where a pose or a blurred face would suffer, or a child would lose more than its feet.
 */
function aboveFeet(people: People, size: Size, { zoom, aside = 0 }: Framing): Spot | undefined {
  const { photo, mask, faces } = people;
  const cut = cutSides(mask, photo);
  if (cut.top || (cut.left && cut.right)) return;
  const { left, right } = boxOf(people);
  const { crown, middle } = topOf(people);
  const tall = lowest(mask, photo.width) - crown;
  if (tall < clear || (faces.length === 1 && right - left > tall * sprawling)) return;
  const cover = Math.max(size.width / photo.width, size.height / photo.height);
  const room = size.height * 0.84 * Math.min(zoom, 1);
  const scale = Math.min(cover * closestStanding, (size.width * 0.96) / (right - left + 1), room / (tall * thighs));
  const end = crown + Math.min(tall * knees, room / scale);
  if ((end - crown) * scale < size.height * 0.55) return;
  if (faces.some(({ top, bottom }) => bottom + (bottom - top) * 1.5 > end)) return;
  const x = clamp(
    size.width * (0.5 + aside) - middle * scale,
    size.width * 0.02 - left * scale,
    size.width * 0.98 - right * scale,
  );
  return { scale, x: begin(x, size.width - photo.width * scale, cut.left, cut.right), y: size.height - end * scale };
}

/** How large somebody's head and shoulders may be, or as much of these as the photo has: no chin lies on the picture's lower edge. */
function bustIn(people: People, size: Size): number {
  const [face] = people.faces;
  if (!face) return Infinity;
  const chest = Math.min(people.photo.height, face.bottom + (face.bottom - face.top) * 0.8);
  return (size.height * (1 - headroom)) / (chest - topOf(people).crown);
}

function spotOf({ photo, mask, faces }: People, size: Size, framing: Framing): Spot {
  const { zoom, aside = 0, isClose = false } = framing;
  const cut = cutSides(mask, photo);
  const [across, down] = [size.width / photo.width, size.height / photo.height];
  const cover = Math.max(across, down);
  const { crown, middle } = topOf({ photo, mask, faces });
  if (!cut.bottom && isOnFeet({ photo, mask, faces })) {
    const closer = isClose ? aboveFeet({ photo, mask, faces }, size, framing) : undefined;
    if (closer) return closer;
    const foot = lowest(mask, photo.width);
    const ground = size.height * 0.95;
    // On the ground, at least as near as in the photo, if there is room for all of them.
    // Of several, all count: horses or friends side by side.
    const { left, right } = faces.length === 1 ? { left: middle, right: middle } : boxOf({ photo, mask, faces });
    const most = Math.min(
      cover * closestStanding,
      (size.height * 0.86) / (foot - crown),
      (size.width * 0.84) / (right - left + 1),
    );
    const near = clamp((size.height * 0.72) / (foot - crown), Math.min(cover, most), most);
    const scale = Math.max(near, cut.top ? ground / foot : 0, cut.left && cut.right ? across : 0);
    const x = size.width * (0.5 + aside) - ((left + right) / 2) * scale;
    return { scale, x: begin(x, size.width - photo.width * scale, cut.left, cut.right), y: ground - foot * scale };
  }
  if (!cut.bottom) {
    // Nobody ends in the air, for example behind a table: the lowest part stays out of the picture.
    const end = crown + (lowest(mask, photo.width) - crown) * 0.8;
    const wanted = (size.height * 0.84) / (end - crown);
    const scale = Math.min(cover * closest, Math.max(cover, wanted) * Math.max(1, zoom));
    return { scale, x: size.width * (0.5 + aside) - middle * scale, y: size.height - end * scale };
  }
  const group = faces.length > 1 ? sidesOf({ photo, mask, faces }, size) : undefined;
  const widest = group ? size.width / (group.right - group.left) : Infinity;
  // Nobody of a group is left out of a narrow picture. Of a place behind a large one, only a little would be seen.
  let scale = Math.min(widest, cover * (faces.length > 2 ? Math.min(zoom, 1) * 0.95 : zoom));
  if (isClose) {
    // Down to the chests of those who sit.
    const end = group ? Math.max(...faces.map(({ top, bottom }) => bottom + (bottom - top) * 1.2)) : photo.height;
    const full = (size.height * (group ? 0.9 : 0.84)) / (end - crown);
    scale = group
      ? Math.min(widest, full, cover * nearer) * Math.min(zoom, 1)
      : Math.min(clamp(full, cover, cover * nearest) * zoom, Math.max(cover, bustIn({ photo, mask, faces }, size)));
  }
  if (cut.left && cut.right) scale = Math.max(scale, across);
  if (cut.top) scale = Math.max(scale, down);
  // What doesn't fit is cut off around the faces.
  const [roomX, roomY] = [size.width - photo.width * scale, size.height - photo.height * scale];
  const centred = (roomX > 0 ? roomX / 2 : (roomX * middle) / photo.width) + aside * size.width;
  const own = group ? (group.left + group.right) / 2 : middle;
  const [least, most] = spanFor(faces);
  const placed = clamp(centred, least * size.width - own * scale, most * size.width - own * scale);
  const x = group ? aroundGroup(placed, size.width, group, scale) : placed;
  const y =
    roomY > 0
      ? roomY
      : Math.max(roomY, Math.min(0, size.height * (group && isClose ? 0.09 : headroom) - crown * scale));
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

/** Hair that a photo cuts off in a straight line is rounded off, where the cut comes into the picture. */
function withCrowns(mask: Mask, { width, height }: Size, faces: readonly Face[]): Mask {
  const out = mask.slice();
  const isIn = (x: number, y: number) => (mask[y * width + x] as number) > 0.5;
  for (const { left, right, top, bottom } of faces) {
    const tall = bottom - top;
    const middle = Math.round(Math.min(width - 2, Math.max(1, (left + right) / 2)));
    if (top > tall || !isIn(middle, 1)) continue;
    const reach = (y: number, way: -1 | 1) => {
      let x = middle;
      while (x > 0 && x < width - 1 && Math.abs(x - middle) < tall * 1.2 && isIn(x, y)) x += way;
      return x;
    };
    let [from, to] = [reach(1, -1), reach(1, 1)];
    let deep = 0;
    for (let round = 0; round < 3; round++) {
      deep = Math.min(height - 1, Math.max(2, top), (to - from) * 0.26);
      for (let y = 1; y < deep; y++) [from, to] = [Math.min(from, reach(y, -1)), Math.max(to, reach(y, 1))];
    }
    const [centre, half] = [(from + to) / 2, (to - from) / 2 + 1];
    for (let x = Math.max(0, from); x <= Math.min(width - 1, to); x++) {
      const edge = deep * (1 - Math.sqrt(Math.max(0, 1 - ((x - centre) / half) ** 2)));
      for (let y = 0; y < edge + 2; y++)
        out[y * width + x] = (out[y * width + x] as number) * Math.min(1, Math.max(0, (y - edge) / 2));
    }
  }
  return out;
}

/** Changes each mark of people, if they have any. */
export async function eachMark<From, To>(
  marks: Readonly<Record<string, From>> | undefined,
  change: (mark: From) => To | Promise<To>,
): Promise<Readonly<Record<string, To>> | undefined> {
  if (!marks) return;
  const changed = Object.entries(marks).map(async ([name, mark]) => [name, await change(mark)] as const);
  return Object.fromEntries(await Promise.all(changed));
}

/** Lays people at a place of an empty picture. */
export async function laid(people: People, { width, height }: Size, spot: Spot): Promise<People> {
  const { photo, faces } = people;
  const mask = spot.y > 1 ? withCrowns(people.mask, photo, faces) : people.mask;
  const size = { width, height };
  const { scale } = spot;
  const place = { scale, x: Math.round(spot.x), y: Math.round(spot.y) };
  const scaled = { width: Math.round(photo.width * scale), height: Math.round(photo.height * scale) };
  const placed = async (plane: Mask) => {
    const covered = new Float32Array(width * height);
    put(await resizeMask(plane, photo, scaled.width, scaled.height), covered, 1, scaled, size, place);
    return covered;
  };
  const data = new Uint8ClampedArray(width * height * 3);
  const [large, cover, marks] = await Promise.all([
    resize(photo, scaled.width, scaled.height),
    placed(mask),
    eachMark(people.marks, placed),
  ]);
  put(large.data, data, 3, scaled, size, place);
  return {
    photo: { ...size, data },
    mask: cover,
    faces: faces.map((face) => placedFace(face, scale, place.x, place.y)),
    marks,
  };
}
