import { smooth } from '../../../art/kit/color.ts';
import type { Size } from '../../../art/kit/picture.ts';
import type { Place } from './cut.ts';

export interface Pull {
  from: Place;
  to: Place;
}
export interface Sides {
  left: number;
  top: number;
  right: number;
  bottom: number;
}
/** How far away the colour of a place is taken from. */
export type Shift = (x: number, y: number, out: number[]) => number[];

/** Gauss elimination; each row has a value for every row, then one for each of the answers wanted. */
export function solve(rows: number[][]): number[][] {
  const n = rows.length;
  const value = (row: number, column: number) => (rows[row] as number[])[column] as number;
  for (let at = 0; at < n; at++) {
    let best = at;
    for (let row = at + 1; row < n; row++) if (Math.abs(value(row, at)) > Math.abs(value(best, at))) best = row;
    [rows[at], rows[best]] = [rows[best] as number[], rows[at] as number[]];
    const own = rows[at] as number[];
    for (const [row, other] of rows.entries()) {
      const times = row === at ? 0 : value(row, at) / value(at, at);
      if (times)
        for (let column = at; column < own.length; column++)
          other[column] = (other[column] as number) - times * (own[column] as number);
    }
  }
  return rows.map((row, at) => row.slice(n).map((answer) => answer / value(at, at)));
}

export const rise = (squared: number) => (squared > 0 ? squared * Math.log(squared) : 0);

/**
 * A sheet of rubber: what is pulled lands exactly where it should, all between follows smoothly. At the sides of its area
 * and of the photo nothing moves. Too few pulls of length 0 let faces swim.
 */
export function rubber({ width, height }: Size, pulls: readonly Pull[], { left, top, right, bottom }: Sides): Shift {
  const unit = Math.max(right - left, bottom - top);
  const places = pulls.map(({ to }): Place => [to[0] / unit, to[1] / unit]);
  const far = ([u, v]: Place, x: number, y: number) => rise((u - x) ** 2 + (v - y) ** 2);
  const rows = places.map((place, at) => {
    const { from, to } = pulls[at] as Pull;
    const others = places.map(([x, y], other) => (at === other ? 1e-4 : far(place, x, y)));
    return [...others, 1, place[0], place[1], from[0] - to[0], from[1] - to[1]];
  });
  const level = [() => 1, ([x]: Place) => x, ([, y]: Place) => y];
  const weights = solve([...rows, ...level.map((part) => [...places.map(part), 0, 0, 0, 0, 0])]);

  // Worked out for a coarse grid; between its places the shift changes evenly.
  const step = unit / 130;
  const columns = Math.ceil((right - left) / step) + 2;
  const lines = Math.ceil((bottom - top) / step) + 2;
  const coarse = new Float32Array(columns * lines * 2);
  const [base, byX, byY] = weights.slice(pulls.length) as [number[], number[], number[]];
  for (let at = 0; at < columns * lines; at++) {
    const [x, y] = [(left + (at % columns) * step) / unit, (top + Math.floor(at / columns) * step) / unit];
    const pulled = places.map((place) => far(place, x, y));
    for (const axis of [0, 1]) {
      let sum = (base[axis] as number) + (byX[axis] as number) * x + (byY[axis] as number) * y;
      for (const [place, by] of pulled.entries()) sum += ((weights[place] as number[])[axis] as number) * by;
      coarse[at * 2 + axis] = sum;
    }
  }
  const hold = Math.max(3, unit / 12);
  return (x, y, out) => {
    const edge = Math.min(x - left, right - 1 - x, y - top, bottom - 1 - y, x, y, width - 1 - x, height - 1 - y);
    const share = smooth(0, hold, edge);
    const [u, v] = [(x - left) / step, (y - top) / step];
    const at = (Math.floor(v) * columns + Math.floor(u)) * 2;
    const [fu, fv] = [u % 1, v % 1];
    for (let axis = 0; axis < 2; axis++) {
      const from = at + axis;
      const upper = (coarse[from] as number) * (1 - fu) + (coarse[from + 2] as number) * fu;
      const lower = (coarse[from + columns * 2] as number) * (1 - fu) + (coarse[from + columns * 2 + 2] as number) * fu;
      out[axis] = (upper * (1 - fv) + lower * fv) * share;
    }
    return out;
  };
}
