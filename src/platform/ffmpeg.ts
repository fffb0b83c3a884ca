import type { FFFSType, FFmpeg } from '@ffmpeg/ffmpeg';
import { clamp } from '../common/numbers';
import type { ReadonlySignal } from '../common/signals';
import { fetched, MediaCommandError, prepareEngine, withEngine } from './ffmpeg-engine';
import { endingOf, files, type Path } from './files';

/** For whoever waits for a file that takes its time. */
export interface WaitOptions {
  /** Hears how much is done, from 0 to 1. */
  onProgress?: ((share: number) => void) | undefined;
  signal?: AbortSignal | undefined;
}

interface RunOptions extends WaitOptions {
  /** Of the result, in milliseconds. */
  duration: number;
}

interface Ffmpeg {
  /** Brings FFmpeg's 30 MB to the device before they are needed. */
  prepare(): Promise<unknown>;
  /** How much of them is there, from 0 to 1. */
  fetched: ReadonlySignal<number>;
  /**
   * Makes a file. The arguments are FFmpeg's own; a path of ours stands after each "-i" and at the end, where the
   * result goes. An aborted signal rejects with its reason and leaves no file.
   */
  run(args: readonly string[], options: RunOptions): Promise<void>;
  /** What FFmpeg reports about a file; nothing when that holds neither pictures nor sound. */
  probe(file: Path, signal?: AbortSignal): Promise<unknown>;
}

/** Left to itself, FFmpeg can ask for more than its 32 threads, and then waits for ever. With these, 23 are enough. */
const threads = ['-threads', '4'];
const filterThreads = ['-filter_threads', '2', '-filter_complex_threads', '2'];

/** Where FFmpeg sees the files, without a copy of them. */
const inputs = '/inputs';

async function mount(engine: FFmpeg, paths: readonly Path[]): Promise<void> {
  const open = async (path: Path, place: number) => ({ name: place + endingOf(path), data: await files.open(path) });
  const blobs = await Promise.all(paths.map(open));
  // It is still there after an earlier job.
  await engine.createDir(inputs).catch(() => undefined);
  await engine.mount('WORKERFS' as FFFSType, { blobs }, inputs);
}

/** Fetching FFmpeg takes this part of the progress when it isn't there yet. */
const fetching = 0.3;

export const ffmpeg: Ffmpeg = {
  prepare: prepareEngine,
  fetched,

  async run(args, { duration, onProgress, signal }) {
    const paths: Path[] = [];
    const inner = args.slice(0, -1).flatMap((arg, place) => {
      if (arg === '-i') return [...threads, arg];
      if (args[place - 1] !== '-i') return [arg];
      return [`${inputs}/${paths.push(arg) - 1}${endingOf(arg)}`];
    });
    const to = args.at(-1) as Path;
    const result = `/result${endingOf(to)}`;

    const start = fetched.peek() === 1 ? 0 : fetching;
    const stopFollowing = start ? fetched.subscribe((share) => onProgress?.(share * start)) : undefined;
    // Before the first frame it tells nonsense.
    const onTime = (time: number) =>
      Number.isSafeInteger(time) && onProgress?.(start + (1 - start) * clamp(time / 1000 / duration, 0, 1));
    try {
      await withEngine({ signal, onTime }, async (engine, log) => {
        await mount(engine, paths);
        const code = await engine.exec([...filterThreads, ...inner, ...threads, result]);
        if (code !== 0) throw new MediaCommandError(code, log.join('\n'));
        const data = await engine.readFile(result);
        await engine.deleteFile(result);
        await engine.unmount(inputs);
        await files.write(to, data as Uint8Array<ArrayBuffer>);
      });
    } finally {
      stopFollowing?.();
    }
  },

  probe: (file, signal) =>
    withEngine({ signal }, async (engine) => {
      await mount(engine, [file]);
      const target = '/report.json';
      const wanted = ['-print_format', 'json', '-show_format', '-show_streams'];
      // It answers -1 also when all went well.
      await engine.ffprobe(['-v', 'error', ...wanted, '-i', `${inputs}/0${endingOf(file)}`, '-o', target]);
      const report = JSON.parse(String(await engine.readFile(target, 'utf8')));
      await engine.unmount(inputs);
      return report.format && report;
    }),
};
