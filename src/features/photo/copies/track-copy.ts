import type { DrawSource } from '../../../data/photo-draw';
import { parseErrorBody } from '../../../net/errors';
import { HttpFailure } from '../../../platform/http';
import { track } from '../../../tracking/events';
import type { CopyNews } from './large-copy';

interface Template {
  model_id: number;
}

export function trackCopyOrder(template: Template): void {
  track('AInewuser_HD_click', template);
  track('HD_click', template);
  track('NU_filter_HD_click');
}

export function trackCopy(news: CopyNews, template: Template, drawnFrom: DrawSource | undefined): void {
  if (news.kind === 'drawn') {
    track('AInewuser_HD_success');
    track('HD_success', template);
  } else if (news.kind === 'shown') {
    track('all_draw_success', { ...template, task_type: 'hd' });
    if (!drawnFrom) track('NU_filter_HD_success');
    if (drawnFrom === 'ai_photo') track('NU_aiphoto_HD_success');
  } else {
    const failure = news.kind === 'failed' ? failureOf(news.error) : { hdfail_reason: 'cancel', error_code: -1 };
    track('AInewuser_HD_failed', failure);
    track('HD_failed', { ...template, ...failure });
  }
}

/** What the backend said, or what kept it from saying anything. */
function failureOf(error: unknown): { hdfail_reason: string; error_code: number } {
  const cause = error instanceof Error ? error.cause : undefined;
  const answer = cause instanceof HttpFailure ? cause.answer : undefined;
  if (!answer) return { hdfail_reason: String(cause ?? error), error_code: -1 };
  const { message = 'empty', code, status } = parseErrorBody(answer) ?? {};
  return { hdfail_reason: message, error_code: code ?? status ?? answer.status };
}
