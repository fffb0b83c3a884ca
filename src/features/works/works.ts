import { appLogError, appLogWarning } from '../../common/logger';
import { once } from '../../common/once';
import { type ReadonlySignal, signal } from '../../common/signals';
import type { DrawStatus } from '../../data/draw-status';
import { type GalleryItem, type RenderOrder, WorkStatus } from '../../data/gallery-item';
import type { Gallery } from '../../data/gallery-store';
import type { VideoRenderStatus } from '../../net/api/answers';
import { NotStoredError, parseErrorBody } from '../../net/errors';
import type { Path } from '../../platform/files';
import { HttpFailure } from '../../platform/http';
import {
  DrawFailedError,
  type JobState,
  type Patience,
  pollRules,
  runJob,
  SensitiveContentException,
  untilAnswered,
} from '../jobs';
import { videoPace } from './pace';
import { firstCourse, VideoTask, type VideoTaskState } from './task';

/** What happens to a work, told once each. */
export type VideoNews =
  | { kind: 'accepted' | 'succeeded' | 'deleted' }
  /** `wasAccepted` tells a render that failed from a request that did. */
  | { kind: 'failed'; error: unknown; wasAccepted: boolean };

/** What is known of a clip only when it is there. */
export interface ClipFacts {
  /** Milliseconds. */
  originDuration?: number;
  containsAudio?: boolean;
  targetCoverPath?: Path;
}

/** What the works need from the rest of the app. */
export interface VideoServices extends Patience {
  store: { load(): Promise<Gallery>; save(current: () => Gallery): Promise<void> };
  /** Uploads the picture, asks for the render and gives its id. */
  order(order: RenderOrder, signal: AbortSignal): Promise<string>;
  ask(id: string, signal: AbortSignal): Promise<VideoRenderStatus>;
  /** `isAnew` replaces a file that is there already, once the new one is whole. */
  download(url: string, signal: AbortSignal, isAnew: boolean): Promise<Path>;
  /** What can't be found out is left out. */
  examine(clip: Path, signal: AbortSignal): Promise<ClipFacts>;
  isFile(path: Path): Promise<boolean>;
  /** Removes a file of a work; one that isn't the app's own stays. */
  removeFile(path: Path): Promise<void>;
  announce(news: VideoNews, work: VideoTaskState): void;
}

const isExpired = (failure: unknown) =>
  failure instanceof HttpFailure && failure.answer?.status === 400 && failure.answer.body.includes('ExpiredToken');

/** The backend knows this render no more. Only a new one can help, so it counts as failed. */
const isForgotten = (failure: unknown) =>
  failure instanceof HttpFailure && failure.answer?.status === 404 && parseErrorBody(failure.answer)?.code === 40006;

const filesOf = ({ originPath, targetPath, coverPath, targetCoverPath }: GalleryItem): Path[] =>
  [originPath, targetPath, coverPath, targetCoverPath].filter((path) => path !== undefined).filter(Boolean);

/** All video works of the user, and everything that runs for them. */
export class VideoWorks {
  readonly #tasks = signal<readonly VideoTask[]>([]);
  readonly #services: VideoServices;
  /** Works whose clip was found at its place in this run. */
  readonly #checked = new WeakSet<VideoTask>();

  constructor(services: VideoServices) {
    this.#services = services;
  }

  /** Newest first. */
  get list(): ReadonlySignal<readonly VideoTaskState[]> {
    return this.#tasks;
  }

  /** Brings back the stored works and goes on with those that aren't finished. */
  readonly restore = once(async () => {
    const { items, orders } = await this.#services.store.load();
    const restored = [
      ...orders.map((order) => this.#newTask(order.item, order)),
      ...Array.from(items.values(), (item) => this.#newTask(item)),
    ].sort((a, b) => b.item.peek().createdAt - a.item.peek().createdAt);
    this.#tasks.value = restored;
    for (const task of restored) this.#resume(task);
  });

  /**
   * Makes a clip. Gives true once the backend has taken the order. Otherwise the work leaves the list again, but not its
   * picture, with which the user may try once more; why is announced.
   */
  async start(order: RenderOrder): Promise<boolean> {
    await this.restore();
    const task = this.#newTask(order.item, order);
    this.#tasks.value = [task, ...this.#tasks.peek()];
    const isAccepted = (await this.#storeOrder(task)) && (await this.#run(task));
    if (!isAccepted) await this.#takeOut(task);
    return isAccepted;
  }

  /** Goes on with a work that has errored. */
  retry(work: VideoTaskState): void {
    const task = this.#find(work.id);
    if (task?.status.peek() !== 'errored') return;
    task.job.setCourse(firstCourse(task.item.peek()));
    void this.#change(task, { statusCode: WorkStatus.rendering, isRead: false });
    void this.#run(task);
  }

  /** Ends when the work and its files are gone. */
  async delete(work: VideoTaskState): Promise<void> {
    const task = this.#find(work.id);
    if (!task) return;
    await this.#takeOut(task);
    this.#services.announce({ kind: 'deleted' }, task);
    const stillUsed = new Set(this.#tasks.peek().flatMap(({ item }) => filesOf(item.peek())));
    for (const path of new Set(filesOf(task.item.peek()))) {
      if (!stillUsed.has(path)) await this.#removeFile(path);
    }
  }

  markRead(work: VideoTaskState): void {
    const task = this.#find(work.id);
    if (task && !task.item.peek().isRead) void this.#change(task, { isRead: true });
  }

  /** The user knows of everything that went wrong. */
  markFailuresRead(): void {
    for (const task of this.#tasks.peek()) if (task.item.peek().statusCode === WorkStatus.error) this.markRead(task);
  }

  /** Brings a finished clip to the device, if that isn't under way already; one that is there is replaced. */
  async loadClip(work: VideoTaskState): Promise<void> {
    const task = this.#find(work.id);
    const clip = task?.clip.peek();
    if (!task || clip?.kind === 'loading') return;
    const { signal } = task.job.end;
    task.clip.value = { kind: 'loading' };
    try {
      const path = await this.#fetchClip(task.item.peek(), signal, clip?.kind === 'ready');
      if (signal.aborted) return this.#removeFile(path);
      task.clip.value = { kind: 'ready', path };
      void this.#change(task, { targetPath: path });
      if (!task.item.peek().targetCoverPath) await this.#examine(task, path);
    } catch (error) {
      if (signal.aborted) return;
      appLogWarning('A clip did not arrive', error);
      task.clip.value = { kind: 'failed', error };
    }
  }

  #find(id: string): VideoTask | undefined {
    return this.#tasks.peek().find((task) => task.id === id);
  }

  async #takeOut(task: VideoTask): Promise<void> {
    task.job.end.abort();
    this.#tasks.value = this.#tasks.peek().filter((other) => other !== task);
    await this.#save();
  }

  /** Whatever the backend may know of must be stored first, or a restart would lose it. */
  async #storeOrder(task: VideoTask): Promise<boolean> {
    try {
      await this.#services.store.save(() => this.#gallery());
      return true;
    } catch (error) {
      this.#services.announce({ kind: 'failed', error: new NotStoredError(error), wasAccepted: false }, task);
      return false;
    }
  }

  #newTask(item: GalleryItem, order?: RenderOrder): VideoTask {
    const { clock } = this.#services;
    return new VideoTask(item, { order, clock, onClipWatched: (task) => void this.#checkClip(task) });
  }

  #resume(task: VideoTask): void {
    const status = task.status.peek();
    const { targetPath, targetCoverPath } = task.item.peek();
    if (status === 'waiting' || status === 'rendering') void this.#run(task);
    else if (status !== 'succeeded') return;
    else if (!targetPath) void this.loadClip(task);
    else if (!targetCoverPath) void this.#examine(task, targetPath);
  }

  /** Ends when the backend has taken the work, or when it is clear that it won't. */
  #run(task: VideoTask): Promise<boolean> {
    const { clock, order, ask } = this.#services;
    const job = {
      start:
        task.item.peek().id ??
        (async (signal: AbortSignal) => ({ id: await order(task.order as RenderOrder, signal) })),
      ask: (id: string, signal: AbortSignal) =>
        untilAnswered(() => ask(id, signal), this.#services).catch((failure) => {
          throw isForgotten(failure) ? new DrawFailedError(failure) : failure;
        }),
      resultOf: ({ videoUrl }: VideoRenderStatus) => videoUrl || undefined,
      rules: pollRules.video,
    };
    return new Promise((resolve) => {
      const hear = (state: JobState<VideoRenderStatus, string>) => {
        this.#hear(task, state);
        resolve(state.kind !== 'failed');
      };
      void runJob(job, hear, { signal: task.job.end.signal, clock }).then(() => resolve(false));
    });
  }

  #hear(task: VideoTask, state: JobState<VideoRenderStatus, string>): void {
    const { announce } = this.#services;
    if (state.kind === 'accepted') {
      task.order = undefined;
      void this.#change(task, { id: state.id });
      announce({ kind: 'accepted' }, task);
    } else if (state.kind === 'running') {
      const { status, progress } = state.answer;
      const { pace } = task.job;
      task.job.follow(progress, (shown) => videoPace(shown, status, pace));
      if (task.item.peek().progress.extra?.status !== status) void this.#change(task, this.#progressOf(task, status));
    } else if (state.kind === 'done') void this.#finish(task, state.result);
    else this.#fail(task, state.error);
  }

  /** Announced only when it is stored, so that a restart can't do it again. */
  async #finish(task: VideoTask, targetUrl: string): Promise<void> {
    task.job.setCourse({ fraction: 1, inLine: 0, secondsLeft: 0, pace: task.job.pace });
    const stored = this.#change(task, {
      ...this.#progressOf(task, 'SUCCEED'),
      statusCode: WorkStatus.completed,
      targetUrl,
    });
    void this.loadClip(task);
    await stored;
    if (!task.job.end.signal.aborted) this.#services.announce({ kind: 'succeeded' }, task);
  }

  #fail(task: VideoTask, error: unknown): void {
    const wasAccepted = task.order === undefined;
    const known = task.item.peek().progress.extra?.status ?? 'WAITING';
    const isRefused = error instanceof SensitiveContentException;
    const status = isRefused ? 'NSFW' : wasAccepted && error instanceof DrawFailedError ? 'FAILED' : known;
    void this.#change(task, { ...this.#progressOf(task, status), statusCode: WorkStatus.error });
    task.job.setCourse(firstCourse(task.item.peek()));
    this.#services.announce({ kind: 'failed', error, wasAccepted }, task);
  }

  #progressOf(task: VideoTask, status: DrawStatus): Pick<GalleryItem, 'progress'> {
    const { fraction: progress, inLine, secondsLeft } = task.job.now;
    return { progress: { progress, inLine, secondsLeft, minSecondsLeft: -1, extra: { status, taskIndex: 0 } } };
  }

  /** The address that a render was finished with runs out; then a fresh one is asked for, once. */
  async #fetchClip({ id = '', targetUrl }: GalleryItem, signal: AbortSignal, isAnew: boolean): Promise<Path> {
    const { download, ask } = this.#services;
    try {
      if (targetUrl) return await download(targetUrl, signal, isAnew);
    } catch (failure) {
      if (!isExpired(failure)) throw failure;
    }
    const { videoUrl } = await ask(id, signal);
    if (!videoUrl) throw new Error('There is no address for the clip.');
    return download(videoUrl, signal, isAnew);
  }

  async #examine(task: VideoTask, path: Path): Promise<void> {
    const { signal } = task.job.end;
    try {
      const facts = await this.#services.examine(path, signal);
      if (!signal.aborted) await this.#change(task, facts);
      else if (facts.targetCoverPath) await this.#removeFile(facts.targetCoverPath);
    } catch (error) {
      appLogWarning(`${path} could not be examined`, error);
    }
  }

  /** Looks whether a clip from an earlier run is still there, once somebody wants to see it. */
  async #checkClip(task: VideoTask): Promise<void> {
    const clip = task.clip.peek();
    if (clip.kind !== 'ready' || this.#checked.has(task)) return;
    this.#checked.add(task);
    const isThere = await this.#services.isFile(clip.path).catch(() => true);
    if (!isThere) await this.loadClip(task);
  }

  async #removeFile(path: Path): Promise<void> {
    await this.#services.removeFile(path).catch((error) => appLogWarning(`${path} was not removed`, error));
  }

  #change(task: VideoTask, changes: Partial<GalleryItem>): Promise<void> {
    task.item.value = { ...task.item.peek(), ...changes };
    return this.#save();
  }

  #save(): Promise<void> {
    const saved = this.#services.store.save(() => this.#gallery());
    return saved.catch((error) => appLogError('The video works were not stored', error));
  }

  #gallery(): Gallery {
    const tasks = this.#tasks.peek();
    const items = tasks.map(({ item }) => item.peek());
    return {
      items: new Map(items.flatMap((item) => (item.id === undefined ? [] : [[item.id, item]]))),
      orders: tasks.flatMap(({ order, item }) => (order ? [{ ...order, item: item.peek() }] : [])),
    };
  }
}
