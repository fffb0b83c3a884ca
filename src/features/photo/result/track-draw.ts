/*
 * Turns what happens to a draw into analytics events. Each piece of news goes to a handler for its
 * kind, which picks events by the draw's task type and paint and by how the page was opened.
 * Opening and leaving the page are reported by separate calls, since they aren't news of a draw.
 * Nothing is remembered here: the running counts are left to `countTask` and `countDraw`.
 */
import { EntrySource, TemplateId } from '../../../data/codes';
import { featureAreaOf } from '../../../data/feature-area';
import { drawnModelId, type PaintOrder, type ResultTaskType } from '../../../data/photo-draw';
import type { ResultExtra } from '../../../navigation/routes';
import { track } from '../../../tracking/events';
import { countDraw, countTask } from '../../../tracking/job-events';
import type { DrawNews } from '../../jobs';
import type { ResultDraw } from './draw';
import { trackFailure } from './track-failure';

interface Template {
  model_id: number;
}

export const featureOf = (id: number) => (id === TemplateId.restoration ? 'restoration' : 'filter');

/** The page opens, and its first draw begins. */
export function trackOpening({ values: { template }, origin, drawnFrom }: ResultExtra): void {
  const params = { model_id: template.id };
  if (origin.source === 'search') track('search_success_use');
  if (origin.entry === EntrySource.guessYouLike) track('personalizedpopup_click_use');
  track('NU_preset_drawstart', { position: featureAreaOf(template) });
  // No `drawnFrom` means an ordinary template, the same reading that `trackPictures` gives it with
  // its fallback to `filter`.
  if (!drawnFrom) {
    track('NU_filter_drawstart');
    track('draw_click', { ...params, feature: featureOf(template.id) });
  }
  if (template.id === TemplateId.restoration) track('NU_RE_drawclick');
  track('r_draw_click', { ...params, group_id: origin.groupId, group_index: 0 });
}

/** What happens to a draw, in the words of the analytics accounts. */
export function trackDraw(news: DrawNews, draw: ResultDraw, page: ResultExtra): void {
  if (news.kind === 'uploaded') trackUpload(draw, page);
  if (news.kind === 'accepted') trackStart(draw, page);
  // Pictures may arrive in several batches, and a draw is a success once, at the first of them.
  if (news.kind === 'pictures' && news.isFirst) trackPictures(draw, page);
  if (news.kind === 'done') track('draw_page_result_show', { model_id: draw.values.template.id });
  if (news.kind === 'failed') trackFailure(news.error, draw, isForNewUser(page));
}

const isForNewUser = ({ origin }: ResultExtra) => origin.entry === EntrySource.newUserSheet;

/** In which mode of the magic brush a picture is drawn. */
export const brushModeOf = ({ modelId }: PaintOrder): { MagicBrush_mode: 0 | 1 } => ({
  MagicBrush_mode: modelId === 403 ? 1 : 0,
});

/**
 * The first two events depend on the task, the last two on the page alone. A redraw on a page
 * opened from the new user sheet therefore sends the guide event without the `main` ones.
 */
function trackUpload({ taskType, values }: ResultDraw, page: ResultExtra): void {
  const params = { model_id: drawnModelId(values) };
  if (taskType === 'main') {
    track('draw_uploadserver', params);
    track('AInewuser_upload_server', params);
  }
  if (page.drawnFrom === 'diylab_tab') track('AIDAUuser_Diylab_uploadsuccess');
  if (isForNewUser(page)) track('AInewuser_guide_upload');
}

/**
 * Needs both a style and a theme, and a page that wasn't opened from `ai_photo`; such a page is
 * left out even if both ids are set.
 */
const isFromLab = ({ values: { styleId, themeId } }: ResultDraw, { drawnFrom }: ResultExtra) =>
  styleId !== undefined && themeId !== undefined && drawnFrom !== 'ai_photo';

function trackStart(draw: ResultDraw, page: ResultExtra): void {
  const { paint } = draw.values;
  const params = { model_id: drawnModelId(draw.values) };
  if (paint) track('NU_MagicBrush_drawstart', brushModeOf(paint));
  // Counts draws that the backend has accepted. `countDraw` counts those that have brought
  // pictures, so a draw that fails after being accepted is in the first count and not in the
  // second.
  countTask();
  track('AInewuser_askdraw_success', params);
  if (isFromLab(draw, page)) track('AIDAUuser_Diylab_asksuccess');
  if (page.drawnFrom === 'diylab_tab') track('NU_diylab_drawstart');
  if (draw.taskType === 'main') track('draw_askdraw_success', params);
  if (params.model_id === TemplateId.restoration) track('NU_RE_drawstart');
}

/** An ordinary template has events of its own, and so has a style that is drawn from a stored face. */
type Origin = 'filter' | 'ai_photo' | 'diylab_tab';

/**
 * What a success sends beyond the events common to all tasks. The record type demands an entry for
 * each task type, so a new one won't compile until it is decided here what it sends.
 */
const successes: Record<ResultTaskType, (template: Template, origin: Origin) => void> = {
  // Takes no origin, because the events of a first draw that depend on it are sent by
  // `trackPictures` and `trackFirstPictures`.
  main(template) {
    track('AInewuser_drawsuccess', template);
    track('AIDAUuser_drawsuccess');
    track('draw_success', { ...template, feature: featureOf(template.model_id) });
  },
  // The first two events go out for every origin. From `ai_photo` a third follows, while from
  // `diylab_tab` it stays at these two.
  moreStyle(template, origin) {
    track('AInewuser_morestyle_success', template);
    track('morestyle_success', template);
    if (origin === 'filter') track('NU_filter_morestyle_success', template);
    if (origin === 'ai_photo') track('NU_aiphoto_morestyle_success');
  },
  redraw(template, origin) {
    track('AInewuser_redraw_success', template);
    track('redraw_success', template);
    if (origin === 'filter') track('NU_filter_redraw_success');
    if (origin === 'ai_photo') track('NU_aiphoto_redraw_success');
  },
  changePhoto(template, origin) {
    track('AInewuser_changephoto_success');
    track('changephoto_success', template);
    if (origin === 'filter') track('NU_filter_changephoto_success');
    if (origin === 'ai_photo') track('NU_aiphoto_changephoto_success');
  },
  // Unlike the tasks above, a variation of an ordinary template has no `filter` event here.
  variation(template, origin) {
    track('AInewuser_Variation_success');
    track('Variation_success', template);
    if (origin === 'ai_photo') track('NU_aiphoto_variation_success');
  },
  // Adds nothing of its own, though `trackPictures` still counts the draw and sends
  // `all_draw_success` with this task type.
  hd: () => undefined,
};

function trackPictures(draw: ResultDraw, page: ResultExtra): void {
  const { taskType, values } = draw;
  const { paint } = values;
  // The id comes from `drawnModelId`, as at upload and start, so the events of one draw agree; the
  // opening and first-picture events use the template's own id.
  const template = { model_id: drawnModelId(values) };
  const origin = page.drawnFrom ?? 'filter';
  countDraw(template.model_id);
  if (paint) track('NU_MagicBrush_drawsuccess', brushModeOf(paint));
  track('all_draw_success', { ...template, task_type: taskType });
  if (origin === 'filter') track('NU_filter_drawsuccess', template);
  if (origin === 'ai_photo') track('NU_aiphoto_drawsuccess');
  if (origin === 'diylab_tab') track('NU_diylab_drawsuccess');
  if (isFromLab(draw, page)) track('AIDAUuser_Diylab_drawsuccess');
  // The mode is sent here as the order holds it, whereas `brushModeOf` derives a 0 or 1 from the
  // order's model id.
  if (paint) {
    track('AIDAUuser_magicbrush_success', { ...template, paintmodel_id: paint.mode });
    track('magicbrush_drawsuccess', { ...template, paintmodel_id: paint.mode });
  }
  successes[taskType](template, origin);
  // `openResults` starts the page's first draw as `main`, so redraws and other later tasks don't
  // report the opening as fulfilled again.
  if (taskType === 'main') trackFirstPictures(draw, page);
}

/** The page has what it was opened for. */
function trackFirstPictures({ values: { template } }: ResultDraw, page: ResultExtra): void {
  const params = { model_id: template.id };
  track('NU_preset_drawsuccess', { position: featureAreaOf(template) });
  const { listIndex: index } = page.origin;
  // Compared with `undefined` because 0 is a valid index, which a plain truth test would drop.
  if (index !== undefined) {
    track('AInewuser_screen_drawsuccess', { index, ...params });
    track('AIDAUuser_screen_drawsuccess', { index, ...params });
    track('OCRpopup_click_use');
  }
  if (isForNewUser(page)) {
    track('AInewuser_bottompopup_drawsuccess', params);
    track('AInewuser_guide_drawsucess');
  }
  if (template.id === TemplateId.restoration) track('NU_RE_drawsuccess');
}

/** The user goes back to where the page was opened. */
export function trackLeaving(templateId: number): void {
  // The same reason goes out under two parameter names, and just the `draw_end` event carries the
  // template, so the calls can't share one parameter object.
  track('AInewuser_end', { leave: 'back' });
  track('AIDAUuser_end', { leave: 'back' });
  track('draw_end', { model_id: templateId, draw_end_leave: 'back' });
  track('AInewuser_FirstBackHome');
}
