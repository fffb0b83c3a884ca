import type { Path } from '../../../platform/files';
import type { Size } from '../../../platform/window';

/** A drawn picture on the device. */
export interface PictureFile {
  path: Path;
  /** The copy that is shown, with the app's mark. */
  shown: Path;
  /** A small square for the strip of all pictures. */
  tile: Path;
  size: Size;
}

/** How far the file of a picture has got. */
export type PictureFileState =
  | { kind: 'none' }
  | { kind: 'loading' }
  | { kind: 'ready'; file: PictureFile }
  /** `ResultEntry.reload` tries again. */
  | { kind: 'failed'; error: unknown };
