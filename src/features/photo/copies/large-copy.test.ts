import { expect, test, vi } from 'vitest';
import { TestClock } from '../../../common/test-clock';
import type { HighResResponse } from '../../../net/api/answers';
import { HttpFailure } from '../../../platform/http';
import { trialResults } from '../panels/trial-results';
import type { ResultEntry } from '../result/entry';
import { type CopyServices, makeLargeCopy } from './large-copy';

type Step = HighResResponse['status'] | HttpFailure;
const lost = new HttpFailure('connection', 'gone');
const busy = { status: 429, statusText: '', headers: new Headers({ 'retry-after': '30' }), body: '{"code":40013}' };

/** A page with one finished picture, and what the backend answers about copies; the last answer stays. */
async function openPage(steps: Step[]) {
  const clock = new TestClock(0);
  const draws = { clock, upload: async () => 'key', reconnect: async () => false };
  const ask = async () => ({ ...succeeded('first', 'small.jpg'), drawNum: 1 }) as never;
  const { results } = trialResults({ id: 7, modelStyle: 2 }, 'me.jpg', { draws: { ...draws, ask }, request: ask });
  await clock.turn(5000);
  const services = {
    draws,
    request: vi.fn(async () => {
      const step = steps.length > 1 ? steps.shift() : steps[0];
      if (step instanceof HttpFailure) throw step;
      return { ...succeeded('copy', 'large.jpg'), status: step, ...(step !== 'SUCCEED' && { imageUrl: undefined }) };
    }) as CopyServices['request'],
    hear: vi.fn(),
    tellFailure: vi.fn(async () => false),
  };
  const [source] = results.entries.peek() as [ResultEntry];
  const seen = () => results.entries.peek().map(({ view }) => view.peek().kind);
  const heard = () => services.hear.mock.calls.map(([{ kind }]) => kind);
  return { clock, results, services, source, seen, heard };
}

const succeeded = (drawRequestId: string, imageUrl: string): HighResResponse =>
  ({
    drawRequestId,
    imageUrl,
    status: 'SUCCEED',
    progress: { process: 0, inLine: 0, secondsLeft: 0 },
  }) as HighResResponse;

test('a copy stands beside its original, under an id of its own; a lost answer is asked for again', async () => {
  const { clock, results, services, source, seen, heard } = await openPage(['WAITING', lost, 'RENDERING', 'SUCCEED']);
  makeLargeCopy(results, source, services);
  const [, copy] = results.entries.peek() as [ResultEntry, ResultEntry];
  expect([seen(), results.selected.peek()]).toEqual([['ready', 'drawing'], copy]);
  await clock.turn(900);
  expect(services.request).toHaveBeenCalledOnce();
  expect(copy.draw.peek().job.progress.peek().fraction).toBeLessThan(0.6);
  await clock.turn(10_000);
  expect([seen(), heard()]).toEqual([
    ['ready', 'ready'],
    ['drawn', 'shown'],
  ]);
  expect([copy.draw.peek().id, copy.place.peek(), copy.before]).toEqual(['copy', 0, 'small.jpg']);
  expect(services.request).toHaveBeenCalledWith('first', 0, 2, expect.any(AbortSignal));
});

test.each([
  ['FAILED' as const, 'DrawFailedError'],
  ['NSFW' as const, 'SensitiveContentException'],
  [new HttpFailure('badResponse', 'busy', { answer: busy }), 'QueueFullError'],
  [lost, 'ServerException'],
])('a copy that ends with %s leaves the page on its original, which can be tried again', async (step, error) => {
  const { clock, results, services, source, seen, heard } = await openPage([step]);
  services.tellFailure.mockResolvedValueOnce(true);
  makeLargeCopy(results, source, services);
  await clock.turn(20_000);
  expect(results.selected.peek() === source).toBe(true);
  expect([seen(), heard()]).toEqual([['ready'], ['failed', 'failed']]);
  expect(services.tellFailure).toHaveBeenCalledWith(
    expect.objectContaining({ constructor: expect.objectContaining({ name: error }) }),
  );
});

test('a new copy, and leaving the page, end the one that is being made without a word', async () => {
  const { clock, results, services, source, seen, heard } = await openPage(['WAITING']);
  makeLargeCopy(results, source, services);
  makeLargeCopy(results, source, services);
  await clock.turn(60_000);
  expect([seen(), heard()]).toEqual([['ready', 'drawing'], ['cancelled']]);
  results.dispose();
  await clock.turn(60_000);
  expect([heard(), services.tellFailure.mock.calls]).toEqual([['cancelled', 'cancelled'], []]);
});
