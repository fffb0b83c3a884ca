import { AppException, mapApiError, parseErrorBody, retryAfterSeconds, ServerException } from '../../net/errors';
import { HttpFailure } from '../../platform/http';

/** The backend has too much to do to take the job. */
export class QueueFullError extends ServerException {
  readonly retryAfterSeconds: number;

  constructor(cause: HttpFailure) {
    super(cause);
    this.retryAfterSeconds = retryAfterSeconds(cause.answer);
  }
}

/** The backend doesn't want to do this job. */
export class DrawRejectedError extends ServerException {}

/** The backend has tried and got no result. */
export class DrawFailedError extends ServerException {}

/** The backend can't make this of the photo or the words. Its message tells the user why. */
export class DrawRefusedError extends DrawFailedError {
  constructor(reason: string) {
    super(reason, 500);
  }
}

/** The photo, the prompt or the result may be sensitive. */
export class SensitiveContentException extends AppException {
  override readonly name = 'SensitiveContentException';
}

const queueFullCodes: readonly (number | undefined)[] = [40010, 40011, 40012, 40013, 40014];

/** The backend wasn't reached at all. */
export function isOffline(error: unknown): boolean {
  if (error instanceof HttpFailure) return error.kind === 'connection' || error.kind === 'timeout';
  return error instanceof Error && error.cause !== undefined && isOffline(error.cause);
}

/** Why the backend didn't take a job. */
export function mapJobError(failure: unknown, codesOfFullQueue = queueFullCodes): unknown {
  if (!(failure instanceof HttpFailure) || failure.kind === 'cancel') return mapApiError(failure);
  const status = failure.answer?.status;
  const code = parseErrorBody(failure.answer)?.code;
  if (status === 429 && codesOfFullQueue.includes(code)) return new QueueFullError(failure);
  if (status === 400 && code === 40017) return new DrawRejectedError(failure);
  if (status === 500 || (status === 404 && code === 40006)) return new DrawFailedError(failure);
  return new ServerException(failure);
}
