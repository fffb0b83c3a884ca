import type { Size } from '../../../art/kit/picture.ts';
import { cross, type Head, minus, seenAt, unit, type Vector } from './head.ts';

/** A part of a hat: a sheet that is bent through space, in centimetres on a head. */
export interface Sheet {
  /** Into how many pieces it is parted, around and along. */
  parts: readonly [around: number, along: number];
  /** Where a place of it is; both go from 0 to 1. */
  at(around: number, along: number): Vector;
  /** What it is made of: a place in the hat's list. */
  stuff: number;
  /** Hair may hide parts of it. */
  isBrim?: boolean;
}

/** What is known of each corner: where on its sheet it is, the way it faces, and where on the head it is. */
export const known = 8;

export interface View extends Size {
  left: number;
  top: number;
  /** How many of its pixels are one of the photo. */
  fine: number;
  /** One more than the sheet's number; 0 where nothing is. */
  sheet: Uint8Array;
  near: Float32Array;
  /** Which three corners of the sheet are around a pixel, and how close the second and the third are. */
  corners: Int32Array;
  shares: Float32Array;
  bent: readonly Bent[];
}

interface Bent {
  around: number;
  /** In the photo, and how near. */
  seen: Float32Array;
  known: Float32Array;
}

function bent({ parts: [around, along], at }: Sheet, head: Head): Bent {
  const count = (around + 1) * (along + 1);
  const [places, data] = [new Float32Array(count * 3), new Float32Array(count * known)];
  const seen = new Float32Array(count * 3);
  for (let row = 0, to = 0; row <= along; row++)
    for (let column = 0; column <= around; column++, to++) {
      const place = at(column / around, row / along);
      places.set(place, to * 3);
      seen.set(seenAt(head, place), to * 3);
    }
  const placeOf = (row: number, column: number): Vector => {
    const from = (row * (around + 1) + ((column + around) % around)) * 3;
    return [places[from] as number, places[from + 1] as number, places[from + 2] as number];
  };
  for (let row = 0, to = 0; row <= along; row++)
    for (let column = 0; column <= around; column++, to++) {
      // In the middle of a top all corners are one.
      const beside = Math.min(row, along - 1);
      const aside = minus(placeOf(beside, column + 1), placeOf(beside, column - 1));
      const onward = minus(placeOf(Math.min(along, row + 1), column), placeOf(Math.max(0, row - 1), column));
      data.set([column / around, row / along, ...unit(cross(aside, onward)), ...placeOf(row, column)], to * known);
    }
  return { around, seen, known: data };
}

/** Shows sheets as the photo's camera would see them on a head; the nearest hides the others. */
export function viewOf(sheets: readonly Sheet[], head: Head, photo: Size, fine: number, room = 4): View | undefined {
  const all = sheets.map((sheet) => bent(sheet, head));
  let [left, top, right, bottom] = [photo.width, photo.height, 0, 0];
  for (const { seen } of all)
    for (let at = 0; at < seen.length; at += 3) {
      left = Math.min(left, seen[at] as number);
      right = Math.max(right, seen[at] as number);
      top = Math.min(top, seen[at + 1] as number);
      bottom = Math.max(bottom, seen[at + 1] as number);
    }
  left = Math.max(0, Math.floor(left) - room);
  top = Math.max(0, Math.floor(top) - room);
  right = Math.min(photo.width, Math.ceil(right) + room);
  bottom = Math.min(photo.height, Math.ceil(bottom) + room);
  if (right - left < 8 || bottom - top < 8) return undefined;
  const [width, height] = [(right - left) * fine, (bottom - top) * fine];
  const view: View = {
    ...{ left, top, width, height, fine, bent: all },
    sheet: new Uint8Array(width * height),
    near: new Float32Array(width * height).fill(-1e9),
    corners: new Int32Array(width * height),
    shares: new Float32Array(width * height * 2),
  };
  for (const [index, one] of all.entries()) {
    const [around, along] = (sheets[index] as Sheet).parts;
    for (let row = 0; row < along; row++)
      for (let column = 0; column < around; column++) {
        const a = row * (around + 1) + column;
        fill(view, one, index + 1, a, 0);
        fill(view, one, index + 1, a, 1);
      }
  }
  return view;
}

/** The corners of half a piece of a sheet: the first one, and which half it is. */
const second = (a: number, half: number, around: number) => (half ? a + around + 2 : a + 1);

function fill(view: View, { seen, around }: Bent, index: number, first: number, half: number): void {
  const { left, top, width, height, fine, near, sheet, corners, shares } = view;
  const a = first + half;
  const b = second(first, half, around);
  const c = first + around + 1;
  const ax = ((seen[a * 3] as number) - left) * fine;
  const ay = ((seen[a * 3 + 1] as number) - top) * fine;
  const bx = ((seen[b * 3] as number) - left) * fine;
  const by = ((seen[b * 3 + 1] as number) - top) * fine;
  const cx = ((seen[c * 3] as number) - left) * fine;
  const cy = ((seen[c * 3 + 1] as number) - top) * fine;
  const area = (bx - ax) * (cy - ay) - (cx - ax) * (by - ay);
  if (Math.abs(area) < 1e-6) return;
  const x0 = Math.max(0, Math.ceil(Math.min(ax, bx, cx) - 0.5));
  const x1 = Math.min(width - 1, Math.max(ax, bx, cx) - 0.5);
  const y0 = Math.max(0, Math.ceil(Math.min(ay, by, cy) - 0.5));
  const y1 = Math.min(height - 1, Math.max(ay, by, cy) - 0.5);
  const za = seen[a * 3 + 2] as number;
  const zb = seen[b * 3 + 2] as number;
  const zc = seen[c * 3 + 2] as number;
  for (let y = y0; y <= y1; y++)
    for (let x = x0; x <= x1; x++) {
      const px = x + 0.5 - ax;
      const py = y + 0.5 - ay;
      const ofB = (px * (cy - ay) - (cx - ax) * py) / area;
      const ofC = ((bx - ax) * py - px * (by - ay)) / area;
      const ofA = 1 - ofB - ofC;
      if (ofA < -1e-4 || ofB < -1e-4 || ofC < -1e-4) continue;
      const z = ofA * za + ofB * zb + ofC * zc;
      const to = y * width + x;
      if (z <= (near[to] as number)) continue;
      near[to] = z;
      sheet[to] = index;
      corners[to] = first * 2 + half;
      shares[to * 2] = ofB;
      shares[to * 2 + 1] = ofC;
    }
}

/** Writes down what is known of one of a view's pixels. */
export function tell(view: View, at: number, into: Float32Array): void {
  const { around, known: data } = view.bent[(view.sheet[at] as number) - 1] as Bent;
  const corner = view.corners[at] as number;
  const half = corner & 1;
  const first = corner >> 1;
  const a = (first + half) * known;
  const b = second(first, half, around) * known;
  const c = (first + around + 1) * known;
  const ofB = view.shares[at * 2] as number;
  const ofC = view.shares[at * 2 + 1] as number;
  const ofA = 1 - ofB - ofC;
  for (let part = 0; part < known; part++)
    into[part] = ofA * (data[a + part] as number) + ofB * (data[b + part] as number) + ofC * (data[c + part] as number);
}
