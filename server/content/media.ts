import { decode } from 'blurhash';
import blurHashes from './blur-hashes.json' with { type: 'json' };

const hashes: Record<string, string | undefined> = blurHashes;

/** A picture of a neutral grey, for a file that hasn't been made yet. */
const plainHash = 'L00000fQfQfQfQfQfQfQfQfQfQfQ';

/** Where a made file is served. `tools/art/make.ts` makes the files and notes their blur hashes. */
export const mediaPath = (file: string) => `/media/${file}`;

/** How the files and ids of something with a name are called. */
export const slugOf = (name: string) => name.toLowerCase().replaceAll("'", '').replaceAll(' ', '-');

export const blurHash = (file: string) => hashes[file] ?? plainHash;

/**
 * The color of a cover's surroundings, with white words on them: the strongest one in its picture, but dark.
 */
export function groundColor(file: string): string {
  const side = 8;
  const pixels = decode(blurHash(file), side, side);
  let best = { strength: -1, color: [0, 0, 0] };
  for (let at = 0; at < pixels.length; at += 4) {
    const color = [...pixels.slice(at, at + 3)];
    const strength = Math.max(...color) - Math.min(...color);
    if (strength > best.strength) best = { strength, color };
  }
  const shade = Math.min(1, 110 / Math.max(...best.color, 1));
  return `#${best.color
    .map((part) =>
      Math.round(part * shade)
        .toString(16)
        .padStart(2, '0'),
    )
    .join('')}`;
}
