import { setTimeout as sleep } from 'node:timers/promises';
import type { Trial } from '../control.ts';
import { Job, type JobState } from '../jobs.ts';

/** What makes the pictures. */
interface Maker {
  readonly state: JobState;
  run(): Promise<void>;
  /** Fails as `run` would for a photo that isn't there, and makes nothing. */
  check?(): Promise<void>;
}

/**
 * A job that gives pictures, each as soon as it is made. Tests that write the steps or hurry the clock ask about the app,
 * not about pictures: they get the user's photos themselves.
 */
export abstract class PictureJob extends Job {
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

  protected override running(seconds: number): JobState {
    return this.isPlayed ? super.running(seconds) : this.maker.state;
  }
}
