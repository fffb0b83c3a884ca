import { pictures, type Source } from '../platform/pictures';

/** The largest size that the app works with, and no transparent parts. */
const photo = { maxSide: 4000, ground: 'white' };

export const decodePhoto = (source: Source): Promise<ImageBitmap> => pictures.decode(source, photo);

/** Gives a photo and the file that the app keeps of it: upright, and without what the camera has noted in it. */
export const convertPhoto = (source: Source) => pictures.convert(source, 95, photo);
