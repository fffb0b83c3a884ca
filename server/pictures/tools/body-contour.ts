import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { lengthOf, trunkIn } from './bodies/body.ts';
import { type Figure, taller, withFigure } from './bodies/figure.ts';
import { changed } from './changed.ts';

/** What each mode can mean, by the names that the app sends; the pictures of a run take turns. */
const modes: Record<string, readonly Figure[]> = {
  Waist: [
    { waist: -0.3 },
    { waist: -0.3, hips: -0.08 },
    { waist: -0.28, shoulders: 0.08 },
    { waist: -0.3, hips: -0.14, shoulders: -0.05 },
  ],
  Shoulders: [
    { shoulders: 0.26, waist: -0.12, traps: 0.06, head: -0.07 },
    { shoulders: 0.24, waist: -0.17, hips: -0.06, traps: 0.05, head: -0.07 },
    { shoulders: 0.3, waist: -0.1, traps: 0.08, head: -0.07 },
    { shoulders: 0.22, waist: -0.2, hips: -0.1, traps: 0.04, head: -0.07 },
  ],
};
/** How much longer people get from the chest down. */
const heights = [0.26, 0.22, 0.3, 0.19];

const strengths: Record<string, number> = { Subtle: 0.55, Medium: 0.9, Strong: 1.3 };
/** Who asks for more gets the same figures a little stronger, then a little weaker. */
const rounds = [1, 1.25, 0.8];

export const bodyContour: Recipe = async ({ photo, mode = '', modeStrength = '', variant }) => {
  const figures = modes[mode];
  if (!figures && mode !== 'Height') throw new Error(`Nothing is known about "${mode}".`);
  const round = rounds[Math.floor(variant / 4) % rounds.length] as number;
  const amount = (strengths[modeStrength] ?? 1) * round;
  const body = await trunkIn(photo);
  const seen = lengthOf(body);
  // A face above longer rows would only be a longer face.
  if (seen < (figures ? 0.9 : 1.3)) throw new Refusal('Choose a photo that shows more of the body.');
  const made = figures
    ? await withFigure(photo, body, () => figures[variant % 4] as Figure, amount)
    : await taller(photo, body, (heights[variant % 4] as number) * amount);
  return changed(body.photo, made, 'Choose a photo that shows more of the body.');
};
