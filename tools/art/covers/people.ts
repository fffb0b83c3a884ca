/*
 * Draws the selfies of two invented people and has the backend make the covers of the portrait
 * sets from them. The second step does not call the first: it opens webp files in the media folder
 * whose names match the keys of the selfies, so these have to be there before a set cover is
 * drawn. Both records hold functions, and nothing is painted until one of them is called with a
 * size.
 */
import { join } from 'node:path';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
import { cast } from '../../../server/art/people/cast.ts';
import type { Person } from '../../../server/art/people/person.ts';
import { toSharp } from '../../../server/pictures/base/photo.ts';
import { portraitTemplates } from '../../../server/pictures/portraits/sets.ts';
import { findRecipe } from '../../../server/pictures/recipes.ts';
import { UserPhoto } from '../../../server/pictures/user-photo.ts';
import { type Draw, type Pose, photo } from './compose.ts';

interface Mood extends Partial<Person['look']> {
  lean: number;
  place: 'garden' | 'street';
}

const near: Pose = { x: 0.5, y: 0.45, head: 0.48 };

/**
 * Taking lean and place out leaves only what belongs to the look. It is spread last, so a mood
 * wins over the person's own look.
 */
const selfies = (name: string, person: Person, moods: readonly Mood[]): [string, Draw][] =>
  moods.map(({ lean, place, ...look }, at) => [
    `people/${name}-${at}`,
    (size: Size) =>
      photo(size, [{ person: { ...person, lean, look: { ...person.look, ...look } }, pose: near }], place, {
        grain: 0.01,
        saturation: 1,
      }),
  ]);

/** The selfies of the people whom everybody may have portraits made of. */
export const demoSelfies: Record<string, Draw> = Object.fromEntries([
  ...selfies('lia', { look: { ...cast.yuki, hairColor: '#7d3c1f' }, outfit: 'tee', colors: ['#8fb0c9'], build: 0.86 }, [
    { lean: 2, place: 'street' },
    { lean: 1, place: 'garden', mouth: 'happy05' },
    { lean: 0, place: 'street', mouth: 'happy06' },
  ]),
  ...selfies('sam', { look: cast.sam, outfit: 'tee', colors: ['#d8d2c6'] }, [
    { lean: 0, place: 'garden' },
    { lean: -1, place: 'street', mouth: 'happy01' },
    { lean: 1, place: 'garden', mouth: 'happy02' },
  ]),
]);

const media = new URL('../../../server/media/', import.meta.url).pathname;

/** What the backend makes of these people: nobody gets less than the cover of a set promises. */
const portraitOf =
  (template: number, person: string, variant: number): Draw =>
  async (size) => {
    // Promise.all keeps the order, so mood 0 is the main photo and moods 1 and 2 are the others.
    const [photo, ...others] = await Promise.all(
      [0, 1, 2].map((mood) => UserPhoto.open(join(media, `people/${person}-${mood}.webp`))),
    );
    const recipe = await findRecipe('/ai-photo');
    // The recipe is asked for one and a half times the size, 600 by 900 for a cover of 400 by 600;
    // fromFile then gets the plain size.
    const large = { width: size.width * 1.5, height: size.height * 1.5 };
    const wishes = { template, variant, prompt: '', strength: 0.5, seed: 1, size: large };
    return Picture.fromFile(
      await toSharp(await recipe({ ...wishes, photo: photo as UserPhoto, others }))
        .png()
        .toBuffer(),
      size,
    );
  };

export const setCovers: Record<string, Draw> = Object.fromEntries(
  portraitTemplates.map(({ id, sex }, place) => {
    // A template without a sex goes by its place: 0, 2 and 4 get lia, 1 and 3 get sam.
    const isWoman = sex ? sex === 'female' : place % 2 === 0;
    return [`covers/portraits/${id}`, portraitOf(id, isWoman ? 'lia' : 'sam', place)];
  }),
);
