import { clamp } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { seen } from '../base/seen.ts';

/** From one cell to the next, folds change the light at most so much: in a plain cloth, and beside a print. */
const [deepest, mostPrinted] = [0.1, 0.04];
/** They hardly change the colour. */
const mostColour = 0.018;
const rounds = 160;

/** The means of cells of the worn cloth: light, red, yellow, and how much of the cell it covers. */
function cellsOf(
  { data, width, height }: Photo,
  worn: Mask,
  step: number,
  columns: number,
  rows: number,
): Float32Array {
  const cells = new Float32Array(columns * rows * 4);
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const cover = worn[y * width + x] as number;
      if (cover < 0.5) continue;
      const [light, red, yellow] = seen(data, (y * width + x) * 3);
      const at = (Math.floor(y / step) * columns + Math.floor(x / step)) * 4;
      cells[at] = (cells[at] as number) + light;
      cells[at + 1] = (cells[at + 1] as number) + red;
      cells[at + 2] = (cells[at + 2] as number) + yellow;
      cells[at + 3] = (cells[at + 3] as number) + 1;
    }
  for (let at = 0; at < cells.length; at += 4)
    for (let part = 0; part < 3; part++)
      cells[at + part] = (cells[at + part] as number) / Math.max(1, cells[at + 3] as number);
  return cells;
}

/**
 * How much lighter each place of worn cloth is for its folds alone. Prints have edges: where light or colour jumps, it is
 * taken to go on as it was, and all small changes that are left are added up again.
 */
export function foldsOf(photo: Photo, worn: Mask, tall: number): Mask {
  const { width, height } = photo;
  // On small figures finer ones are only noise.
  const step = Math.max(2, Math.round(tall / 45));
  const [columns, rows] = [Math.ceil(width / step), Math.ceil(height / step)];
  const cells = cellsOf(photo, worn, step, columns, rows);
  const isCloth = (cell: number) => (cells[cell * 4 + 3] as number) > step * step * 0.3;
  /** From a cell to that on its right, and to that below; `NaN` where the cloth ends. */
  const steps = (next: number, most: number) =>
    new Float32Array(columns * rows).map((_, cell) => {
      const other = cell + next;
      if (other >= columns * rows || (next === 1 && other % columns === 0) || !isCloth(cell) || !isCloth(other))
        return Number.NaN;
      const [a, b] = [cell * 4, other * 4];
      const by = (cells[b] as number) - (cells[a] as number);
      const colour = Math.hypot(
        (cells[b + 1] as number) - (cells[a + 1] as number),
        (cells[b + 2] as number) - (cells[a + 2] as number),
      );
      return Math.abs(by) > most || colour > mostColour ? 0 : by;
    });
  const found = steps(1, deepest).filter((by) => !Number.isNaN(by));
  const most = found.filter((by) => by === 0).length > found.length * 0.06 ? mostPrinted : deepest;
  const [right, below] = [steps(1, most), steps(columns, most)];
  const folds = new Float32Array(columns * rows);
  let [sum, count] = [0, 0];
  const add = (by: number, value: number, sign: number) => {
    if (Number.isNaN(by)) return;
    sum += value + sign * by;
    count++;
  };
  for (let round = 0; round < rounds; round++)
    for (let cell = 0; cell < folds.length; cell++) {
      [sum, count] = [0, 0.02];
      add(right[cell] as number, folds[cell + 1] as number, -1);
      add(below[cell] as number, folds[cell + columns] as number, -1);
      add(right[cell - 1] ?? Number.NaN, folds[cell - 1] as number, 1);
      add(below[cell - columns] ?? Number.NaN, folds[cell - columns] as number, 1);
      if (count > 1) folds[cell] = (folds[cell] as number) + 1.8 * (sum / count - (folds[cell] as number));
    }
  return worn.map((cover, at) => {
    if (cover < 0.02) return 0;
    const x = clamp(((at % width) + 0.5) / step - 0.5, 0, columns - 1.001);
    const y = clamp((Math.floor(at / width) + 0.5) / step - 0.5, 0, rows - 1.001);
    const cell = Math.floor(y) * columns + Math.floor(x);
    const [u, v] = [x % 1, y % 1];
    const upper = (folds[cell] as number) * (1 - u) + (folds[cell + 1] ?? 0) * u;
    const lower = (folds[cell + columns] ?? 0) * (1 - u) + (folds[cell + columns + 1] ?? 0) * u;
    return upper * (1 - v) + lower * v;
  });
}
