import type { Photo } from '../../base/photo.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
import { type Body, bodyIn, bodySize } from './body.ts';

/** Changes the main body of a photo, and of two who touch both. In a larger group, whoever stands between others would be bent again and again. */
export async function withFriends(
  user: UserPhoto,
  main: Body,
  isApart: boolean,
  change: (body: Body) => Photo | Promise<Photo>,
): Promise<Photo> {
  const photo = await change(main);
  if (isApart) return photo;
  const friends = (await clearFaces(user, bodySize)).slice(1).filter((face) => tallOf(face) > main.tall * 0.6);
  return friends.length === 1 ? change({ ...(await bodyIn(user, 1)), photo }) : photo;
}
