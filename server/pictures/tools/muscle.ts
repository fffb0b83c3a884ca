import type { Photo } from '../base/photo.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { type Body, bodyIn, bodySize, isApart, trunkIn } from './bodies/body.ts';
import { type Build, rebuilt } from './bodies/build.ts';
import { defined } from './bodies/defined.ts';
import { armsIn } from './bodies/limbs.ts';
import { bodySkin, type SkinLook, withMuscles } from './bodies/muscle-light.ts';
import { withTightCloth } from './bodies/tight.ts';
import { partsIn } from './bodies/worn.ts';
import { clearFaces, tallOf } from './faces/face.ts';
import { wantsLess } from './faces/made-up.ts';

/** A man's chest on a woman would embarrass. */
const surelyMan = 0.75;

interface Look {
  build: Required<Omit<Build, 'taller' | 'jaw' | 'legs'>>;
  skin: SkinLook;
  /** How much of the muscles shows below clothes. */
  cloth: number;
}

/** By the ids of `muscleOptions`. */
const looks: Record<number, Look> = {
  // Slim and firm.
  31101: {
    build: { broad: 0.12, shoulders: 0.04, waist: -0.14, hips: -0.1, neck: 0, traps: 0.02 },
    ...{ skin: { tone: 1.7, shine: 1 }, cloth: 0.6 },
  },
  // A V from the shoulders to a narrow waist.
  31102: {
    build: { broad: 0.3, shoulders: 0.05, waist: -0.14, hips: -0.13, neck: 0.07, traps: 0.05 },
    ...{ skin: { tone: 2.1, shine: 1.4 }, cloth: 0.6 },
  },
  // The broadest shoulders, on a long neck.
  31103: {
    build: { broad: 0.3, shoulders: 0.08, waist: -0.17, hips: -0.17, neck: 0.02, traps: 0.02 },
    ...{ skin: { tone: 1.9, shine: 1.6 }, cloth: 0.6 },
  },
  // Strong from the neck to the fists.
  31104: {
    build: { broad: 0.38, shoulders: 0.02, waist: -0.08, hips: -0.1, neck: 0.12, traps: 0.06 },
    ...{ skin: { tone: 2.6, shine: 1.5 }, cloth: 0.8 },
  },
};

/** Women get strong shoulders and a firm waist; a broad neck or belly only looks heavy. */
const ofWoman = ({ broad, shoulders, waist, hips, neck, traps }: Look['build']): Look['build'] => ({
  ...{ broad: broad * 0.6, shoulders, waist: waist - 0.04, hips: hips - 0.02, neck: neck * 0.25, traps: traps * 0.5 },
});

/** Another build, with muscles that show on bare skin and below clothes. */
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
  const dressed = bare.map((value, at) => Math.max(value, clothes[at] as number));
  const noCloth = bare.map((value, at) => Math.max(value, hair[at] as number));
  const [arms, sleeves] = [await armsIn(photo, main, bare), await armsIn(photo, main, dressed)];
  const isMan = async ({ face }: Body) => face.score > 0 && (await wantsLess(main.photo, face, surelyMan));
  const formed = async (body: Body): Promise<Photo> => {
    const [man, own] = [await isMan(body), bodySkin(body, bare)];
    const tone = look.skin.tone * (man ? 1 : 0.85);
    const toned = withMuscles(body, own, arms, man, { ...look.skin, tone });
    const firm = defined(body, toned, noCloth, 0.6 * strength, 0.15 * strength);
    return withTightCloth(body, firm, clothes, sleeves, man, look.cloth * strength * (man ? 1 : 0.7));
  };
  const apart = await isApart(photo, main);
  const others = apart ? [] : (await clearFaces(photo, bodySize)).slice(1, 4);
  let made = await formed(main);
  for (const [at, face] of others.entries())
    if (tallOf(face) > main.tall * 0.6) made = await formed({ ...(await bodyIn(photo, at + 1)), photo: made });
  const build = (await isMan(main)) ? look.build : ofWoman(look.build);
  return rebuilt({ ...main, photo: made }, await photo.faces(bodySize), apart, build, strength);
};
