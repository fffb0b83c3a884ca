import { expect, test, vi } from 'vitest';
import { TestClock } from '../../common/test-clock';
import type { DrawProcessResponse } from '../../net/api/answers';
import { HttpFailure } from '../../platform/http';
import { DrawJob, type DrawNews, type DrawOrder, type DrawServices } from './draw-job';
import { pollRules } from './poll';

const answer = (status: DrawProcessResponse['status'], pictures = 0, more: Partial<DrawProcessResponse> = {}) => ({
  drawRequestId: 'draw-1',
  status,
  progress: { process: 0.4, inLine: 0, secondsLeft: 20, minSecondsLeft: -1 },
  drawNum: 4,
  imageUrl: undefined,
  imageUrls: Array.from({ length: pictures }, (_, place) => `/pictures/${place}.jpg`),
  sensitiveFlags: undefined,
  sensitiveFlagsV2: [0, 1],
  randomModelIds: undefined,
  message: undefined,
  ...more,
});
const offline = new HttpFailure('connection', 'offline');

/** Draws with a backend that gives these answers; the last one stays. */
function draw(answers: (DrawProcessResponse | Error)[], changes: Partial<DrawOrder> & Partial<DrawServices> = {}) {
  const clock = new TestClock(0);
  const news: string[] = [];
  const upload = vi.fn(async (path: string) => `key of ${path}`);
  const request = vi.fn(async () => answer('WAITING'));
  const services: DrawServices = {
    clock,
    upload,
    async ask() {
      const next = answers.length > 1 ? answers.shift() : answers[0];
      if (next instanceof Error) throw next;
      return next as DrawProcessResponse;
    },
    fetchAhead: vi.fn(async () => undefined),
    reconnect: async () => false,
    ...changes,
  };
  const order: DrawOrder = {
    inputs: { photo: { path: 'photo.jpg' }, mask: { key: 'known' } },
    request,
    rules: pollRules.photoDraw,
    ad: { scene: 'DRAW' },
    ...changes,
  };
  const hear = (each: DrawNews) => {
    const about = each.kind === 'pictures' ? each.pictures.length : each.kind === 'failed' ? each.error : '';
    news.push(`${clock.now()} ${each.kind} ${about}`.trim());
  };
  const job = new DrawJob(order, services, hear);
  return { clock, job, news, order, request, upload };
}

test('pictures are handed out when the ring is full, later ones at once', async () => {
  const { clock, job, news, request, upload } = draw([
    answer('RENDERING', 1),
    answer('RENDERING', 3),
    answer('SUCCEED', 4),
  ]);
  await clock.turn(1000);
  expect(job.state.peek()).toMatchObject({ kind: 'drawing', count: 4, pictures: [] });
  await clock.turn(9000);
  expect(upload).toHaveBeenCalledOnce();
  expect(request).toHaveBeenCalledWith({ photo: 'key of photo.jpg', mask: 'known' }, expect.anything());
  expect(news).toEqual(['0 uploaded', '0 accepted', '2375 pictures 3', '4000 pictures 4', '4000 done']);
  expect(job.state.peek()).toMatchObject({ kind: 'done', pictures: [{ flagV2: 0 }, { flagV2: 1 }, {}, {}] });
});

test('a picture may be marked as sensitive after it was shown', async () => {
  const unmarked = answer('RENDERING', 4, { sensitiveFlagsV2: undefined });
  const { clock, job } = draw([unmarked, unmarked, answer('SUCCEED', 4)]);
  await clock.turn(3000);
  expect(job.state.peek().pictures[1]?.flagV2).toBe(0);
  await clock.turn(3000);
  expect(job.state.peek().pictures[1]?.flagV2).toBe(1);
});

test('nothing is shown before what the user looks at has closed', async () => {
  let close = () => {};
  const after = new Promise<void>((resolve) => {
    close = resolve;
  });
  const { clock, news } = draw([answer('SUCCEED', 4)], { showAd: () => after });
  await clock.turn(20_000);
  expect(news).toEqual(['0 uploaded', '0 accepted']);
  close();
  await clock.turn(0);
  expect(news.slice(2)).toEqual(['20000 pictures 4', '20000 done']);
});

test('a failure that nobody could see is tried once more, with what was reached', async () => {
  const after = new Promise<void>((resolve) => setTimeout(resolve));
  const { clock, news, request, upload } = draw(
    [offline, offline, offline, offline, answer('FAILED'), answer('SUCCEED', 1)],
    { showAd: () => after },
  );
  await clock.turn(0);
  await after;
  await clock.turn(10_000);
  expect([upload.mock.calls.length, request.mock.calls.length]).toEqual([1, 1]);
  expect(news.slice(2)).toEqual(['2375 pictures 1', '2375 done']);
});

test.each<[string, (DrawProcessResponse | Error)[], string]>([
  ['FAILED', [answer('FAILED')], 'Drawing failed'],
  ['FAILED after its first pictures', [answer('RENDERING', 2), answer('FAILED')], 'Drawing failed'],
  ['a reason', [answer('FAILED', 0, { message: 'No face' }), answer('SUCCEED', 4)], 'No face'],
  ['success without pictures', [answer('SUCCEED')], 'Drawing failed'],
  ['sensitive', [answer('NSFW')], 'SensitiveContentException'],
])('a draw that ends with %s has failed', async (_, answers, error) => {
  const { clock, job, news } = draw(answers);
  await clock.turn(60_000);
  expect(news.at(-1)).toContain(error);
  expect(job.state.peek().kind).toBe('failed');
});

test('while the device is offline, no try is used up', async () => {
  let tries = 0;
  const { clock, news } = draw([...Array(9).fill(offline), answer('SUCCEED', 4)], {
    reconnect: async () => ++tries < 10,
  });
  for (let round = 0; round < 10; round++) await clock.turn(1000);
  expect(news.at(-1)).toContain('done');
});

test('a cancelled draw says nothing more', async () => {
  const { clock, job, news } = draw([answer('RENDERING', 2), answer('SUCCEED', 4)]);
  await clock.turn(1000);
  job.cancel();
  await clock.turn(60_000);
  await job.ended;
  expect(news).toEqual(['0 uploaded', '0 accepted']);
});

test('the ring creeps, and the time left never rises', async () => {
  const progress = (secondsLeft: number, process = 0.2) => ({ process, inLine: 2, secondsLeft, minSecondsLeft: -1 });
  const { clock, job } = draw([
    answer('WAITING', 0, { progress: progress(900) }),
    answer('RENDERING', 0, { progress: progress(40, 0.85) }),
    answer('RENDERING', 0, { progress: progress(90) }),
  ]);
  const seen: (number | string)[][] = [];
  const stop = job.progress.subscribe(() => undefined);
  for (const seconds of [1, 2, 2, 60]) {
    await clock.turn(seconds * 1000);
    const { fraction, secondsLeft } = job.progress.peek();
    seen.push([fraction.toFixed(3), secondsLeft]);
  }
  stop();
  expect(seen).toEqual([
    ['0.060', 600],
    ['0.090', 8],
    ['0.130', 8],
    ['0.980', 8],
  ]);
});
