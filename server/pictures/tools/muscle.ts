import type { Recipe } from '../recipe.ts';
import { bendPerson } from './bodies/bend-person.ts';
import { type Body, bodySize, freestIn } from './bodies/body.ts';
import { withChest } from './bodies/chest.ts';
import { defined } from './bodies/defined.ts';
import { type Figure, fromFront, shaped, withOwnHands } from './bodies/figure.ts';
import { settled } from './bodies/ground.ts';
import { armsIn, fuller, lit } from './bodies/limbs.ts';
import { fitted } from './bodies/room.ts';
import { partsIn } from './bodies/worn.ts';
import { changed } from './changed.ts';
import { wantsLess } from './faces/made-up.ts';

interface Build {
  figure: Figure;
  /** How much thicker arms get, and how much of their muscles shows. */
  arms: number;
  tone: number;
  /** How much of the form that the photo has anyway comes out. */
  form: number;
  /** How much of the chest shows below clothes. */
  chest: number;
}

const tooLittle = 'Choose a photo that shows more of the body.';

/** By the ids of `muscleOptions`. */
const builds: Record<number, Build> = {
  // Slim all over.
  31101: {
    figure: {
      ...{ taller: 0.06, head: -0.02, jaw: -0.1, neck: -0.06, square: 0.06 },
      ...{ shoulders: -0.02, chest: -0.11, waist: -0.22, hips: -0.14, legs: -0.07 },
    },
    ...{ arms: 0, tone: 1.9, form: 0.9, chest: 0.7 },
  },
  // A V from the shoulders to a narrow waist.
  31102: {
    figure: {
      ...{ taller: 0.04, head: -0.05, jaw: -0.04, neck: 0.08, square: 0.12 },
      ...{ shoulders: 0.15, chest: 0.03, waist: -0.2, hips: -0.14 },
    },
    ...{ arms: 0.14, tone: 2, form: 0.9, chest: 0.9 },
  },
  // The broadest shoulders, on a long neck.
  31103: {
    figure: {
      ...{ taller: 0.08, head: -0.07, neck: 0.02, square: 0.04 },
      ...{ shoulders: 0.22, chest: 0.14, waist: -0.08, hips: -0.18, legs: -0.06 },
    },
    ...{ arms: 0.08, tone: 1.8, form: 0.7, chest: 0.8 },
  },
  // Strong from the neck to the fists.
  31104: {
    figure: {
      ...{ head: -0.07, jaw: 0.05, neck: 0.16, traps: 0.06, square: 0.08 },
      ...{ shoulders: 0.2, chest: 0.2, waist: 0.02, hips: -0.03 },
    },
    ...{ arms: 0.32, tone: 2, form: 1, chest: 1.2 },
  },
};

/** Broad chests and waists of women only look heavy. */
function suited(body: Body, figure: Figure, isWoman: boolean): Figure {
  const own = fromFront(body, figure);
  if (!isWoman) return own;
  const { head = 0, neck = 0, traps = 0, shoulders = 0, chest = 0, waist = 0 } = own;
  return {
    ...own,
    // A slim neck would get long.
    head: Math.max(head, -0.05),
    ...{ neck: neck * 0.35, traps: traps * 0.35, shoulders: shoulders * 0.75 },
    ...{ chest: Math.min(chest, 0.04), waist: Math.min(waist, -0.08) },
  };
}

/** Another build, with muscles that show on bare arms and fill sleeves. */
export const muscle: Recipe = async ({ photo, template, variant }) => {
  const build = builds[template];
  if (!build) throw new Error(`There is no build ${template}.`);
  // The first picture is what was asked for, the others are a little less of it.
  const strength = 1 - 0.05 * (variant % 4);
  const body = await freestIn(photo);
  const { skin, hair, clothes } = await partsIn(photo, bodySize);
  const bare = skin.map((value, at) => value * (1 - (hair[at] as number)));
  const arms = await armsIn(photo, body, bare);
  const toned = arms.length ? lit(body.photo, arms, bare, build.tone * strength) : body.photo;
  const isMan = body.face.score > 0 && (await wantsLess(body.photo, body.face));
  const tight = defined(body, toned, bare, build.form * strength, 0.28 * strength);
  const formed = isMan ? withChest(body, tight, clothes, build.chest * strength) : tight;
  const thicker = fuller(arms, build.arms * strength * (isMan ? 1 : 0.6));
  const { figure, isPlain } = settled(body, suited(body, build.figure, !isMan));
  const broader = shaped(body, fitted(body, figure, strength), strength);
  const way = withOwnHands(body, (x, y) => thicker(...broader(x, y)));
  const made = await bendPerson({ ...body, photo: formed }, way, isPlain);
  return changed(body.photo, made, tooLittle);
};
