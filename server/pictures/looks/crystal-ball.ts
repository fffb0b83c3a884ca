import { resize } from '../base/photo.ts';
import { mixPhotos } from '../base/tone.ts';
import type { Recipe } from '../recipe.ts';
import { closeUp } from './close-up.ts';
import { inGlass, sideInGlass } from './in-glass.ts';

/** The stand hides what is below this share of the ball's height. */
const above = 0.9;

/** A fortune teller's ball. Whoever asks it is seen in it. */
export const crystalBall: Recipe = async ({ photo, size, variant, strength }) => {
  const whole = await photo.at();
  const { width, height } = size ?? whole;
  const [turn, round] = [variant % 4, Math.floor(variant / 4)];
  const side = sideInGlass({ width, height });
  const shown = await closeUp(photo, side, [1, 1.16, 0.84, 0.95][(turn + round) % 4], above);
  const made = await inGlass(`glass-crystal-${turn + 1}`, shown, { width, height });
  return strength < 0.4 ? mixPhotos(await resize(whole, width, height, 'cover'), made, strength / 0.4) : made;
};
