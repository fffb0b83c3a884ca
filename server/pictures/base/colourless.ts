import type { Photo } from './photo.ts';
import { lightness } from './planes.ts';

/** How far apart most numbers lie. */
function spreadOf(numbers: number[]): number {
  if (!numbers.length) return 0;
  numbers.sort((a, b) => a - b);
  const at = (share: number) => numbers[Math.floor(numbers.length * share)] as number;
  return at(0.9) - at(0.1);
}

/** A yellow hat in a grey room, or somebody small on a grey beach: no age makes anything that red among its like. */
const hasRed = (levels: readonly number[][], all: number) =>
  levels.reduce((sum, tints) => {
    const usual = tints[tints.length >> 1] ?? 0;
    return sum + tints.filter((tint) => tint - usual > 32).length;
  }, 0) >
  all * 0.002;

/** Without colour in it, a photo is taken for black and white that has turned yellow or brown. */
export function isColourless({ data }: Photo): boolean {
  const spreads = [0, 2].map((part) => {
    const levels = Array.from({ length: 16 }, (): number[] => []);
    for (let at = 0; at < data.length; at += 30)
      levels[lightness(data, at) >> 4]?.push((data[at + part] as number) - (data[at + 1] as number));
    const all = levels.flat();
    // A brown print is browner in its middle tones than where it is black or white: only colours of the same light count.
    const alike = levels.reduce((sum, tints) => sum + spreadOf(tints) * tints.length, 0) / all.length;
    return { all: spreadOf(all), alike, isColoured: part === 0 && hasRed(levels, all.length) };
  });
  if (spreads.some(({ isColoured }) => isColoured)) return false;
  return spreads.every(({ all }) => all < 15) || spreads.reduce((sum, { alike }) => sum + alike, 0) < 14;
}
