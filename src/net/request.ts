import { systemClock } from '../common/clock';
import { type Reader, RecordError } from '../common/record';
import { HttpFailure, sendHttp } from '../platform/http';
import { apiUrl } from './addresses';
import { commonHeaders, currentDeviceId } from './common-headers';
import { type CacheRule, throughCache } from './response-cache';

export interface RequestOptions {
  /** A list repeats its name. */
  query?: Record<string, string | number | readonly (string | number)[]>;
  /** Without it nothing is stored. For GET only. */
  cache?: CacheRule;
  /** How often to try at most; 1 unless it is given. */
  attempts?: number;
  /** Milliseconds between two attempts. */
  wait?: number;
  /** The backend knows a second attempt of this POST for what it is. */
  isRepeatable?: boolean;
  signal?: AbortSignal | undefined;
  /** Milliseconds; a GET waits six times as long for its answer's headers. */
  connectTimeout?: number;
}

/** What reads an answer: its JSON or, as a function, its text. */
type AnswerReader<T> = Reader<T> | ((body: string) => T);

/** For answers that nobody reads. */
export const unread = (): void => undefined;

/** For answers that are a text, as it is or as JSON; nothing when there is none. */
export function plainText(body: string): string | undefined {
  // Some networks answer with a page of their own.
  if (/^\s*[<{[]/.test(body)) throw new RecordError('', 'a text expected');
  const isJson = /^\s*("|null\s*$)/.test(body);
  return (isJson ? JSON.parse(body) : body.trim()) || undefined;
}

export const apiGet = <T>(path: string, reader: AnswerReader<T>, options?: RequestOptions): Promise<T> =>
  request('GET', path, reader, undefined, options);

export const postJsonWithRetry = <T>(
  path: string,
  reader: AnswerReader<T>,
  body: unknown,
  options?: RequestOptions,
): Promise<T> => request('POST', path, reader, body, options);

export const apiDelete = (path: string, options?: RequestOptions): Promise<void> =>
  request('DELETE', path, unread, undefined, options);

/** The options of a list that is asked for once in a while and kept in between; the age in milliseconds. */
export const cachedDownloadRequest = (maxAge: number): RequestOptions => ({
  cache: { mode: 'cache', force: true, maxAge },
});

async function request<T>(
  method: 'GET' | 'POST' | 'DELETE',
  path: string,
  reader: AnswerReader<T>,
  body: unknown,
  {
    query = {},
    cache,
    attempts = 1,
    wait = 0,
    isRepeatable = false,
    signal,
    connectTimeout = 5000,
  }: RequestOptions = {},
): Promise<T> {
  const address = addressOf(path, query);
  // A job that is slow to start must not be asked for twice, so a POST has no limit.
  const answerWithin = method === 'POST' ? undefined : 6 * connectTimeout;

  const isOfText = typeof reader === 'function';
  const read = (content: unknown) => (isOfText ? reader(content as string) : reader.read(content));

  async function ask() {
    const answer = await sendHttp({ method, url: address, headers: commonHeaders(), body, answerWithin, signal });
    try {
      const content: unknown = isOfText ? answer.body : JSON.parse(answer.body);
      return { headers: answer.headers, content, value: read(content) };
    } catch (cause) {
      const message = `${method} ${path} gave no usable answer: ${(cause as Error).message}`;
      throw new HttpFailure('unreadable', message, { answer, cause });
    }
  }
  // The backend answers in the user's language.
  const kept = `${address}#${commonHeaders()['Accept-Language']}`;
  const attempt = cache ? () => throughCache(kept, cache, read, ask) : async () => (await ask()).value;
  const isFinal = (failure: unknown) => method === 'POST' && isAnswerLost(failure, isRepeatable);
  return retried(attempt, { attempts, wait, signal, isFinal });
}

function addressOf(path: string, query: NonNullable<RequestOptions['query']>): string {
  const params = new URLSearchParams();
  for (const [name, value] of Object.entries({ ...query, uid: currentDeviceId() })) {
    for (const item of [value].flat()) params.append(name, String(item));
  }
  return `${apiUrl}${path}?${params}`;
}

/** The backend has done its work, only its answer is lost: to ask again could start a second job. */
const isAnswerLost = (failure: unknown, isRepeatable: boolean) =>
  failure instanceof HttpFailure &&
  (failure.kind === 'unreadable' || (failure.kind === 'connection' && failure.answer !== undefined && !isRepeatable));

interface RetryRule {
  attempts: number;
  wait: number;
  signal?: AbortSignal | undefined;
  isFinal(failure: unknown): boolean;
}

export async function retried<T>(
  attempt: () => Promise<T>,
  { attempts, wait, signal, isFinal }: RetryRule,
): Promise<T> {
  for (let left = attempts; ; left--) {
    try {
      return await attempt();
    } catch (failure) {
      if (left <= 1 || signal?.aborted || isFinal(failure)) throw failure;
      // An abort only ends the wait; the next attempt then tells of it.
      await systemClock.sleep(wait, signal).catch(() => undefined);
    }
  }
}
