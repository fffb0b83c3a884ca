import { setTimeout as sleep } from 'node:timers/promises';
import type { Trial } from '../control.ts';
import { Job, type JobState } from '../jobs.ts';

/** Milliseconds for which an answer may be kept back; the app gives up after thirty seconds. */
const longestWait = 6000;

/** What makes the pictures. */
interface Maker {
  readonly state: JobState;
  /** What can be shown already. */
  readonly finished?: readonly unknown[];
  run(): Promise<void>;
  /** Fails as `run` would for a photo that isn't there, and makes nothing. */
  check?(): Promise<void>;
}

/**
 * A job that gives pictures, each as soon as it is made. Tests that write the steps or hurry the clock ask about the app,
 * not about pictures: they get the user's photos themselves.
 */
export abstract class PictureJob extends Job {
  /** What was last said about it. */
  #told = '';
  protected readonly isPlayed: boolean;

  constructor(
    trial: Trial,
    prompt: string,
    private readonly maker: Maker,
    readonly count: number,
    id?: string,
  ) {
    const isHurried = trial.speed > 1;
    const seconds = isHurried ? 2 : 0;
    const play = async () => {
      await maker.check?.();
      await sleep((seconds * 1000) / trial.speed);
    };
    super('draw', trial, prompt, { inLine: 0, work: seconds }, isHurried ? play : () => maker.run(), id);
    this.isPlayed = isHurried || this.isScripted;
  }

  /** For the one who starts it. The state is for those who ask: the steps of a test begin with the first question. */
  firstAnswer(secondsLeft: number) {
    const progress = { process: 0, in_line: 0, time_left_in_seconds: secondsLeft };
    return { draw_request_id: this.id, draw_status: 'WAITING', draw_num: this.count, progress };
  }

  /**
   * Ends when there is something new to tell, but not a moment before the pictures are there: whoever asks every two seconds would
   * see them as much later.
   */
  async news(): Promise<void> {
    if (this.isPlayed) return;
    const end = performance.now() + longestWait;
    for (;;) {
      const { draw_status, progress } = this.state();
      const isNearlyDone = progress.process < 1 && progress.time_left_in_seconds <= 2;
      const news = `${draw_status} ${progress.in_line} ${this.maker.finished?.length}`;
      const isNew = news !== this.#told && !isNearlyDone;
      if (isNew || performance.now() > end) {
        this.#told = news;
        return;
      }
      await sleep(50);
    }
  }

  protected override running(seconds: number): JobState {
    return this.isPlayed ? super.running(seconds) : this.maker.state;
  }
}
