import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { MessageChannel, Worker } from 'node:worker_threads';

/** Raw frames, drawn one after the other when FFmpeg is ready for them. They are read from `framesInput`. */
export interface Frames {
  count: number;
  draw(index: number): Uint8Array | Promise<Uint8Array>;
}
export const framesInput = '/frames';

/** A user's file as an input. FFmpeg would also open playlists, which name other files. */
export const uploaded = (name: string) => ['-format_whitelist', 'mov,matroska,avi,mpegts', '-i', name];

/** All threads share what is compiled. */
let engine: Promise<WebAssembly.Module> | undefined;
const compile = async () =>
  WebAssembly.compile(await readFile(fileURLToPath(import.meta.resolve('@ffmpeg/core/wasm'))));

const thread = join(import.meta.dirname, 'ffmpeg-thread.mjs');
const none: Uint8Array = new Uint8Array();

/** Runs FFmpeg in a thread of its own. It knows the files of one folder and nothing else of this machine. */
export async function runFfmpeg(
  folder: string,
  args: string[],
  { count, draw }: Frames = { count: 0, draw: () => none },
  cancel?: AbortSignal,
): Promise<void> {
  engine ??= compile();
  const { port1: frames, port2 } = new MessageChannel();
  const signal = new Int32Array(new SharedArrayBuffer(4));
  const workerData = { engine: await engine, folder, args, frames: port2, signal };
  cancel?.throwIfAborted();
  const ffmpeg = new Worker(thread, { workerData, transferList: [port2], execArgv: [] });
  const failure = new AbortController();
  let index = 0;
  const give = async () => {
    frames.postMessage(index < count ? await draw(index++) : none);
    Atomics.store(signal, 0, 1);
    Atomics.notify(signal, 0);
  };
  ffmpeg.on('message', () => void give().catch((error) => failure.abort(error)));
  const stop = AbortSignal.any([failure.signal, ...(cancel ? [cancel] : [])]);
  stop.addEventListener('abort', () => void ffmpeg.terminate());
  await once(ffmpeg, 'exit');
  stop.throwIfAborted();
}
