import type { PickedPhoto } from '../../media/picker/picked-photo';
import { showUnsavedChangesSheet } from '../../ui/tips';
import { takePhoto } from './editor-files';
import type { EditorSession } from './engine/session';

const pick = async (): Promise<PickedPhoto | undefined> => {
  const { pickPhotoWithSamples } = await import('../../media/picker/pick-photo');
  return (await pickPhotoWithSamples())?.[0];
};

async function takeOver(picked: PickedPhoto, { folder, signal }: EditorSession): Promise<PickedPhoto | undefined> {
  const photo = await takePhoto(picked, folder);
  return signal.aborted ? undefined : photo;
}

/** Lets the user choose a photo for the page. Nothing comes back without one, or when the page has gone. */
export async function pickPhotoFor(session: EditorSession): Promise<PickedPhoto | undefined> {
  const picked = await pick();
  return picked && !session.signal.aborted ? takeOver(picked, session) : undefined;
}

/** Lets the user go on with another photo, which takes the place of all that was made. */
export async function pickAnotherPhoto(session: EditorSession): Promise<void> {
  if (session.hasUnsaved && (await showUnsavedChangesSheet()) !== true) return;
  const picked = await pick();
  if (picked && !session.signal.aborted) await session.replacePhoto(takeOver(picked, session));
}
