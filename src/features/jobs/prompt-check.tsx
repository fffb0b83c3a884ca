import { appLogError } from '../../common/logger';
import { texts } from '../../l10n/texts';
import { blockedWordsIn } from '../../net/blocked-words';
import { track } from '../../tracking/events';
import { dismissAllToasts, enqueueToast, showToast, ToastView } from '../../ui/toasts';

const longestMessage = 499;

/** Gives true when a prompt may be sent; otherwise the user is told which words are in the way, or that nobody can say. */
export async function checkPromptBlockedWords(prompt: string): Promise<boolean> {
  let words: string;
  try {
    words = [...new Set(await blockedWordsIn(prompt))].join(', ');
  } catch (error) {
    appLogError('The blocked words were not loaded', error);
    showToast(texts.value.networkErrorTryAgain);
    return false;
  }
  if (!words) return true;
  track('prompt_banned', { prompt: words });
  const message = texts.value.inappropriateKeywordsList(words);
  const shown = message.length > longestMessage ? `${message.slice(0, longestMessage - 2)}...` : message;
  dismissAllToasts();
  enqueueToast({
    view: <ToastView message={shown} tone="error" icon="/assets/images/ic_close_round.png" />,
    duration: 1500,
    fade: 200,
  });
  return false;
}
