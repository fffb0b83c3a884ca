// Makes everything that the studio can, from photos of one's own, and pages that show it beside each other:
//   npx tsx tools/sheets/make.ts <folder with photos> [parts of the names of families]
// The development server has them at /.data/sheets/index.html.
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { basename, extname, join, resolve } from 'node:path';
import process from 'node:process';
import { edits } from './edits.ts';
import { pictures } from './pictures.ts';
import { portraits } from './portraits.ts';
import type { Families } from './row.ts';
import { words } from './words.ts';

const families: Families = { ...pictures, ...edits, ...portraits, ...words };

const [from = '', ...wanted] = process.argv.slice(2);
const target = resolve('.data/sheets');
mkdirSync(target, { recursive: true });
const photos = readdirSync(from)
  .filter((file) => ['.jpg', '.jpeg', '.png', '.webp'].includes(extname(file).toLowerCase()))
  .map((file) => resolve(from, file));

const fileName = (...parts: string[]) => parts.join('-').replaceAll(/[^\w.-]+/g, '-');
const head =
  '<!doctype html><meta charset="utf-8"><title>Sheets</title><style>td { max-width: 20em } td > * { height: 20em }</style>';

function link(): void {
  const made = readdirSync(target).filter((file) => file.endsWith('.html') && file !== 'index.html');
  const links = made.map((file) => `<li><a href="${file}">${basename(file, '.html')}</a>`);
  writeFileSync(join(target, 'index.html'), `${head}<ul>${links.join('')}</ul>`);
}

for (const [family, rows] of Object.entries(families)) {
  if (wanted.length && !wanted.some((part) => family.includes(part))) continue;
  const lines = await Promise.all(
    rows.map(async ({ name, make }) => {
      const cells = photos.map(async (photo, column) => {
        const file = fileName(family, name, basename(photo, extname(photo)));
        try {
          return await make(photo, join(target, file), column);
        } catch (error) {
          return (error as Error).message;
        }
      });
      return `<tr><th>${name}${(await Promise.all(cells)).map((cell) => `<td>${cell}`).join('')}`;
    }),
  );
  writeFileSync(join(target, `${fileName(family)}.html`), `${head}<h1>${family}</h1><table>${lines.join('')}</table>`);
  link();
  console.log(family);
}
process.exit();
