import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { bendPerson, seenIn } from './bodies/bend-person.ts';
import { freestIn, hasHandsAtCollar } from './bodies/body.ts';
import { besideElbows, type Figure, fromFront, shaped, withOwnHands } from './bodies/figure.ts';
import { settled } from './bodies/ground.ts';
import { fitted } from './bodies/room.ts';
import { changed } from './changed.ts';

const tooLittle = 'Choose a photo that shows more of the body.';

/** What each mode can mean, by the names that the app sends; the pictures of a run take turns. */
const modes: Record<string, readonly Figure[]> = {
  Waist: [
    { taller: 0.045, square: 0.03, shoulders: 0.01, chest: -0.07, waist: -0.17, hips: -0.1, legs: -0.06 },
    { taller: 0.035, square: 0.03, chest: -0.06, waist: -0.16, hips: -0.07 },
    { taller: 0.055, square: 0.03, shoulders: -0.02, chest: -0.08, waist: -0.17, hips: -0.12, legs: -0.07 },
    { taller: 0.04, square: 0.04, shoulders: 0.03, chest: -0.06, waist: -0.18, hips: -0.1, legs: -0.04 },
  ],
  Shoulders: [
    { taller: 0.02, head: -0.04, square: 0.08, shoulders: 0.13, chest: 0.05, waist: -0.06, hips: -0.06 },
    { head: -0.04, square: 0.09, shoulders: 0.12, chest: 0.04, waist: -0.08, hips: -0.08, legs: -0.04 },
    { taller: 0.03, head: -0.03, square: 0.07, shoulders: 0.14, chest: 0.07, waist: -0.04, hips: -0.04 },
    { head: -0.03, square: 0.08, shoulders: 0.15, chest: 0.06, waist: -0.07, hips: -0.07 },
  ],
  Height: [
    { taller: 0.11, waist: -0.04, hips: -0.04, legs: -0.04 },
    { taller: 0.1, chest: -0.05, waist: -0.08, hips: -0.07, legs: -0.07 },
    { taller: 0.13 },
    { taller: 0.1, shoulders: 0.05, waist: -0.04 },
  ],
};
const strengths: Record<string, number> = { Subtle: 0.65, Medium: 1, Strong: 1.35 };
/** Who asks for more gets the same figures a little stronger, then a little weaker. */
const rounds = [1, 1.25, 0.8];

export const bodyContour: Recipe = async ({ photo, mode = '', modeStrength = '', variant }) => {
  const figures = modes[mode];
  if (!figures) throw new Error(`Nothing is known about "${mode}".`);
  const figure = figures[variant % figures.length] as Figure;
  const round = rounds[Math.floor(variant / figures.length) % rounds.length] as number;
  const body = await freestIn(photo);
  // Above shoulders that end soon only the neck would get longer. Where there is no room above a head, a smaller one makes tall.
  const shown = (body.feet - body.shoulders) / body.tall;
  const hasLegs = body.feet - body.hips > body.tall * 1.5;
  const hasRoom = body.head > body.tall * 0.3 || hasLegs;
  const least = { Waist: 1, Height: 0.95 }[mode] ?? 0;
  if (shown < least || (mode === 'Shoulders' && hasHandsAtCollar(body))) throw new Refusal(tooLittle);
  const lower = mode === 'Height' && !hasRoom ? { head: -0.08, chest: -0.03, waist: -0.07, hips: -0.05 } : {};
  const { figure: own, isPlain } = settled(
    body,
    besideElbows(body, mode === 'Shoulders' ? fromFront(body, figure) : { ...figure, ...lower }),
  );
  // What these are about would leave a trace.
  const isHeld = (mode === 'Waist' && !own.waist) || (mode === 'Height' && own.still && !hasLegs);
  if (isHeld) throw new Refusal('Choose a photo with a calmer background.');
  const amount = (strengths[modeStrength] ?? 1) * round;
  const wayBy = (by: number) => withOwnHands(body, shaped(body, fitted(body, own, by), by));
  // Of small figures, and of those that the photo cuts off, the same change is hardly seen.
  const [aim, seen] = [0.09 * amount, seenIn(body, wayBy(amount))];
  const way = seen < aim ? wayBy(amount * Math.min(1.5, aim / Math.max(seen, 0.01))) : wayBy(amount);
  if (seen < aim && seenIn(body, way) < aim * 0.6) throw new Refusal(tooLittle);
  const made = await bendPerson(body, way, isPlain);
  return changed(body.photo, made, tooLittle);
};
