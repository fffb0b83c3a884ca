/*
 * Renders the art and clips that are absent from the media folder, or those whose path contains a
 * word given on the command line, and then notes a blurred placeholder for each WebP picture
 * there. Tables pair a file name with a size and a drawing, or with a film, and loops pass them
 * one by one to make, which decides, times and logs. The work runs on loading, from top to bottom,
 * and later steps read files from the media folder, so the order matters.
 */
import { existsSync } from 'node:fs';
import { mkdir, readdir, readFile, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { encode } from 'blurhash';
import sharp from 'sharp';
import type { Size } from '../../server/art/kit/picture.ts';
import { frame } from '../../server/clips/frame.ts';
import { madeCovers, shootMade } from './clips/by-maker.ts';
import { type Film, shoot, shootSilent, writeMusic } from './clips/film.ts';
import { placeFilms } from './clips/places.ts';
import { paperWhale } from './clips/rooftops.ts';
import { promisedFilms, sampleFilms } from './clips/samples.ts';
import { templateFilms } from './clips/templates.ts';
import { drawnCovers } from './covers/by-hand.ts';
import { recipeCovers } from './covers/by-recipe.ts';
import { collages } from './covers/collage.ts';
import type { Draw } from './covers/compose.ts';
import { groupCovers } from './covers/groups.ts';
import { ideas } from './covers/ideas.ts';
import { interestClip, interestParts, interestStill } from './covers/interests.ts';
import { labCover, labOptions } from './covers/lab.ts';
import { lightCovers } from './covers/light.ts';
import { neonSign } from './covers/logo.ts';
import { optionCovers } from './covers/options.ts';
import { demoSelfies, setCovers } from './covers/people.ts';
import { toolCovers } from './covers/tools.ts';
import { packs } from './decorations/packs.ts';
import { stickerDraws } from './decorations/stickers.ts';
import { packCover, packZip } from './packs.ts';

const media = new URL('../../server/media/', import.meta.url).pathname;
const hashFile = new URL('../../server/content/blur-hashes.json', import.meta.url).pathname;

const tall: Size = { width: 640, height: 960 };
const wide: Size = { width: 960, height: 640 };

interface Made {
  file: string;
  size: Size;
  draw: Draw;
}

const clipSize: Size = { width: 480, height: 720 };
const square: Size = { width: 900, height: 900 };
/** Seen behind people, out of focus, in clips of any shape. */
const placeSize: Size = { width: 576, height: 720 };

function sized(name: string): Size {
  if (name === 'best-friends') return square;
  return name.endsWith('-wide') || name === 'campfire' ? wide : tall;
}
/**
 * On a name that occurs twice, the later set wins.
 */
const covers = {
  ...lightCovers,
  ...drawnCovers,
  ...groupCovers,
  ...recipeCovers,
  ...labCover,
};
/**
 * Paths are relative to the media folder, and the words of the command line are matched against
 * them.
 */
const pictures: Made[] = [
  ...Object.entries(covers).map(([name, draw]) => ({ file: `covers/${name}.webp`, size: sized(name), draw })),
  {
    file: 'covers/retro-wave-logo.webp',
    size: { width: 320, height: 206 },
    draw: (size) =>
      neonSign(size, [
        ['RETRO', '#ff3dd0'],
        ['WAVE', '#3de0ff'],
      ]),
  },
  ...Object.entries(toolCovers).map(([name, draw]) => ({
    file: `${name}.webp`,
    size: { width: 560, height: 560 },
    draw,
  })),
  ...Object.entries({ ...optionCovers, ...labOptions }).map(([name, draw]) => ({
    file: `${name}.webp`,
    size: { width: 480, height: 480 },
    draw,
  })),
  ...Object.entries(demoSelfies).map(([name, draw]) => ({
    file: `${name}.webp`,
    size: { width: 900, height: 900 },
    draw,
  })),
  ...Object.entries(setCovers).map(([name, draw]) => ({ file: `${name}.webp`, size: clipSize, draw })),
  ...Object.entries(stickerDraws).map(([name, draw]) => ({
    file: `stickers/${name}.webp`,
    size: { width: 720, height: 720 },
    draw,
  })),
  ...Object.entries({ ...ideas, ...collages }).map(([name, draw]) => ({
    file: `${name}.webp`,
    size: name.startsWith('banners/') ? wide : clipSize,
    draw,
  })),
];

/**
 * Keys are paths without an ending, since each film gets both an .mp4 and a .webp path.
 */
const films: Record<string, Film> = {
  ...within('clips', templateFilms),
  ...within('samples', sampleFilms),
  'inspiration/paper-whale': paperWhale,
};

function within<T>(folder: string, things: Record<string, T>): Record<string, T> {
  return Object.fromEntries(Object.entries(things).map(([name, thing]) => [`${folder}/${name}`, thing]));
}

/** Four by six waves are enough for a tall placeholder. */
async function blurHashOf(file: string): Promise<string> {
  // The encoder expects four bytes per pixel, hence the added alpha, and the true size after
  // shrinking, hence info.
  const { data, info } = await sharp(file)
    .resize(32, 32, { fit: 'inside' })
    .ensureAlpha()
    .raw()
    .toBuffer({ resolveWithObject: true });
  // The longer side gets four waves and the shorter three; a square counts as tall. A 640 by 960
  // cover arrives here as about 21 by 32 pixels.
  const [across, down] = info.width > info.height ? [4, 3] : [3, 4];
  return encode(new Uint8ClampedArray(data), info.width, info.height, across, down);
}

/**
 * Reads every picture anew, also those this run left alone. Sorting keeps the order of the keys
 * stable, and the file is written only when its text changes; it must already exist, as it is read
 * for the comparison.
 */
async function noteHashes(): Promise<void> {
  const files = (await readdir(media, { recursive: true })).filter((file) => file.endsWith('.webp')).sort();
  const hashes: Record<string, string> = {};
  for (const file of files) hashes[file] = await blurHashOf(join(media, file));
  const text = `${JSON.stringify(hashes, null, 2)}\n`;
  if (text !== (await readFile(hashFile, 'utf8'))) await writeFile(hashFile, text);
}

const wanted = process.argv.slice(2);
/**
 * With words, a match is made again even if it exists: campfire picks covers/campfire.webp.
 * Without words, only absent files are made.
 */
const isWanted = (file: string) =>
  wanted.length > 0 ? wanted.some((word) => file.includes(word)) : !existsSync(join(media, file));

/**
 * A failure in work is not caught, so it ends the run before the hashes are noted.
 */
async function make(file: string, work: (target: string) => Promise<unknown>): Promise<void> {
  if (!isWanted(file)) return;
  const target = join(media, file);
  const started = Date.now();
  await mkdir(dirname(target), { recursive: true });
  await work(target);
  console.log(`${file}  ${((Date.now() - started) / 1000).toFixed(1)} s`);
}

for (const { file, size, draw } of pictures) {
  await make(file, async (target) => (await draw(size)).toSharp().webp({ quality: 84, effort: 5 }).toFile(target));
}
for (const [name, film] of Object.entries(films)) {
  await make(`${name}.mp4`, (target) => shoot(film, clipSize, target, join(media, `${name}.webp`)));
}
for (const [name, film] of Object.entries(promisedFilms)) {
  // An ordered clip lasts one or two rounds of it.
  await make(`films/${name}.mp4`, (target) => shootSilent({ ...film, seconds: 4 }, frame, target));
}
for (const [name, film] of Object.entries(placeFilms)) {
  await make(`places/${name}.mp4`, (target) => shootSilent(film, placeSize, target));
}
// The target goes unused here, because shootMade takes the folder and the name instead.
for (const [name, cover] of Object.entries(madeCovers)) {
  await make(`clips/${name}.mp4`, () => shootMade(cover, clipSize, media, name));
}
for (const [name, part] of Object.entries(interestParts)) {
  await make(`interests/${name}.webp`, async (target) =>
    (await interestStill(part)).webp({ quality: 80, effort: 6 }).toFile(target),
  );
  // A part taken from a clip gets a moving version next to its still.
  if (part.from.startsWith('clips/')) await make(`interests/${name}.mp4`, (target) => interestClip(part, target));
}
await make('music/first-snow.m4a', (target) => writeMusic(templateFilms['first-snow'] as Film, 8, target));
// The pack covers read covers/golden-hour.webp from the media folder, so it has to be there by
// now.
for (const [code, pack] of Object.entries(packs)) {
  await make(`packs/${code}.zip`, async (target) => writeFile(target, await packZip(code, pack)));
  await make(`packs/${code}.webp`, async (target) =>
    (await packCover(pack, join(media, 'covers/golden-hour.webp'))).webp({ quality: 84 }).toFile(target),
  );
}
// Comes last so that pictures made above are included.
await noteHashes();
