import { expect, test } from 'vitest';
import { TestClock } from '../../common/test-clock';
import type { DrawStatus } from '../../data/draw-status';
import { HttpFailure } from '../../platform/http';
import { mapJobError } from './errors';
import { pollJob, pollRules } from './poll';

const failure = (status: number, code?: number, retryAfter = '') =>
  new HttpFailure('badResponse', `status ${status}`, {
    answer: { status, headers: new Headers({ 'retry-after': retryAfter }), body: JSON.stringify({ code }) },
  });
const busy = failure(429);
const offline = new HttpFailure('connection', 'offline');
const empty = 'empty success';

/** A reason that no further question changes. */
const refused = 'refused';

type Step = DrawStatus | typeof empty | typeof refused | Error;

/** The seconds at which a job is asked about, and what it ends with. */
async function ask(kind: keyof typeof pollRules, steps: Step[]): Promise<{ at: number[]; end: string }> {
  const clock = new TestClock(0);
  const at: number[] = [];
  let end = 'none yet';
  const poll = pollJob(
    {
      async ask() {
        at.push(clock.now() / 1000);
        const step = steps.length > 1 ? steps.shift() : steps[0];
        if (step instanceof Error) throw step;
        if (step === refused) return { status: 'FAILED' as const, message: 'No face' };
        return step === empty ? { status: 'SUCCEED' as const } : { status: step as DrawStatus, result: 'a result' };
      },
      resultOf: (answer: { status: DrawStatus; result?: string; message?: string }) => answer.result,
      onAnswer: () => undefined,
    },
    pollRules[kind],
    { signal: new AbortController().signal, clock },
  );
  poll.then(
    ({ result }) => {
      end = result;
    },
    (error: Error) => {
      end = `${error.name} ${error.message}`.trim();
    },
  );
  await clock.turn(60_000);
  return { at: at.slice(0, 5), end };
}

test.each<[keyof typeof pollRules, Step[], number[], string]>([
  ['video', ['WAITING', 'RENDERING', 'SUCCEED'], [0, 3, 6], 'a result'],
  ['video', ['FAILED'], [0, 1, 2, 3], 'ServerException server draw failed'],
  ['tool', ['WAITING', refused, 'SUCCEED'], [0, 2], 'ServerException No face'],
  ['video', [busy, 'NSFW'], [0, 1], 'SensitiveContentException'],
  ['video', [empty, 'SUCCEED'], [0, 1], 'a result'],
  ['photoDraw', [busy, busy, busy, 'WAITING', 'SUCCEED'], [0, 5, 15, 35, 37], 'a result'],
  ['photoDraw', [offline], [0, 0, 0, 0], 'HttpFailure offline'],
  ['photoDraw', [empty], [0], 'ServerException Drawing failed'],
  ['video', [empty], [0, 1, 2, 3], 'ServerException The job has succeeded without a result.'],
  ['tool', ['NSFW'], [0, 3, 6, 9], 'SensitiveContentException'],
  ['chatEdit', ['FAILED'], [0, 3, 6, 9], 'SensitiveContentException'],
  ['portraits', ['WAITING', offline], [0, 1.5], 'HttpFailure offline'],
  ['highResolution', [empty, 'SUCCEED'], [0, 1], 'a result'],
])('%s: %j', async (kind, steps, at, end) => {
  expect(await ask(kind, steps)).toEqual({ at, end });
});

test.each<[unknown, string]>([
  [failure(429, 40013, '30'), 'QueueFullError'],
  [failure(429, 40020), 'ServerException'],
  [failure(400, 40017), 'DrawRejectedError'],
  [failure(404, 40006), 'DrawFailedError'],
  [failure(404), 'ServerException'],
  [failure(500), 'DrawFailedError'],
  [offline, 'ServerException'],
  [new HttpFailure('cancel', ''), 'CancelledException'],
  [new TypeError('a fault of ours'), 'TypeError'],
])('%s is a %s', (cause, name) => {
  const error = mapJobError(cause) as Error & { retryAfterSeconds?: number };
  expect(error.constructor.name).toBe(name);
  if (name === 'QueueFullError') expect(error.retryAfterSeconds).toBe(30);
});
