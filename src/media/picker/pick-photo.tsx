import type { DrawModel } from '../../data/draw-model';
import { allPhotosId, photoLibrary } from '../../platform/photo-library';
import { systemPicker } from '../../platform/system-picker';
import { showBottomSheet } from '../../ui/dialogs';
import { PhotoPickerSheet } from './PhotoPickerSheet';
import { requestPhotoAccess } from './photo-picker';
import { photoRequestFor } from './photo-requests';
import type { PickedPhoto } from './picked-photo';
import { anySize } from './preparations';
import { preparePhoto } from './prepare-photo';

interface PickOptions {
  /** What the photos are for; decides how many there are, the samples and the checks. */
  template?: DrawModel;
  /** Asks for one photo also where the template makes something of two. */
  single?: boolean;
  /** Of the sheet, in pixels; nearly the whole screen when nothing is said. */
  height?: number;
}

/** Lets the user choose one or two photos and gives them ready for use, or nothing when the user closed the picker. */
export async function pickPhotoWithSamples(options: PickOptions = {}): Promise<PickedPhoto[] | undefined> {
  const request = photoRequestFor(options.template, options.single);
  const access = await requestPhotoAccess();
  if (access === 'restricted' && request.count === 1) {
    const photo = await pickFromGallery();
    return photo && [photo];
  }
  const { height = Number.POSITIVE_INFINITY } = options;
  return showBottomSheet<PickedPhoto[]>((close) => <PhotoPickerSheet {...{ request, access, height, close }} />);
}

/** Lets the user choose one photo among the system's files, without our own picker. */
export async function pickFromGallery(): Promise<PickedPhoto | undefined> {
  const file = await systemPicker.pickImage();
  return file && (await preparePhoto({ kind: 'file', file }, anySize))?.photo;
}

/** Reads the library and starts what draws it. */
async function warmUp(): Promise<void> {
  const [photo] = await photoLibrary.assets(allPhotosId, 0, 1);
  if (photo) await photoLibrary.thumbnail(photo.id);
}

// Whoever has loaded this will soon open the picker, which then has 300 ms to show its photos.
globalThis.requestIdleCallback?.(() => warmUp().catch(() => undefined));
