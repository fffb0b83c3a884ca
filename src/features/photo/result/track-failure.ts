/*
 * Turns an error that ended a draw into tracking events. `trackFailure` sends the general events,
 * then `trackCause` sorts the error, sends the events of that cause and hands back two names: one
 * for the draw's own events and one for `network_error`. The first name then goes into the event
 * of the task type, or into `draw_failed` where the type has none of its own.
 */
import { drawnModelId, type ResultTaskType } from '../../../data/photo-draw';
import { parseErrorBody, ServerException, UploadFailedException } from '../../../net/errors';
import { HttpFailure } from '../../../platform/http';
import { track } from '../../../tracking/events';
import { DrawFailedError, isOffline, QueueFullError, SensitiveContentException } from '../../jobs';
import type { ResultDraw } from './draw';

interface Template {
  model_id: number;
}
interface Reason {
  drawfail_reason: 'upload_failed' | 'server_reject' | 'others';
}

/**
 * Task types without an entry, `main` among them, fall back to `draw_failed` in `trackFailure`.
 */
const followUps: Partial<Record<ResultTaskType, (template: Template, reason: Reason) => void>> = {
  moreStyle(template, reason) {
    track('morestyle_failed', { ...reason, ...template });
    track('AInewuser_morestyle_failed', reason);
  },
  redraw(template, reason) {
    track('redraw_failed', { ...reason, ...template });
    track('AInewuser_redraw_failed', reason);
  },
  changePhoto(template, reason) {
    track('AInewuser_changephoto_failed', reason);
    track('changephoto_failed', { ...reason, ...template });
  },
  variation(template, reason) {
    track('AInewuser_Variation_failed', reason);
    track('Variation_failed', { ...reason, ...template });
  },
};

/** Reports what went wrong. Gives how a draw's own events name it, and how those of the network do. */
function trackCause(error: unknown, template: Template, isMain: boolean): [Reason['drawfail_reason'], string] {
  if (error instanceof UploadFailedException) {
    const reason = String(error.cause);
    if (isMain) track('draw_uploadserver_failed', template);
    track('error_upload_failed');
    track('draw_uploadfail', { uploadfail_reason: reason });
    track('AIDAUuser_uploadfailed', { ...template, uploadfailed_reason: reason });
    return ['upload_failed', 'upload_fail'];
  }
  if (error instanceof SensitiveContentException) {
    track('error_sensitive_pic');
    return ['server_reject', 'sensitive_pic'];
  }
  // A `DrawFailedError`, a lost connection and an error of another class all end as `others`,
  // which also makes `trackFailure` add the error's text to `network_error`.
  const isRefusal = error instanceof ServerException && !(error instanceof DrawFailedError) && !isOffline(error);
  if (!isRefusal) return ['others', 'others'];
  const answer = error.cause instanceof HttpFailure ? error.cause.answer : undefined;
  // -1 stands for a code that isn't there: the body may give none, or the cause may be no
  // `HttpFailure`, so that there is no answer to parse.
  const { code: error_code = -1 } = parseErrorBody(answer) ?? {};
  if (error instanceof QueueFullError) {
    track('error_server_reject', { error_code });
    // For the draw's own events this is a `server_reject` like the one below; only `network_error`
    // tells them apart.
    return ['server_reject', 'user_not_enough'];
  }
  const error_msg = error.cause instanceof Error ? error.cause.message : String(error.cause);
  track('error_others', { error_msg, error_code, status_code: answer?.status ?? -1 });
  return ['server_reject', 'server_reject'];
}

export function trackFailure(error: unknown, { taskType, values }: ResultDraw, isForNewUser: boolean): void {
  const template = { model_id: drawnModelId(values) };
  const isMain = taskType === 'main';
  track('AInewuser_drawfailed', template);
  if (isMain) track('NU_filter_drawfailed', template);
  const [drawfail_reason, error_reason] = trackCause(error, template, isMain);
  track('network_error', { error_reason, error_info: drawfail_reason === 'others' ? String(error) : undefined });
  const followUp = followUps[taskType];
  // A failed `redraw` sends `redraw_failed` and not `draw_failed` as well, so one failure counts
  // under one of the two.
  if (followUp) followUp(template, { drawfail_reason });
  else track('draw_failed', { drawfail_reason, ...template });
  track('AIDAUuser_drawfail', { ...template, drawfail_reason });
  if (!isForNewUser) return;
  // Unlike in the events above, `drawfail_reason` is the error's own text here, not one of the
  // three sorted names.
  track('AInewuser_guide_drawfail', { drawfail_reason: String(error) });
  if (error instanceof UploadFailedException) {
    track('AInewuser_guide_uploadfail', { uploadfail_reason: String(error.cause) });
  }
}
