import { systemClock } from '../../common/clock';
import { appLogError } from '../../common/logger';
import { texts } from '../../l10n/texts';
import { CheckNotLoaded } from '../../media/faces/photo-checks';
import type { PickedPhoto } from '../../media/picker/picked-photo';
import { detection } from '../../platform/detection';
import { showLoadingDialog } from '../../ui/dialogs';
import { showToast } from '../../ui/toasts';
import type { Coming, EditorSession } from './engine/session';
import type { Tool } from './engine/tool';
import { showRestrictedPhotoSheet } from './page/RestrictedPhotoSheet';
import { pickAnotherPhoto } from './pick-photo';

/** A moment with the overlay is calmer than a flash of it. */
const leastWait = 300;

/** Makes a photo what a tool needs, behind an overlay that the back key closes. Tells the user why one won't do. */
export async function prepareFor(
  tool: Tool,
  photo: Coming<PickedPhoto>,
  session: EditorSession,
  written: <T>(work: Promise<T>) => Promise<T>,
): Promise<PickedPhoto | undefined> {
  const end = new AbortController();
  const closeOverlay = showLoadingDialog({ progress: detection.fetched, onClosed: () => end.abort() });
  let prepared: PickedPhoto | undefined;
  try {
    const calm = systemClock.sleep(leastWait);
    const given = await photo;
    if (!given) return undefined;
    prepared = await written(tool.photo.prepare(given, session.folder, end.signal));
    await calm;
    if (end.signal.aborted) return undefined;
  } catch (error) {
    appLogError('The photo could not be prepared for a tool', error);
    const isOffline = error instanceof CheckNotLoaded;
    if (!end.signal.aborted) showToast(isOffline ? texts.value.networkErrorTryAgain : texts.value.errorTitle);
    return undefined;
  } finally {
    closeOverlay();
  }
  if (!prepared) tool.photo.explain();
  const isRefused = prepared?.nsfw === true && tool.name === 'makeup';
  if (isRefused && (await showRestrictedPhotoSheet(tool.name))) void pickAnotherPhoto(session);
  return isRefused ? undefined : prepared;
}
