import type { Clock } from '../../common/clock';
import { appLogWarning } from '../../common/logger';
import { type ReadonlySignal, type Signal, signal } from '../../common/signals';
import type { DrawStatus } from '../../data/draw-status';
import type { DrawProcessResponse } from '../../net/api/answers';
import type { Path } from '../../platform/files';
import type { AdWish } from '../../services/ads';
import { DrawRefusedError } from './errors';
import type { PollRules } from './poll';
import { type RingPace, shownTimeLeft, toolRing } from './ring';
import { type JobState, runJob } from './run';
import { RunningJob } from './running-job';

/** A photo or a mask: a file that is still to be uploaded, or the key that it already has. */
export type DrawInput = { path: Path } | { key: string };

/** Everything in which one kind of draw differs from another. */
export interface DrawOrder<Name extends string = string> {
  inputs: Readonly<Record<Name, DrawInput>>;
  /** Asks the backend for the pictures, with the keys of all inputs. */
  request(keys: Readonly<Record<Name, string>>, signal: AbortSignal): Promise<DrawProcessResponse>;
  /** A draw that has its id already is only followed. */
  id?: string | undefined;
  /** How to ask about the draw, where that is another address. */
  ask?: DrawServices['ask'];
  rules: PollRules;
  /** How the shown progress runs; a photo's and a tool's way unless it is given. */
  ring?: RingPace;
  /** The ad that may be shown meanwhile. */
  ad?: AdWish | undefined;
}

export interface DrawnPicture {
  /** Among the pictures of its draw. */
  place: number;
  url: string;
  /** The two marks that the backend has for sensitive pictures; 1 means that it is one. */
  flag: number;
  flagV2: number;
}

export interface DrawState {
  kind: 'starting' | 'drawing' | 'done' | 'failed';
  id: string | undefined;
  keys: Readonly<Partial<Record<string, string>>>;
  status: DrawStatus;
  /** How many pictures will come, as far as the backend has said it. */
  count: number | undefined;
  /** Those that may be shown, in their order. */
  pictures: readonly DrawnPicture[];
  /** What a failed draw ended with. */
  error?: unknown;
}

/** What happens to a draw, told once each and in this order, before the state that pages see has changed. */
export type DrawNews =
  | { kind: 'uploaded'; keys: DrawState['keys'] }
  | { kind: 'accepted'; id: string; count: number }
  /** More pictures than before may be shown. */
  | { kind: 'pictures'; pictures: readonly DrawnPicture[]; isFirst: boolean }
  | { kind: 'done' }
  | { kind: 'failed'; error: unknown };

/** What draws need from the rest of the app. */
export interface DrawServices {
  clock: Clock;
  upload(path: Path, signal: AbortSignal): Promise<string>;
  ask(id: string, signal: AbortSignal, hasFailed: boolean): Promise<DrawProcessResponse>;
  /** Begins to fetch a picture that will be shown soon; `place` is the one that it has among those of its draw. */
  fetchAhead(url: string, signal: AbortSignal, place: number): Promise<unknown>;
  reconnect(signal: AbortSignal): Promise<boolean>;
  /**
   * Ends when the ad has closed; gives nothing when none is to be shown. No picture is handed out before, and a failure
   * until then is tried once more, unseen.
   */
  showAd?(wish: AdWish, signal: AbortSignal): Promise<void> | undefined;
}

function picturesOf(answer: DrawProcessResponse): DrawnPicture[] {
  const { imageUrl, imageUrls, sensitiveFlags, sensitiveFlagsV2 } = answer;
  return (imageUrls?.length ? imageUrls : imageUrl ? [imageUrl] : []).map((url, place) => ({
    place,
    url,
    flag: sensitiveFlags?.[place] ?? 0,
    flagV2: sensitiveFlagsV2?.[place] ?? 0,
  }));
}

/** One draw, from the user's files to the pictures. It begins by itself; several may run side by side. */
export class DrawJob {
  readonly #services: DrawServices;
  readonly #hear: (news: DrawNews) => void;
  readonly #state: Signal<DrawState>;
  readonly #job: RunningJob;
  readonly #ring: RingPace;
  /** Settled once pictures may be shown; begins with the first of them. */
  #release: Promise<void> | undefined;
  #latest: readonly DrawnPicture[] = [];
  #isWaitedFor = false;
  /** Ends with the draw, also with one that was cancelled. */
  readonly ended: Promise<void>;

  constructor(order: DrawOrder, services: DrawServices, hear: (news: DrawNews) => void) {
    this.#services = services;
    this.#hear = hear;
    this.#ring = order.ring ?? toolRing;
    this.#state = signal<DrawState>({
      kind: 'starting',
      id: order.id,
      keys: {},
      status: 'WAITING',
      count: undefined,
      pictures: [],
    });
    const first = { fraction: this.#ring.start, inLine: -1, secondsLeft: -1, pace: this.#ring.waiting };
    this.#job = new RunningJob(services.clock, first, () => !this.isOver);
    this.ended = this.#run(order);
  }

  /** Views read it as a signal; each value is a snapshot of its own. */
  get state(): ReadonlySignal<DrawState> {
    return this.#state;
  }

  get progress() {
    return this.#job.progress;
  }

  get isOver(): boolean {
    return this.#state.value.kind === 'done' || this.#state.value.kind === 'failed';
  }

  /** Ends the draw without a word. */
  cancel(): void {
    this.#job.end.abort();
  }

  async #run(order: DrawOrder): Promise<void> {
    const { signal: end } = this.#job.end;
    const ad = order.ad && !order.id ? this.#services.showAd?.(order.ad, end) : undefined;
    this.#isWaitedFor = ad !== undefined;
    const after = Promise.resolve(ad).then(() => {
      this.#isWaitedFor = false;
    });
    const failure = await this.#follow(order, after);
    if (!failure || end.aborted) return;
    let { error } = failure;
    if (this.#isWaitedFor && !(error instanceof DrawRefusedError)) {
      await after;
      const again = end.aborted ? undefined : await this.#follow(order, after);
      if (!again) return;
      error = again.error;
    }
    // What has come until then is shown first.
    await this.#release?.catch(() => undefined);
    if (!end.aborted) this.#tell({ kind: 'failed', error }, { kind: 'failed', error });
  }

  /** Gives what went wrong, or nothing. What an earlier try has reached isn't asked for again. */
  #follow(order: DrawOrder, after: Promise<void>): Promise<{ error: unknown } | undefined> {
    const { clock, reconnect } = this.#services;
    const { signal } = this.#job.end;
    const id = this.#state.peek().id;
    return new Promise((resolve) => {
      const job = {
        start: id ?? ((end: AbortSignal) => this.#start(order, end)),
        ask: order.ask ?? this.#services.ask,
        resultOf: (answer: DrawProcessResponse) => (picturesOf(answer).length ? answer : undefined),
        rules: order.rules,
      };
      const report = (state: JobState<DrawProcessResponse, DrawProcessResponse>) => {
        if (state.kind === 'failed') resolve({ error: state.error });
        else if (state.kind === 'accepted') this.#accept(state.id, state.answer);
        else {
          this.#answer(state.answer, after);
          if (state.kind === 'done') void this.#finish().then(() => resolve(undefined));
        }
      };
      void runJob(job, report, { signal, clock, reconnect }).then(() => signal.aborted && resolve(undefined));
    });
  }

  async #start(
    { inputs, request }: DrawOrder,
    signal: AbortSignal,
  ): Promise<{ id: string; answer: DrawProcessResponse }> {
    const keys: Record<string, string> = {};
    for (const [name, input] of Object.entries(inputs)) {
      const known = this.#state.peek().keys[name];
      keys[name] = known ?? ('key' in input ? input.key : await this.#services.upload(input.path, signal));
      signal.throwIfAborted();
      this.#change({ keys: { ...this.#state.peek().keys, [name]: keys[name] } });
    }
    if (Object.keys(keys).length) this.#tell({ kind: 'uploaded', keys }, {});
    const answer = await request(keys, signal);
    return { id: answer.drawRequestId, answer };
  }

  #accept(id: string, answer: DrawProcessResponse | undefined): void {
    const { drawNum: count = 1, status = 'WAITING' } = answer ?? {};
    this.#tell({ kind: 'accepted', id, count }, { kind: 'drawing', id, count, status });
  }

  #answer(answer: DrawProcessResponse, after: Promise<void>): void {
    const { status, progress, drawNum: count } = answer;
    this.#change({ kind: 'drawing', status, count });
    const pictures = picturesOf(answer);
    if (!this.#release) {
      const { pace } = this.#job;
      // The ring has a pace of its own, whatever the backend says of its progress.
      this.#job.follow({ ...progress, process: 0, secondsLeft: shownTimeLeft(progress) }, () =>
        this.#ring.paceFor(status, pace),
      );
    }
    if (!pictures.length) return;
    const { signal } = this.#job.end;
    for (const { url, place } of pictures.slice(this.#latest.length)) {
      this.#services
        .fetchAhead(url, signal, place)
        .catch((error) => signal.aborted || appLogWarning('A picture was not fetched ahead', error));
    }
    this.#latest = pictures;
    this.#release ??= Promise.all([this.#job.fill(this.#ring.finish), after]).then(() => undefined);
    this.#release.then(
      () => this.#handOut(),
      () => undefined,
    );
  }

  #handOut(): void {
    const shown = this.#state.peek().pictures;
    const pictures = this.#latest;
    if (this.#job.end.signal.aborted || pictures.length < shown.length) return;
    // One that has come already may only now be marked as sensitive.
    if (pictures.length === shown.length) this.#change({ pictures });
    else this.#tell({ kind: 'pictures', pictures, isFirst: shown.length === 0 }, { pictures });
  }

  async #finish(): Promise<void> {
    await this.#release?.catch(() => undefined);
    if (this.#job.end.signal.aborted) return;
    this.#tell({ kind: 'done' }, { kind: 'done' });
  }

  #tell(news: DrawNews, changes: Partial<DrawState>): void {
    try {
      this.#hear(news);
    } catch (error) {
      appLogWarning(`Nobody was told that a draw is "${news.kind}"`, error);
    }
    this.#change(changes);
  }

  #change(changes: Partial<DrawState>): void {
    this.#state.value = { ...this.#state.peek(), ...changes };
  }
}
