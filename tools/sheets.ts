// Makes every look and tool from photos of one's own, and a page that shows them beside each other:
//   npx tsx tools/sheets.ts <folder with photos> [parts of the names of families]
// The development server has it at /.data/sheets/index.html.
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { basename, extname, join, resolve } from 'node:path';
import process from 'node:process';
import sharp from 'sharp';
import { home } from '../server/content/home.ts';
import { templates } from '../server/content/templates.ts';
import {
  bodyContourModes,
  diyConfig,
  dressUpOptions,
  expressions,
  hairOptions,
  makeupOptions,
  muscleOptions,
} from '../server/content/tool-options.ts';
import type { Wishes } from '../server/pictures/order.ts';
import { makePictures } from '../server/pictures/studio.ts';

/** A row of a sheet: what makes its pictures, and what is said to it. */
type Row = [name: string, recipe: string, more?: Partial<Wishes>];

/**
 * The numeric id becomes the recipe as a string, which `cell` later turns back into a number for
 * `template`.
 */
const optionsOf = (options: { model_id: number; model_name: string }[]): Row[] =>
  options.map(({ model_id, model_name }) => [model_name, String(model_id)]);

/**
 * An id without a template is shown as the id itself, so the row still has a heading.
 */
const nameOf = (id: string) => templates.find(({ model_id }) => String(model_id) === id)?.model_name ?? id;

const families: Record<string, Row[]> = {
  ...Object.fromEntries(
    home.ai_filter_tabs.map(({ tab_name, model_id_list }) => [
      tab_name,
      model_id_list.map((id): Row => [nameOf(id), id]),
    ]),
  ),
  Lab: diyConfig.style_list.map(({ id, name }, at): Row => {
    // Styles and themes are paired by their place in the two lists. A style beyond the end of the
    // themes gets an empty theme.
    const theme = diyConfig.theme_list[at]?.id ?? '';
    return [`${name}, ${theme}`, '40000', { style: id, theme }];
  }),
  Hair: optionsOf(hairOptions),
  Makeup: optionsOf(makeupOptions),
  Clothes: optionsOf(dressUpOptions),
  Muscle: optionsOf(muscleOptions),
  Expressions: expressions.map(({ expression }): Row => [expression, '/image/expressions', { expression }]),
  Body: bodyContourModes.map(({ mode }): Row => [mode, '/image/body-contour', { mode, modeStrength: 'Strong' }]),
  Repair: [
    ['Restoration', '755'],
    ['Enhancer', '30003'],
  ],
};

/**
 * With no further words, `wanted` is empty and no family is skipped.
 */
const [from = '', ...wanted] = process.argv.slice(2);
const target = resolve('.data/sheets');
mkdirSync(target, { recursive: true });
/**
 * Endings are compared in lower case, so `.JPG` counts too.
 */
const photos = readdirSync(from)
  .filter((file) => ['.jpg', '.jpeg', '.png', '.webp'].includes(extname(file).toLowerCase()))
  .map((file) => resolve(from, file));

/** The picture in a cell, or why there is none. */
async function cell([name, recipe, more]: Row, photo: string, variant: number): Promise<string> {
  // Each run of other characters becomes one hyphen: `Lab one, two` with `me.png` gives
  // `Lab-one-two-me.jpg`. The result is also the `src` in the page.
  const file = `${name}-${basename(photo, extname(photo))}.jpg`.replaceAll(/[^\w.-]+/g, '-');
  const path = join(target, file);
  // A recipe that is a path isn't a number, so `Number` gives NaN and `template` becomes 0, while
  // `755` stays 755. `more` comes last and so wins over these defaults.
  const wishes = { template: Number(recipe) || 0, prompt: '', strength: 0.5, ...more };
  const [making] = makePictures([{ recipe, target: path, photos: [photo], wishes, place: 0, variant, seed: variant }]);
  try {
    // The file at `path` is read back below, so the making has to be over first.
    await making?.done;
    // The smaller picture is complete in memory before it replaces the file it was read from;
    // sharp can't write to its own input.
    writeFileSync(path, await sharp(path).resize({ height: 320 }).jpeg({ quality: 80 }).toBuffer());
    return `<img src="${file}" alt="">`;
  } catch (error) {
    // The message fills the cell. If the error were thrown on, `Promise.all` would reject and the
    // whole run would stop.
    return (error as Error).message;
  }
}

const [links, sections]: [string[], string[]] = [[], []];
for (const [family, rows] of Object.entries(families)) {
  // A part matches anywhere in the name, with its case: `Hair` finds the family, `hair` doesn't.
  if (wanted.length && !wanted.some((part) => family.includes(part))) continue;
  const lines = await Promise.all(
    rows.map(async (row, at) => {
      // Neighbours differ in their variant, across and down: row 2, column 3 gives 5 % 4 = 1.
      const cells = await Promise.all(photos.map((photo, column) => cell(row, photo, (at + column) % 4)));
      return `<tr><th>${row[0]}${cells.map((one) => `<td>${one}`).join('')}`;
    }),
  );
  links.push(`<a href="#${family}">${family}</a>`);
  sections.push(`<h2 id="${family}">${family}</h2><table>${lines.join('')}</table>`);
  const head = '<!doctype html><meta charset="utf-8"><title>Sheets</title><style>td { max-width: 20em }</style>';
  // The page is written anew after each family, so those that are done can be looked at while the
  // next is made.
  writeFileSync(join(target, 'index.html'), head + links.join(' ') + sections.join(''));
  console.log(family);
}
process.exit();
