import { unsentDraft } from './create/clip-draft';
import { removeLostInputs } from './input-files';

/** Removes pictures and clips that were never sent. */
export const removeLostPictures = (): Promise<void> => removeLostInputs(unsentDraft.picture.peek());
