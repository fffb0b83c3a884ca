import { appLogError } from '../../common/logger';
import { uniqueTime } from '../../common/unique-time';
import { editorsDirectory } from '../../data/directories';
import { texts } from '../../l10n/texts';
import type { PickedPhoto } from '../../media/picker/picked-photo';
import { endingOf, files, type Path } from '../../platform/files';
import { showToast } from '../../ui/toasts';

export const newEditorFolder = (): Path => `${editorsDirectory()}/${uniqueTime()}`;

export const folderOf = (file: Path): Path => file.slice(0, file.lastIndexOf('/'));

/** Copies a photo into an editor's folder, since the picker soon forgets its own. Tells the user when that fails. */
export async function takePhoto(photo: PickedPhoto, folder: Path): Promise<PickedPhoto | undefined> {
  const path = `${folder}/photo_${uniqueTime()}${endingOf(photo.path)}`;
  try {
    await files.copy(photo.path, path);
    return { ...photo, path };
  } catch (error) {
    appLogError('A photo could not be taken over', error);
    showToast(texts.value.imageLoadError);
    return undefined;
  }
}
