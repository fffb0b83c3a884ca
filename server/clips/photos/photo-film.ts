/*
 * Chooses the film for an order. The picture is opened first; a pair is cut into halves and its
 * people are looked for in each, while a single photo goes on whole. Ways that need two people end
 * in a refusal when they aren't found.
 */
import { Refusal } from '../../pictures/refusal.ts';
import { UserPhoto } from '../../pictures/user-photo.ts';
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

const lonely = () => new Refusal('Choose a photo of two people, or one photo of each.');

/** Sets photos in motion. */
export async function photoFilm({ picture, isPair, way, sentence, seconds }: PhotoOrder): Promise<PhotoFilm> {
  const photo = typeof picture === 'string' ? await UserPhoto.open(picture) : UserPhoto.from(picture);
  if (isPair) {
    const [left, right] = await photo.halves(2048);
    // Changing one photo into the other needs no people, so the cutting out is skipped.
    const friends = way.kind === 'change' ? undefined : await friendsOf(left, right);
    // Without people, one photo can still lead to the other.
    if (!friends && (way.kind === 'change' || way.kind === 'living')) return changing(left, right, seconds);
    // Only hugging, being together and going away get here without friends.
    if (!friends) throw lonely();
    return way.kind === 'hug' ? hug(friends) : together(friends, sentence, way.kind === 'away' ? way.to : undefined);
  }
  if (way.kind === 'away') return takenAway(photo, sentence, way.to, seconds);
  if (way.kind !== 'hug' && way.kind !== 'together') return livingPhoto(photo, sentence, seconds);
  if ((await photo.faces()).length < 2) throw lonely();
  if (way.kind === 'together') return takenAway(photo, sentence, undefined, seconds);
  // Three people, or heads nearer than 1.3 face widths, give nothing here and lean within their
  // own photo instead.
  const friends = await friendsIn(photo);
  return friends ? hug(friends) : livingPhoto(photo, sentence, seconds, { leans: true });
}
