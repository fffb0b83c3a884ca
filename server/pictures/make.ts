import type { Size } from '../art/kit/picture.ts';
import { writeWhole } from '../whole-file.ts';
import { lookAhead, lookAtClothes } from './ahead.ts';
import { readMask, resize, savePhoto } from './base/photo.ts';
import type { PictureOrder } from './order.ts';
import { findRecipe, isDressing, needsPeople } from './recipes.ts';
import { UserPhoto } from './user-photo.ts';

/** Photos of the last orders: the next picture is often made from the same one. */
const opened = new Map<string, Promise<UserPhoto>>();
const mostOpen = 4;

function open(file: string): Promise<UserPhoto> {
  const photo = opened.get(file) ?? UserPhoto.open(file);
  opened.delete(file);
  opened.set(file, photo);
  photo.catch(() => opened.delete(file));
  if (opened.size > mostOpen) opened.delete(opened.keys().next().value as string);
  return photo;
}

const times = ({ width, height }: Size, larger = 1): Size => ({ width: width * larger, height: height * larger });

/** Finds out some of what a picture needs to know of its photo, while another process makes it. */
export async function helpWith({ recipe, photos: [file] }: PictureOrder, place: number): Promise<void> {
  if (!file || !needsPeople(recipe)) return;
  const photo = await open(file);
  await lookAhead(photo, place);
  if (isDressing(recipe)) await lookAtClothes(photo, place);
}

/** Makes the picture of an order and puts it in its place. */
export async function make({
  recipe,
  target,
  photos,
  mask,
  garment,
  wishes,
  place,
  variant,
  seed,
}: PictureOrder): Promise<void> {
  const draw = await findRecipe(recipe);
  const [photo, ...others] = await Promise.all(photos.map(open));
  if (!photo) throw new Error('There is no photo to work on.');
  if (needsPeople(recipe)) await lookAhead(photo, place);
  const size = wishes.size && times(wishes.size, wishes.larger);
  const made = await draw({
    ...wishes,
    size,
    // The app counts the tones from 1.
    photo: wishes.skin ? photo.withSkin(wishes.skin - 1) : photo,
    others,
    mask: mask === undefined ? undefined : (size) => readMask(mask, size),
    garment: garment === undefined ? undefined : await open(garment),
    variant,
    seed,
  });
  const { width, height } = size ?? made;
  const isRight = made.width === width && made.height === height;
  const picture = isRight ? made : await resize(made, width, height, 'cover');
  await writeWhole(target, (unfinished) => savePhoto(picture, unfinished));
}
