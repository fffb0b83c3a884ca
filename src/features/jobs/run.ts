import type { DrawStatus } from '../../data/draw-status';
import { mapApiError } from '../../net/errors';
import { type JobContext, type Poll, type PollRules, pollJob } from './poll';

export type JobState<Answer, Result> =
  /** The backend has taken the job; some kinds are told more at once. */
  | { kind: 'accepted'; id: string; answer: Answer | undefined }
  | { kind: 'running'; answer: Answer }
  | { kind: 'done'; result: Result; answer: Answer }
  | { kind: 'failed'; error: unknown };

/** What the backend said when it took a job. */
export interface Accepted<Answer> {
  id: string;
  answer?: Answer;
}

export interface Job<Answer, Result> {
  /** Prepares the input and asks the backend for the job. One that has an id only goes on. */
  start: string | ((signal: AbortSignal) => Promise<Accepted<Answer>>);
  /** `hasFailed` tells that an earlier question got no good answer. */
  ask(id: string, signal: AbortSignal, hasFailed: boolean): Promise<Answer>;
  resultOf: Poll<Answer, Result>['resultOf'];
  rules: PollRules;
}

/**
 * Runs a job to its end and reports every state. It never fails; after the signal's abort it reports nothing more, so
 * that a cancelled or replaced job stays quiet.
 */
export async function runJob<Answer extends { status: DrawStatus }, Result>(
  { start, ask, resultOf, rules }: Job<Answer, Result>,
  report: (state: JobState<Answer, Result>) => void,
  context: JobContext,
): Promise<void> {
  const { signal } = context;
  const tell = (state: JobState<Answer, Result>) => signal.aborted || report(state);
  try {
    const { id, answer } = typeof start === 'string' ? { id: start } : await start(signal);
    if (typeof start !== 'string') tell({ kind: 'accepted', id, answer });
    const poll = {
      first: answer,
      ask: (hasFailed: boolean) => ask(id, signal, hasFailed),
      resultOf,
      onAnswer: (answer: Answer) => tell({ kind: 'running', answer }),
    };
    tell({ kind: 'done', ...(await pollJob(poll, rules, context)) });
  } catch (failure) {
    tell({ kind: 'failed', error: mapApiError(failure) });
  }
}
