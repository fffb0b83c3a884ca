import { crop, type Photo, readPhoto } from '../../pictures/base/photo.ts';
import type { Way } from '../ways.ts';
import { takenAway } from './away.ts';
import { changing } from './change.ts';
import type { PhotoFilm } from './film.ts';
import { livingPhoto } from './living.ts';
import { friendsIn, friendsOf, hug, together } from './pair.ts';

interface PhotoOrder {
  /** A file, or what is in one. */
  picture: string | Buffer;
  /** Two photos side by side. */
  isPair: boolean;
  way: Way;
  sentence: string;
  seconds: number;
}

/** Both photos of a picture that has them side by side. */
async function halves(picture: Photo): Promise<[Photo, Photo]> {
  const width = Math.floor(picture.width / 2);
  const half = (left: number) => crop(picture, { left, top: 0, width, height: picture.height });
  return [await half(0), await half(picture.width - width)];
}

/** Sets photos in motion. */
export async function photoFilm({ picture, isPair, way, sentence, seconds }: PhotoOrder): Promise<PhotoFilm> {
  const photo = await readPhoto(picture, isPair ? 2048 : 1600);
  const place = way.kind === 'away' ? way.to : undefined;
  if (!isPair) {
    if (place || way.kind === 'together') return takenAway(photo, sentence, place, seconds);
    const friends = way.kind === 'hug' && (await friendsIn(photo));
    return friends ? hug(friends) : livingPhoto(photo, sentence, seconds, { leans: way.kind === 'hug' });
  }
  const [left, right] = await halves(photo);
  const friends = way.kind === 'change' ? undefined : await friendsOf(left, right);
  // Without people, one photo can still lead to the other.
  if (!friends) return changing(left, right, seconds);
  return way.kind === 'hug' ? hug(friends) : together(friends, sentence, place);
}
