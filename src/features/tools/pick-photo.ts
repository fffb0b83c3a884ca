import { appLogError } from '../../common/logger';
import { texts } from '../../l10n/texts';
import type { PickedPhoto } from '../../media/picker/picked-photo';
import { showToast } from '../../ui/toasts';
import { takePhoto } from './editor-files';
import type { EditorSession } from './engine/session';

/** Lets the user choose a photo for the page. Nothing comes back without one, or when the page has gone. */
export async function pickPhotoFor({ folder, signal }: EditorSession): Promise<PickedPhoto | undefined> {
  const { pickPhotoWithSamples } = await import('../../media/picker/pick-photo');
  const [picked] = (await pickPhotoWithSamples()) ?? [];
  if (!picked || signal.aborted) return undefined;
  try {
    const photo = await takePhoto(picked, folder);
    return signal.aborted ? undefined : photo;
  } catch (error) {
    appLogError('A photo could not be taken over', error);
    showToast(texts.value.imageNotFound);
    return undefined;
  }
}

/** Lets the user go on with another photo. */
export async function pickAnotherPhoto(session: EditorSession): Promise<void> {
  const photo = await pickPhotoFor(session);
  if (photo) await session.replacePhoto(photo);
}
