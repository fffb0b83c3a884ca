import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { mediaFolder } from '../storage.ts';
import { thingsIn } from './base/things.ts';
import { findRecipe } from './recipes.ts';
import { helpWithGarments } from './tools/bodies/garment-of.ts';
import { clothesInMirror } from './tools/bodies/in-mirror.ts';
import { UserPhoto } from './user-photo.ts';

/** What looks need to know of a photo. Those who make a draw's pictures find it out side by side, each beginning elsewhere. */
const shares = [
  // Meanwhile another one looks for the faces that people need.
  async (photo: UserPhoto) => [await photo.foreground(), await photo.people()],
  (photo: UserPhoto) => photo.helpWithForeground(),
  (photo: UserPhoto) => photo.helpWithPeople('looks', 'closely'),
  async (photo: UserPhoto) => [await photo.helpWithPeople('heads'), await thingsIn(photo), await photo.pose()],
];

/** Finds out the share of a new photo that falls to the picture at this place of a draw. */
export const lookAhead = async (photo: UserPhoto, place: number): Promise<unknown> => shares[place]?.(photo);

/** The same for what people wear. */
export async function lookAtClothes(photo: UserPhoto, place: number): Promise<void> {
  if (place === 1) await clothesInMirror(photo);
  await helpWithGarments(photo, place);
}

/** Loads what that takes, and the code of looks. */
export async function getReady(place: number): Promise<void> {
  const sample = await readFile(join(mediaFolder, 'people/lia-0.webp'));
  await lookAhead(UserPhoto.from(sample, false), place);
  await findRecipe('101');
}
