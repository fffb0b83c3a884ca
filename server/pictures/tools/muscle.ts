import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { type Body, bodySize, lengthOf, trunkIn } from './bodies/body.ts';
import { type Figure, withFigure } from './bodies/figure.ts';
import { armsIn } from './bodies/limbs.ts';
import { bodySkin, type SkinLook, withMuscles } from './bodies/muscle-light.ts';
import { partsIn } from './bodies/worn.ts';
import { changed } from './changed.ts';
import { wantsLess } from './faces/made-up.ts';

/** A man's chest on a woman would embarrass. */
const surelyMan = 0.75;

interface Look {
  man: Figure;
  woman: Figure;
  skin: SkinLook;
}

/** By the ids of `muscleOptions`. Women get a firm, slim body: a broad one only looks heavy. */
const looks: Record<number, Look> = {
  // Slim and firm.
  31101: {
    man: { head: -0.04, shoulders: 0.1, waist: -0.2, hips: -0.08 },
    woman: { head: -0.04, waist: -0.32, hips: -0.12, arms: -0.06 },
    skin: { tone: 0.7, shine: 0.4, cloth: 0.6 },
  },
  // A V from the shoulders to a narrow waist.
  31102: {
    man: { head: -0.09, shoulders: 0.26, waist: -0.16, arms: 0.1, traps: 0.05 },
    woman: { head: -0.08, shoulders: 0.2, waist: -0.3, hips: -0.05, arms: 0.04 },
    skin: { tone: 1, shine: 0.55, cloth: 0.8 },
  },
  // The broadest shoulders above the slimmest hips.
  31103: {
    man: { head: -0.1, shoulders: 0.32, waist: -0.2, hips: -0.12, traps: 0.03 },
    woman: { head: -0.09, shoulders: 0.28, waist: -0.3, hips: -0.14 },
    skin: { tone: 0.9, shine: 0.5, cloth: 0.7 },
  },
  // Strong from the neck to the fists.
  31104: {
    man: { head: -0.1, shoulders: 0.3, waist: -0.06, arms: 0.2, traps: 0.11 },
    woman: { head: -0.09, shoulders: 0.28, waist: -0.2, arms: 0.08, traps: 0.05 },
    skin: { tone: 1.2, shine: 0.6, cloth: 1 },
  },
};

/** Another build, with muscles on bare skin. */
export const muscle: Recipe = async ({ photo, template, variant }) => {
  const look = looks[template];
  if (!look) throw new Error(`There is no build ${template}.`);
  // The first picture is what was asked for, the others are a little less of it.
  const strength = 1 - 0.05 * (variant % 4);
  const main = await trunkIn(photo);
  // On a few pixels nobody sees muscles.
  if (main.tall < 20) throw new Refusal('Choose a photo in which the face is larger.');
  const { skin, hair, clothes } = await partsIn(photo, bodySize);
  const bare = skin.map((value, at) => value * (1 - (hair[at] as number)));
  const arms = await armsIn(photo, main, bare);
  // Below a suit, head and shoulders tell nothing of a build.
  if (!arms.length && lengthOf(main) < 0.9) throw new Refusal('Choose a photo that shows more of the body.');
  const found = await photo.faces(bodySize);
  const isMan = async ({ face }: Body) => face.score > 0 && (await wantsLess(main.photo, face, surelyMan));
  // Friends get muscles together, whosever an arm is.
  const covers = { skin: bodySkin(main, bare, arms, found), cloth: clothes };
  const lit = withMuscles(main, covers, arms, await isMan(main), look.skin);
  const figureOf = async (body: Body) => ((await isMan(body)) ? look.man : look.woman);
  const made = await withFigure(photo, main, figureOf, strength, lit);
  return changed(main.photo, made, 'Choose a photo that shows more of the body.');
};
