import { middleOf } from '../base/planes.ts';
import type { Line } from './lines.ts';

/** Rows or columns next to each other, as one. */
function bands(lines: readonly number[]): number[] {
  const groups: number[][] = [];
  for (const line of lines) {
    const last = groups.at(-1);
    if (last && line - (last.at(-1) as number) < 4) last.push(line);
    else groups.push([line]);
  }
  return groups.map((group) => group[group.length >> 1] as number);
}

/** Light lines that go straight through the photo. `thin`: how much lighter a pixel is than what is around it. */
export function foldsOf(thin: Float32Array, w: number, h: number): Line[] {
  const reach = Math.ceil(Math.max(w, h) / 70);
  const folds: Line[] = [];
  for (const [lines, count, across, along] of [
    [w, h, 1, w],
    [h, w, w, 1],
  ] as const) {
    const found: number[] = [];
    // How many light places lie within reach of the line, for each step along it.
    const near = new Uint8Array(count);
    const isLight = (line: number, k: number) => ((thin[line * across + k * along] as number) > 6 ? 1 : 0);
    for (let line = 0; line < lines; line++) {
      let hits = 0;
      for (let k = 0; k < count; k++) {
        const last = line > 2 * reach ? isLight(line - 2 * reach - 1, k) : 0;
        const lights = (near[k] as number) + isLight(line, k) - last;
        near[k] = lights;
        if (lights && lights < 1.7 * reach) hits++;
      }
      if (line >= 2 * reach && hits > count * 0.8) found.push(line - reach);
    }
    for (const line of bands(found)) {
      const brightest = Array.from({ length: count }, (_, k) => {
        let best = line;
        for (let place = Math.max(0, line - reach); place <= Math.min(lines - 1, line + reach); place++)
          if ((thin[place * across + k * along] as number) > (thin[best * across + k * along] as number)) best = place;
        return best;
      });
      const places = brightest.map((_, k) => middleOf(brightest.slice(Math.max(0, k - 9), k + 10)));
      folds.push({ first: 0, places, across, along });
    }
  }
  return folds;
}
