import { pictures, type Source } from '../platform/pictures';

/** Opens a photo at the largest size that the app works with, and without transparent parts. */
export const decodePhoto = (source: Source): Promise<ImageBitmap> =>
  pictures.decode(source, { maxSide: 4000, ground: 'white' });
