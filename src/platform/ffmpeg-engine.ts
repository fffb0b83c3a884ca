import type { FFmpeg } from '@ffmpeg/ffmpeg';
import { systemClock } from '../common/clock';
import type { Off } from '../common/scope';
import { signal } from '../common/signals';
import { counting } from './http';

/** FFmpeg refused a job or broke it off. The message is its log. */
export class MediaCommandError extends Error {
  override readonly name = 'MediaCommandError';

  constructor(
    readonly code: number,
    log: string,
  ) {
    super(log);
  }
}

/** How many seconds without a sign of life are taken for a job that hangs. */
const patience = 30;
/** How many more a busy or slow device may need to start it, which gives no sign. */
const startTime = 90;
/** FFmpeg's threads and their memory are a burden for a phone: without a job it is ended after a minute. */
const restAfter = 60_000;

/** Aborts when a job is cancelled or hangs. */
class Watch {
  readonly signal: AbortSignal;
  readonly #hangs = new AbortController();
  readonly #stop: Off;
  #silence = 0;

  constructor(cancel: AbortSignal | undefined) {
    this.signal = AbortSignal.any([this.#hangs.signal, ...(cancel ? [cancel] : [])]);
    this.signal.addEventListener('abort', endEngine);
    // Counted, not measured: a phone that has slept must not take that for silence.
    this.#stop = systemClock.every(1000, () => {
      if (++this.#silence === patience) this.#hangs.abort(new MediaCommandError(-1, 'FFmpeg hangs.'));
    });
  }

  seesLife(): void {
    this.#silence = 0;
  }

  allowStart(): void {
    this.#silence = -startTime;
  }

  end(): void {
    this.#stop();
    this.signal.removeEventListener('abort', endEngine);
  }
}

/** A lock of this page alone: a queue that a signal can leave. */
const turn = `ffmpeg-${crypto.randomUUID()}`;

/** Runs one job after the other. One that is cancelled, hangs or fails ends FFmpeg. */
const inTurn = <T>(cancel: AbortSignal | undefined, job: (watch: Watch) => Promise<T>): Promise<T> =>
  navigator.locks.request(turn, { signal: cancel }, async () => {
    const watch = new Watch(cancel);
    try {
      return await job(watch);
    } catch (error) {
      endEngine();
      if (watch.signal.aborted) throw watch.signal.reason;
      throw error instanceof Error ? error : new MediaCommandError(-1, String(error));
    } finally {
      watch.end();
    }
  });

function addressOf(file: string): string {
  // Threads need an isolated page.
  const folder = crossOriginIsolated ? 'ffmpeg-threads' : 'ffmpeg';
  return new URL(`/${folder}/${file}`, location.href).href;
}

const coreSize = 32e6;
let core: Blob | undefined;
/** How much of FFmpeg is on the device, from 0 to 1. */
export const fetched = signal(0);

async function fetchCore(watch: Watch): Promise<Blob> {
  if (core) return core;
  const { ok, status, body } = await fetch(addressOf('ffmpeg-core.wasm'), { signal: watch.signal });
  if (!ok || !body) throw new Error(`FFmpeg can't be fetched: status ${status}.`);
  let received = 0;
  const counted = counting((size) => {
    watch.seesLife();
    received += size;
    fetched.value = Math.min(1, received / coreSize);
  });
  const headers = { 'Content-Type': 'application/wasm' };
  core = await new Response(body.pipeThrough(counted), { headers }).blob();
  return core;
}

/** Has FFmpeg at hand before it is needed. */
export const prepareEngine = (): Promise<unknown> => inTurn(undefined, fetchCore);

/** Each job uses up a bit of the engine's small stack. After some 120 the next one would write over other memory. */
const mostJobs = 50;
let engine: FFmpeg | undefined;
let jobs = 0;
let keepEngine: Off = () => undefined;

/**
 * Its threads do without `waitAsync`: one that ended would leave a waiter in memory that others get next, and take a
 * wake-up meant for them. FFmpeg would then wait for ever.
 */
function writeThreadScript(): string {
  const script = `Atomics.waitAsync = undefined; importScripts('${addressOf('ffmpeg-core.worker.js')}');`;
  return URL.createObjectURL(new Blob([script], { type: 'text/javascript' }));
}

async function startEngine(wasm: Blob, cancel: AbortSignal): Promise<FFmpeg> {
  const { FFmpeg } = await import('@ffmpeg/ffmpeg');
  // Until now there was no engine that the signal could have ended.
  cancel.throwIfAborted();
  const wasmURL = URL.createObjectURL(wasm);
  const workerURL = writeThreadScript();
  try {
    engine = new FFmpeg();
    await engine.load({ coreURL: addressOf('ffmpeg-core.js'), workerURL, wasmURL });
    return engine;
  } finally {
    URL.revokeObjectURL(wasmURL);
    URL.revokeObjectURL(workerURL);
  }
}

function endEngine(): void {
  engine?.terminate();
  engine = undefined;
  jobs = 0;
}

interface JobOptions {
  signal?: AbortSignal | undefined;
  /** Hears how much of the result is done, in microseconds. */
  onTime?: ((time: number) => void) | undefined;
}

/** Lends FFmpeg to a job when its turn has come. It is loaded with the first one and kept for the next. */
export const withEngine = <T>(
  { signal: cancel, onTime }: JobOptions,
  job: (engine: FFmpeg, log: readonly string[]) => Promise<T>,
): Promise<T> =>
  inTurn(cancel, async (watch) => {
    const wasm = await fetchCore(watch);
    keepEngine();
    const log: string[] = [];
    const hear = ({ message }: { message: string }) => {
      watch.seesLife();
      log.push(message);
    };
    const follow = ({ time }: { time: number }) => {
      watch.seesLife();
      onTime?.(time);
    };
    if (!engine) watch.allowStart();
    const ready = engine ?? (await startEngine(wasm, watch.signal));
    watch.seesLife();
    ready.on('log', hear);
    ready.on('progress', follow);
    try {
      return await job(ready, log);
    } finally {
      ready.off('log', hear);
      ready.off('progress', follow);
      if (++jobs === mostJobs) endEngine();
      else keepEngine = systemClock.after(restAfter, endEngine);
    }
  });
