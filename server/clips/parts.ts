import { writeFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { type Frames, framesInput, runFfmpeg } from './ffmpeg.ts';
import { frameRate, type Size } from './frame.ts';

/** Raw frames on their way into a clip. */
export interface Footage extends Size, Frames {
  pixels: 'rgba' | 'yuv420p';
  /** Makes [seen] of [0:v], each frame by itself. Further inputs are pictures of the folder. */
  filter: string;
  inputs?: string[];
}

const mostParts = Math.max(1, Math.min(6, availableParallelism() - 1));
/** Shorter ones would take longer to begin than to make. */
const shortestPart = 12;

/** Encodes frames in several threads, each a part of them, and gives the input that has them all. */
export async function encodeInParts(folder: string, footage: Footage, options: string[]): Promise<string[]> {
  const { width, height, pixels, count, draw, filter, inputs = [] } = footage;
  const parts = Math.max(1, Math.min(mostParts, Math.floor(count / shortestPart)));
  const format = ['-f', 'rawvideo', '-pix_fmt', pixels, '-s', `${width}x${height}`, '-r', String(frameRate)];
  const others = inputs.flatMap((name) => ['-i', name]);
  const failure = new AbortController();
  const edge = (part: number) => Math.round((part * count) / parts);
  const encode = async (part: number) => {
    const [start, end] = [edge(part), edge(part + 1)];
    const output = ['-filter_complex', filter, '-map', '[seen]', ...options, `${part}.mp4`];
    const own = { count: end - start, draw: (index: number) => draw(start + index) };
    await runFfmpeg(folder, [...format, '-i', framesInput, ...others, ...output], own, failure.signal);
  };
  const runs = Array.from({ length: parts }, (_, part) => encode(part));
  try {
    await Promise.all(runs);
  } catch (error) {
    failure.abort(error);
    await Promise.allSettled(runs);
    throw error;
  }
  // What a file says of its own length is rounded.
  const secondsOf = (part: number) => (edge(part + 1) - edge(part)) / frameRate;
  const list = runs.map((_, part) => `file ${part}.mp4\nduration ${secondsOf(part).toFixed(6)}\n`);
  writeFileSync(join(folder, 'parts'), list.join(''));
  return ['-f', 'concat', '-i', 'parts'];
}
