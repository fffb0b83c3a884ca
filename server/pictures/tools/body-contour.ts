import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { isBust, isCutAtSides, trunkIn } from './bodies/body.ts';
import { type Figure, isCrowd, withFigure } from './bodies/figure.ts';
import { changed } from './changed.ts';

/** What each mode can mean, by the names that the app sends; the pictures of a run take turns. */
const modes: Record<string, readonly Figure[]> = {
  Waist: [
    { waist: -0.24, hips: -0.06, legs: 0.07 },
    { waist: -0.25, hips: -0.12, legs: 0.09 },
    { waist: -0.23, shoulders: 0.06, legs: 0.05 },
    { waist: -0.26, hips: -0.15, shoulders: -0.06, legs: 0.08 },
  ],
  Shoulders: [
    { shoulders: 0.2, waist: -0.08, traps: 0.06 },
    { shoulders: 0.19, waist: -0.12, traps: 0.05 },
    { shoulders: 0.23, waist: -0.1, traps: 0.08 },
    { shoulders: 0.18, waist: -0.12, hips: -0.06, legs: 0.06, traps: 0.04 },
  ],
  Height: [
    { legs: 0.18, waist: -0.03 },
    { legs: 0.16, waist: -0.05, hips: -0.03 },
    { legs: 0.21 },
    { legs: 0.17, waist: -0.07, hips: -0.05 },
  ],
};

const strengths: Record<string, number> = { Subtle: 0.75, Medium: 1, Strong: 1.3 };
/** Who asks for more gets the same figures a little stronger, then a little weaker. */
const rounds = [1, 1.25, 0.8];

export const bodyContour: Recipe = async ({ photo, mode = '', modeStrength = '', variant }) => {
  const figures = modes[mode];
  if (!figures) throw new Error(`Nothing is known about "${mode}".`);
  const figure = figures[variant % figures.length] as Figure;
  const round = rounds[Math.floor(variant / figures.length) % rounds.length] as number;
  const amount = (strengths[modeStrength] ?? 1) * round;
  const body = await trunkIn(photo);
  if (isBust(body) && (mode !== 'Shoulders' || isCutAtSides(body)))
    throw new Refusal('Choose a photo that shows more of the body.');
  if (mode !== 'Height' && (await isCrowd(photo, body))) throw new Refusal('Choose a photo where people stand apart.');
  const made = await withFigure(photo, body, () => figure, amount);
  return changed(body.photo, made, 'Choose a photo that shows more of the body.');
};
