import type { Signal } from '../../../common/signals';
import { EntrySource } from '../../../data/codes';
import { type PhotoDrawValues, usualDrawValues } from '../../../data/photo-draw';
import { appPrefs } from '../../../data/settings';
import { texts } from '../../../l10n/texts';
import type { PageProps } from '../../../navigation/route';
import { appRouter, type PrepareExtra, type prepareRoute, resultRoute } from '../../../navigation/routes';
import { track } from '../../../tracking/events';
import { showNoticeDialog } from '../../../ui/choices';
import { dismissAllToasts } from '../../../ui/toasts';
import { cutBehindOverlay } from '../../creation';
import { checkPromptBlockedWords } from '../../jobs';
import type { CutPhoto } from './cut-photo';

/** `leaving`: the options fade out while the photo is cut. */
export type Phase = 'idle' | 'asking' | 'leaving';

interface Generation extends Pick<PageProps<typeof prepareRoute>, 'extra' | 'close'> {
  /** Of the page: what was started here ends with it. */
  page: AbortSignal;
  phase: Signal<Phase>;
  choices: Partial<Pick<PhotoDrawValues, 'prompt' | 'strength' | 'age'>>;
  cut(): Promise<CutPhoto>;
}

/** Cuts the photo and shows its results, or gives all that was chosen to the page that asked for it. */
export async function generate({ extra, close, page, phase, choices, cut }: Generation): Promise<void> {
  if (phase.peek() !== 'idle') return;
  phase.value = 'asking';
  try {
    if (choices.prompt && !(await checkPromptBlockedWords(choices.prompt))) return;
    if (page.aborted) return;
    dismissAllToasts();
    await tellOfUpload(extra);
    if (page.aborted) return;
    phase.value = 'leaving';
    trackDraw(extra);
    const photo = await cutBehindOverlay(cut, { page, least: fade });
    if (!photo) return;
    const { template, origin, isForCaller } = extra;
    const values = { ...usualDrawValues, template, ...choices, ...photo };
    if (isForCaller) close(values);
    else await appRouter.push(resultRoute, {}, { values, origin });
  } finally {
    phase.value = 'idle';
  }
}

/** Before the first photo of all, its user learns where it goes. */
async function tellOfUpload({ template, origin }: PrepareExtra): Promise<void> {
  const params = { model_id: template.id };
  const isFromPopup = origin.entry === EntrySource.newUserSheet;
  if (isFromPopup) track('AInewuser_bottompopup_drawclick', params);
  if (appPrefs.drawTipShown.get()) return;
  void appPrefs.drawTipShown.set(true);
  if (!(await showNoticeDialog(texts.value.cloudUploadNotice))) return;
  track('NU_filter_startclick');
  if (isFromPopup) track('AInewuser_bottompopup_startclick', params);
}

function trackDraw({ template, origin: { listIndex: index } }: PrepareExtra): void {
  const params = { model_id: template.id };
  if (index !== undefined) {
    track('AInewuser_screen_drawclick', { index, ...params });
    track('AIDAUuser_screen_drawclick', { index, ...params });
  }
  track('AInewuser_drawclick', params);
  track('AIDAUuser_drawclick', params);
  track('NU_filter_drawclick', params);
}

/** How long the options take to fade out. */
const fade = 300;
