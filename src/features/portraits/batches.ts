import { appLogError, appLogWarning } from '../../common/logger';
import { merged, once } from '../../common/once';
import { computed, type ReadonlySignal, type Signal, signal } from '../../common/signals';
import type { DrawProcessResponse } from '../../net/api/answers';
import { NotStoredError } from '../../net/errors';
import type { Path } from '../../platform/files';
import {
  DrawFailedError,
  type JobState,
  mapJobError,
  type Patience,
  pollRules,
  runJob,
  type ShownProgress,
  untilAnswered,
} from '../jobs';
import { advance, type BatchOrder, BatchStatus, isWorthStoring, newBatch, type PortraitBatch } from './batch';

/** What the batches need from the rest of the app. */
export interface BatchServices extends Patience {
  /** Newest first. */
  load(): Promise<PortraitBatch[]>;
  /** Gives the row's id. */
  save(batch: PortraitBatch): Promise<number>;
  remove(batch: PortraitBatch): Promise<void>;
  markRead(batch: PortraitBatch): Promise<void>;
  order(batch: PortraitBatch, signal?: AbortSignal): Promise<DrawProcessResponse>;
  ask(drawId: string): Promise<DrawProcessResponse>;
  /** Gives a file that is there already at once. */
  download(url: string, name: string): Promise<Path>;
  announce(news: 'started' | 'finished', work: PortraitWork): void;
}

/** One batch as pages see it: the same object as long as the app runs. */
export interface PortraitWork {
  readonly batch: ReadonlySignal<PortraitBatch>;
  /** As the backend tells it. */
  readonly progress: ReadonlySignal<ShownProgress>;
}

class PortraitTask implements PortraitWork {
  readonly batch: Signal<PortraitBatch>;
  readonly progress: ReadonlySignal<ShownProgress>;
  /** Portraits on their way or here, by their names. */
  readonly files = new Map<string, Promise<Path>>();
  /** Fails when the device has no room. */
  readonly keep: () => Promise<void>;

  constructor(batch: PortraitBatch, save: BatchServices['save']) {
    this.batch = signal(batch);
    this.progress = computed(() => {
      const { progress, timeLeft, inLine } = this.batch.value.taskState;
      return { fraction: Math.max(0, progress), secondsLeft: timeLeft, inLine };
    });
    // One after the other: the first gives the id by which the next finds the row.
    this.keep = merged(async () => {
      const id = await save(this.batch.peek()).catch((error) => {
        throw new NotStoredError(error);
      });
      this.batch.value = { ...this.batch.peek(), id };
    });
  }
}

/** All portrait batches of the user, and everything that runs for them. */
export class PortraitBatches {
  readonly #tasks = signal<readonly PortraitTask[]>([]);
  readonly #services: BatchServices;

  constructor(services: BatchServices) {
    this.#services = services;
  }

  /** Newest first. */
  get list(): ReadonlySignal<readonly PortraitWork[]> {
    return this.#tasks;
  }

  /** Brings back the stored batches and goes on with those that aren't finished. */
  readonly restore = once(async () => {
    const { load, save } = this.#services;
    const stored = await load();
    const isBegun = ({ taskState }: PortraitBatch) => taskState.status !== BatchStatus.fresh;
    this.#tasks.value = stored.filter(isBegun).map((batch) => new PortraitTask(batch, save));
    // The app was closed before the backend had taken the others.
    for (const batch of stored) if (!isBegun(batch)) void this.#forget(batch);
    for (const task of this.#tasks.peek()) {
      if (task.batch.peek().taskState.status === BatchStatus.running) void this.#run(task);
    }
  });

  /**
   * Ends once the backend has taken the batch, and fails when it doesn't or when there is no room to keep it. The signal
   * cancels no more than that.
   */
  async start(order: BatchOrder, signal: AbortSignal): Promise<void> {
    await this.restore();
    const task = new PortraitTask(newBatch(order), this.#services.save);
    let answer: DrawProcessResponse;
    try {
      await task.keep();
      answer = await this.#order(task, signal);
    } catch (error) {
      await this.#forget(task.batch.peek());
      throw error;
    }
    this.#tasks.value = [task, ...this.#tasks.peek()];
    if (!(await this.#begin(task, answer))) throw new DrawFailedError(pollRules.portraits.failedText, 500);
    this.#services.announce('started', task);
  }

  /** Goes on with a batch that has failed; one that the backend has given up is asked for anew. */
  async retry(work: PortraitWork): Promise<void> {
    const task = this.#tasks.peek().find((one) => one === work);
    if (task?.batch.peek().taskState.status !== BatchStatus.failed) return;
    task.batch.value = advance(task.batch.peek(), { kind: 'retried' });
    if (task.batch.peek().drawId !== undefined) {
      await this.#store(task);
      await this.#run(task);
      // Only now has it turned out that there is nothing to go on with.
      if (task.batch.peek().drawId === undefined) await this.retry(task);
      return;
    }
    // Stored only with the answer: a restart before that must not ask for it a second time.
    try {
      await this.#begin(task, await this.#order(task));
    } catch (error) {
      await this.#fail(task, error);
    }
  }

  /** Brings portraits anew that can't be shown any more. */
  async mend(work: PortraitWork): Promise<void> {
    const task = this.#tasks.peek().find((one) => one === work);
    if (task) await Promise.allSettled(this.#fetchAll(task));
  }

  /** The user has looked at the portraits. */
  async markRead(work: PortraitWork): Promise<void> {
    const task = this.#tasks.peek().find((one) => one === work);
    if (!task?.batch.peek().isUnread) return;
    const unread = task.batch.peek();
    task.batch.value = { ...unread, isUnread: false };
    await this.#services
      .markRead(unread)
      .catch((error) => appLogError('A portrait batch will be unread again after a restart', error));
  }

  /** Gives the first answer, once that is kept: by it a restart finds what the backend draws. */
  async #order(task: PortraitTask, signal?: AbortSignal): Promise<DrawProcessResponse> {
    const answer = await this.#services.order(task.batch.peek(), signal);
    signal?.throwIfAborted();
    task.batch.value = advance(task.batch.peek(), { kind: 'answered', answer });
    await task.keep();
    return answer;
  }

  async #forget(batch: PortraitBatch): Promise<void> {
    if (!batch.id) return;
    const removed = this.#services.remove(batch);
    await removed.catch((error) => appLogWarning('A portrait batch that was not begun stays on the disk', error));
  }

  /** Gives false when the first answer was the end already. */
  async #begin(task: PortraitTask, { status }: DrawProcessResponse): Promise<boolean> {
    if (status !== 'FAILED') {
      void this.#run(task);
      return true;
    }
    await this.#change(task, advance(task.batch.peek(), { kind: 'failed', isLost: true }));
    return false;
  }

  async #run(task: PortraitTask): Promise<void> {
    const { clock, ask } = this.#services;
    const job = {
      start: task.batch.peek().drawId ?? '',
      ask: (id: string) =>
        untilAnswered(() => ask(id), this.#services).catch((refusal) => {
          throw mapJobError(refusal);
        }),
      resultOf: ({ imageUrls }: DrawProcessResponse) => (imageUrls?.length ? imageUrls : undefined),
      rules: pollRules.portraits,
    };
    const end = await new Promise<JobState<DrawProcessResponse, string[]>>((resolve) => {
      const hear = (state: JobState<DrawProcessResponse, string[]>) =>
        state.kind === 'running' ? void this.#hear(task, state.answer) : resolve(state);
      void runJob(job, hear, { signal: new AbortController().signal, clock });
    });
    if (end.kind === 'done') void this.#hear(task, end.answer);
    const refusal = end.kind === 'failed' ? end.error : undefined;
    try {
      // Once all are drawn their addresses are enough, should the backend have forgotten the batch.
      if (task.batch.peek().taskState.stage !== 'step3') throw refusal;
      await this.#finish(task);
    } catch (error) {
      await this.#fail(task, refusal ?? error);
    }
  }

  #hear(task: PortraitTask, answer: DrawProcessResponse): Promise<void> {
    const changed = this.#change(task, advance(task.batch.peek(), { kind: 'answered', answer }));
    void Promise.allSettled(this.#fetchAll(task));
    return changed;
  }

  async #finish(task: PortraitTask): Promise<void> {
    const paths = await Promise.all(this.#fetchAll(task));
    // Told only when it is stored, so that a restart can't tell it again.
    await this.#change(task, advance(task.batch.peek(), { kind: 'fetched', paths }));
    this.#services.announce('finished', task);
  }

  async #fail(task: PortraitTask, error: unknown): Promise<void> {
    appLogWarning('A portrait batch has failed', error);
    const news = { kind: 'failed', isLost: error instanceof DrawFailedError } as const;
    await this.#change(task, advance(task.batch.peek(), news));
  }

  /** Each portrait is fetched as soon as it is drawn, and once. */
  #fetchAll(task: PortraitTask): Promise<Path>[] {
    const { drawId, photoUrls } = task.batch.peek();
    return (photoUrls ?? []).map((url, place) => {
      const name = `${drawId}-${place}`;
      return task.files.get(name) ?? this.#fetch(task, url, name);
    });
  }

  #fetch(task: PortraitTask, url: string, name: string): Promise<Path> {
    const file = untilAnswered(() => this.#services.download(url, name), this.#services);
    task.files.set(name, file);
    // The next answer may have a better address.
    file.catch(() => task.files.delete(name));
    return file;
  }

  async #change(task: PortraitTask, next: PortraitBatch): Promise<void> {
    const before = task.batch.peek();
    task.batch.value = next;
    if (isWorthStoring(before, next)) await this.#store(task);
  }

  async #store(task: PortraitTask): Promise<void> {
    await task.keep().catch((error) => appLogError('A portrait batch was not stored', error));
  }
}
