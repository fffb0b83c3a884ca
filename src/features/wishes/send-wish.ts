import { appLogWarning } from '../../common/logger';
import { appPrefs } from '../../data/settings';
import { texts } from '../../l10n/texts';
import { submitFeedback } from '../../net/api/users';
import { showIconToast, showToast } from '../../ui/toasts';

const onTheWay = new Set<string>();

/** The words of a wish that could not be sent. */
export function unsentWish(): string | undefined {
  const wish = appPrefs.unsentWish.get();
  return wish && !onTheWay.has(wish) ? wish : undefined;
}

/** Thanks for a wish once it has arrived. Until then its words are kept, also over a restart. */
export async function sendWish(wish: string): Promise<boolean> {
  onTheWay.add(wish);
  try {
    await appPrefs.unsentWish.set(wish);
    await submitFeedback(wish);
    if (appPrefs.unsentWish.get() === wish) await appPrefs.unsentWish.remove();
    showIconToast(texts.value.wishReceived);
    return true;
  } catch (error) {
    appLogWarning('A wish did not arrive', error);
    showToast(texts.value.wishNotSent, 3000);
    return false;
  } finally {
    onTheWay.delete(wish);
  }
}
