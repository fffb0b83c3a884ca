import { systemClock } from '../../../common/clock';
import { appLogError } from '../../../common/logger';
import type { DrawModel } from '../../../data/draw-model';
import { texts } from '../../../l10n/texts';
import { aiVideosRoute, appRouter, homeRoute, type ResultSource, textToVideoRoute } from '../../../navigation/routes';
import type { Path } from '../../../platform/files';
import { pictures } from '../../../platform/pictures';
import { showNoticeDialog } from '../../../ui/choices';
import { showLoadingDialog } from '../../../ui/dialogs';
import { showIconToast, showToast } from '../../../ui/toasts';
import { checkPromptBlockedWords } from '../../jobs';
import { takeTurn } from '../../notices';
import { submitTextToVideo, type TextToVideoInput } from '..';
import type { ClipDraft } from './clip-draft';

interface ClipRequest {
  draft: ClipDraft;
  template: DrawModel;
  source: ResultSource;
  /** Aborts when the page has gone. */
  page: AbortSignal;
}

/** Sends a draft once, and then leads the user back to where they came from. */
export async function makeClip({ draft, template, source, page }: ClipRequest): Promise<void> {
  const [prompt, path, length] = [draft.prompt.peek(), draft.picture.peek(), draft.length.peek()];
  if (prompt.trim() && !(await checkPromptBlockedWords(prompt))) return;
  // Another tap may have come first.
  if (draft.isSending.peek()) return;

  draft.isSending.value = true;
  const closeOverlay = showLoadingDialog({ message: path ? texts.value.uploading : texts.value.loading });
  const isStarted = await send({ template, prompt, length }, path);
  closeOverlay();
  draft.isSending.value = false;
  if (!isStarted) return;

  // The back key closes the overlay. What was typed since then stays, and so does the page.
  const isDone = () => draft.prompt.peek() === prompt && draft.picture.peek() === path;
  const isSeen = !page.aborted && appRouter.currentRouteName === textToVideoRoute.path;
  if (isSeen && isDone()) appRouter.popUntil((source === 'list' ? aiVideosRoute : homeRoute).path);
  // What becomes of the clip is told after this.
  takeTurn(async () => {
    // The page that closes keeps its words as long as it is seen.
    await systemClock.sleep(500);
    if (isDone()) draft.clear();
    if (isSeen) await showNoticeDialog(texts.value.renderLaunched);
    else showIconToast(texts.value.renderLaunched);
  });
}

async function send(input: TextToVideoInput, path: Path | undefined): Promise<boolean> {
  try {
    const picture = path === undefined ? undefined : { path, ...(await pictures.size(path)) };
    return await submitTextToVideo({ ...input, picture });
  } catch (error) {
    appLogError('The clip was not started', error);
    showToast(texts.value.somethingWentWrong);
    return false;
  }
}
