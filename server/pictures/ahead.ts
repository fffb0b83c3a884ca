import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { mediaFolder } from '../storage.ts';
import { thingsIn } from './base/things.ts';
import { findRecipe } from './recipes.ts';
import { UserPhoto } from './user-photo.ts';

/** What looks need to know of a photo. Those who make a draw's pictures find it out side by side, each beginning elsewhere. */
const shares = [
  (photo: UserPhoto) => photo.people(),
  (photo: UserPhoto) => photo.helpWithForeground(),
  (photo: UserPhoto) => photo.helpWithPeople(),
  thingsIn,
];

/** Finds out the share of a new photo that falls to the picture at this place of a draw. */
export const lookAhead = async (photo: UserPhoto, place: number): Promise<unknown> => shares[place]?.(photo);

/** Loads what that takes, and the code of looks. */
export async function getReady(place: number): Promise<void> {
  const sample = await readFile(join(mediaFolder, 'people/lia-0.webp'));
  await lookAhead(UserPhoto.from(sample, false), place);
  await findRecipe('101');
}
