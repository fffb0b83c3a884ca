import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { bendPerson } from './bodies/bend-person.ts';
import { bodySize, trunkIn } from './bodies/body.ts';
import { armsIn, fuller, lit } from './bodies/limbs.ts';
import { partsIn } from './bodies/worn.ts';
import { changed } from './changed.ts';

/** By the ids of `muscleOptions`. */
const steps: Record<number, number> = { 31101: 0.6, 31102: 0.75, 31103: 0.9, 31104: 1.05 };

/** Broader shoulders, and arms with muscles that show. */
export const muscle: Recipe = async ({ photo, template, variant }) => {
  const step = steps[template];
  if (!step) throw new Error(`There is no build ${template}.`);
  // The first picture is what was asked for, the others are a little less of it.
  const strength = step * (1 - 0.08 * (variant % 4));
  const body = await trunkIn(photo);
  const { skin, hair } = await partsIn(photo, bodySize);
  const bare = skin.map((value, at) => value * (1 - (hair[at] as number)));
  const arms = await armsIn(photo, body, bare);
  if (!arms.length) throw new Refusal('Choose a photo that shows bare arms or a bare chest.');
  const people = (await photo.people(bodySize)) ?? body.outline;
  const wider = await bendPerson(
    { photo: lit(body.photo, arms, bare, 1.3 * strength), outline: people },
    // Thicker arms without more light and shade only look heavier.
    fuller(arms, 0.1 * strength),
  );
  // Nobody sees a few pixels of an arm.
  const least = (0.15 * body.tall ** 2) / (wider.width * wider.height);
  return changed(body.photo, wider, 'Choose a photo that shows bare arms or a bare chest.', least);
};
