// Makes everything that the studio can, from photos of one's own, and pages that show it beside each other:
//   npx tsx tools/sheets/make.ts <folder with photos> [parts of the names of families]
import { readdirSync } from 'node:fs';
import { basename, extname, join, resolve } from 'node:path';
import process from 'node:process';
import { clips } from './clips.ts';
import { edits } from './edits.ts';
import { sheets, writePage } from './pages.ts';
import { pictures } from './pictures.ts';
import { portraits } from './portraits.ts';
import type { Families } from './row.ts';
import { words } from './words.ts';

/**
 * Families are spread in this order, so a later one would replace an earlier one of the same name.
 */
const families: Families = { ...pictures, ...edits, ...portraits, ...words, ...clips };

const [from = '', ...wanted] = process.argv.slice(2);
const photos = readdirSync(from)
  .filter((file) => ['.jpg', '.jpeg', '.png', '.webp'].includes(extname(file).toLowerCase()))
  .map((file) => resolve(from, file));

/**
 * Letters, marks and digits of any script stay, so sentences in Thai or Japanese still give
 * different names. Slashes become hyphens, which keeps the file directly in `sheets`.
 */
const fileName = (...parts: string[]) => parts.join('-').replaceAll(/[^\p{L}\p{M}\p{N}_.-]+/gu, '-');
for (const [family, rows] of Object.entries(families)) {
  if (wanted.length && !wanted.some((part) => family.includes(part))) continue;
  const lines = await Promise.all(
    rows.map(async ({ name, make, cells: count }) => {
      // `fill` is needed because `map` skips the holes of a new array. Such cells get an empty
      // string as their photo.
      const cells = (count ? Array<string>(count).fill('') : photos).map(async (photo, column) => {
        const file = fileName(family, name, basename(photo, extname(photo)));
        try {
          return await make(photo, join(sheets, file), column);
        } catch (error) {
          // A failure is shown in its own cell, and the others go on.
          return (error as Error).message;
        }
      });
      return `<tr><th>${name}${(await Promise.all(cells)).map((cell) => `<td>${cell}`).join('')}`;
    }),
  );
  // Each family has a page of its own, written as soon as its rows are done.
  writePage(fileName(family), `<table>${lines.join('')}</table>`);
  console.log(family);
}
process.exit();
