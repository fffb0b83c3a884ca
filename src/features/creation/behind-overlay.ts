import { systemClock } from '../../common/clock';
import { appLogError } from '../../common/logger';
import { texts } from '../../l10n/texts';
import { showLoadingDialog } from '../../ui/dialogs';
import { showToast } from '../../ui/toasts';

interface OverlayOptions<T> {
  /** Of the page that waits. */
  page: AbortSignal;
  message?: string;
  /** So many milliseconds the overlay stays at least. */
  least: number;
  /** Takes what was made when the user has gone back meanwhile. */
  discard?(result: T): unknown;
}

/** Cuts a photo while an overlay covers the page. Gives nothing when that failed, or when the user has gone back. */
export async function cutBehindOverlay<T>(
  cut: () => Promise<T>,
  { page, message, least, discard }: OverlayOptions<T>,
): Promise<T | undefined> {
  const end = new AbortController();
  const isWanted = () => !end.signal.aborted && !page.aborted;
  const closeOverlay = showLoadingDialog({ ...(message && { message }), onClosed: () => end.abort() });
  try {
    const [result] = await Promise.all([cut(), systemClock.sleep(least)]);
    if (isWanted()) return result;
    discard?.(result);
    return undefined;
  } catch (error) {
    appLogError('Crop fail', error);
    if (isWanted()) showToast(texts.value.cropFailed, 2000);
    return undefined;
  } finally {
    closeOverlay();
  }
}
