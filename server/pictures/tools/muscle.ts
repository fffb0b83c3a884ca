import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { bendPerson } from './bodies/bend-person.ts';
import { bodySize, trunkIn } from './bodies/body.ts';
import { shaped } from './bodies/figure.ts';
import { armsIn, fuller, lit } from './bodies/limbs.ts';
import { partsIn } from './bodies/worn.ts';
import { changed } from './changed.ts';

/** By the ids of `muscleOptions`. */
const steps: Record<number, number> = { 31101: 0.6, 31102: 0.75, 31103: 0.9, 31104: 1.05 };

const tooLittle = 'Choose a photo that shows bare arms or a bare chest.';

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
  if (!arms.length) throw new Refusal(tooLittle);
  // Nobody sees the muscles of a piece of an arm.
  const least = (0.3 * strength * body.tall ** 2) / (body.photo.width * body.photo.height);
  const toned = changed(body.photo, lit(body.photo, arms, bare, 1.9 * strength), tooLittle, least);
  const people = (await photo.people(bodySize)) ?? body.outline;
  // Thicker arms without more light and shade only look heavier.
  const thicker = fuller(arms, 0.13 * strength);
  const broader = shaped(body, { shoulders: 0.11, chest: 0.05, waist: -0.04 }, strength);
  const wider = await bendPerson(
    { photo: toned, outline: people },
    // Beside others shoulders have no room.
    body.others ? thicker : (x, y) => thicker(...broader(x, y)),
  );
  return changed(body.photo, wider, tooLittle);
};
