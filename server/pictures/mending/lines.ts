import { clamp } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, middleOf } from '../base/planes.ts';

/** A scratch or a fold: its place in each row or column from the first one on. A pixel is `place * across + step * along`. */
export interface Line {
  first: number;
  places: number[];
  across: number;
  along: number;
}

/** How much darker than its surroundings the side of a line may be, in shares of what paper is lighter. */
const mostShade = 0.05;

/** How unlike two pixels and those before and after them are. */
function unlike(data: Uint8ClampedArray, one: number, other: number, along: number): number {
  let sum = 0;
  for (let step = -2; step <= 2; step++)
    for (let part = 0; part < 3; part++)
      sum += Math.abs((data[(one + step * along) * 3 + part] ?? 0) - (data[(other + step * along) * 3 + part] ?? 0));
  return sum;
}

/**
 * Takes lines out of a photo. Paper shines through them, more in their middle and alike all along, so what they cross can be
 * seen again. Where it can't, what comes from one side goes on to the other, in the direction in which both fit best: lips,
 * brows and edges stay as they were. Returns where that was done.
 */
export function withoutLines(
  { data, width: w, height: h }: Photo,
  lines: readonly Line[],
  paper: readonly number[],
  holes: Mask,
): Uint8Array {
  const reach = 2 * Math.ceil(Math.max(w, h) / 70);
  const white = lightness(paper, 0);
  const changed = new Uint8Array(w * h);
  for (const { first, places, across, along } of lines) {
    const last = along === w ? w - 1 : h - 1;
    const at = (k: number, step: number) => clamp((places[k] as number) + step, 0, last) * across + (first + k) * along;
    const [cover, shade]: [number[], number[]] = [[], []];
    for (let step = -reach; step <= reach; step++) {
      const shares: number[] = [];
      for (let k = 0; k < places.length; k += 2) {
        const [before, after] = [lightness(data, at(k, -reach - 1) * 3), lightness(data, at(k, reach + 1) * 3)];
        const own = before + ((after - before) * (step + reach + 1)) / (2 * reach + 2);
        if (Math.abs(before - after) < 24 && own < white - 30)
          shares.push((lightness(data, at(k, step) * 3) - own) / (white - own));
      }
      const share = middleOf(shares);
      cover.push(clamp(share, 0, 0.97));
      shade.push(-share);
    }
    // It was there twice, and is gone.
    if (Math.max(...cover.slice(reach - 2, reach + 3)) < 0.06) continue;
    /** How far a line reaches to a side. */
    const endOf = (way: 1 | -1) => {
      let step = 0;
      while (Math.abs(step) < reach && (cover[reach + step] as number) > 0.04) step += way;
      // Beside a crease, paper stands up and throws a narrow shadow. What is dark farther on is something else.
      let end = step;
      while (Math.abs(end) < reach / 2 && (shade[reach + end] as number) > mostShade) end += way;
      if (Math.abs(end) < reach / 2) step = end;
      return step + way;
    };
    const [left, right] = [endOf(-1), endOf(1)];
    // At an edge it isn't known how much shines through, and in the middle hardly anything is left to be seen.
    const isLost = cover.map((share, at) => {
      const [before, after] = [cover[at - 1] ?? 0, cover[at + 1] ?? 0];
      return (
        share > 0.45 ||
        (shade[at] as number) > mostShade ||
        Math.abs(after - before) > 0.12 ||
        Math.abs(after + before - 2 * share) > 0.08
      );
    });
    /** The nearest place beside a line that isn't damaged itself. */
    const sound = (k: number, from: number) => {
      const way = Math.sign(from);
      let step = from;
      while (holes[at(k, step)] && Math.abs(step) < 5 * reach) step += way;
      return at(k, step);
    };
    const [before, after] = [places.map((_, k) => sound(k, left)), places.map((_, k) => sound(k, right))];
    const old = data.slice();
    const slant = right - left;
    for (let k = 0; k < places.length; k++)
      for (let step = left + 1; step < right; step++) {
        const share = cover[step + reach] as number;
        const from = (step - left) / (right - left);
        const lost = isLost[step + reach];
        let [one, other, least] = [before[k] as number, after[k] as number, Number.POSITIVE_INFINITY];
        for (let turn = lost ? -slant : 0; turn <= (lost ? slant : 0); turn++) {
          const [a, b] = [before[k - Math.round(turn * from)], after[k + Math.round(turn * (1 - from))]];
          if (a === undefined || b === undefined) continue;
          const cost = unlike(old, a, b, along) + 24 * Math.abs(turn);
          if (cost < least) [one, other, least] = [a, b, cost];
        }
        const pixel = at(k, step);
        for (let part = 0; part < 3; part++)
          data[pixel * 3 + part] = lost
            ? (old[one * 3 + part] as number) * (1 - from) + (old[other * 3 + part] as number) * from
            : ((old[pixel * 3 + part] as number) - share * (paper[part] as number)) / (1 - share);
        changed[pixel] = 1;
      }
  }
  return changed;
}
