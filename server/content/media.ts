import blurHashes from './blur-hashes.json' with { type: 'json' };

const hashes: Record<string, string | undefined> = blurHashes;

/** A picture of a neutral grey, for a file that hasn't been made yet. */
const plainHash = 'L00000fQfQfQfQfQfQfQfQfQfQfQ';

/** Where a made file is served. `tools/art/make.ts` makes the files and notes their blur hashes. */
export const mediaPath = (file: string) => `/media/${file}`;

export const blurHash = (file: string) => hashes[file] ?? plainHash;
