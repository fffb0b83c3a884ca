import { expect, test, vi } from 'vitest';
import { TestClock } from '../../common/test-clock';
import type { DrawProcessResponse } from '../../net/api/answers';
import { NotStoredError } from '../../net/errors';
import { HttpFailure } from '../../platform/http';
import { BatchStatus, newBatch, type PortraitBatch, portraitBatch } from './batch';
import { type BatchServices, PortraitBatches } from './batches';

const offline = () => new HttpFailure('connection', 'There is no network.');
const refused = (status: number, body = '') =>
  new HttpFailure('badResponse', 'Refused.', { answer: { status, headers: new Headers(), body } });
const unknown = () => refused(404, '{"code": 40006}');

/** How far a set is, and how many of its portraits are there. */
type Answer = [status: DrawProcessResponse['status'], portraits: number] | Error;

/** The backend, the network and the device's disk, which survive a restart of the app. */
class World {
  readonly clock = new TestClock();
  readonly rows = new Map<number, string>();
  readonly news: string[] = [];
  /** What the next questions are answered; the last answer stays. */
  answers: Answer[] = [['SUCCEED', 2]];
  firstAnswer: Answer = ['WAITING', 0];
  downloadFailures: Error[] = [];
  readonly downloads: string[] = [];
  orders = 0;
  writes = 0;
  /** How many writes the disk has room for. */
  room = Number.POSITIVE_INFINITY;
  reconnect = () => {};
  #end = () => {};

  /** Starts the app; one that ran before is dead from then on. */
  start(): PortraitBatches {
    this.#end();
    let isDead = false;
    this.#end = () => {
      isDead = true;
    };
    /** Nothing comes back into a dead app. */
    const alive = async <T>(act: () => T): Promise<T> => {
      if (isDead) return new Promise(() => {});
      await this.clock.sleep(20);
      return isDead ? new Promise(() => {}) : act();
    };
    const services: BatchServices = {
      clock: this.clock,
      onReconnect: (callback) => {
        this.reconnect = callback;
        return () => undefined;
      },
      load: () => alive(() => [...this.rows.values()].reverse().map((row) => portraitBatch.read(JSON.parse(row)))),
      save: (batch) => alive(() => this.#save(batch)),
      remove: ({ id }) => alive(() => void this.rows.delete(id)),
      markRead: () => alive(() => undefined),
      order: () =>
        alive(() => {
          this.orders++;
          return this.#tell(this.firstAnswer);
        }),
      ask: () => alive(() => this.#tell(this.answers.length > 1 ? this.answers.shift() : this.answers[0])),
      download: (url, name) =>
        alive(() => {
          this.downloads.push(name);
          const failure = this.downloadFailures.shift();
          if (failure) throw failure;
          return new URL(url).pathname;
        }),
      announce: (news) => void (isDead || this.news.push(news)),
    };
    return new PortraitBatches(services);
  }

  #save(batch: PortraitBatch): number {
    if (this.writes >= this.room) throw new DOMException('', 'QuotaExceededError');
    this.writes++;
    const id = batch.id || this.rows.size + 1;
    this.rows.set(id, JSON.stringify(portraitBatch.write({ ...batch, id })));
    return id;
  }

  #tell(answer: Answer | undefined): DrawProcessResponse {
    if (!answer || answer instanceof Error) throw answer;
    const [status, portraits] = answer;
    return {
      drawRequestId: `set${this.orders}`,
      status,
      progress: { process: portraits / 2, inLine: 0, secondsLeft: 30, minSecondsLeft: -1 },
      imageUrls: portraits
        ? Array.from({ length: portraits }, (_, place) => `https://backend/portraits/set${this.orders}-${place}.jpg`)
        : undefined,
    } as DrawProcessResponse;
  }
}

const order = {
  groupId: 'snow',
  groupName: 'In the Snow',
  profileCoverUrl: '',
  profileIds: ['me'],
  modelIds: [1, 2],
  createdAt: 1,
};

/** Begins a set and gives it as the works page has it. */
async function begin(world: World, batches = world.start(), ms = 500) {
  const started = batches.start(order, new AbortController().signal);
  started.catch(() => undefined);
  await world.clock.turn(ms);
  return { started, batches, work: batches.list.value[0] };
}

const statusOf = (batches: PortraitBatches) => batches.list.value[0]?.batch.value.taskState.status;

test('portraits are fetched one by one while the others are drawn, and told of once all are stored', async () => {
  const world = new World();
  world.answers = [
    ['RENDERING', 0],
    ['RENDERING', 0],
    ['RENDERING', 1],
    ['SUCCEED', 2],
  ];
  const { work, started } = await begin(world);
  await started;
  await world.clock.turn(3500);
  expect(world.downloads).toEqual(['set1-0']);
  expect(work?.progress.value).toEqual({ fraction: 0.5, inLine: 0, secondsLeft: 30 });
  await world.clock.turn(10_000);
  expect(work?.batch.value).toMatchObject({
    photoPaths: ['/portraits/set1-0.jpg', '/portraits/set1-1.jpg'],
    taskState: { status: BatchStatus.done, stage: 'step3' },
  });
  expect(world.downloads).toEqual(['set1-0', 'set1-1']);
  expect(world.news).toEqual(['started', 'finished']);
  // Its place, taken, in work, the first portrait, the last one, all on the device.
  expect(world.writes).toBe(6);
});

test.each<[string, Answer[], Error[], number, number]>([
  [
    'one picture was unsafe',
    [
      ['NSFW', 1],
      ['SUCCEED', 2],
    ],
    [],
    BatchStatus.done,
    1,
  ],
  ['the backend is away', [refused(502), refused(503), refused(429), ['SUCCEED', 2]], [], BatchStatus.done, 1],
  ['no portrait arrives at first', [['SUCCEED', 2]], [offline(), offline(), offline()], BatchStatus.done, 1],
  [
    'it fails',
    [
      ['FAILED', 0],
      ['SUCCEED', 2],
    ],
    [],
    BatchStatus.failed,
    2,
  ],
  [
    'it fails halfway',
    [
      ['RENDERING', 1],
      ['FAILED', 0],
      ['SUCCEED', 2],
    ],
    [],
    BatchStatus.failed,
    2,
  ],
  ['the backend has forgotten it', [unknown(), ['SUCCEED', 2]], [], BatchStatus.failed, 2],
  [
    'a portrait came late, and the backend has forgotten it',
    [['SUCCEED', 2], unknown()],
    [refused(404)],
    BatchStatus.failed,
    1,
  ],
  [
    'the backend has forgotten it with its portraits',
    [['SUCCEED', 2], unknown(), ['SUCCEED', 2]],
    Array(4).fill(refused(404)),
    BatchStatus.failed,
    2,
  ],
  [
    'it ends without portraits',
    [
      ['SUCCEED', 0],
      ['SUCCEED', 2],
    ],
    [],
    BatchStatus.failed,
    2,
  ],
  ['a portrait is gone', [['SUCCEED', 2]], [refused(404)], BatchStatus.failed, 1],
])('when %s, the set goes on or can be had again', async (_, answers, downloadFailures, status, orders) => {
  const world = new World();
  Object.assign(world, { answers, downloadFailures });
  const { batches, work } = await begin(world);
  await world.clock.turn(60_000);
  expect(statusOf(batches)).toBe(status);

  if (work) void batches.retry(work);
  await world.clock.turn(60_000);
  expect(statusOf(batches)).toBe(BatchStatus.done);
  expect(world.orders).toBe(orders);
  expect(work?.batch.value.photoPaths).toEqual([0, 1].map((place) => `/portraits/set${orders}-${place}.jpg`));
});

test('ten minutes without a network end nothing, and the next connection is used at once', async () => {
  const world = new World();
  world.answers = [offline()];
  const { batches } = await begin(world);
  await world.clock.turn(600_000);
  world.answers = [['SUCCEED', 2]];
  world.reconnect();
  await world.clock.turn(500);
  expect(statusOf(batches)).toBe(BatchStatus.done);
});

test.each([
  ['waits', 0, [['WAITING', 0]]],
  ['is drawn', 4000, [['RENDERING', 1]]],
  ['is fetched', 4000, [['SUCCEED', 2]]],
] satisfies [string, number, Answer[]][])(
  'a restart while the set %s draws it no second time',
  async (_, ms, answers) => {
    const world = new World();
    world.answers = answers;
    world.downloadFailures = Array.from({ length: 9 }, offline);
    await begin(world);
    await world.clock.turn(ms);
    world.answers = [['SUCCEED', 2]];
    const batches = world.start();
    void batches.restore();
    await world.clock.turn(200_000);
    expect(statusOf(batches)).toBe(BatchStatus.done);
    expect(world.orders).toBe(1);
  },
);

test.each<[string, Answer, number]>([
  ['refuses it', refused(400), 0],
  ['fails at once', ['FAILED', 0], 1],
])('a set that the backend %s is not begun', async (_, firstAnswer, listed) => {
  const world = new World();
  world.firstAnswer = firstAnswer;
  const { started, batches } = await begin(world);
  await expect(started).rejects.toThrow();
  expect(batches.list.value).toHaveLength(listed);
  expect(statusOf(batches)).toBe(listed ? BatchStatus.failed : undefined);
  expect(world.news).toEqual([]);
});

test.each([
  [0, 0],
  [1, 1],
])('a set for which there is no room after %i writes is not begun', async (room, orders) => {
  const world = new World();
  world.room = room;
  const { started, batches } = await begin(world);
  await expect(started).rejects.toThrow(NotStoredError);
  expect(world).toMatchObject({ orders, news: [], rows: new Map() });
  expect(batches.list.value).toEqual([]);
});

test('a set that the backend had not taken when the app was closed leaves nothing behind', async () => {
  const world = new World();
  await begin(world, undefined, 50);
  expect(world).toMatchObject({ orders: 0, writes: 1 });
  const batches = world.start();
  void batches.restore();
  await world.clock.turn(500);
  expect(batches.list.value).toEqual([]);
  expect(world.rows.size).toBe(0);
});

test('after a restart, portraits that can not be shown are fetched once more', async () => {
  const world = new World();
  await begin(world);
  await world.clock.turn(10_000);
  const batches = world.start();
  void batches.restore();
  await world.clock.turn(100);
  world.downloads.length = 0;
  const [work] = batches.list.value;
  void batches.mend(work as NonNullable<typeof work>);
  await world.clock.turn(100);
  expect(world.downloads).toEqual(['set1-0', 'set1-1']);
});

test('a start that the user cancels leaves nothing behind', async () => {
  const world = new World();
  const batches = world.start();
  const cancel = new AbortController();
  const started = batches.start(order, cancel.signal);
  cancel.abort();
  const outcome = vi.fn();
  started.catch(outcome);
  await world.clock.turn(1000);
  expect(outcome).toHaveBeenCalled();
  expect(batches.list.value).toEqual([]);
  expect(world.rows.size).toBe(0);
});

test.each([
  [0, false],
  [1, true],
  [null, true],
  [true, true],
  ['no', false],
])('a row whose "is_unread" holds %j is unread: %j', (is_unread, isUnread) => {
  const row = portraitBatch.write(newBatch(order)) as object;
  expect(portraitBatch.read({ ...row, is_unread }).isUnread).toBe(isUnread);
});
