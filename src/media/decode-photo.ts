import type { Path } from '../platform/files';
import { pictures } from '../platform/pictures';

/** Opens a photo at the largest size that the app works with. */
export const decodePhoto = (source: Path | Blob): Promise<ImageBitmap> => pictures.decode(source, { maxSide: 4000 });
