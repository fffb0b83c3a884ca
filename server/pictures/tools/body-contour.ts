import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { bendPerson } from './bodies/bend-person.ts';
import { isTouched, trunkIn } from './bodies/body.ts';
import { type Figure, shaped } from './bodies/figure.ts';
import { changed } from './changed.ts';

/** What each mode can mean, by the names that the app sends; the pictures of a run take turns. */
const modes: Record<string, readonly Figure[]> = {
  Waist: [
    { chest: -0.08, waist: -0.14, hips: -0.1 },
    { chest: -0.04, waist: -0.12, hips: -0.05 },
    { shoulders: -0.05, chest: -0.1, waist: -0.15, hips: -0.12, legs: -0.08 },
    { shoulders: 0.02, chest: -0.1, waist: -0.17, hips: -0.13, legs: -0.03 },
  ],
  Shoulders: [
    { shoulders: 0.16, chest: 0.08, waist: -0.06, hips: -0.03 },
    { shoulders: 0.14, chest: 0.03, waist: -0.14, hips: -0.1, legs: -0.04 },
    { shoulders: 0.14, chest: 0.14, waist: 0.04 },
    { shoulders: 0.2, chest: 0.05, waist: -0.06, hips: -0.06 },
  ],
  Height: [
    { taller: 0.08, waist: -0.03, hips: -0.03, legs: -0.03 },
    { taller: 0.07, chest: -0.04, waist: -0.07, hips: -0.06, legs: -0.06 },
    { taller: 0.1 },
    { taller: 0.07, shoulders: 0.05, waist: -0.05 },
  ],
};
const strengths: Record<string, number> = { Subtle: 0.7, Medium: 1.15, Strong: 1.7 };
/** Who asks for more gets the same figures a little stronger, then a little weaker. */
const rounds = [1, 1.25, 0.8];

export const bodyContour: Recipe = async ({ photo, mode = '', modeStrength = '', variant }) => {
  const figures = modes[mode];
  if (!figures) throw new Error(`Nothing is known about "${mode}".`);
  const figure = figures[variant % figures.length] as Figure;
  const round = rounds[Math.floor(variant / figures.length) % rounds.length] as number;
  const body = await trunkIn(photo);
  // Above a waist that can't be seen only the arms would be pinched, and only the neck would get longer.
  const isCut = body.feet < body.shoulders + body.tall * 1.6;
  const hasRoom = body.head > body.tall * 0.25 || body.feet - body.hips > body.tall * 1.5;
  if ((mode !== 'Shoulders' && isCut) || (mode === 'Height' && !hasRoom))
    throw new Refusal('Choose a photo that shows more of the body.');
  // Who holds somebody can't change beside them: arms would be rubber.
  if (isTouched(body)) throw new Refusal('Choose a photo where people stand apart.');
  // A waist at the photo's edge, pinched below broader shoulders, would be a hump.
  const chest = figure.chest ?? 0;
  const isBust = body.feet < body.shoulders + body.tall * 2.4;
  const own = isBust && mode === 'Shoulders' ? { ...figure, waist: chest * 0.8, hips: chest * 0.6 } : figure;
  const way = shaped(body, own, (strengths[modeStrength] ?? 1.15) * round);
  return changed(body.photo, await bendPerson(body, way), 'Choose a photo that shows more of the body.');
};
