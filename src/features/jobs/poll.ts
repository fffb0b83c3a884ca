import type { Clock } from '../../common/clock';
import type { DrawStatus } from '../../data/draw-status';
import { ServerException } from '../../net/errors';
import { HttpFailure } from '../../platform/http';
import { DrawFailedError, DrawRefusedError, isOffline, SensitiveContentException } from './errors';

/** How a kind of job is asked about. Times are in milliseconds. */
export interface PollRules {
  /** From an answer to the next question. */
  wait: number;
  /** How many failures the whole poll survives. Besides those on the way, that is a job that FAILED. */
  retries: number;
  retryWait: number;
  /** A busy backend is no failure; it is given ever more time. */
  isPatient?: boolean;
  /** NSFW counts like FAILED instead of ending the job. */
  retriesUnsafe?: boolean;
  /** One picture of many may be unsafe; the job goes on. */
  ignoresUnsafe?: boolean;
  /** What begins the job is a question already, so the next one waits its time. */
  beginsByAsking?: boolean;
  /** What a success without a result is. */
  emptySuccess: 'end' | 'failure' | 'unfinished';
  /** A job that FAILED has refused the photo. */
  refusesByFailing?: boolean;
  /** How reports name a job that FAILED. */
  failedText?: string;
  /** The same for one that has succeeded without a result; that then counts as FAILED, too. */
  emptyText?: string;
}

const tool: PollRules = {
  wait: 2000,
  retries: 3,
  retryWait: 3000,
  retriesUnsafe: true,
  emptySuccess: 'failure',
  emptyText: 'not found images',
};

export const pollRules = {
  photoDraw: {
    wait: 2000,
    retries: 3,
    retryWait: 0,
    isPatient: true,
    emptySuccess: 'end',
    emptyText: 'Drawing failed',
  },
  tool,
  chatEdit: { ...tool, refusesByFailing: true },
  video: { wait: 3000, retries: 3, retryWait: 1000, emptySuccess: 'failure', failedText: 'server draw failed' },
  portraits: {
    wait: 1500,
    retries: 0,
    retryWait: 0,
    ignoresUnsafe: true,
    emptySuccess: 'end',
    failedText: 'server status is failed',
    emptyText: 'not found images',
  },
  highResolution: { wait: 1000, retries: 0, retryWait: 0, beginsByAsking: true, emptySuccess: 'unfinished' },
} satisfies Record<string, PollRules>;

export interface Poll<Answer, Result> {
  /** What was said when the job began. Unless that was the end, a question follows at once. */
  first?: Answer | undefined;
  ask(hasFailed: boolean): Promise<Answer>;
  /** What the job was for, once an answer has it. */
  resultOf(answer: Answer): Result | undefined;
  /** Hears every good answer but the one that has the result. */
  onAnswer(answer: Answer): void;
}

/** What every answer about a job tells. */
interface Judged {
  status: DrawStatus;
  /** Why it has FAILED, when asking again won't change that. */
  message?: string | undefined;
}

/** What a job runs with. */
export interface JobContext {
  signal: AbortSignal;
  clock: Clock;
  /** Waits while the device has no network, and says whether it had to. Without it, that is a failure like any other. */
  reconnect?: (signal: AbortSignal) => Promise<boolean>;
}

/** An error that no further question can mend. */
class Final {
  constructor(readonly error: unknown) {}
}

const isBusy = (failure: unknown) => failure instanceof HttpFailure && failure.answer?.status === 429;

/** Asks about a job until it has a result. Fails with what ended it, or with the signal's reason. */
export async function pollJob<Answer extends Judged, Result>(
  { first, ask, resultOf, onAnswer }: Poll<Answer, Result>,
  rules: PollRules,
  { signal, clock, reconnect }: JobContext,
): Promise<{ result: Result; answer: Answer }> {
  let known = first && (rules.beginsByAsking || isEnd(first)) ? first : undefined;
  let busyWait = rules.wait;
  for (let failures = 0; ; ) {
    let pause: number;
    try {
      const answer = known ?? (await ask(failures > 0));
      known = undefined;
      signal.throwIfAborted();
      busyWait = rules.wait;
      const result = judge(answer, resultOf, rules);
      if (result !== undefined) return { result, answer };
      onAnswer(answer);
      pause = rules.wait;
    } catch (failure) {
      known = undefined;
      signal.throwIfAborted();
      if (failure instanceof Final) throw failure.error;
      if (isOffline(failure) && (await reconnect?.(signal))) continue;
      if (rules.isPatient && isBusy(failure)) {
        busyWait = Math.max(2 * busyWait, 5000);
        pause = busyWait;
      } else if (failures++ < rules.retries) pause = rules.retryWait;
      else throw failure;
    }
    await clock.sleep(pause, signal);
  }
}

const isEnd = ({ status }: { status: DrawStatus }) => ['SUCCEED', 'FAILED', 'NSFW'].includes(status);

/** Gives the result, nothing while there is none yet, or throws what is wrong. */
function judge<Answer extends Judged, Result>(
  answer: Answer,
  resultOf: (answer: Answer) => Result | undefined,
  { retriesUnsafe, ignoresUnsafe, refusesByFailing, emptySuccess, failedText = 'Drawing failed', emptyText }: PollRules,
): Result | undefined {
  const { status, message } = answer;
  if (status === 'FAILED' && message) throw new Final(new DrawRefusedError(message));
  if (status === 'FAILED')
    throw refusesByFailing ? new SensitiveContentException() : new DrawFailedError(failedText, 500);
  if (status === 'NSFW' && !ignoresUnsafe) {
    const refusal = new SensitiveContentException();
    throw retriesUnsafe ? refusal : new Final(refusal);
  }
  if (status !== 'SUCCEED') return undefined;
  const result = resultOf(answer);
  if (result === undefined && emptySuccess !== 'unfinished') {
    const nothing =
      emptyText === undefined
        ? new ServerException('The job has succeeded without a result.')
        : new DrawFailedError(emptyText, 500);
    throw emptySuccess === 'end' ? new Final(nothing) : nothing;
  }
  return result;
}
