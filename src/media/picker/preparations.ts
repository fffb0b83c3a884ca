import { uniqueTime } from '../../common/unique-time';
import { pictures } from '../../platform/pictures';
import type { Size } from '../../platform/window';
import { pickerDirectory } from './history';
import type { PickedPhoto, PickerFile } from './picked-photo';
import { type Fitting, fitToSide, fitToSteps, restorationSide } from './sizes';

/** Makes a tapped photo what a feature needs. */
export interface Preparation {
  /** Gives nothing when the photo can't be used. */
  run(photo: PickerFile): Promise<PickedPhoto | undefined>;
  /** Tells the user why it can't. */
  explain?(): void;
}

const fitted = (fittingOf: (picture: Size) => Fitting): Preparation => ({
  async run({ path, image }) {
    // A photo that fits is never decoded.
    const { width, height } = image ?? (await pictures.size(path));
    const fitting = fittingOf({ width, height });
    if (!fitting) return { path, width, height };
    const whole = image ?? (await pictures.decode(path));
    try {
      return await writeFitted(whole, fitting);
    } finally {
      if (whole !== image) whole.close();
    }
  },
});

async function writeFitted(whole: ImageBitmap, { source, size }: NonNullable<Fitting>): Promise<PickedPhoto> {
  const { left, top, right, bottom } = source;
  const result = await pictures.draw(size, (canvas) =>
    canvas.drawImage(whole, left, top, right - left, bottom - top, 0, 0, size.width, size.height),
  );
  try {
    const path = `${pickerDirectory()}/cache_${uniqueTime()}.jpg`;
    if (!(await pictures.writeJpeg(result, path, 95))) throw new Error('There is no place for the photo.');
    return { path, ...size };
  } finally {
    result.close();
  }
}

export const anySize = fitted(fitToSteps);
export const halfBodySize = fitted((picture) => fitToSide(picture, 1280));
export const restorationSize = fitted((picture) => fitToSide(picture, restorationSide(picture)));
