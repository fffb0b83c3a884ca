import type { Photo } from '../base/photo.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { type Body, bodySize, isApart, trunkIn } from './bodies/body.ts';
import { type Build, rebuilt } from './bodies/build.ts';
import { withFriends } from './bodies/friends.ts';
import { armsIn } from './bodies/limbs.ts';
import { bodySkin, type SkinLook, withMuscles } from './bodies/muscle-light.ts';
import { partsIn } from './bodies/worn.ts';
import { wantsLess } from './faces/made-up.ts';

/** A man's chest on a woman would embarrass. */
const surelyMan = 0.75;

interface Look {
  build: Required<Omit<Build, 'broad' | 'taller' | 'heads' | 'jaw' | 'legs'>>;
  skin: SkinLook;
}

/** By the ids of `muscleOptions`. */
const looks: Record<number, Look> = {
  // Slim and firm.
  31101: {
    build: { shoulders: 0.11, waist: -0.15, hips: -0.1, neck: 0.04, head: -0.04, traps: 0.03 },
    skin: { tone: 1, shine: 0.8 },
  },
  // A V from the shoulders to a narrow waist.
  31102: {
    build: { shoulders: 0.17, waist: -0.11, hips: -0.07, neck: 0.14, head: -0.06, traps: 0.06 },
    skin: { tone: 1.25, shine: 1 },
  },
  // The broadest shoulders, on a long neck.
  31103: {
    build: { shoulders: 0.19, waist: -0.1, hips: -0.08, neck: 0.05, head: -0.05, traps: 0.04 },
    skin: { tone: 1.15, shine: 1.1 },
  },
  // Strong from the neck to the fists.
  31104: {
    build: { shoulders: 0.18, waist: -0.03, hips: -0.03, neck: 0.18, head: -0.07, traps: 0.08 },
    skin: { tone: 1.5, shine: 1.1 },
  },
};

/** Women get strong shoulders and a firm waist; a broad neck or belly only looks heavy. */
const ofWoman = ({ shoulders, waist, hips, neck, head, traps }: Look['build']): Look['build'] => ({
  ...{
    shoulders: shoulders * 1.05,
    waist: waist - 0.06,
    hips: hips - 0.02,
    neck: neck * 0.4,
    head,
    traps: traps * 0.5,
  },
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
  const isMan = async ({ face }: Body) => face.score > 0 && (await wantsLess(main.photo, face, surelyMan));
  const [found, apart] = [await photo.faces(bodySize), await isApart(photo, main)];
  const formed = async (body: Body): Promise<Photo> => {
    const man = await isMan(body);
    const lit = withMuscles(body, bodySkin(body, bare), arms, man, look.skin);
    return rebuilt({ ...body, photo: lit }, found, apart, man ? look.build : ofWoman(look.build), strength);
  };
  return withFriends(photo, main, apart, formed);
};
