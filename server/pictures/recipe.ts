import type { Size } from '../art/kit/picture.ts';
import type { Mask, Photo } from './base/photo.ts';
import type { Wishes } from './order.ts';
import type { UserPhoto } from './user-photo.ts';

/** What one picture is made from. */
export interface Brief extends Wishes {
  photo: UserPhoto;
  /** Further photos, where a request sends several. */
  others: UserPhoto[];
  /** What was painted over, in the size wanted. */
  mask?: ((size: Size) => Promise<Mask>) | undefined;
  /** A piece of clothing of the user's own. */
  garment?: UserPhoto | undefined;
  /** Counts the pictures made from this photo with this recipe: each should differ from the one before. */
  variant: number;
  /** For everything left to chance: the same number gives the same picture. */
  seed: number;
}

/** Makes one picture, or throws a `Refusal` that says why it can't. */
export type Recipe = (brief: Brief) => Promise<Photo>;
