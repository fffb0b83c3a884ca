import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { changed } from './changed.ts';
import { faceIn, mostTurned, turned } from './faces/face.ts';
import { type Mimic, mimic } from './faces/mimic.ts';

/** By the names that the app sends. */
const expressions: Record<string, Mimic> = {
  Smile: { width: 0.74, lift: 0.18, open: 0.13, hides: 0.03, eyes: [0.88, 0.88] },
  Laugh: { width: 0.72, lift: 0.13, open: 0.34, eyes: [0.72, 0.72], brows: 0.01 },
  Calm: { width: 0.57, lift: 0.05, open: 0, eyes: [0, 0] },
  Surprise: { width: 0.46, lift: 0, open: 0.62, hides: 0.1, eyes: [1.25, 1.25], brows: 0.07 },
  Wink: { width: 0.7, lift: 0.17, eyes: [1, 0] },
  Serious: { width: 0.53, lift: -0.05, open: 0, eyes: [0.85, 0.85], frown: 0.045 },
};

/** Changes how the largest face looks at us. */
export const expression: Recipe = async ({ photo, expression = '' }) => {
  const wanted = expressions[expression];
  if (!wanted) throw new Error(`There is no expression "${expression}".`);
  const whole = await photo.at(4096);
  const face = await faceIn(photo, 4096);
  if (turned(face) > mostTurned) throw new Refusal('The face is seen from the side.');
  return changed(whole, await mimic(whole, face, wanted));
};
