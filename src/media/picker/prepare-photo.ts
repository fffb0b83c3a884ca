import { appLogError, appLogWarning } from '../../common/logger';
import { texts } from '../../l10n/texts';
import { detection } from '../../platform/detection';
import type { Path } from '../../platform/files';
import { photoLibrary } from '../../platform/photo-library';
import { showLoadingDialog } from '../../ui/dialogs';
import { showToast } from '../../ui/toasts';
import { CheckNotLoaded } from '../faces/photo-checks';
import { forgetImport } from './history';
import { PhotoTooSmall, type PickerItem, toPickerFile } from './import';
import type { PickedPhoto, PickerFile } from './picked-photo';
import type { Preparation } from './preparations';

interface PreparedPhoto {
  photo: PickedPhoto;
  /** The file before it was fitted. */
  origin: Path;
}

/**
 * Makes what was tapped ready for use, behind an overlay that the back key can cancel. Gives nothing when that fails or
 * the photo won't do, and tells the user why.
 */
export async function preparePhoto(item: PickerItem, preparation: Preparation): Promise<PreparedPhoto | undefined> {
  const end = new AbortController();
  const closeOverlay = showLoadingDialog({ progress: detection.fetched, onClosed: () => end.abort() });
  let file: PickerFile | undefined;
  try {
    file = await toPickerFile(item, end.signal);
    const [photo, origin = file?.path] = file ? await Promise.all([preparation.run(file), file.written]) : [];
    if (end.signal.aborted) return undefined;
    if (photo && origin) return { photo: photo.path === file?.path ? { ...photo, path: origin } : photo, origin };
    if (!file) showToast(texts.value.imageNotFound);
    else preparation.explain?.();
    // A photo that won't do needn't push others out of the recent ones.
    if (file?.id && file.image && origin === file.path) await forgetImport(file.id);
  } catch (error) {
    appLogError('The photo could not be prepared', error);
    if (!end.signal.aborted) showToast(messageFor(error));
  } finally {
    closeOverlay();
    file?.image?.close();
    if (file && item.kind === 'file') keepInLibrary(item.file, item.album);
  }
  return undefined;
}

function messageFor(error: unknown): string {
  if (error instanceof PhotoTooSmall) return texts.value.photoTooSmall;
  return error instanceof CheckNotLoaded ? texts.value.networkErrorTryAgain : texts.value.imageLoadError;
}

function keepInLibrary(photo: File, album?: string): void {
  photoLibrary.add(photo, album).catch((error) => appLogWarning('The photo did not get into the library', error));
}
