import { spawn } from 'node:child_process';
import { copyFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Picture, type Size } from '../../../server/art/kit/picture.ts';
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

/** Draws a film into an MP4 file with sound, and its still. */
export async function shoot(film: Film, size: Size, clipFile: string, stillFile: string): Promise<void> {
  const count = Math.round(film.seconds * rate);
  const frameOf = await film.scene(size);
  const draft = join(tmpdir(), `art-${process.pid}`);
  const sound = `${draft}.wav`;
  await writeFile(sound, soundtrack(film.seconds, film.mood));
  const input = `-f rawvideo -pix_fmt rgb24 -s ${size.width}x${size.height} -r ${rate} -i - -i`.split(' ');
  const output =
    '-c:v libx264 -preset slow -crf 25 -pix_fmt yuv420p -movflags +faststart -c:a aac -b:a 72k -shortest'.split(' ');
  const encoder = spawn('ffmpeg', ['-v', 'error', '-y', ...input, sound, ...output, `${draft}.mp4`], {
    stdio: ['pipe', 'inherit', 'inherit'],
  });
  const done = new Promise<void>((resolve, reject) => {
    encoder.on('error', reject);
    encoder.on('close', (code) => (code === 0 ? resolve() : reject(new Error(`ffmpeg gave ${code} for ${clipFile}`))));
  });
  for (let index = 0; index < count; index++) {
    let frame = await frameOf(index / rate);
    if (index < overlap) {
      const last = await frameOf((count + index) / rate);
      const share = (index + 0.5) / overlap;
      const mixed = new Picture(size.width, size.height);
      for (let at = 0; at < mixed.data.length; at++) {
        mixed.data[at] = (last.data[at] as number) * (1 - share) + (frame.data[at] as number) * share;
      }
      frame = mixed;
    }
    const bytes = await screenBytes(frame);
    if (!encoder.stdin.write(bytes)) await new Promise((resolve) => encoder.stdin.once('drain', resolve));
  }
  encoder.stdin.end();
  await done;
  await copyFile(`${draft}.mp4`, clipFile);
  await Promise.all([rm(sound), rm(`${draft}.mp4`)]);
  const still = await frameOf(film.still ?? film.seconds * 0.4);
  await still.toSharp().removeAlpha().webp({ quality: 84, effort: 5 }).toFile(stillFile);
}
