import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { bendPerson } from './bodies/bend-person.ts';
import { trunkIn } from './bodies/body.ts';
import { type Figure, shaped } from './bodies/figure.ts';
import { changed } from './changed.ts';

/** What each mode can mean, by the names that the app sends; the pictures of a run take turns. */
const modes: Record<string, readonly Figure[]> = {
  Waist: [
    { chest: -0.05, waist: -0.15, hips: -0.07 },
    { chest: 0.02, waist: -0.14, hips: 0.02 },
    { shoulders: -0.05, chest: -0.1, waist: -0.15, hips: -0.12, legs: -0.08 },
    { shoulders: 0.04, chest: -0.07, waist: -0.17, hips: -0.1 },
  ],
  // A smaller head makes shoulders broad where there is no room beside them.
  Shoulders: [
    { head: -0.05, shoulders: 0.16, chest: 0.08, waist: -0.08, hips: -0.04 },
    { head: -0.04, shoulders: 0.14, chest: 0.02, waist: -0.16, hips: -0.14, legs: -0.06 },
    { head: -0.04, shoulders: 0.14, chest: 0.16, waist: 0.04 },
    { head: -0.08, shoulders: 0.2, chest: 0.04, waist: -0.06, hips: -0.06 },
  ],
  Height: [
    { upper: -0.13 },
    { upper: -0.13, chest: -0.06, waist: -0.1, hips: -0.08, legs: -0.08 },
    { upper: -0.18 },
    { upper: -0.1, shoulders: 0.08, waist: -0.06 },
  ],
};
const strengths: Record<string, number> = { Subtle: 0.45, Medium: 0.75, Strong: 1.1 };
/** Who asks for more gets the same figures a little stronger, then a little weaker. */
const rounds = [1, 1.25, 0.8];

export const bodyContour: Recipe = async ({ photo, mode = '', modeStrength = '', variant }) => {
  const figures = modes[mode];
  if (!figures) throw new Error(`Nothing is known about "${mode}".`);
  const figure = figures[variant % figures.length] as Figure;
  const round = rounds[Math.floor(variant / figures.length) % rounds.length] as number;
  const body = await trunkIn(photo);
  // Above a waist that can't be seen only the arms would be pinched.
  if (mode === 'Waist' && body.feet < body.shoulders + body.tall * 1.6)
    throw new Refusal('Choose a photo that shows more of the body.');
  const way = shaped(body, figure, (strengths[modeStrength] ?? 0.75) * round);
  // Rails and the like are often at the height of a chin.
  const yields = figure.upper ? body.photo.height * 2 : figure.head ? body.face.bottom - body.tall * 0.3 : 0;
  return changed(body.photo, bendPerson(body, way, yields), 'Choose a photo that shows more of the body.');
};
