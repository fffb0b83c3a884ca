import { expect, test } from 'vitest';
import { TestClock } from '../../common/test-clock';
import type { DrawStatus } from '../../data/draw-status';
import { type GalleryItem, newGalleryItem, type RenderOrder } from '../../data/gallery-item';
import type { Gallery } from '../../data/gallery-store';
import type { VideoRenderStatus } from '../../net/api/answers';
import { HttpFailure } from '../../platform/http';
import { QueueFullError } from '../jobs';
import { type VideoNews, type VideoServices, VideoWorks } from './works';

const offline = () => new HttpFailure('connection', 'There is no network.');
const refused = (status: number, body: string) =>
  new HttpFailure('badResponse', 'Refused.', {
    answer: { status, headers: new Headers({ 'retry-after': '30' }), body },
  });

/** What the backend says about a render, answer after answer; the last one stays. A failure is thrown. */
type Answer = DrawStatus | Error | Partial<VideoRenderStatus>;

/** The backend and the device's disk, which survive a restart of the app. */
class World {
  readonly clock = new TestClock();
  gallery: Gallery = { items: new Map(), orders: [] };
  readonly files = new Set<string>();
  /** By order id. */
  readonly renders = new Map<string, string>();
  readonly answers = new Map<string, Answer[]>();
  readonly news: string[] = [];
  orderFailures: Error[] = [];
  downloadFailures: Error[] = [];
  asked = 0;
  downloads: string[] = [];
  #end = () => {};

  /** Starts the app; one that ran before is dead from then on. */
  start(changes: Partial<VideoServices> = {}): VideoWorks {
    this.#end();
    let isDead = false;
    this.#end = () => {
      isDead = true;
    };
    /** Nothing comes back into a dead app. */
    const alive = async <T>(act: () => T | Promise<T>): Promise<T> => {
      if (isDead) return new Promise(() => {});
      const result = await act();
      return isDead ? new Promise(() => {}) : result;
    };
    return new VideoWorks({
      clock: this.clock,
      store: {
        load: () => alive(() => this.gallery),
        save: (current) =>
          alive(() => {
            this.gallery = current();
          }),
      },
      order: ({ orderId }) =>
        alive(async () => {
          await this.clock.sleep(1000);
          const failure = this.orderFailures.shift();
          if (failure) throw failure;
          const id = this.renders.get(orderId) ?? `render-${this.renders.size + 1}`;
          this.renders.set(orderId, id);
          return id;
        }),
      ask: (id) =>
        alive(() => {
          this.asked++;
          const answers = this.answers.get(id) ?? [];
          const answer = (answers.length > 1 ? answers.shift() : answers[0]) ?? 'SUCCEED';
          if (answer instanceof Error) throw answer;
          const told = typeof answer === 'string' ? { status: answer } : answer;
          return {
            renderRequestId: id,
            status: 'SUCCEED',
            progress: { process: 0, inLine: 0, secondsLeft: 20, minSecondsLeft: -1 },
            videoUrl: (told.status ?? 'SUCCEED') === 'SUCCEED' ? `https://clips/${id}.mp4?${this.asked}` : undefined,
            ...told,
          };
        }),
      download: (url, signal) =>
        alive(async () => {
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
      announce: (news, { item }) => {
        if (!isDead) this.news.push(`${news.kind} ${item.peek().id ?? item.peek().modelName}`);
      },
      ...changes,
    });
  }

  order(name = 'clip', given: Partial<GalleryItem> = {}): RenderOrder {
    return {
      orderId: `order of ${name}`,
      length: 4,
      musicUrl: undefined,
      item: newGalleryItem({ modelName: name, drawType: 'text2-video', ...given }),
    };
  }
}

const statuses = (works: VideoWorks) => works.list.value.map(({ status }) => status.value);

test('a clip is ordered, followed, fetched and stored, and told of once', async () => {
  const world = new World();
  const works = world.start();
  world.answers.set('render-1', ['WAITING', 'RENDERING', 'SUCCEED']);
  const started = works.start(world.order());
  await world.clock.turn(1000);
  expect(await started).toBe(true);
  await world.clock.turn(10_000);
  const [work] = works.list.value;
  expect(work?.item.value).toMatchObject({
    id: 'render-1',
    statusCode: 2,
    targetPath: '/data/.gallery/render-1.mp4',
    originDuration: 4000,
  });
  expect(work?.clip.value).toEqual({ kind: 'ready', path: '/data/.gallery/render-1.mp4' });
  expect(world.gallery.items.get('render-1')).toBe(work?.item.value);
  expect(world.gallery.orders).toEqual([]);
  expect(world.news).toEqual(['accepted render-1', 'succeeded render-1']);
});
