import { smooth } from '../../art/kit/color.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { bendPerson } from './bodies/bend-person.ts';
import { freestIn } from './bodies/body.ts';
import { type Figure, shaped, withOwnHands } from './bodies/figure.ts';
import { fitted } from './bodies/room.ts';
import { changed } from './changed.ts';

/** What each mode can mean, by the names that the app sends; the pictures of a run take turns. */
const modes: Record<string, readonly Figure[]> = {
  Waist: [
    { shoulders: -0.02, chest: -0.1, waist: -0.17, hips: -0.13, legs: -0.08 },
    { chest: -0.06, waist: -0.16, hips: -0.08 },
    { shoulders: -0.05, chest: -0.12, waist: -0.17, hips: -0.15, legs: -0.1 },
    { shoulders: 0.02, chest: -0.1, waist: -0.19, hips: -0.15, legs: -0.05 },
  ],
  Shoulders: [
    { traps: 0.02, shoulders: 0.17, chest: 0.12, waist: 0, hips: -0.03 },
    { traps: 0.02, shoulders: 0.16, chest: 0.1, waist: -0.04, hips: -0.08, legs: -0.04 },
    { traps: 0.02, shoulders: 0.17, chest: 0.16, waist: 0.06 },
    { traps: 0.03, shoulders: 0.2, chest: 0.13, waist: 0, hips: -0.06 },
  ],
  Height: [
    { taller: 0.09, waist: -0.03, hips: -0.03, legs: -0.03 },
    { taller: 0.08, chest: -0.04, waist: -0.07, hips: -0.06, legs: -0.06 },
    { taller: 0.11 },
    { taller: 0.08, shoulders: 0.05, waist: -0.03 },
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
  const body = await freestIn(photo);
  // Above shoulders that end soon only the neck would get longer.
  const shown = (body.feet - body.shoulders) / body.tall;
  const hasRoom = body.head > body.tall * 0.4 || body.feet - body.hips > body.tall * 1.5;
  const least = { Waist: 1, Height: 0.7 }[mode] ?? 0;
  if (shown < least || (mode === 'Height' && !hasRoom))
    throw new Refusal('Choose a photo that shows more of the body.');
  // Of whom only the chest is seen, that gets slimmer.
  const slimmer = (figure.waist ?? 0) * 0.7 * smooth(2.2, 1.2, shown);
  const own = mode === 'Waist' ? { ...figure, chest: Math.min(figure.chest ?? 0, slimmer) } : figure;
  const amount = (strengths[modeStrength] ?? 1.15) * round;
  const way = withOwnHands(body, shaped(body, fitted(body, own, amount), amount));
  return changed(body.photo, await bendPerson(body, way), 'Choose a photo that shows more of the body.');
};
