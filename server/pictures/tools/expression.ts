import type { Recipe } from '../recipe.ts';
import { type Mimic, mimic } from './faces/mimic.ts';
import { onFaces } from './faces/on-faces.ts';

/** By the names that the app sends. */
const expressions: Record<string, Mimic> = {
  Smile: { smile: [0.075, 0.14], lift: 0.055, wide: [0.68, 0.82], lips: 0.93, cheeks: 0.035, eyes: 0.84, meet: 0.15 },
  Calm: { smile: [0.025, 0.04], wide: [0.55, 0.62], frown: -0.03, eyes: 0.9, meet: 0.4, closed: true },
  Surprise: { smile: [-0.02, 0], wide: [0.4, 0.48], jaw: 0.015, brows: 0.09, eyes: 1.25, meet: 0.8 },
  Serious: {
    smile: [-0.02, -0.012],
    wide: [0.46, 0.52],
    cheeks: -0.02,
    brows: -0.035,
    frown: 0.07,
    eyes: 0.92,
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
