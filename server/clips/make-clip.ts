// Makes one clip; its order comes as JSON in the first argument.
import { copyFileSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import process from 'node:process';
import type { ClipOrder } from './clip-maker.ts';
import { type Frames, framesInput, runFfmpeg, uploaded } from './ffmpeg.ts';
import { frame, frameRate } from './frame.ts';
import { movePhoto } from './photo.ts';
import { rehearse } from './scene/film.ts';
import { tell } from './scene/story.ts';
import { compose } from './sound.ts';

const order: ClipOrder = JSON.parse(process.argv[2] ?? '');
const seed = [...order.sentence].reduce((sum, letter) => (sum * 31 + (letter.codePointAt(0) ?? 0)) % 1_000_003, 7);
const folder = mkdtempSync(join(dirname(order.target), 'making-'));
const size = `${frame.width}:${frame.height}`;

/** What is seen: an input of FFmpeg, and how it becomes the clip's pictures. */
interface Sight {
  input: string[];
  output: string[];
  frames?: Frames;
}

const encoded = ['-c:v', 'libx264', '-preset', 'veryfast', '-crf', '22'];

/** A film that is already there goes round until the clip is over. */
const keptFilm = (film: string): Sight => {
  copyFileSync(film, join(folder, 'film.mp4'));
  return { input: ['-stream_loop', '-1', '-i', 'film.mp4'], output: ['-c:v', 'copy'] };
};

/** An uploaded video takes on the colors of a film. */
function gradedVideo(video: string): Sight {
  copyFileSync(video, join(folder, 'source'));
  const fit = `fps=${frameRate},scale=${size}:force_original_aspect_ratio=increase,crop=${size}`;
  const colors = 'colorbalance=rs=-0.08:bs=0.12:rh=0.1:bh=-0.08,eq=saturation=1.25:contrast=1.06,vignette=PI/5';
  return { input: uploaded('source'), output: ['-vf', `${fit},${colors},format=yuv420p`, ...encoded] };
}

/** The uploaded picture moves, or what the sentence tells is drawn. */
async function drawnFrames(): Promise<Sight> {
  const draw = order.picture
    ? await movePhoto(order.picture, order.sentence, order.seconds)
    : await rehearse(tell(order.sentence));
  const pixels = new Int32Array(frame.width * frame.height);
  const bytes = new Uint8Array(pixels.buffer);
  const drawn = (index: number) => {
    draw(index / frameRate, pixels);
    return bytes;
  };
  const format = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', size.replace(':', 'x'), '-r', String(frameRate)];
  return {
    input: [...format, '-i', framesInput],
    output: ['-vf', 'format=yuv420p', ...encoded],
    // Without any frame FFmpeg would wait for ever.
    frames: { count: Math.max(1, Math.round(order.seconds * frameRate)), draw: drawn },
  };
}

/** A video keeps its own sound. What has none gets music. */
async function addSound(): Promise<void> {
  const hasSound =
    order.video &&
    (await runFfmpeg(folder, [...uploaded('source'), '-vn', 'sound.wav']).then(
      () => true,
      () => false,
    ));
  if (!hasSound) writeFileSync(join(folder, 'sound.wav'), compose(order.seconds, seed));
}

function see(): Sight | Promise<Sight> {
  if (order.video) return gradedVideo(order.video);
  return order.film ? keptFilm(order.film) : drawnFrames();
}

try {
  const { input, output, frames } = await see();
  await addSound();
  const result = [
    ...[...input, '-i', 'sound.wav', '-t', String(order.seconds), '-map', '0:v', '-map', '1:a', ...output],
    ...['-c:a', 'aac', '-b:a', '128k', '-movflags', '+faststart', 'clip.mp4'],
  ];
  await runFfmpeg(folder, result, frames);
  renameSync(join(folder, 'clip.mp4'), order.target);
} finally {
  rmSync(folder, { recursive: true, force: true });
}
