import type { DrawStatus } from '../../data/draw-status';
import { mapApiError } from '../../net/errors';
import { type JobContext, type Poll, type PollRules, pollJob } from './poll';

export type JobState<Answer, Result> =
  /** The backend has taken the job. */
  | { kind: 'accepted'; id: string }
  | { kind: 'running'; answer: Answer }
  | { kind: 'done'; result: Result }
  | { kind: 'failed'; error: unknown };

export interface Job<Answer, Result> {
  /** Prepares the input and asks the backend for the job; gives its id. A job that has an id only goes on. */
  start: string | ((signal: AbortSignal) => Promise<string>);
  ask(id: string, signal: AbortSignal): Promise<Answer>;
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
    const id = typeof start === 'string' ? start : await start(signal);
    if (typeof start !== 'string') tell({ kind: 'accepted', id });
    const poll = {
      ask: () => ask(id, signal),
      resultOf,
      onAnswer: (answer: Answer) => tell({ kind: 'running', answer }),
    };
    tell({ kind: 'done', result: await pollJob(poll, rules, context) });
  } catch (failure) {
    tell({ kind: 'failed', error: mapApiError(failure) });
  }
}
