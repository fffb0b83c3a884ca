import type { Recipe } from '../recipe.ts';
import { type Mimic, mimic } from './faces/mimic.ts';
import { onFaces } from './faces/on-faces.ts';

/** By the names that the app sends. */
const expressions: Record<string, Mimic> = {
  Smile: { lift: 0.095, wider: 0.07, lips: 0.8, eyes: 0.85, meet: 0.25, isInLips: true },
  Calm: { lift: 0.06, wider: 0.02, lips: 0.92, brows: 0.02, frown: -0.015, eyes: 0.6, meet: 0.95, isInLips: true },
  Surprise: { lift: 0, wider: -0.06, brows: 0.1, eyes: 1.28 },
  Serious: { lift: -0.028, sober: 0.8, wider: -0.03, brows: -0.015, frown: 0.055, eyes: 0.8, isInLips: true },
};

/** Changes how everybody looks at us whose face is large enough. */
export const expression: Recipe = async ({ photo, expression = '' }) => {
  const wanted = expressions[expression];
  if (!wanted) throw new Error(`There is no expression "${expression}".`);
  return onFaces(photo, (whole, face) => mimic(whole, face, wanted));
};
