/*
 * Makes the pictures that explain the painting tool: two photos with the user's stroke on them,
 * and the results for three modes. Stroke and result come from the same photo and the same SVG
 * path, so what is marked is exactly what gets repainted. Each entry is a Draw that waits for a
 * size and runs only when its file is made.
 */
import { color, mix } from '../../../server/art/kit/color.ts';
import type { Size } from '../../../server/art/kit/picture.ts';
import { made, maskOf } from '../../art/covers/by-recipe.ts';
import type { Draw } from '../../art/covers/compose.ts';
import { type AssetFile, encode } from '../picture.ts';
import { photoOf } from './samples.ts';

/** The guide of the three strengths: one wish, painted onto the same place, and what the backend makes of it. */

const size: Size = { width: 540, height: 810 };
const paint = color('#5305ff');
const realistic = 402;

const jumper: Draw = (all) => photoOf(all, 'garden', [['mia', { x: 0.48, y: 0.36, head: 0.32 }]]);
const overJumper = '<path d="M4 100C4 72 12 58 34 51L64 51C88 58 96 72 96 100Z" fill="#fff"/>';
const hair: Draw = (all) => photoOf(all, 'street', [['rosa', { x: 0.49, y: 0.46, head: 0.36 }]]);
const overHair =
  '<path d="M22 42C22 20 74 20 77 42" fill="none" stroke="#fff" stroke-width="10" stroke-linecap="round"/>';

/** The photo with the stroke on it, as the user sees it while painting. */
const marked =
  (draw: Draw, painted: string): Draw =>
  async (all) => {
    const [picture, mask] = [await draw(all), await maskOf(painted)(all)];
    // The mask holds one value per pixel, row by row, so it must be made at the photo's size. At
    // width 540, pixel 10, 2 is entry 1090. A full value gives half paint, half photo.
    return picture.map((at, x, y) => mix(at, paint, 0.5 * (mask[y * all.width + x] as number)));
  };

const painted = (draw: Draw, over: string, paintMode: string, prompt: string) =>
  made({ template: realistic, paintMode, prompt, painted: over }, draw);

/**
 * Each key becomes part of a file name.
 */
const pictures: Record<string, Draw> = {
  original: marked(jumper, overJumper),
  control: painted(jumper, overJumper, 'Control', 'blue flowers'),
  balance: painted(jumper, overJumper, 'Balanced', 'blue flowers'),
  free_original: marked(hair, overHair),
  free: painted(hair, overHair, 'Free', 'blue flowers'),
};

export const paintGuideFiles: AssetFile[] = Object.entries(pictures).map(([name, draw]) => ({
  path: `images/paint_guide_${name}.webp`,
  make: async () => encode('a.webp', (await draw(size)).toSharp().removeAlpha(), 82),
}));
