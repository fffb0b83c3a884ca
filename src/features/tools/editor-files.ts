import { uniqueTime } from '../../common/unique-time';
import { editorsDirectory } from '../../data/directories';
import type { PickedPhoto } from '../../media/picker/picked-photo';
import { endingOf, files, type Path } from '../../platform/files';

export const newEditorFolder = (): Path => `${editorsDirectory()}/${uniqueTime()}`;

export const folderOf = (file: Path): Path => file.slice(0, file.lastIndexOf('/'));

/** Copies a photo into an editor's folder, since the picker soon forgets its own. */
export async function takePhoto(photo: PickedPhoto, folder: Path): Promise<PickedPhoto> {
  const path = `${folder}/photo_${uniqueTime()}${endingOf(photo.path)}`;
  await files.copy(photo.path, path);
  return { ...photo, path };
}
