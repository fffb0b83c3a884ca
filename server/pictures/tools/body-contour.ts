import type { Recipe } from '../recipe.ts';
import { bodySize, isApart, trunkIn } from './bodies/body.ts';
import { type Build, rebuilt } from './bodies/build.ts';
import { changed } from './changed.ts';

/** What each mode can mean, by the names that the app sends; the pictures of a run take turns. */
const modes: Record<string, readonly Build[]> = {
  Waist: [
    { broad: -0.07, waist: -0.18, hips: -0.09, neck: -0.04 },
    { waist: -0.23, hips: -0.13 },
    { broad: -0.1, waist: -0.14, hips: -0.11, legs: -0.06, neck: -0.06 },
    { broad: -0.03, shoulders: 0.04, waist: -0.19, hips: -0.03 },
  ],
  Shoulders: [
    { broad: 0.28, shoulders: 0.03, waist: -0.14, hips: -0.13, neck: 0.03, traps: 0.03 },
    { broad: 0.24, shoulders: 0.05, waist: -0.17, hips: -0.13 },
    { broad: 0.32, waist: -0.1, hips: -0.1, neck: 0.06, traps: 0.05 },
    { broad: 0.26, shoulders: 0.05, waist: -0.08, hips: -0.1, traps: 0.03 },
  ],
  Height: [
    { taller: 0.15, broad: -0.04 },
    { taller: 0.12, broad: -0.06, waist: -0.05 },
    { taller: 0.18 },
    { taller: 0.14, broad: 0.03, waist: -0.05 },
  ],
};
/** Of whom a photo shows no waist, and of people who touch, all gets slimmer. */
const slim: Build = { broad: -0.1, taller: 0.12, neck: -0.08, jaw: -0.09 };

const strengths: Record<string, number> = { Subtle: 0.65, Medium: 1, Strong: 1.35 };
/** Who asks for more gets the same figures a little stronger, then a little weaker. */
const rounds = [1, 1.25, 0.8];

export const bodyContour: Recipe = async ({ photo, mode = '', modeStrength = '', variant }) => {
  const figures = modes[mode];
  if (!figures) throw new Error(`Nothing is known about "${mode}".`);
  const figure = figures[variant % figures.length] as Build;
  const round = rounds[Math.floor(variant / figures.length) % rounds.length] as number;
  const amount = (strengths[modeStrength] ?? 1) * round;
  const body = await trunkIn(photo);
  const apart = await isApart(photo, body);
  const hasWaist = apart && body.feet - body.shoulders > body.tall * 2;
  const build = mode === 'Waist' && !hasWaist ? slim : figure;
  const made = rebuilt(body, await photo.faces(bodySize), apart, build, amount);
  return changed(body.photo, made, 'Choose a photo that shows more of the body.');
};
