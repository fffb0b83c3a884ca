import type { Photo } from '../../base/photo.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
import { type Body, bodyIn, bodySize } from './body.ts';

/** Those beside the main body who are as near. */
const friendsOf = async (user: UserPhoto, main: Body) =>
  (await clearFaces(user, bodySize).catch(() => [])).slice(1).filter((face) => tallOf(face) > main.tall * 0.6);

/** Whether so many touch that none of them can get another form. */
export const isCrowd = async (user: UserPhoto, main: Body, isApart: boolean): Promise<boolean> =>
  !isApart && (await friendsOf(user, main)).length > 1;

/** Changes the main body of a photo, and of two who touch both. In a larger group, whoever stands between others would be bent again and again. */
export async function withFriends(
  user: UserPhoto,
  main: Body,
  isApart: boolean,
  change: (body: Body) => Photo | Promise<Photo>,
): Promise<Photo> {
  const photo = await change(main);
  if (isApart) return photo;
  return (await friendsOf(user, main)).length === 1 ? change({ ...(await bodyIn(user, 1)), photo }) : photo;
}
