import { smooth } from '../../art/kit/color.ts';
import type { Recipe } from '../recipe.ts';
import { bendPerson } from './bodies/bend-person.ts';
import { type Body, bodySize, freestIn } from './bodies/body.ts';
import { withChest } from './bodies/chest.ts';
import { defined } from './bodies/defined.ts';
import { type Figure, shaped, withOwnHands } from './bodies/figure.ts';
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
  31101: {
    figure: { head: -0.04, jaw: -0.07, shoulders: 0.02, chest: -0.08, waist: -0.2, hips: -0.15 },
    ...{ arms: 0.04, tone: 1.8, form: 0.7, chest: 0.6 },
  },
  31102: {
    figure: {
      head: -0.05,
      jaw: -0.03,
      neck: 0.08,
      traps: 0.05,
      shoulders: 0.16,
      chest: 0.12,
      waist: -0.04,
      hips: -0.06,
    },
    ...{ arms: 0.14, tone: 1.9, form: 0.6, chest: 0.8 },
  },
  31103: {
    figure: { head: -0.07, neck: 0.09, traps: 0.07, shoulders: 0.3, chest: 0.22, waist: -0.04, hips: -0.12 },
    ...{ arms: 0.1, tone: 1.8, form: 0.6, chest: 0.8 },
  },
  31104: {
    figure: { head: -0.1, neck: 0.2, traps: 0.1, shoulders: 0.34, chest: 0.32, waist: 0.14, hips: 0.04 },
    ...{ arms: 0.25, tone: 2, form: 0.6, chest: 0.9 },
  },
};

/** Broad backs seen from the side, and broad chests and waists of women, only look heavy. */
function suited({ pose: { leftShoulder: a, rightShoulder: b }, tall }: Body, figure: Figure, isWoman: boolean): Figure {
  const isSure = Math.min(a.score, b.score) > 0.3;
  const front = isSure ? 0.35 + 0.65 * smooth(0.7, 1.3, Math.abs(a.x - b.x) / tall) : 1;
  const { head = 0, neck = 0, traps = 0, shoulders = 0, chest = 0, waist = 0 } = figure;
  const broad = (by: number, most: number) => (by > 0 ? (isWoman ? Math.min(by, most) : by) * front : by);
  return {
    ...figure,
    // A slim neck would get long.
    head: isWoman ? Math.max(head, -0.07) : head,
    ...{ neck: broad(neck, 0.05), traps: broad(traps, 0.06), shoulders: broad(shoulders, 0.21) },
    ...{ chest: broad(chest, 0.14), waist: broad(waist, -0.03) },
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
  const tight = defined(body, toned, bare, build.form * strength);
  const formed = isMan ? withChest(body, tight, clothes, build.chest * strength) : tight;
  const thicker = fuller(arms, build.arms * strength);
  const broader = shaped(body, fitted(body, suited(body, build.figure, !isMan), strength), strength);
  const way = withOwnHands(body, (x, y) => thicker(...broader(x, y)));
  const made = await bendPerson({ ...body, photo: formed }, way);
  return changed(body.photo, made, tooLittle);
};
