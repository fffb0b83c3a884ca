// Makes one clip; its order comes as JSON in the first argument.
import { copyFileSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import process from 'node:process';
import { readStill, takeFrame } from './camera.ts';
import { drawCaption } from './caption.ts';
import type { ClipOrder } from './clip-maker.ts';
import { type Frames, framesInput, runFfmpeg } from './ffmpeg.ts';
import { frame, frameRate } from './frame.ts';
import { drawPlace } from './scene.ts';
import { compose } from './sound.ts';
import { drawWeather } from './weather.ts';

const order: ClipOrder = JSON.parse(process.argv[2] ?? '');
const seed = [...order.caption].reduce((sum, letter) => (sum * 31 + (letter.codePointAt(0) ?? 0)) % 1_000_003, 7);
const folder = mkdtempSync(join(dirname(order.target), 'making-'));
const size = `${frame.width}:${frame.height}`;

/** What is seen: an input of FFmpeg, and what is done to it. */
interface Sight {
  input: string[];
  filter: string;
  frames?: Frames;
}

/** An uploaded picture tilts a little, as if its lower part were nearer. */
const tilted = { horizon: 0.42, nearness: (_across: number, down: number) => 0.25 + 0.8 * Math.max(0, down) };

/** The camera moves slowly into the picture, or into a drawn place. */
async function stillInMotion(): Promise<Sight> {
  const { still, weather } = order.picture
    ? { still: await readStill(order.picture, tilted), weather: undefined }
    : await drawPlace(order.caption, seed);
  const pixels = new Int32Array(frame.width * frame.height);
  const bytes = new Uint8Array(pixels.buffer);
  // Without any frame FFmpeg would wait for ever.
  const count = Math.max(1, Math.round(order.seconds * frameRate));
  const draw = (index: number) => {
    takeFrame(still, index / count, pixels);
    if (weather) drawWeather(weather, index / frameRate, pixels);
    return bytes;
  };
  const format = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', size.replace(':', 'x'), '-r', String(frameRate)];
  return { input: [...format, '-i', framesInput], filter: 'null', frames: { count, draw } };
}

/** An uploaded video takes on the colors of a film. */
function gradedVideo(video: string): Sight {
  copyFileSync(video, join(folder, 'source'));
  const fit = `fps=${frameRate},scale=${size}:force_original_aspect_ratio=increase,crop=${size}`;
  const colors = 'colorbalance=rs=-0.08:bs=0.12:rh=0.1:bh=-0.08,eq=saturation=1.25:contrast=1.06,vignette=PI/5';
  return { input: ['-i', 'source'], filter: `${fit},${colors}` };
}

/** A video keeps its own sound. What has none gets music. */
async function addSound(): Promise<void> {
  const hasSound =
    order.video &&
    (await runFfmpeg(folder, ['-i', 'source', '-vn', 'sound.wav']).then(
      () => true,
      () => false,
    ));
  if (!hasSound) writeFileSync(join(folder, 'sound.wav'), compose(order.seconds, seed));
}

try {
  const { input, filter, frames } = order.video ? gradedVideo(order.video) : await stillInMotion();
  await addSound();
  writeFileSync(join(folder, 'caption.png'), await drawCaption(order.caption));
  const caption = ['-loop', '1', '-framerate', String(frameRate), '-i', 'caption.png'];
  // The first frame is the clip's cover, which nothing is written on.
  const filters = `[0]${filter}[seen];[1]fade=in:st=0.3:d=0.5:alpha=1[told];[seen][told]overlay=0:H-h,format=yuv420p[v]`;
  const result = [
    ...[...input, ...caption, '-i', 'sound.wav', '-t', String(order.seconds)],
    ...['-filter_complex', filters, '-map', '[v]', '-map', '2:a'],
    ...['-c:v', 'libx264', '-preset', 'veryfast', '-crf', '22', '-c:a', 'aac', '-b:a', '128k'],
    ...['-movflags', '+faststart', 'clip.mp4'],
  ];
  await runFfmpeg(folder, result, frames);
  renameSync(join(folder, 'clip.mp4'), order.target);
} finally {
  rmSync(folder, { recursive: true, force: true });
}
