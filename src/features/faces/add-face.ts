import { appLogError } from '../../common/logger';
import type { DrawSource } from '../../data/photo-draw';
import { fixedTexts } from '../../l10n/fixed-texts';
import { texts } from '../../l10n/texts';
import { CheckNotLoaded, facesIn } from '../../media/faces/photo-checks';
import { pickPhotoWithSamples } from '../../media/picker/pick-photo';
import { takePhoto } from '../../media/picker/take-photo';
import { appRouter, imageCropRoute } from '../../navigation/routes';
import { detection } from '../../platform/detection';
import { files, type Path } from '../../platform/files';
import { track } from '../../tracking/events';
import { showFaceChooseTip } from '../../ui/choices';
import { showLoadingDialog } from '../../ui/dialogs';
import { showIconToast, showToast } from '../../ui/toasts';
import type { FaceList } from './face-list';

/** Lets the user take or pick a photo, cut the face out of it and keep that. */
export async function addFace(list: FaceList, drawnFrom: DrawSource): Promise<void> {
  const isForLab = drawnFrom === 'diylab_tab';
  const from = await showFaceChooseTip();
  if (!from) return;
  if (isForLab) track(from === 'camera' ? 'AIDAUuser_Diylab_camera' : 'AIDAUuser_Diylab_recentphotos');
  const photo = await (from === 'camera' ? takeFace() : pickFace());
  if (!photo) return;
  const ratio = 0.75;
  const title = fixedTexts.centerYourFace;
  const face = await appRouter.push(imageCropRoute, { 'image-uri': photo, source: 'face', title, ratio });
  if (!face || !(await keep(face, list))) return;
  if (isForLab) track('AIDAUuser_Diylab_crop');
  track('NU_preset_Uploadsuccess', { position: 'AI PHOTO' });
}

/** Tells the user why a cut is not kept. Without a face in it every draw would fail. */
async function keep(cut: ImageBitmap, list: FaceList): Promise<boolean> {
  const end = new AbortController();
  const closeOverlay = showLoadingDialog({ progress: detection.fetched, onClosed: () => end.abort() });
  try {
    const faces = await facesIn(cut);
    if (end.signal.aborted) return false;
    if (faces.length) await list.add(cut);
    else showIconToast(texts.value.noFaceDetected);
    return faces.length > 0;
  } catch (error) {
    appLogError('A face was not kept', error);
    if (end.signal.aborted) return false;
    showToast(error instanceof CheckNotLoaded ? texts.value.networkErrorTryAgain : texts.value.saveFailed);
    return false;
  } finally {
    closeOverlay();
    cut.close();
  }
}

async function takeFace(): Promise<Path | undefined> {
  const photo = await takePhoto('front');
  return photo && files.mount(photo);
}

const pickFace = async (): Promise<Path | undefined> => (await pickPhotoWithSamples())?.[0]?.path;
