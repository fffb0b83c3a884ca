import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { changed } from './changed.ts';
import { faceIn, leastOf, mostTurned, tallOf, turned } from './faces/face.ts';
import { type Mimic, mimic } from './faces/mimic.ts';

/** By the names that the app sends. */
const expressions: Record<string, Mimic> = {
  Smile: { lift: 0.08, wider: 0.055, eyes: 0.9, isInLips: true },
  Calm: { lift: 0.035, wider: -0.01, brows: 0.01, frown: -0.035, eyes: 0.78, isInLips: true },
  Surprise: { lift: 0, wider: -0.045, brows: 0.075, eyes: 1.35 },
  Serious: { lift: -0.018, sober: 0.6, wider: -0.03, frown: 0.045, eyes: 0.85, isInLips: true },
};

/** Of a face that is less tall, in pixels, nobody sees how it looks. */
const smallest = 64;

/** Changes how the largest face looks at us. */
export const expression: Recipe = async ({ photo, expression = '' }) => {
  const wanted = expressions[expression];
  if (!wanted) throw new Error(`There is no expression "${expression}".`);
  const whole = await photo.at(4096);
  const face = await faceIn(photo, 4096);
  if (tallOf(face) < smallest) throw new Refusal('Choose a closer photo that shows the face.');
  if (turned(face) > mostTurned) throw new Refusal('Choose a photo that shows the face from the front.');
  return changed(
    whole,
    await mimic(whole, face, wanted),
    'Choose a closer photo that shows the face.',
    leastOf(whole, face),
  );
};
