import { execFile, spawn } from 'node:child_process';
import { copyFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { promisify } from 'node:util';
import type { Picture, Size } from '../../../server/art/kit/picture.ts';
import { type Mood, soundtrack } from './sound.ts';

/** Prepares what stands still, then draws the picture of any second. */
export type Scene = (size: Size) => Promise<(second: number) => Promise<Picture> | Picture>;

export interface Film {
  seconds: number;
  mood: Mood;
  scene: Scene;
  /** The second that the still shows. */
  still?: number;
}

const rate = 24;
/** So many pictures run over from the end into the start, so that the clip loops without a jump. */
const overlap = 14;

const screenBytes = (picture: Picture) => picture.toSharp().removeAlpha().raw().toBuffer();

/** All pictures of a film, as bytes. It may begin at any second, since it goes round. */
async function* picturesOf(film: Film, size: Size, start: number): AsyncGenerator<Buffer> {
  const count = Math.round(film.seconds * rate);
  const frameOf = await film.scene(size);
  for (let index = 0; index < count; index++) {
    const frame = await frameOf(start + index / rate);
    if (index < overlap) {
      const last = await frameOf(start + (count + index) / rate);
      const share = (index + 0.5) / overlap;
      for (let at = 0; at < frame.data.length; at++) {
        frame.data[at] = (last.data[at] as number) * (1 - share) + (frame.data[at] as number) * share;
      }
    }
    yield await screenBytes(frame);
  }
}

async function encode(pictures: AsyncIterable<Buffer>, size: Size, options: string[], target: string): Promise<void> {
  const draft = join(tmpdir(), `art-${process.pid}.mp4`);
  const input = `-f rawvideo -pix_fmt rgb24 -s ${size.width}x${size.height} -r ${rate} -i -`.split(' ');
  const output = '-c:v libx264 -pix_fmt yuv420p -movflags +faststart'.split(' ');
  const encoder = spawn('ffmpeg', ['-v', 'error', '-y', ...input, ...options, ...output, draft], {
    stdio: ['pipe', 'inherit', 'inherit'],
  });
  const done = new Promise<void>((resolve, reject) => {
    encoder.on('error', reject);
    encoder.on('close', (code) => (code === 0 ? resolve() : reject(new Error(`ffmpeg gave ${code} for ${target}`))));
  });
  for await (const bytes of pictures) {
    if (!encoder.stdin.write(bytes)) await new Promise((resolve) => encoder.stdin.once('drain', resolve));
  }
  encoder.stdin.end();
  await done;
  await copyFile(draft, target);
  await rm(draft);
}

/** The second that says most about a film. */
const bestOf = ({ still, seconds }: Film) => still ?? seconds * 0.4;

/** Draws a film into an MP4 file with sound, and its still. */
export async function shoot(film: Film, size: Size, clipFile: string, stillFile: string): Promise<void> {
  const sound = join(tmpdir(), `art-${process.pid}.wav`);
  await writeFile(sound, soundtrack(film.seconds, film.mood));
  const options = ['-i', sound, ...'-preset slow -crf 25 -c:a aac -b:a 72k -shortest'.split(' ')];
  await encode(picturesOf(film, size, 0), size, options, clipFile);
  await rm(sound);
  const still = await (await film.scene(size))(bestOf(film));
  await still.toSharp().removeAlpha().webp({ quality: 84, effort: 5 }).toFile(stillFile);
}

/** The music of a film alone, for clips of any length. */
export async function writeMusic({ mood }: Film, seconds: number, target: string): Promise<void> {
  const sound = join(tmpdir(), `art-${process.pid}.wav`);
  await writeFile(sound, soundtrack(seconds, mood));
  await promisify(execFile)('ffmpeg', ['-v', 'error', '-y', '-i', sound, '-c:a', 'aac', '-b:a', '96k', target]);
  await rm(sound);
}

/** Draws a film without sound. It begins with its best picture, which becomes the cover of a user's clip. */
export async function shootSilent(film: Film, size: Size, target: string): Promise<void> {
  await encode(
    picturesOf(film, size, bestOf(film)),
    size,
    '-preset slower -crf 27 -maxrate 2600k -bufsize 5200k'.split(' '),
    target,
  );
}
