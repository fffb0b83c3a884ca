import { clamp } from '../../art/kit/color.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { bendPerson, seenIn } from './bodies/bend-person.ts';
import { type Body, bodySize, freestIn, hasHandsAtCollar } from './bodies/body.ts';
import { withChest } from './bodies/chest.ts';
import { defined } from './bodies/defined.ts';
import { besideElbows, type Figure, fromFront, shaped, withOwnHands } from './bodies/figure.ts';
import { settled } from './bodies/ground.ts';
import { armsIn, fuller } from './bodies/limbs.ts';
import { bodySkin, type SkinLook, withMuscles, withShoulders } from './bodies/muscle-light.ts';
import { fitted } from './bodies/room.ts';
import { partsIn } from './bodies/worn.ts';
import { changed } from './changed.ts';
import { wantsLess } from './faces/made-up.ts';

interface Build {
  figure: Figure;
  /** How much thicker arms get. */
  arms: number;
  skin: SkinLook;
  /** How much of the form that the photo has anyway comes out. */
  form: number;
  /** How much of the chest shows below clothes. */
  chest: number;
}

const tooLittle = 'Choose a photo that shows more of the body.';
/** Bare skin below the chin, in squares as tall as the face. */
const leastSkin = 0.75;
/** How much is to be seen below the chin of whoever wears a shirt, in faces. */
const leastChest = 1.8;
const hidden = 'Clothes hide the muscles here. Choose a photo with bare arms or a T-shirt.';

/** By the ids of `muscleOptions`. */
const builds: Record<number, Build> = {
  // Slim all over.
  31101: {
    figure: {
      ...{ taller: 0.06, head: -0.02, jaw: -0.1, neck: -0.06, square: 0.06 },
      ...{ shoulders: -0.02, chest: -0.11, waist: -0.22, hips: -0.14, legs: -0.07 },
    },
    ...{ arms: 0, skin: { tone: 1.5, shine: 1.5 }, form: 0.9, chest: 0.7 },
  },
  // A V from the shoulders to a narrow waist.
  31102: {
    figure: {
      ...{ taller: 0.04, head: -0.05, jaw: -0.04, neck: 0.08, square: 0.12 },
      ...{ shoulders: 0.15, chest: 0.03, waist: -0.2, hips: -0.14 },
    },
    ...{ arms: 0.2, skin: { tone: 2, shine: 2 }, form: 0.9, chest: 0.9 },
  },
  // The broadest shoulders, on a long neck.
  31103: {
    figure: {
      ...{ taller: 0.08, head: -0.07, neck: 0.02, square: 0.04 },
      ...{ shoulders: 0.22, chest: 0.14, waist: -0.08, hips: -0.18, legs: -0.06 },
    },
    ...{ arms: 0.1, skin: { tone: 1.6, shine: 3 }, form: 0.7, chest: 0.8 },
  },
  // Strong from the neck to the fists.
  31104: {
    figure: {
      ...{ head: -0.07, jaw: 0.05, neck: 0.16, traps: 0.06, square: 0.08 },
      ...{ shoulders: 0.2, chest: 0.2, waist: 0.02, hips: -0.03 },
    },
    ...{ arms: 0.5, skin: { tone: 2.6, shine: 2, veins: 1 }, form: 1, chest: 1.2 },
  },
};

/** Broad chests and waists of women only look heavy. */
function suited(body: Body, figure: Figure, isWoman: boolean): Figure {
  const own = fromFront(body, figure);
  if (!isWoman) return besideElbows(body, own);
  const { head = 0, neck = 0, traps = 0, shoulders = 0, chest = 0, waist = 0 } = own;
  return besideElbows(body, {
    ...own,
    // A slim neck would get long.
    head: Math.max(head, -0.05),
    ...{ neck: neck * 0.35, traps: traps * 0.35, shoulders: shoulders * 0.75 },
    ...{ chest: Math.min(chest, 0.04), waist: Math.min(waist, -0.08) },
  });
}

/** What of a build is seen below a man's clothes: a broad line of shoulders, and a strong neck above it. */
function dressed(figure: Figure): Figure {
  const { shoulders = 0, chest = 0, neck = 0 } = figure;
  const broad = { shoulders: Math.max(shoulders, 0.13), chest: Math.max(chest, 0), neck: Math.max(neck, 0.08) };
  return { ...figure, ...broad, square: 0.12 };
}

/** Another build, with muscles that show on bare arms and fill sleeves. */
export const muscle: Recipe = async ({ photo, template, variant }) => {
  const build = builds[template];
  if (!build) throw new Error(`There is no build ${template}.`);
  // The first picture is what was asked for, the others are a little less of it.
  const strength = 1 - 0.05 * (variant % 4);
  const body = await freestIn(photo);
  // On a few pixels nobody sees muscles.
  if (body.tall < 70) throw new Refusal('Choose a photo in which the face is larger.');
  const { skin, hair, clothes } = await partsIn(photo, bodySize);
  const bare = skin.map((value, at) => value * (1 - (hair[at] as number)));
  const arms = await armsIn(photo, body, bare);
  const isMan = body.face.score > 0 && (await wantsLess(body.photo, body.face));
  const own = bodySkin(body, bare);
  // Legs tell nothing of it.
  const end = Math.round(Math.min(body.hips + body.tall * 0.2, body.photo.height)) * body.photo.width;
  const shown = own.subarray(0, end).reduce((sum, value) => sum + value, 0) / body.tall ** 2;
  // Of men a broad chest shows through their clothes, if it can be seen and no hands lie before it.
  const isChestSeen = body.photo.height - body.face.bottom > body.tall * leastChest && !hasHandsAtCollar(body);
  if (isMan ? shown < 1 && !isChestSeen : shown < leastSkin) throw new Refusal(hidden);
  const toned = withMuscles(body, own, arms, isMan, build.skin);
  const tight = defined(body, toned, bare, build.form * strength, 0.28 * strength);
  const formed = isMan
    ? withShoulders(body, withChest(body, tight, clothes, build.chest * strength), clothes, build.chest * strength)
    : tight;
  const thicker = fuller(arms, build.arms * strength * (isMan ? 1 : 0.75));
  const aim = isMan && shown < leastSkin ? dressed(build.figure) : build.figure;
  const { figure, isPlain } = settled(body, suited(body, aim, !isMan));
  const wayBy = (by: number) => {
    const broader = shaped(body, fitted(body, figure, by), by);
    return withOwnHands(body, (x, y) => thicker(...broader(x, y)));
  };
  const seen = seenIn(body, wayBy(strength));
  // Hardly seen on small figures, a barrel on those with much room beside them.
  const way = wayBy(
    strength * (seen < 0.13 ? Math.min(1.35, 0.13 / Math.max(seen, 0.01)) : clamp(0.23 / seen, 0.7, 1)),
  );
  const made = await bendPerson({ ...body, photo: formed }, way, isPlain);
  return changed(body.photo, made, tooLittle);
};
