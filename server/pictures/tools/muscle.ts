import type { Photo } from '../base/photo.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { type Body, bodySize, isApart, trunkIn } from './bodies/body.ts';
import { type Build, rebuilt } from './bodies/build.ts';
import { isCrowd, withFriends } from './bodies/friends.ts';
import { armsIn } from './bodies/limbs.ts';
import { bodySkin, type SkinLook, withMuscles } from './bodies/muscle-light.ts';
import { partsIn } from './bodies/worn.ts';
import { wantsLess } from './faces/made-up.ts';

/** A man's chest on a woman would embarrass. */
const surelyMan = 0.75;

interface Look {
  build: Build;
  skin: SkinLook;
}

/** By the ids of `muscleOptions`. */
const looks: Record<number, Look> = {
  // Slim and firm.
  31101: {
    build: { shoulders: 0.08, waist: -0.24, hips: -0.16, neck: -0.04, head: -0.1, taller: 0.13, heads: 0.4 },
    skin: { tone: 1.8, shine: 1.3 },
  },
  // A V from the shoulders to a narrow waist.
  31102: {
    build: { shoulders: 0.19, waist: -0.15, hips: -0.1, neck: 0.08, head: -0.14, traps: 0.05 },
    skin: { tone: 2.5, shine: 1.6 },
  },
  // The broadest shoulders, on a long body.
  31103: {
    build: { shoulders: 0.24, waist: -0.14, hips: -0.14, head: -0.15, traps: 0.02, taller: 0.12, heads: 0.3 },
    skin: { tone: 2.2, shine: 1.5 },
  },
  // Strong from the neck to the fists.
  31104: {
    build: { shoulders: 0.15, neck: 0.16, head: -0.26, traps: 0.08 },
    skin: { tone: 3, shine: 1.7 },
  },
};

/** Women get strong shoulders and a firm, longer body; a broad neck or belly only looks heavy. */
const ofWoman = ({ waist = 0, hips = 0, neck = 0, head = 0, traps = 0, taller = 0, ...build }: Build): Build => ({
  heads: 0.5,
  ...build,
  taller: taller + 0.07,
  waist: waist - 0.08,
  hips: hips - 0.04,
  neck: neck * 0.3,
  head: head * 0.5,
  traps: traps * 0.5,
});

/** Another build, with muscles on bare skin. */
export const muscle: Recipe = async ({ photo, template, variant }) => {
  const look = looks[template];
  if (!look) throw new Error(`There is no build ${template}.`);
  // The first picture is what was asked for, the others are a little less of it.
  const strength = 1 - 0.05 * (variant % 4);
  const main = await trunkIn(photo);
  // On a few pixels nobody sees muscles.
  if (main.tall < 20) throw new Refusal('Choose a photo in which the face is larger.');
  const { skin, hair } = await partsIn(photo, bodySize);
  const bare = skin.map((value, at) => value * (1 - (hair[at] as number)));
  const arms = await armsIn(photo, main, bare);
  const [found, apart] = [await photo.faces(bodySize), await isApart(photo, main)];
  if (arms.length < 2 && (await isCrowd(photo, main, apart)))
    throw new Refusal('Choose a photo where people stand apart.');
  const isMan = async ({ face }: Body) => face.score > 0 && (await wantsLess(main.photo, face, surelyMan));
  // Friends get muscles together, whosever an arm is.
  const lit = withMuscles(main, bodySkin(main, bare, arms, found), arms, await isMan(main), look.skin);
  const formed = async (body: Body): Promise<Photo> =>
    rebuilt(body, found, apart, (await isMan(body)) ? look.build : ofWoman(look.build), strength);
  return withFriends(photo, { ...main, photo: lit }, apart, formed);
};
