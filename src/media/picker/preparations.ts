import type { ResultToolType } from '../../navigation/routes';
import { pictures } from '../../platform/pictures';
import type { Size } from '../../platform/window';
import { bodyCheckFor, faceCheck, type PhotoCheck, type PhotoContent } from '../faces/photo-checks';
import { newFittedPath } from './history';
import type { PickedPhoto, PickerFile } from './picked-photo';
import { type Fitting, fitToSide, fitToSteps, restorationSide } from './sizes';

/** Makes a tapped photo what a feature needs. */
export interface Preparation {
  /** Gives nothing when the photo can't be used. */
  run(photo: PickerFile): Promise<PickedPhoto | undefined>;
  /** Tells the user why it can't. */
  explain?(): void;
}

/** Runs with the whole picture, which is decoded only when the import hasn't done it. */
async function withImage<T>({ path, image }: PickerFile, use: (image: ImageBitmap) => Promise<T>): Promise<T> {
  if (image) return use(image);
  const whole = await pictures.decode(path);
  try {
    return await use(whole);
  } finally {
    whole.close();
  }
}

const fitted = (fittingOf: (picture: Size) => Fitting): Preparation => ({
  async run(photo) {
    // A photo that fits is never decoded.
    const { width, height } = photo.image ?? (await pictures.size(photo.path));
    const fitting = fittingOf({ width, height });
    return fitting ? withImage(photo, (image) => writeFitted(image, fitting)) : { path: photo.path, width, height };
  },
});

/** Cuts and scales a photo into a file of its own. */
export async function writeFitted(
  image: ImageBitmap,
  { source, size }: NonNullable<Fitting>,
  path = newFittedPath(),
): Promise<PickedPhoto> {
  const { left, top, right, bottom } = source;
  const result = await pictures.draw(size, (canvas) =>
    canvas.drawImage(image, left, top, right - left, bottom - top, 0, 0, size.width, size.height),
  );
  try {
    if (!(await pictures.writeJpeg(result, path, 95))) throw new Error('There is no place for the photo.');
    return { path, ...size };
  } finally {
    result.close();
  }
}

export const anySize = fitted(fitToSteps);
export const halfBodySize = fitted((picture) => fitToSide(picture, 1280));
export const restorationSize = fitted((picture) => fitToSide(picture, restorationSide(picture)));

const checked = <Content extends PhotoContent>({ examine, explain }: PhotoCheck<Content>): Preparation => ({
  run: (photo) =>
    withImage(photo, async (image) => {
      const content = await examine(image);
      return content && { path: photo.path, ...content };
    }),
  explain,
});

export const withFace = checked(faceCheck);
export const withBody = (tool: ResultToolType): Preparation => checked(bodyCheckFor(tool));
