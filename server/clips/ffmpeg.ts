import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { fileURLToPath } from 'node:url';

/** Raw frames, drawn one after the other when FFmpeg is ready for them. They are read from `framesInput`. */
export interface Frames {
  count: number;
  draw(index: number): Uint8Array;
}
export const framesInput = 'pipe:0';

/** A user's file as an input. FFmpeg would also open playlists, which name other files of this machine. */
export const uploaded = (name: string) => ['-format_whitelist', 'mov,matroska,avi,mpegts', '-i', name];

/** Runs FFmpeg in a folder: the system's, or else the one that comes as a package. The last argument is the result's name. */
export async function runFfmpeg(folder: string, args: string[], frames: Frames = { count: 0, draw: () => none }) {
  const all = ['-v', 'error', '-y', ...args];
  try {
    await runNative(folder, all, frames);
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code !== 'ENOENT') throw error;
    await runPackaged(folder, all, frames);
  }
}

const none: Uint8Array = new Uint8Array();

async function runNative(folder: string, args: string[], frames: Frames): Promise<void> {
  const ffmpeg = spawn('ffmpeg', args, { cwd: folder, stdio: ['pipe', 'ignore', 'pipe'] });
  const ended = once(ffmpeg, 'close');
  const message = text(ffmpeg.stderr);
  // It closes its input early when it has failed; its message then tells more than ours.
  ffmpeg.stdin.on('error', () => undefined);
  await Promise.race([once(ffmpeg, 'spawn'), ended]);
  for (let index = 0; index < frames.count && ffmpeg.stdin.writable; index++) {
    const isRoomLeft = ffmpeg.stdin.write(frames.draw(index).slice());
    if (!isRoomLeft) await Promise.race([once(ffmpeg.stdin, 'drain').catch(() => undefined), ended]);
  }
  ffmpeg.stdin.end();
  const [code] = await ended;
  if (code !== 0) throw new Error(`FFmpeg ended with ${code}: ${await message}`);
}

interface Core {
  FS: {
    writeFile(name: string, data: Uint8Array): void;
    readFile(name: string): Uint8Array;
    makedev(major: number, minor: number): number;
    registerDevice(device: number, calls: object): void;
    mkdev(path: string, device: number): void;
  };
  setLogger(log: (entry: { message: string }) => void): void;
  exec(...args: string[]): number;
}

/** Several times slower, on one thread, with files in memory. */
async function runPackaged(folder: string, args: string[], frames: Frames): Promise<void> {
  // The package is written for a browser's worker and looks for these.
  Object.assign(globalThis, { self: globalThis, location: { href: '' } });
  // @ts-expect-error: it comes without types
  const { default: createCore } = await import('@ffmpeg/core');
  const wasmBinary = readFileSync(fileURLToPath(import.meta.resolve('@ffmpeg/core/wasm')));
  const core: Core = await createCore({ wasmBinary });
  const log: string[] = [];
  core.setLogger(({ message }) => log.push(message));
  for (const name of readdirSync(folder)) core.FS.writeFile(name, readFileSync(join(folder, name)));
  const device = core.FS.makedev(64, 0);
  core.FS.registerDevice(device, { open: () => undefined, read: reader(frames) });
  core.FS.mkdev('/frames', device);
  const code = core.exec(...args.map((argument) => (argument === framesInput ? '/frames' : argument)));
  if (code !== 0) throw new Error(log.join('\n'));
  const result = args.at(-1) as string;
  writeFileSync(join(folder, result), core.FS.readFile(result));
}

/** Gives out the frames as one long file. */
function reader({ count, draw }: Frames) {
  let index = 0;
  let left: Uint8Array = none;
  return (_stream: unknown, into: Uint8Array, offset: number, length: number): number => {
    if (left.length === 0 && index < count) left = draw(index++);
    const part = left.subarray(0, length);
    into.set(part, offset);
    left = left.subarray(part.length);
    return part.length;
  };
}
