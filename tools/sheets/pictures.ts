/*
 * Turns looks and tools into rows whose cells are pictures. `row` is the common way to do it, and
 * other sheets build on it: it orders one picture from the studio, waits for it, shrinks it and
 * returns its tag. The families below just choose recipes and wishes for it from the lists of the
 * server's content.
 */
import { writeFileSync } from 'node:fs';
import { basename } from 'node:path';
import sharp from 'sharp';
import { home } from '../../server/content/home.ts';
import { templates } from '../../server/content/templates.ts';
import {
  bodyContourModes,
  diyConfig,
  dressUpOptions,
  expressions,
  hairOptions,
  makeupOptions,
  muscleOptions,
} from '../../server/content/tool-options.ts';
import type { Wishes } from '../../server/pictures/order.ts';
import { makePictures } from '../../server/pictures/studio.ts';
import type { Families, Row } from './row.ts';

/** Draws what is painted over in a photo into a file, and gives its name. */
type Paint = (photo: string, target: string) => Promise<string>;

/** What makes the pictures, and what is said to it. */
export const row = (name: string, recipe: string, more?: Partial<Wishes>, paint?: Paint): Row => ({
  name,
  async make(photo, path, column) {
    const target = `${path}.jpg`;
    // Rows without `paint` get an undefined mask. The mask is a `.png` and the picture a `.jpg`,
    // so both can share `path`.
    const mask = await paint?.(photo, `${path}.png`);
    const wishes = { template: Number(recipe) || 0, prompt: '', strength: 0.5, ...more };
    // A photo has the same variant in all rows, which makes them comparable; the fifth photo
    // starts again at 0.
    const variant = column % 4;
    const order = { recipe, target, photos: [photo], mask, wishes, place: 0, variant, seed: variant };
    const [making] = makePictures([order]);
    await making?.done;
    // 824 is twice the 412 pixels that a page gives a cell, so it stays sharp on dense screens.
    // Smaller pictures keep their size.
    const fit = { width: 824, height: 1280, fit: 'inside', withoutEnlargement: true } as const;
    // The buffer is finished before the file is overwritten, as sharp can't write to the file it
    // reads.
    writeFileSync(target, await sharp(target).resize(fit).jpeg({ quality: 85 }).toBuffer());
    return `<img src="${basename(target)}" alt="">`;
  },
});

const optionsOf = (options: { model_id: number; model_name: string }[]): Row[] =>
  options.map(({ model_id, model_name }) => row(model_name, String(model_id)));

const nameOf = (id: string) => templates.find(({ model_id }) => String(model_id) === id)?.model_name ?? id;

/** Looks, and tools that need no more than a photo. */
export const pictures: Families = {
  ...Object.fromEntries(
    home.ai_filter_tabs.map(({ tab_name, model_id_list }) => [
      tab_name,
      model_id_list.map((id) => row(nameOf(id), id)),
    ]),
  ),
  Lab: diyConfig.style_list.map(({ id, name }, at) => {
    // The theme at the same place in its list belongs to the style; where there is none, it stays
    // empty.
    const theme = diyConfig.theme_list[at]?.id ?? '';
    return row(`${name}, ${theme}`, '40000', { style: id, theme });
  }),
  Hair: optionsOf(hairOptions),
  Makeup: optionsOf(makeupOptions),
  Clothes: optionsOf(dressUpOptions),
  Muscle: optionsOf(muscleOptions),
  Expressions: expressions.map(({ expression }) => row(expression, '/image/expressions', { expression })),
  Body: bodyContourModes.map(({ mode }) => row(mode, '/image/body-contour', { mode, modeStrength: 'Strong' })),
  Repair: [row('Restoration', '755'), row('Enhancer', '30003')],
};
