import { texts } from '../../l10n/texts';
import { CancelledException, ServerException, UploadFailedException } from '../../net/errors';
import { HttpFailure } from '../../platform/http';
import { type FailureSheetKind, showFailureSheet } from '../../ui/FailureSheet';
import { showQueueFullSheet } from '../../ui/QueueFullSheet';
import { showToast } from '../../ui/toasts';
import {
  DrawFailedError,
  DrawRefusedError,
  DrawRejectedError,
  isOffline,
  QueueFullError,
  SensitiveContentException,
} from './errors';

export type DrawFailureNotice =
  | { kind: 'none' }
  | { kind: 'sheet'; sheet: FailureSheetKind }
  /** This photo or this choice won't do. */
  | { kind: 'refused'; reason: string }
  | { kind: 'queue'; seconds: number }
  /** The words of the prompt are in the way. */
  | { kind: 'words' };

/** What the user is shown of an error that has ended a draw. */
export function drawFailureNotice(error: unknown): DrawFailureNotice {
  const isFaultOfOurs = error instanceof ServerException && !(error.cause instanceof HttpFailure);
  if (error instanceof CancelledException) return { kind: 'none' };
  if (error instanceof QueueFullError) return { kind: 'queue', seconds: error.retryAfterSeconds };
  if (error instanceof SensitiveContentException) return { kind: 'sheet', sheet: 'image_error' };
  if (error instanceof DrawRefusedError) return { kind: 'refused', reason: error.message };
  if (error instanceof DrawRejectedError) return { kind: 'words' };
  if (error instanceof UploadFailedException || isOffline(error)) return { kind: 'sheet', sheet: 'network_error' };
  if (error instanceof DrawFailedError || isFaultOfOurs) return { kind: 'sheet', sheet: 'service_exception' };
  return { kind: 'sheet', sheet: 'network_error' };
}

/** Whether another photo is what helps. */
export const asksForPhoto = (notice: DrawFailureNotice): boolean =>
  notice.kind === 'refused' || (notice.kind === 'sheet' && notice.sheet === 'image_error');

/** Shows it. True means that the user wants to try again, with another photo where that is asked for. */
export async function showDrawFailure(notice: DrawFailureNotice): Promise<boolean> {
  if (notice.kind === 'words') showToast(texts.value.inappropriateKeywordsModify, 5000);
  if (notice.kind === 'queue') return (await showQueueFullSheet(notice.seconds)) === true;
  if (notice.kind === 'refused') return (await showFailureSheet({ reason: notice.reason })) === true;
  return notice.kind === 'sheet' && (await showFailureSheet(notice.sheet)) === true;
}
