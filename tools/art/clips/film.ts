import { copyFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Picture, Size } from '../../../server/art/kit/picture.ts';
import { framesInput, runFfmpeg } from '../../../server/clips/ffmpeg.ts';
import { convert, inPassingFolder } from './convert.ts';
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

/** Draws any picture of a film, as bytes. It may begin at any second, since it goes round. */
async function picturesOf(film: Film, size: Size, start: number) {
  const count = Math.round(film.seconds * rate);
  const frameOf = await film.scene(size);
  return {
    count,
    async draw(index: number): Promise<Buffer> {
      const frame = await frameOf(start + index / rate);
      if (index < overlap) {
        const last = await frameOf(start + (count + index) / rate);
        const share = (index + 0.5) / overlap;
        for (let at = 0; at < frame.data.length; at++) {
          frame.data[at] = (last.data[at] as number) * (1 - share) + (frame.data[at] as number) * share;
        }
      }
      return screenBytes(frame);
    },
  };
}

interface Shooting {
  start: number;
  options: string;
  sound?: Buffer;
}

const encode = (film: Film, size: Size, { start, options, sound }: Shooting, target: string): Promise<void> =>
  inPassingFolder(async (folder) => {
    if (sound) await writeFile(join(folder, 'sound.wav'), sound);
    const input = `-f rawvideo -pix_fmt rgb24 -s ${size.width}x${size.height} -r ${rate} -i ${framesInput}`;
    const output = `${options} -c:v libx264 -pix_fmt yuv420p -movflags +faststart clip.mp4`;
    const args = `${input} ${sound ? '-i sound.wav -shortest ' : ''}${output}`.split(' ');
    await runFfmpeg(folder, args, await picturesOf(film, size, start));
    await copyFile(join(folder, 'clip.mp4'), target);
  });

/** The second that says most about a film. */
const bestOf = ({ still, seconds }: Film) => still ?? seconds * 0.4;

/** Draws a film into an MP4 file with sound, and its still. */
export async function shoot(film: Film, size: Size, clipFile: string, stillFile: string): Promise<void> {
  const sound = soundtrack(film.seconds, film.mood);
  await encode(film, size, { start: 0, options: '-preset slow -crf 25 -c:a aac -b:a 72k', sound }, clipFile);
  const still = await (await film.scene(size))(bestOf(film));
  await still.toSharp().removeAlpha().webp({ quality: 84, effort: 5 }).toFile(stillFile);
}

/** The music of a film alone, for clips of any length. */
export const writeMusic = ({ mood }: Film, seconds: number, target: string): Promise<void> =>
  inPassingFolder(async (folder) => {
    const sound = join(folder, 'sound.wav');
    await writeFile(sound, soundtrack(seconds, mood));
    await convert(sound, target, '-c:a aac -b:a 96k');
  });

/** Draws a film without sound. It begins with its best picture, which becomes the cover of a user's clip. */
export const shootSilent = (film: Film, size: Size, target: string): Promise<void> =>
  encode(film, size, { start: bestOf(film), options: '-preset slower -crf 27 -maxrate 2600k -bufsize 5200k' }, target);
