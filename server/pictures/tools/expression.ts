import type { Recipe } from '../recipe.ts';
import { type Mimic, mimic } from './faces/mimic.ts';
import { onFaces } from './faces/on-faces.ts';

/** By the names that the app sends. */
const expressions: Record<string, Mimic> = {
  Smile: { lift: 0.095, wider: 0.07, lips: 0.8, eyes: 0.85, meet: 0.25, isInLips: true },
  // Lids that hang lower look tired, brows that are drawn more together look angry.
  Calm: { lift: 0.05, wider: 0.03, lips: 0.92, brows: 0.015, frown: -0.02, eyes: 0.86, meet: 0.6, isInLips: true },
  Surprise: { lift: 0.015, wider: -0.03, brows: 0.085, eyes: 1.2 },
  Serious: { lift: -0.018, sober: 0.8, wider: -0.02, brows: -0.01, frown: 0.025, eyes: 0.9, isInLips: true },
};

/** Changes how everybody looks at us whose face is large enough. */
export const expression: Recipe = async ({ photo, expression = '' }) => {
  const wanted = expressions[expression];
  if (!wanted) throw new Error(`There is no expression "${expression}".`);
  return onFaces(photo, (whole, face) => mimic(whole, face, wanted));
};
