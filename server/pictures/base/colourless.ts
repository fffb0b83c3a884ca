import type { Photo } from './photo.ts';
import { lightness } from './planes.ts';

/** Differences of two bytes, each with how often it is there: -255 lies at 0. */
type Counts = Uint32Array;

const sumOf = (counts: Counts) => counts.reduce((sum, count) => sum + count, 0);

/** The difference that has this share of all below it. */
function tintAt(counts: Counts, share: number): number {
  const place = Math.floor(sumOf(counts) * share);
  let below = 0;
  return counts.findIndex((count) => {
    below += count;
    return below > place;
  });
}

/** How far apart most of them lie. */
const spreadOf = (counts: Counts) => tintAt(counts, 0.9) - tintAt(counts, 0.1);

/** A yellow hat in a grey room, or somebody small on a grey beach: no age makes anything that red among its like. */
const hasRed = (levels: readonly Counts[], all: number) =>
  levels.reduce((sum, tints) => sum + sumOf(tints.subarray(tintAt(tints, 0.5) + 33)), 0) > all * 0.002;

/** Without colour in it, a photo is taken for black and white that has turned yellow or brown. */
export function isColourless({ data }: Photo): boolean {
  const spreads = [0, 2].map((part) => {
    const levels = Array.from({ length: 16 }, (): Counts => new Uint32Array(511));
    const tints: Counts = new Uint32Array(511);
    for (let at = 0; at < data.length; at += 30) {
      const tint = (data[at + part] as number) - (data[at + 1] as number) + 255;
      const level = levels[lightness(data, at) >> 4] as Counts;
      level[tint] = (level[tint] as number) + 1;
      tints[tint] = (tints[tint] as number) + 1;
    }
    const all = sumOf(tints);
    // A brown print is browner in its middle tones than where it is black or white: only colours of the same light count.
    const alike = levels.reduce((sum, level) => sum + spreadOf(level) * sumOf(level), 0) / all;
    return { all: spreadOf(tints), alike, isColoured: part === 0 && hasRed(levels, all) };
  });
  if (spreads.some(({ isColoured }) => isColoured)) return false;
  return spreads.every(({ all }) => all < 15) || spreads.reduce((sum, { alike }) => sum + alike, 0) < 14;
}
