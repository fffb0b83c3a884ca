import { describe } from '../common/describe';
import { type Infer, int, optional, record, text } from '../common/record';
import { type HttpAnswer, HttpFailure } from '../platform/http';

/** Base of the app's own errors. Its message is what a user may read: its own, else that of its cause. */
export class AppException extends Error {
  override readonly name: string = 'AppException';

  constructor(message?: string, cause?: unknown) {
    super(message ?? (cause === undefined ? '' : String(cause)), { cause });
  }
}

/** The request or task was cancelled: a quiet end, without a dialog or an event. */
export class CancelledException extends AppException {
  override readonly name = 'CancelledException';
}

export class UploadFailedException extends AppException {
  override readonly name = 'UploadFailedException';

  constructor(cause: unknown) {
    super('Upload fail', cause);
  }
}

/** What the backend is to make can't be kept on the device, so it isn't begun. */
export class NotStoredError extends AppException {
  override readonly name = 'NotStoredError';

  constructor(cause: unknown) {
    super(undefined, cause);
  }
}

const errorBody = record({
  message: optional('message', text),
  code: optional('code', int),
  status: optional('status', int),
});
type ErrorBody = Infer<typeof errorBody>;

/** What an answer says about its failure; nothing when its body is of another form. */
export function parseErrorBody(answer: HttpAnswer | undefined): ErrorBody | undefined {
  try {
    return errorBody.read(JSON.parse(answer?.body ?? ''));
  } catch {
    return undefined;
  }
}

/** The backend refused a call or wasn't reached. */
export class ServerException extends AppException {
  override readonly name: string = 'ServerException';
  /** The HTTP status of the answer, or what stands for it. */
  readonly code: number | undefined;
  /** The status that the answer's body names, else the same as `code`. */
  readonly status: number | undefined;

  constructor(cause: unknown, code?: number) {
    const answer = cause instanceof HttpFailure ? cause.answer : undefined;
    const body = parseErrorBody(answer);
    super(body?.message, cause);
    this.code = code ?? answer?.status;
    this.status = body && (body.status ?? answer?.status);
  }

  override toString(): string {
    const { code, message, cause: error } = this;
    return describe('ServerException', { code, message, error });
  }
}

/** The app's own error for a failed request; any other error stays as it is. */
export function mapApiError(failure: unknown): unknown {
  if (!(failure instanceof HttpFailure)) return failure;
  return failure.kind === 'cancel' ? new CancelledException(undefined, failure) : new ServerException(failure);
}

/** How long a busy server asks to wait; 0 when it doesn't say so in plain seconds. */
export function retryAfterSeconds(answer: HttpAnswer | undefined): number {
  const [first = ''] = answer?.headers.get('retry-after')?.split(',') ?? [];
  return /^\s*\d+\s*$/.test(first) ? Number(first) : 0;
}
