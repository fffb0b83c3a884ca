import type { Recipe } from '../recipe.ts';
import { type Mimic, mimic } from './faces/mimic.ts';
import { onFaces } from './faces/on-faces.ts';

/** By the names that the app sends. */
const expressions: Record<string, Mimic> = {
  Smile: { smile: [0.09, 0.15], lift: 0.065, wide: [0.7, 0.84], lips: 0.93, cheeks: 0.045, eyes: 0.82, meet: 0.15 },
  Calm: { smile: [0.04, 0.055], wide: [0.56, 0.63], frown: -0.04, brows: -0.01, eyes: 0.78, meet: 0.7, closed: true },
  Surprise: { smile: [-0.02, 0], wide: [0.4, 0.48], jaw: 0.015, brows: 0.09, eyes: 1.25, meet: 0.8 },
  Serious: {
    smile: [-0.035, -0.025],
    wide: [0.46, 0.52],
    cheeks: -0.025,
    brows: -0.043,
    frown: 0.08,
    eyes: 0.85,
    meet: 0.6,
    closed: true,
  },
};

/** Changes how everybody looks at us whose face is large enough. */
export const expression: Recipe = async ({ photo, expression = '' }) => {
  const wanted = expressions[expression];
  if (!wanted) throw new Error(`There is no expression "${expression}".`);
  return onFaces(photo, (whole, face) => mimic(whole, face, wanted));
};
