import { finish } from '../../art/kit/finish.ts';
import type { Size } from '../../art/kit/picture.ts';
import { fromArt, type Photo } from '../base/photo.ts';
import { viewed } from '../places/views.ts';

/** A rendered place as a photo, sharp as far as its lens is: painters paint after it. */
export const placeToDraw = async (view: string, size: Size, isMirrored: boolean): Promise<Photo> =>
  fromArt(finish(await viewed({ view }, size, isMirrored), { bloom: 0, vignette: 0, grain: 0, saturation: 1 }));
