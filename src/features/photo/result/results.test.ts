import { expect, test, vi } from 'vitest';
import { TestClock } from '../../../common/test-clock';
import { makeDrawModel } from '../../../data/draw-model';
import { usualDrawValues } from '../../../data/photo-draw';
import type { DrawProcessResponse } from '../../../net/api/answers';
import { HttpFailure } from '../../../platform/http';
import type { ResultEntry } from './entry';
import { PhotoResults, type ResultServices } from './results';

const template = makeDrawModel({ id: 7, generateCount: 4 });
const values = { ...usualDrawValues, template, photo: '/me.jpg', size: { width: 3, height: 4 } };

/** Answers of the backend, draw by draw; the last one of each stays. */
function openPage(script: Record<string, ['RENDERING' | 'SUCCEED' | 'FAILED', pictures: number][]>) {
  const clock = new TestClock(0);
  const names = Object.keys(script);
  const answerOf = (id: string): DrawProcessResponse => {
    const [status, pictures] = (script[id]?.length === 1 ? script[id][0] : script[id]?.shift()) ?? ['RENDERING', 0];
    const progress = { process: 0, inLine: 0, secondsLeft: 9, minSecondsLeft: -1 };
    const imageUrls = Array.from({ length: pictures }, (_, place) => `${id}/${place}`);
    return {
      drawRequestId: id,
      status,
      progress,
      drawNum: 4,
      imageUrls,
      sensitiveFlagsV2: [0, 1],
    } as DrawProcessResponse;
  };
  const services = {
    draws: {
      clock,
      upload: vi.fn(async () => 'key'),
      ask: async (id: string) => answerOf(id),
      reconnect: async () => false,
    },
    request: vi.fn(async () => ({ ...answerOf(''), drawRequestId: names.shift() ?? 'none' })),
    fetch: vi.fn(async (url: string) => {
      if (url === 'lost/0') throw new HttpFailure('badResponse', 'gone');
      return { path: url, shown: url, tile: url, size: values.size };
    }),
    begin: vi.fn(),
    hear: vi.fn(),
    tellFailure: vi.fn(),
    refuse: vi.fn(),
    removeFile: vi.fn(),
  } satisfies ResultServices;
  return { clock, services, results: new PhotoResults(services) };
}

const seen = (results: PhotoResults) =>
  results.entries.peek().map(({ view }: ResultEntry) => {
    const now = view.peek();
    return now.kind === 'failed' ? now.why : now.kind === 'ready' && now.isCovered ? 'covered' : now.kind;
  });

test('pictures arrive one by one; what a late failure leaves open can be drawn again', async () => {
  const { clock, results, services } = openPage({
    a: [
      ['RENDERING', 1],
      ['RENDERING', 2],
      ['FAILED', 0],
    ],
    b: [['SUCCEED', 2]],
  });
  results.start(values, { taskType: 'main' });
  expect([seen(results), results.isFinished.peek()]).toEqual([['drawing', 'drawing', 'drawing', 'drawing'], false]);
  await clock.turn(2400);
  expect(seen(results)).toEqual(['ready', 'covered', 'arriving', 'arriving']);
  await clock.turn(20_000);
  expect(seen(results)).toEqual(['ready', 'covered', 'draw', 'draw']);
  expect([services.tellFailure.mock.calls.length, results.isFinished.peek()]).toEqual([1, true]);

  const open = results.entries.peek()[3] as ResultEntry;
  results.retry(open);
  expect(seen(results)).toEqual(['ready', 'covered', 'drawing', 'drawing']);
  await clock.turn(20_000);
  expect(seen(results)).toEqual(['ready', 'covered', 'ready', 'covered']);
  expect(services.draws.upload).toHaveBeenCalledOnce();
  const asked = expect.objectContaining({ count: 2, lastDrawId: 'a' });
  expect(services.request).toHaveBeenLastCalledWith(asked, { photo: 'key' }, expect.anything());
  expect(open.draw.peek().id).toBe('b');
});

test('three draws run side by side, a fourth is refused; leaving ends them all', async () => {
  const { clock, results, services } = openPage({ a: [['RENDERING', 0]], b: [['RENDERING', 0]], c: [['SUCCEED', 1]] });
  const start = () => results.start(values, { taskType: 'moreStyle' });
  expect([start(), start(), start(), start()]).toEqual([true, true, true, false]);
  expect(services.refuse).toHaveBeenCalledOnce();
  expect(results.selected.peek()).toBe(results.entries.peek()[2]);
  await clock.turn(10_000);
  expect([seen(results), start()]).toEqual([['drawing', 'drawing', 'ready'], true]);
  results.dispose();
  const heard = services.hear.mock.calls.length;
  await clock.turn(60_000);
  expect(services.removeFile).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ path: 'c/0' }));
  expect(services.hear.mock.calls.length).toBe(heard);
});

test('a picture that does not arrive can be fetched again', async () => {
  const { clock, results, services } = openPage({ lost: [['SUCCEED', 1]] });
  results.start(values, { taskType: 'moreStyle' });
  await clock.turn(10_000);
  expect(seen(results)).toEqual(['picture']);
  services.fetch.mockResolvedValue({ path: 'x', shown: 'x', tile: 'x', size: values.size });
  results.reload(results.entries.peek()[0] as ResultEntry);
  await clock.turn(0);
  expect(seen(results)).toEqual(['ready']);
});
