import { randomUUID } from 'node:crypto';
import type { JobKind, JobStep, Trial } from './control.ts';
import { ApiFailure } from './http.ts';
import { Refused } from './pictures/refusal.ts';

type Ending = 'SUCCEED' | 'FAILED' | 'NSFW';

/** How far a job is, as every answer about it says. */
export interface JobState {
  draw_status: string;
  progress: { process: number; in_line: number; time_left_in_seconds: number };
  [more: string]: unknown;
}

/** Seconds that a job waits in line and is worked on. */
interface Course {
  inLine: number;
  work: number;
}

/** A word in the prompt lets one try out by hand what goes wrong. */
function endingOf(prompt: string): Ending {
  if (prompt.includes('#fail')) return 'FAILED';
  return prompt.includes('#unsafe') ? 'NSFW' : 'SUCCEED';
}

export function refuseWhenBusy(prompt: string): void {
  if (prompt.includes('#busy')) throw new ApiFailure(429, 'The queue is full.', 40013, { 'Retry-After': '30' });
}

/** The words that are meant for us, not for the picture. */
export const withoutTrialWords = (prompt: string) =>
  prompt.replaceAll(/\s*#(fail|unsafe|busy|expired|veil)\b/g, '').trim();

/** Where a job stands after some seconds; `rate` is how much faster than the clock they pass. */
export function stateAfter(seconds: number, { inLine, work }: Course, rate = 1): JobState {
  const left = Math.max(1, Math.ceil((inLine + work - seconds) / rate));
  const isWaiting = seconds < inLine;
  return {
    draw_status: isWaiting ? 'WAITING' : 'RENDERING',
    progress: {
      process: isWaiting ? 0 : Math.min(0.99, (seconds - inLine) / work),
      in_line: isWaiting ? Math.ceil(inLine - seconds) : 0,
      time_left_in_seconds: left,
    },
  };
}

/** Something that the app asks for and then asks about. It runs by the clock, or by the steps that a test has written. */
export class Job {
  #work: Promise<void> | undefined;
  #isWorkDone = false;
  #ending: Ending;
  /** Why it could not be done, as far as the user's photo or words are to blame. */
  #reason: string | undefined;
  readonly #begun = performance.now();
  readonly #steps: JobStep[] | undefined;
  #step = 0;
  #stepSince: number | undefined;

  constructor(
    kind: JobKind,
    private readonly trial: Trial,
    prompt: string,
    private readonly course: Course,
    private readonly work: () => Promise<void>,
    readonly id: string = randomUUID(),
  ) {
    this.#ending = endingOf(prompt);
    this.#steps = trial.takeScript(kind);
    trial.jobs.set(this.id, this);
    // Few tests that write the steps themselves look at the result; it is made when one asks for it.
    if (!this.#steps && this.#ending === 'SUCCEED') void this.finishWork();
  }

  /** A test has written how it goes. */
  protected get isScripted(): boolean {
    return this.#steps !== undefined;
  }

  /** Waits until the result is there. */
  finishWork(): Promise<void> {
    this.#work ??= this.#doWork();
    return this.#work;
  }

  async #doWork(): Promise<void> {
    try {
      await this.work();
      this.#isWorkDone = true;
    } catch (error) {
      this.#ending = 'FAILED';
      if (error instanceof Refused) this.#reason = error.message;
      else console.error(`The job ${this.id} has failed:`, error);
    }
  }

  /** What a step of a test says beyond the state goes into the answer as it is. */
  state(): JobState {
    if (this.#steps?.length) return this.#scriptedState(this.#steps);
    const { speed } = this.trial;
    const seconds = ((performance.now() - this.#begun) / 1000) * speed;
    const { inLine, work } = this.course;
    // What goes wrong does so early, so that nobody waits for it.
    const isGood = this.#ending === 'SUCCEED';
    const length = inLine + (isGood ? work : work / 4);
    const isOver = isGood ? this.#isWorkDone : seconds >= length;
    if (!isOver) return this.running(Math.min(seconds, length));
    const progress = { process: 1, in_line: 0, time_left_in_seconds: 0 };
    return { draw_status: this.#ending, progress, ...(this.#reason && { message: this.#reason }) };
  }

  /** How far it is while it isn't done. */
  protected running(seconds: number): JobState {
    return stateAfter(seconds, this.course, this.trial.speed);
  }

  #scriptedState(steps: JobStep[]): JobState {
    const now = performance.now() * this.trial.speed;
    const { after = 0 } = steps[this.#step] ?? {};
    if (this.#stepSince === undefined) this.#stepSince = now;
    else if (now - this.#stepSince >= after && this.#step < steps.length - 1) {
      this.#step++;
      this.#stepSince = now;
    }
    const { status, process, in_line = 0, time_left = 0, after: _, ...more } = steps[this.#step] as JobStep;
    const progress = { process: process ?? (status === 'SUCCEED' ? 1 : 0), in_line, time_left_in_seconds: time_left };
    return { draw_status: status, progress, ...more };
  }
}
