/*
 * Runs `VideoWorks` against an imitated backend and disk whose time moves only when a test turns
 * the clock. A World outlives the app: calling `start` again kills the running app and builds a
 * new one on the same stored gallery, files and renders. Tests queue answers and failures
 * beforehand, start clips, turn the clock far enough for them to finish, and then compare the
 * list, the stored gallery and the news.
 */
import { expect, test, vi } from 'vitest';
import { TestClock } from '../../common/test-clock';
import type { DrawStatus } from '../../data/draw-status';
import { type GalleryItem, newGalleryItem, type RenderOrder } from '../../data/gallery-item';
import type { Gallery } from '../../data/gallery-store';
import type { VideoRenderStatus } from '../../net/api/answers';
import { HttpFailure } from '../../platform/http';
import { markNewsRead } from './push-taps';
import { type VideoServices, VideoWorks } from './works';

/**
 * No answer came at all, unlike the refusals below, which carry a status and a body.
 */
const offline = () => new HttpFailure('connection', 'There is no network.');
const refused = (status: number, body: string) =>
  new HttpFailure('badResponse', 'Refused.', { answer: { status, headers: new Headers(), body } });
/**
 * What a download meets when its address has run out.
 */
const expired = () => refused(400, '<Code>ExpiredToken</Code>');
/**
 * Ends a work as failed, whereas a 500 or 502 is outlasted.
 */
const forgotten = () => refused(404, '{"code": 40006, "message": "There is no such render."}');

/** What the backend says about a render, answer after answer; the last one stays. A failure is thrown. */
type Answer = DrawStatus | Error | Partial<VideoRenderStatus>;

/** The backend and the device's disk, which survive a restart of the app. */
class World {
  readonly clock = new TestClock();
  gallery: Gallery = { items: new Map(), orders: [] };
  readonly files = new Set<string>();
  /** By order id. */
  readonly renders = new Map<string, string>();
  /**
   * By render id. A render without an entry succeeds at the first question.
   */
  readonly answers = new Map<string, Answer[]>();
  readonly news: string[] = [];
  /**
   * Each order takes one failure from the front; with none left, orders succeed. Downloads use
   * their queue in the same way.
   */
  orderFailures: Error[] = [];
  downloadFailures: Error[] = [];
  asked = 0;
  downloads: string[] = [];
  #end = () => {};

  /** Starts the app; one that ran before is dead from then on. */
  start(changes: Partial<VideoServices> = {}): VideoWorks {
    // Comes first, so that two living apps don't share the disk.
    this.#end();
    let isDead = false;
    this.#end = () => {
      isDead = true;
    };
    /** Nothing comes back into a dead app. */
    const alive = async <T>(act: () => T | Promise<T>): Promise<T> => {
      // A promise that stays open is how code in a dead app stops: whatever awaits it doesn't go
      // on.
      if (isDead) return new Promise(() => {});
      const result = await act();
      // The act itself has taken place by now, so the backend may hold an order whose answer the
      // app did not get to see.
      return isDead ? new Promise(() => {}) : result;
    };
    return new VideoWorks({
      clock: this.clock,
      onReconnect: () => () => undefined,
      store: {
        load: () => alive(() => this.gallery),
        save: (current) =>
          alive(async () => {
            // The snapshot is taken before the 50 ms of writing; later changes need another save.
            const gallery = current();
            await this.clock.sleep(50);
            // An app killed during the write leaves the earlier gallery whole.
            if (!isDead) this.gallery = gallery;
          }),
      },
      order: ({ orderId }) =>
        alive(async () => {
          await this.clock.sleep(20);
          const failure = this.orderFailures.shift();
          if (failure) throw failure;
          // The same order id gets the same render again. A repeated order is harmless for that
          // reason, and `renders.size` shows whether a second render was made.
          const id = this.renders.get(orderId) ?? `render-${this.renders.size + 1}`;
          this.renders.set(orderId, id);
          return id;
        }),
      ask: (id) =>
        alive(() => {
          this.asked++;
          const answers = this.answers.get(id) ?? [];
          // Answers are used up until one is left, and that one is repeated. An empty list means
          // 'SUCCEED'.
          const answer = (answers.length > 1 ? answers.shift() : answers[0]) ?? 'SUCCEED';
          if (answer instanceof Error) throw answer;
          const told = typeof answer === 'string' ? { status: answer } : answer;
          // `told` is spread last, so an explicit `videoUrl: undefined` removes the address made
          // here. The count of questions in the address makes each answer's address a new one.
          return {
            renderRequestId: id,
            status: 'SUCCEED',
            progress: { process: 0, inLine: 0, secondsLeft: 20, minSecondsLeft: -1 },
            videoUrl: (told.status ?? 'SUCCEED') === 'SUCCEED' ? `https://clips/${id}.mp4?${this.asked}` : undefined,
            message: undefined,
            ...told,
          };
        }),
      download: (url, signal) =>
        alive(async () => {
          // Noted before the wait, so downloads that fail or are cut off count too.
          this.downloads.push(url);
          await this.clock.sleep(2000, signal);
          const failure = this.downloadFailures.shift();
          if (failure) throw failure;
          const path = `/data/.gallery/${url.replace(/.*\/|\?.*/g, '')}`;
          this.files.add(path);
          return path;
        }),
      examine: async () => ({ originDuration: 4000, containsAudio: true }),
      isFile: async (path) => this.files.has(path),
      removeFile: async (path) => void this.files.delete(path),
      // A work that the backend hasn't taken has no id and is told of by its name, as in 'failed
      // clip'.
      announce: (news, { item }) => {
        if (!isDead) this.news.push(`${news.kind} ${item.peek().id ?? item.peek().modelName}`);
      },
      ...changes,
    });
  }

  /**
   * The order id follows from the name, so clips that need renders of their own must have
   * different names.
   */
  order(name = 'clip', given: Partial<GalleryItem> = {}): RenderOrder {
    return {
      orderId: `order of ${name}`,
      length: 4,
      isHd: false,
      musicUrl: undefined,
      item: newGalleryItem({ modelName: name, drawType: 'text2-video', ...given }),
    };
  }
}

/** What the user sees of each work, newest first. */
const seen = (works: VideoWorks) =>
  works.list.value.map(({ item, status, clip }) => `${item.value.modelName} ${status.value} ${clip.value.kind}`);

async function startClip(world: World, works: VideoWorks, answers: Answer[] = [], name = 'clip'): Promise<void> {
  // Foretells the id that the next new order will get, so the answers must be in place before the
  // order is placed.
  world.answers.set(`render-${world.renders.size + 1}`, answers);
  const started = works.start(world.order(name));
  // The start can't be awaited before this: storing takes 50 ms and ordering 20 ms, and both pass
  // only as the clock is turned.
  await world.clock.turn(1000);
  expect(await started).toBe(true);
}

test('a clip is ordered, followed, fetched and stored, and told of once', async () => {
  const world = new World();
  const works = world.start();
  await startClip(world, works, ['WAITING', 'RENDERING', 'SUCCEED']);
  await world.clock.turn(10_000);
  const [work] = works.list.value;
  const path = '/data/.gallery/render-1.mp4';
  expect(work?.item.value).toMatchObject({ id: 'render-1', statusCode: 2, targetPath: path, originDuration: 4000 });
  expect(work?.clip.value).toEqual({ kind: 'ready', path });
  // The entry under orders has to be gone once the work is stored under its render id.
  expect(world.gallery).toEqual({ items: new Map([['render-1', work?.item.value]]), orders: [] });
  expect(world.news).toEqual(['accepted render-1', 'succeeded render-1']);
});

/**
 * A success without an address gives nothing to download, so it counts as a failed answer.
 */
const noAddress = { status: 'SUCCEED', videoUrl: undefined } as const;

// Each row gives the answers and the status they must end in. An unreachable backend may fail five
// times in a row and the clip still succeeds, while repeated answers of 'FAILED' or without an
// address end the work.
test.each<[string, Answer[], string]>([
  ['FAILED four times', ['FAILED'], 'failed'],
  ['FAILED once', ['FAILED', 'RENDERING', 'SUCCEED'], 'succeeded'],
  ['refused as unsafe', ['NSFW', 'SUCCEED'], 'failed'],
  ['a success that never gets an address', [noAddress], 'errored'],
  ['a success that gets its address later', [noAddress, 'SUCCEED'], 'succeeded'],
  [
    'a backend that is away',
    [offline(), refused(502, ''), refused(500, ''), offline(), offline(), 'SUCCEED'],
    'succeeded',
  ],
  ['forgotten by the backend', [forgotten()], 'failed'],
  ['three failures and good answers', [noAddress, noAddress, 'WAITING', noAddress, 'SUCCEED'], 'succeeded'],
  ['four failures between good answers', [noAddress, noAddress, 'WAITING', noAddress, 'WAITING', noAddress], 'errored'],
])('%s', async (_, answers, status) => {
  const world = new World();
  const works = world.start();
  await startClip(world, works, answers);
  await world.clock.turn(60_000);
  expect(works.list.value.map((work) => work.status.value)).toEqual([status]);
  // Failed and errored works are both announced as 'failed'.
  expect(world.news).toEqual(['accepted render-1', `${status === 'succeeded' ? status : 'failed'} render-1`]);

  // The clock isn't turned after the restart, so the status must come from what was stored.
  const restarted = world.start();
  await restarted.restore();
  expect(restarted.list.value.map((work) => work.status.value)).toEqual([status]);
});

test('an errored work goes on where it was, at the same render', async () => {
  const world = new World();
  const works = world.start();
  // One good answer and four without an address bring the work to 'errored'; 'SUCCEED' is kept for
  // the retry.
  await startClip(world, works, ['RENDERING', noAddress, noAddress, noAddress, noAddress, 'SUCCEED']);
  await world.clock.turn(20_000);
  const [work] = works.list.value;
  if (!work) throw new Error('The work is gone.');
  const { fraction } = work.progress.value;
  // Marks the failure as read first, so that the check further down can show the mark being taken
  // back.
  works.markFailuresRead();
  works.retry(work);
  // The second call must not start another round of questions beside the first.
  works.retry(work);
  expect(work.progress.value.fraction).toBe(fraction);
  await world.clock.turn(10_000);
  expect(seen(works)).toEqual(['clip succeeded ready']);
  // Whoever knew of the failure doesn't know of the clip yet.
  expect(work.item.value.isRead).toBe(false);
  expect(world.renders.size).toBe(1);
  // Five answers up to the error and one after the retry.
  expect(world.asked).toBe(6);
});

test('an order that the backend does not take leaves no work, but the picture', async () => {
  const world = new World();
  const works = world.start();
  world.files.add('/data/.images/a.jpg');
  world.orderFailures = [offline()];
  const started = works.start(world.order('clip', { originPath: '/data/.images/a.jpg' }));
  await world.clock.turn(1000);
  expect(await started).toBe(false);
  expect(seen(works)).toEqual([]);
  expect(world.gallery).toEqual({ items: new Map(), orders: [] });
  expect(world.news).toEqual(['failed clip']);
  // The input picture is still there, although the work that named it is gone.
  expect(world.files.size).toBe(1);
});

test('nothing is ordered that can not be stored', async () => {
  const world = new World();
  // Takes the place of the World's own order, so that any call to the backend would be counted.
  const order = vi.fn();
  const works = world.start({
    order,
    store: { load: async () => world.gallery, save: () => Promise.reject(new Error('The disk is full.')) },
  });
  const isStarted = works.start(world.order());
  await world.clock.turn(1000);
  expect(await isStarted).toBe(false);
  expect([order.mock.calls.length, works.list.peek().length, world.news]).toEqual([0, 0, ['failed clip']]);
});

test('a restart at any moment costs no work, makes no second render and tells of none twice', async () => {
  // Steps of 10 ms up to 500 ms, where storing and ordering happen, then steps of 50 ms: index 51
  // gives 550, and the last one, 299, gives 12950.
  const moments = Array.from({ length: 300 }, (_, index) => 10 * index + Math.max(0, index - 50) * 40);
  for (const moment of moments) {
    const world = new World();
    world.answers.set('render-1', ['WAITING', 'RENDERING', 'RENDERING', 'SUCCEED']);
    // Not awaited: this app is killed by the next `start` and its promise may stay open.
    void world.start().start(world.order());
    await world.clock.turn(moment);
    const works = world.start();
    await works.restore();
    await world.clock.turn(20_000);
    // Nothing is known of an order whose first write was cut off, to the backend neither.
    const isKnown = moment >= 50;
    expect(seen(works), `restarted after ${moment} ms`).toEqual(isKnown ? ['clip succeeded ready'] : []);
    expect(world.renders.size).toBe(isKnown ? 1 : 0);
    expect(world.news.filter((news) => news.startsWith('succeeded')).length).toBeLessThanOrEqual(1);
  }
});

test('an order that was cut off and finds no network later is kept', async () => {
  const world = new World();
  void world.start().start(world.order());
  // After the 50 ms of storing but within the 20 ms of ordering: the order is on disk and has no
  // render yet.
  await world.clock.turn(60);
  const works = world.start();
  // The killed app's order is still under way in the World and takes the first failure when it
  // wakes; the second is for the restarted app.
  world.orderFailures = [offline(), offline()];
  await works.restore();
  await world.clock.turn(5000);
  expect(seen(works)).toEqual(['clip errored none']);
  const [work] = works.list.value;
  // No failures are left by now, so the same order goes through.
  if (work) works.retry(work);
  await world.clock.turn(10_000);
  expect(seen(works)).toEqual(['clip succeeded ready']);
});

test('an address that has run out is replaced once', async () => {
  const world = new World();
  const works = world.start();
  // One expired address: the work asks for a new one and the second download succeeds.
  world.downloadFailures = [expired()];
  await startClip(world, works);
  await world.clock.turn(10_000);
  expect(seen(works)).toEqual(['clip succeeded ready']);

  // The replacement has expired as well. The clip fails, but the status stays 'succeeded' because
  // the render itself is done.
  world.downloadFailures = [expired(), expired()];
  await startClip(world, works, [], 'second');
  await world.clock.turn(10_000);
  expect(seen(works)[0]).toBe('second succeeded failed');
  const [second] = works.list.value;
  // Loading by hand starts afresh, with no failures left in the queue.
  if (second) void works.loadClip(second);
  await world.clock.turn(10_000);
  expect(seen(works)[0]).toBe('second succeeded ready');
});

test('of ten renders at once, three fail in different ways and seven arrive', async () => {
  const world = new World();
  const works = world.start();
  // By index of the clip; the others wait, render and succeed.
  const endings: Record<number, Answer[]> = { 2: ['FAILED'], 5: ['NSFW'], 8: [noAddress] };
  for (let index = 0; index < 10; index++) {
    await startClip(world, works, endings[index] ?? ['WAITING', 'RENDERING', 'SUCCEED'], `clip${index}`);
  }
  await world.clock.turn(60_000);
  const expected = { 2: 'failed none', 5: 'failed none', 8: 'errored none' } as Record<number, string>;
  // The list is newest first, so it is turned round to match the order of starting. `seen` builds
  // a new array, so the works' own list isn't disturbed.
  expect(seen(works).reverse()).toEqual(
    Array.from({ length: 10 }, (_, index) => `clip${index} ${expected[index] ?? 'succeeded ready'}`),
  );
  // The stored gallery must keep the order of the list too.
  expect([...world.gallery.items.keys()]).toEqual(works.list.value.map(({ item }) => item.value.id));
});

test('a work that is deleted while its clip arrives stays deleted, with its files', async () => {
  const world = new World();
  const works = world.start();
  await startClip(world, works);
  // Long enough for the render to succeed, too short for the 2000 ms download.
  await world.clock.turn(1000);
  expect(seen(works)).toEqual(['clip succeeded loading']);
  const [work] = works.list.value;
  if (work) void works.delete(work);
  // Gives the download time to end, so a file or a work that came back late would show.
  await world.clock.turn(10_000);
  expect(seen(works)).toEqual([]);
  expect(world.gallery.items.size).toBe(0);
  expect(world.files.size).toBe(0);
  expect(world.news.at(-1)).toBe('deleted render-1');
});

test('a file goes with the last work that names it', async () => {
  const world = new World();
  const works = world.start();
  const picture = '/data/.images/a.jpg';
  world.files.add(picture);
  for (const name of ['first', 'again']) {
    // Both works name the same picture as input and as cover.
    void works.start(world.order(name, { originPath: picture, coverPath: picture }));
    await world.clock.turn(5000);
  }
  const [again, first] = works.list.value;
  if (first) void works.delete(first);
  // Covers the 50 ms that a save takes.
  await world.clock.turn(100);
  expect(world.files.has(picture)).toBe(true);
  if (again) void works.delete(again);
  await world.clock.turn(100);
  expect(world.files.size).toBe(0);
});

test('a work started before the stored ones are read stands in front of them', async () => {
  const world = new World();
  await startClip(world, world.start(), [], 'old');
  await world.clock.turn(10_000);
  const works = world.start();
  // No `restore` comes before this, so starting a work must not lose the stored one.
  void works.start(world.order('new'));
  await world.clock.turn(10_000);
  expect(seen(works)).toEqual(['new succeeded ready', 'old succeeded ready']);
  expect(world.gallery.items.size).toBe(2);
});

test('stored works come back newest first, whatever order the file gives them', async () => {
  const world = new World();
  // Ids that are numbers lose their order in a JSON object.
  const stored = [1, 3, 2].map((time) => newGalleryItem({ modelName: `clip${time}`, createdAt: time, statusCode: 3 }));
  // The map yields the times 1, 3 and 2, so neither its order nor the reverse is right; only
  // sorting by `createdAt` gives 3, 2, 1.
  world.gallery = { items: new Map(stored.map((item, index) => [`${index}`, item])), orders: [] };
  const works = world.start();
  await works.restore();
  expect(seen(works)).toEqual(['clip3 errored none', 'clip2 errored none', 'clip1 errored none']);
});

test('a clip whose file is gone comes again when somebody wants to see it', async () => {
  const world = new World();
  await startClip(world, world.start());
  await world.clock.turn(10_000);
  // The stored item still names its path, but nothing is there any more.
  world.files.clear();
  const works = world.start();
  await works.restore();
  await world.clock.turn(1000);
  // Still only the download from before the restart: restoring alone fetches nothing.
  expect(world.downloads).toHaveLength(1);
  // Subscribing is what makes the clip signal watched, and that sets off the second download.
  const stop = works.list.value[0]?.clip.subscribe(() => undefined);
  await world.clock.turn(5000);
  stop?.();
  expect(world.downloads).toHaveLength(2);
  expect(seen(works)).toEqual(['clip succeeded ready']);
});

test('a message about a failed clip leaves nothing unread of what went wrong', async () => {
  const world = new World();
  const works = world.start();
  // The order of the entries fixes the ids: render-1 ends errored, render-2 goes on waiting and
  // render-3 is ready.
  for (const [name, answers] of Object.entries({ errored: [noAddress], running: ['WAITING'], ready: ['SUCCEED'] })) {
    await startClip(world, works, answers as Answer[], name);
  }
  await world.clock.turn(20_000);
  markNewsRead({ render_request_id: 'render-2', draw_status: 'FAILED' }, works);
  // Newest first: the ready clip stays unread, the running one is read because the message names
  // it, and the errored one because all failures are marked along with it.
  expect(works.list.value.map(({ item }) => item.value.isRead)).toEqual([false, true, true]);
});
