import type { FaceBox } from '../../platform/detection';
import type { Path } from '../../platform/files';
import type { Rect } from '../../platform/window';

/** What the user has tapped, as a file of ours. */
export interface PickerFile {
  /** Names the copy among the imported photos; a file that needed no copy has none. */
  id?: string;
  path: Path;
  /** Already decoded, when the photo was imported just now. Who asked for the file closes it. */
  image?: ImageBitmap | undefined;
  /**
   * Gives the path of an imported photo once its file is there: another one when we have the same photo already. Until
   * then, work on the image can begin.
   */
  written?: Promise<Path>;
}

/** A photo that the user has chosen and that suits what it was asked for. */
export interface PickedPhoto {
  path: Path;
  width: number;
  height: number;
  /** False once a check has looked at the photo. */
  nsfw?: boolean;
  /** What a check has found, in the photo's pixels. */
  faces?: readonly FaceBox[];
  bodies?: readonly Rect[];
}
