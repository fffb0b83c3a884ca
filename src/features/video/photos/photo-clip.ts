import { uniqueTime } from '../../../common/unique-time';
import type { DrawModel } from '../../../data/draw-model';
import { texts } from '../../../l10n/texts';
import type { Path } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import type { ClipOptions } from '../create/PromptOptionsBlock';
import { inputPath } from '../input-files';
import { clipOrder } from '../order';
import type { WantedClip } from '../sending';

/** The files of one clip. */
interface PhotoInputs {
  /** What is sent. */
  picture: Path;
  /** Stands for the clip until that is there. */
  cover: Path;
}

/** What a panel wants to be made. */
export interface PhotoClip {
  /** The names of all files of one clip end with the same stamp. */
  makeInputs(stamp: number): Promise<PhotoInputs>;
  options?: ClipOptions;
}

export const wantedClip = ({ makeInputs, options }: PhotoClip, template: DrawModel): WantedClip => ({
  prompt: options?.prompt ?? '',
  message: texts.value.uploading,
  async prepare() {
    const { picture, cover } = await makeInputs(uniqueTime());
    const work = {
      drawType: 'image2-video',
      originPath: picture,
      coverPath: cover,
      originWidth: 1024,
      originHeight: 1280,
      extra: { positivePrompt: options?.prompt.trim(), isSingleImage: picture === cover },
    } as const;
    return clipOrder(template, work, options && { length: options.length, isHd: options.isHd });
  },
});

/** Writes a picture of ours for a clip, and lets go of it. */
export async function writeInput(
  picture: ImageBitmap,
  kind: 'photo' | 'cover',
  stamp: number,
  quality: 90 | 100,
): Promise<Path> {
  const path = inputPath(kind, stamp);
  const isWritten = await pictures.writeJpeg(picture, path, quality).finally(() => picture.close());
  if (!isWritten) throw new Error('There is no place for the picture.');
  return path;
}
