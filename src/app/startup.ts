import { type Clock, systemClock } from '../common/clock';
import { appLog, appLogWarning, colored } from '../common/logger';
import type { Off } from '../common/scope';

export type TaskMode =
  /** Ends before the next one starts. */
  | 'serial'
  /** Runs beside others; start-up waits for it. */
  | 'parallel'
  /** Runs beside others; nobody waits for it. */
  | 'unimportant';

export interface StartupTask {
  name: string;
  mode: TaskMode;
  run(): unknown;
}

/** A task that takes longer has failed: it must not keep the user from the first page. */
const patience = 10_000;

/** Runs the start-up tasks once and says when the first page may use their work. */
export class Startup {
  readonly #clock: Clock;
  readonly #tasks: readonly StartupTask[];
  #started = false;
  #finish: (results: unknown[]) => void = () => undefined;
  /** The results of the serial and parallel tasks; it never rejects. */
  readonly finished = new Promise<unknown[]>((resolve) => {
    this.#finish = resolve;
  });

  constructor(tasks: readonly StartupTask[], clock = systemClock) {
    this.#tasks = tasks;
    this.#clock = clock;
  }

  /** Gives false when it was started before. */
  start(): boolean {
    if (this.#started) return false;
    this.#started = true;
    void this.#run();
    return true;
  }

  async #run(): Promise<void> {
    const begin = this.#clock.monotonic();
    const lines: string[] = [];
    const results: unknown[] = [];
    const parallel: Promise<unknown>[] = [];
    for (const task of this.#tasks) {
      if (task.mode === 'serial') results.push(await this.#attempt(task, lines));
      else {
        // Each starts as a task of its own, so that a busy one doesn't hold up the list.
        const run = this.#clock
          .sleep(0)
          .then(() => (task.mode === 'parallel' ? this.#attempt(task, lines) : task.run()));
        if (task.mode === 'parallel') parallel.push(run);
        else run.catch((error) => appLogWarning(`${task.name} failed`, error));
      }
    }
    results.push(...(await Promise.all(parallel)));
    const elapsed = Math.round(this.#clock.monotonic() - begin);
    appLog(`Initializer: initialized[${elapsed} ms] total[${this.#tasks.length}]\n${lines.join('\n')}`);
    this.#finish(results);
  }

  async #attempt({ name, mode, run }: StartupTask, lines: string[]): Promise<unknown> {
    let stop: Off = () => undefined;
    const tooLong = new Promise<never>((_, reject) => {
      stop = this.#clock.after(patience, () => reject(new Error(`no answer within ${patience / 1000} s`)));
    });
    try {
      const result = await Promise.race([(async () => run())(), tooLong]);
      lines.push(`${name} ${colored('info', '[ok]')}`);
      return result;
    } catch (error) {
      const frame = mode === 'parallel' ? `: ${(error as Error)?.stack?.split('\n')[1]?.trim() ?? ''}` : '';
      lines.push(`${name} ${colored('error', '[fa]')} ${error}${frame}`);
      return null;
    } finally {
      stop();
    }
  }
}
