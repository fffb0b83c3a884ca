import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { type Body, bodySize, isApart, isBust, trunkIn } from './bodies/body.ts';
import { type Build, rebuilt } from './bodies/build.ts';
import { isCrowd, withFriends } from './bodies/friends.ts';
import { changed } from './changed.ts';

/** What each mode can mean, by the names that the app sends; the pictures of a run take turns. */
const modes: Record<string, readonly Build[]> = {
  Waist: [
    { shoulders: -0.07, waist: -0.28, hips: -0.18, neck: -0.04, taller: 0.09, heads: 0.5 },
    { shoulders: -0.03, waist: -0.31, hips: -0.2, taller: 0.07, heads: 0.5 },
    { shoulders: -0.12, waist: -0.26, hips: -0.2, legs: -0.1, neck: -0.06, taller: 0.11, heads: 0.5 },
    { shoulders: 0.02, waist: -0.29, hips: -0.12, taller: 0.08, heads: 0.5 },
  ],
  Shoulders: [
    { shoulders: 0.18, waist: -0.09, hips: -0.08, neck: 0.06, head: -0.18, traps: 0.04 },
    { shoulders: 0.17, waist: -0.14, hips: -0.1, head: -0.16, traps: 0.02 },
    { shoulders: 0.19, waist: -0.06, hips: -0.06, neck: 0.09, head: -0.2, traps: 0.06 },
    { shoulders: 0.16, waist: -0.12, hips: -0.12, head: -0.14, traps: 0.04, taller: 0.08, heads: 0.4 },
  ],
  Height: [
    { taller: 0.2, heads: 0.25, broad: -0.04 },
    { taller: 0.17, heads: 0.25, broad: -0.06 },
    { taller: 0.24, heads: 0.2 },
    { taller: 0.19, heads: 0.3, broad: -0.03 },
  ],
};
/** Of people who touch, all gets slimmer. */
const slim: Build = { broad: -0.1, taller: 0.2, heads: 0.6, neck: -0.06, jaw: -0.05 };

const strengths: Record<string, number> = { Subtle: 0.75, Medium: 1, Strong: 1.35 };
/** Who asks for more gets the same figures a little stronger, then a little weaker. */
const rounds = [1, 1.25, 0.8];

export const bodyContour: Recipe = async ({ photo, mode = '', modeStrength = '', variant }) => {
  const figures = modes[mode];
  if (!figures) throw new Error(`Nothing is known about "${mode}".`);
  const figure = figures[variant % figures.length] as Build;
  const round = rounds[Math.floor(variant / figures.length) % rounds.length] as number;
  const amount = (strengths[modeStrength] ?? 1) * round;
  const body = await trunkIn(photo);
  if (mode !== 'Shoulders' && isBust(body)) throw new Refusal('Choose a photo that shows more of the body.');
  const apart = await isApart(photo, body);
  if (mode === 'Shoulders' && (await isCrowd(photo, body, apart)))
    throw new Refusal('Choose a photo where people stand apart.');
  const build = mode === 'Waist' && !apart ? slim : figure;
  const faces = await photo.faces(bodySize);
  const change = (one: Body) => rebuilt(one, faces, apart, build, amount);
  const made = mode === 'Shoulders' ? await withFriends(photo, body, apart, change) : change(body);
  return changed(body.photo, made, 'Choose a photo that shows more of the body.');
};
