import { loadedValue } from '../../../common/load-state';
import { appLogError } from '../../../common/logger';
import { uniqueTime } from '../../../common/unique-time';
import { appPrefs } from '../../../data/settings';
import { texts } from '../../../l10n/texts';
import { detectFacesShared } from '../../../media/faces/detect';
import { pickFromGallery } from '../../../media/picker/pick-photo';
import { appRouter, imageCropRoute, textToVideoGuideRoute } from '../../../navigation/routes';
import { detection } from '../../../platform/detection';
import type { Path } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import { track } from '../../../tracking/events';
import { showLoadingDialog } from '../../../ui/dialogs';
import { showToast } from '../../../ui/toasts';
import { homeCatalog } from '../../catalog';
import { dropInputs, inputPath } from '../input-files';
import { showFaceRefusal } from './FaceRefusal';

/**
 * Lets the user choose the picture that a clip begins with, and gives it as a file of ours; nothing when there is none
 * in the end.
 */
export async function pickReferencePicture(): Promise<Path | undefined> {
  const facesAllowed = !loadedValue(homeCatalog.content.peek())?.soraFaceBlock;
  if (!facesAllowed && !(await passGuide())) return undefined;
  for (;;) {
    const photo = await pickFromGallery();
    if (!photo) return undefined;
    const picture = await appRouter.push(imageCropRoute, { 'image-uri': photo.path, source: 't2v', ratio: 9 / 16 });
    if (!picture) return undefined;
    const path = await adopt(picture, facesAllowed);
    if (path !== 'has a face') return path;
    if (!(await showFaceRefusal())) return undefined;
  }
}

/** Removes a picture that the user doesn't want any more, unless a work was made from it. */
export const dropReferencePicture = (path: Path): Promise<void> => dropInputs([path]);

/** Shows once which pictures will do. */
async function passGuide(): Promise<boolean> {
  if (appPrefs.textToVideoGuideShown.get()) return true;
  void appPrefs.textToVideoGuideShown.set(true);
  return (await appRouter.push(textToVideoGuideRoute)) === true;
}

/** Keeps the picture as a file of ours, unless it may not be used. */
async function adopt(picture: ImageBitmap, facesAllowed: boolean): Promise<Path | 'has a face' | undefined> {
  const closeOverlay = showLoadingDialog({ progress: detection.fetched, backAllowed: false });
  try {
    // A detection that fails is no reason to refuse a picture.
    if (!facesAllowed && (await detectFacesShared(picture).catch(() => null))?.length) return 'has a face';
    track('NU_Sora2_uploadreferpic');
    const path = inputPath('reference', uniqueTime());
    if (!(await pictures.writeJpeg(picture, path, 90))) throw new Error('There is no place for the picture.');
    return path;
  } catch (error) {
    appLogError('The picture could not be taken', error);
    showToast(texts.value.saveFailed);
    return undefined;
  } finally {
    picture.close();
    closeOverlay();
  }
}
