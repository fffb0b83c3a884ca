import type { Mask, Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';

const middleOf = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1] ?? 0;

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

/** A fold, upright or level: its place at each step along it. A pixel is `place * across + step * along`. */
interface Fold {
  places: number[];
  across: number;
  along: number;
}

/** Light lines that go straight through the photo. `thin`: how much lighter a pixel is than what is around it. */
function foldsOf(thin: Float32Array, w: number, h: number, reach: number): Fold[] {
  const folds: Fold[] = [];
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
      folds.push({ places, across, along });
    }
  }
  return folds;
}

/**
 * Takes the light of folds out of a photo: paper shines through, more in their middle. How much it does is the same all
 * along a fold, so what it crosses can be seen again. Returns where that was done.
 */
export function unfold(
  { data, width: w, height: h }: Photo,
  thin: Float32Array,
  paper: readonly number[],
  holes: Mask,
): Uint8Array {
  const reach = Math.ceil(Math.max(w, h) / 70);
  const white = lightness(paper, 0);
  const changed = new Uint8Array(w * h);
  for (const { places, across, along } of foldsOf(thin, w, h, reach)) {
    const last = along === w ? w - 1 : h - 1;
    const far = 2 * reach;
    const at = (k: number, step: number) =>
      Math.min(last, Math.max(0, (places[k] as number) + step)) * across + k * along;
    /** The nearest place beside a fold that isn't damaged itself. */
    const sound = (k: number, way: 1 | -1) => {
      let step = (far + 1) * way;
      while (holes[at(k, step)] && Math.abs(step) < 5 * far) step += way;
      return at(k, step) * 3;
    };
    const light = (k: number, step: number) => lightness(data, at(k, step) * 3);
    const cover: number[] = [];
    for (let step = -far; step <= far; step++) {
      const shares: number[] = [];
      for (let k = 0; k < places.length; k += 2) {
        const [before, after] = [light(k, -far - 1), light(k, far + 1)];
        const own = before + ((after - before) * (step + far + 1)) / (2 * far + 2);
        if (Math.abs(before - after) < 24 && own < white - 40) shares.push((light(k, step) - own) / (white - own));
      }
      cover.push(Math.min(0.97, Math.max(0, middleOf(shares))));
    }
    for (let k = 0; k < places.length; k++) {
      const [before, after] = [sound(k, -1), sound(k, 1)];
      for (let step = -far; step <= far; step++) {
        const share = cover[step + far] as number;
        if (share < 0.02) continue;
        const [from, pixel] = [(step + far + 1) / (2 * far + 2), at(k, step)];
        // Where hardly anything is left to be seen, both sides are joined.
        const lost = Math.min(1, Math.max(0, (share - 0.2) / 0.3));
        for (let part = 0; part < 3; part++) {
          const value = data[pixel * 3 + part] as number;
          const seen = (value - share * (paper[part] as number)) / (1 - share);
          const between = (data[before + part] as number) * (1 - from) + (data[after + part] as number) * from;
          data[pixel * 3 + part] = seen + (between - seen) * lost;
        }
        changed[pixel] = 1;
      }
    }
  }
  return changed;
}
