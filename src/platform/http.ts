interface HttpRequest {
  method: 'GET' | 'POST' | 'DELETE';
  url: string;
  headers?: Record<string, string>;
  /** Sent as JSON, but for a form. */
  body?: unknown;
  /** How long to wait for the answer's headers, and then for each piece of it, in milliseconds; else without end. */
  answerWithin?: number | undefined;
  /** Lets the browser keep the answer, and use one that it has kept. */
  mayBeKept?: boolean;
  signal?: AbortSignal | undefined;
}

export interface HttpAnswer {
  status: number;
  headers: Headers;
  body: string;
}

/** Why a request gave no good answer. */
export class HttpFailure extends Error {
  override readonly name = 'HttpFailure';
  /** A good answer that broke off is here without its body. */
  readonly answer: HttpAnswer | undefined;

  constructor(
    readonly kind:
      | 'cancel'
      | 'timeout'
      | 'connection'
      /** A status from 400 up. */
      | 'badResponse'
      /** A good status, but what came can't be used. */
      | 'unreadable',
    message: string,
    { answer, cause }: { answer?: HttpAnswer | undefined; cause?: unknown } = {},
  ) {
    super(message, { cause });
    this.answer = answer;
  }
}

export const cancelled = (signal?: AbortSignal) =>
  new HttpFailure('cancel', 'The request was cancelled.', { cause: signal?.reason });

/** How messages name a request. Its query stays out of them: there is the user's id, which opens everything of theirs. */
export const nameOf = (method: string, url: string): string => `${method} ${url.replace(/[?#].*/s, '')}`;

const refused = (what: string, answer: HttpAnswer) =>
  new HttpFailure('badResponse', `${what} was answered with the status ${answer.status}.`, { answer });

type Bytes = Uint8Array<ArrayBuffer>;

/** In bytes. An answer without end would fill the device. */
const [longestFile, longestText] = [400 * 2 ** 20, 8 * 2 ** 20];

/** Passes a stream on and tells the size of every piece; breaks off what is too long. */
export function counting(onPiece: (size: number) => void, longest = longestFile): TransformStream<Bytes, Bytes> {
  let received = 0;
  return new TransformStream({
    transform(piece, stream) {
      received += piece.length;
      if (received > longest) throw new TypeError(`More than ${longest} bytes came.`);
      stream.enqueue(piece);
      onPiece(piece.length);
    },
  });
}

async function readWhole({ status, headers, body }: Response, waitOn: () => void): Promise<HttpAnswer> {
  waitOn();
  return { status, headers, body: await new Response(body?.pipeThrough(counting(waitOn, longestText))).text() };
}

/**
 * Sends a request once and lets `use` read the answer. Every failure on the way is an `HttpFailure`. What follows the
 * headers may take for ever, unless `use` calls `waitOn` before each piece: the next one must then come in time.
 */
export async function withAnswer<T>(
  { method, url, headers, body, answerWithin, mayBeKept = false, signal }: HttpRequest,
  use: (response: Response, waitOn: () => void) => Promise<T>,
): Promise<T> {
  if (signal?.aborted) throw cancelled(signal);
  const what = nameOf(method, url);
  const late = new AbortController();
  let answer: HttpAnswer | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const waitOn = () => {
    clearTimeout(timer);
    if (answerWithin !== undefined) timer = setTimeout(() => late.abort(), answerWithin);
  };
  waitOn();
  const isJson = body !== undefined && !(body instanceof FormData);
  try {
    const response = await fetch(url, {
      method,
      headers: { ...(isJson && { 'Content-Type': 'application/json' }), ...headers },
      body: isJson ? JSON.stringify(body) : (body ?? null),
      // What may be kept is decided by the app, not by the browser.
      cache: mayBeKept ? 'default' : 'no-store',
      signal: signal ? AbortSignal.any([signal, late.signal]) : late.signal,
    });
    clearTimeout(timer);
    if (response.status >= 400) throw refused(what, await readWhole(response, waitOn));
    answer = { status: response.status, headers: response.headers, body: '' };
    return await use(response, waitOn);
  } catch (error) {
    if (signal?.aborted) throw cancelled(signal);
    if (late.signal.aborted) throw new HttpFailure('timeout', `${what} had no answer within ${answerWithin} ms.`);
    // The browser's word for everything that goes wrong between it and the server.
    if (!(error instanceof TypeError)) throw error;
    throw new HttpFailure('connection', `${what} failed on its way.`, { answer, cause: error });
  } finally {
    clearTimeout(timer);
  }
}

export const sendHttp = (request: HttpRequest): Promise<HttpAnswer> => withAnswer(request, readWhole);
