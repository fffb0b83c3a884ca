// Makes one clip; its order comes as JSON in the first argument.
import { copyFileSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import process from 'node:process';
import type { ClipOrder } from './clip-maker.ts';
import { drawnVideo } from './drawn.ts';
import { type Frames, framesInput, runFfmpeg, uploaded } from './ffmpeg.ts';
import { frame, frameRate, type Size } from './frame.ts';
import { photoFilm } from './photos/photo-film.ts';
import { rehearse } from './scene/film.ts';
import { tellFilm } from './scene/story.ts';
import { compose } from './sound.ts';

const order: ClipOrder = JSON.parse(process.argv[2] ?? '');
const seed = [...order.sentence].reduce((sum, letter) => (sum * 31 + (letter.codePointAt(0) ?? 0)) % 1_000_003, 7);
const folder = mkdtempSync(join(dirname(order.target), 'making-'));

/** What is seen: an input of FFmpeg, and how it becomes the clip's pictures. */
interface Sight {
  input: string[];
  output: string[];
  frames?: Frames;
}

/** Twice as many pixels would otherwise take twice as long. */
const encoded = ['-c:v', 'libx264', '-preset', order.isHd ? 'superfast' : 'veryfast', '-crf', '22'];

/** A film that is already there goes round until the clip is over. */
const keptFilm = (film: string): Sight => {
  copyFileSync(film, join(folder, 'film.mp4'));
  return { input: ['-stream_loop', '-1', '-i', 'film.mp4'], output: ['-map', '0:v', '-c:v', 'copy'] };
};

/** Whatever the size in which it was drawn, an HD clip has so many pixels on its short side. */
const sharper = ({ width, height }: Size) => {
  const scale = 1080 / Math.min(width, height);
  const even = (value: number) => Math.round((value * scale) / 2) * 2;
  return `scale=${even(width)}:${even(height)}:flags=lanczos,unsharp=5:5:0.9:3:3:0,`;
};

/** The uploaded picture moves, or what the sentence tells is drawn. */
async function drawnFrames(): Promise<Sight> {
  const { picture, isPair = false, way = { kind: 'living' }, sentence, seconds, isHd } = order;
  const { size, draw } = picture
    ? await photoFilm({ picture, isPair, way, sentence, seconds })
    : { size: frame, draw: await rehearse(tellFilm(sentence)) };
  const pixels = new Int32Array(size.width * size.height);
  const bytes = new Uint8Array(pixels.buffer);
  const drawn = (index: number) => {
    draw(index / frameRate, pixels);
    return bytes;
  };
  const format = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', `${size.width}x${size.height}`, '-r', String(frameRate)];
  return {
    input: [...format, '-i', framesInput],
    output: ['-map', '0:v', '-vf', `${isHd ? sharper(size) : ''}format=yuv420p`, ...encoded],
    // Without any frame FFmpeg would wait for ever.
    frames: { count: Math.max(1, Math.round(seconds * frameRate)), draw: drawn },
  };
}

/** A video keeps its own sound. What has none gets music. */
async function addSound(): Promise<void> {
  const { video, music, seconds } = order;
  const hasSound =
    video &&
    (await runFfmpeg(folder, [...uploaded('source'), '-vn', 'sound.wav']).then(
      () => true,
      () => false,
    ));
  if (hasSound) return;
  if (!music) return writeFileSync(join(folder, 'sound.wav'), compose(seconds, seed));
  const fade = `afade=t=out:st=${Math.max(0, seconds - 0.6)}:d=0.6`;
  await runFfmpeg(folder, ['-stream_loop', '-1', '-i', music, '-t', String(seconds), '-af', fade, 'sound.wav']);
}

/** An uploaded video is drawn anew. */
async function redrawn(video: string): Promise<Sight> {
  copyFileSync(video, join(folder, 'source'));
  const style = order.way?.kind === 'drawn' ? order.way.style : 'pencil';
  const { input, output } = await drawnVideo(folder, 'source', style);
  return { input, output: [...output, ...encoded] };
}

function see(): Sight | Promise<Sight> {
  if (order.video) return redrawn(order.video);
  return order.film ? keptFilm(order.film) : drawnFrames();
}

try {
  const { input, output, frames } = await see();
  await addSound();
  const result = [
    ...[...input, '-i', 'sound.wav', '-t', String(order.seconds), ...output],
    ...['-map', `${input.filter((word) => word === '-i').length}:a`],
    ...['-c:a', 'aac', '-b:a', '128k', '-movflags', '+faststart', 'clip.mp4'],
  ];
  await runFfmpeg(folder, result, frames);
  renameSync(join(folder, 'clip.mp4'), order.target);
} finally {
  rmSync(folder, { recursive: true, force: true });
}
