import { uniqueTime } from '../../../common/unique-time';
import { texts } from '../../../l10n/texts';
import { facesIn, personsIn } from '../../../media/faces/photo-checks';
import type { PickedPhoto } from '../../../media/picker/picked-photo';
import { writeFitted } from '../../../media/picker/preparations';
import { fitToSide, restorationSide } from '../../../media/picker/sizes';
import { pictures } from '../../../platform/pictures';
import type { Size } from '../../../platform/window';
import { showIconToast } from '../../../ui/toasts';
import type { PhotoNeed } from './tool';

async function withPicture<T>({ path }: PickedPhoto, use: (picture: ImageBitmap) => Promise<T>): Promise<T> {
  const picture = await pictures.decode(path);
  try {
    return await use(picture);
  } finally {
    picture.close();
  }
}

const sized = (sideFor: (photo: Size) => number): PhotoNeed => ({
  async prepare(photo, folder) {
    const fitting = fitToSide(photo, sideFor(photo));
    if (!fitting) return photo;
    return withPicture(photo, (picture) => writeFitted(picture, fitting, `${folder}/cache_${uniqueTime()}.jpg`));
  },
  explain: () => showIconToast(texts.value.errorTitle),
});

/** Neither tiny nor huge: what the models can draw again as a whole. */
export const usualSize = sized(restorationSide);
/** To be painted on. */
export const maskSize = sized(() => 1280);

export const withFaces: PhotoNeed = {
  async prepare(photo) {
    const faces = photo.faces ?? (await withPicture(photo, facesIn));
    return faces.length ? { ...photo, faces } : undefined;
  },
  explain: () => showIconToast(texts.value.noFaceDetected),
};

export const withPersons: PhotoNeed = {
  async prepare(photo) {
    const bodies = photo.bodies ?? (await withPicture(photo, personsIn));
    return bodies.length ? { ...photo, bodies } : undefined;
  },
  explain: () => showIconToast(texts.value.noBodyDetected),
};
