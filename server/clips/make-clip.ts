// Makes one clip; its order comes as JSON in the first argument.
import { copyFileSync, mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { constants, setPriority } from 'node:os';
import { dirname, join } from 'node:path';
import process from 'node:process';
import { Refusal } from '../pictures/refusal.ts';
import { type ClipOrder, refusal } from './clip-maker.ts';
import { drawnVideo } from './drawn.ts';
import { runFfmpeg, uploaded } from './ffmpeg.ts';
import { frame, frameRate, type Size } from './frame.ts';
import { encodeInParts, type Footage } from './parts.ts';
import { photoFilm } from './photos/photo-film.ts';
import { rehearse } from './scene/film.ts';
import { tellFilm } from './scene/story.ts';
import { compose } from './sound.ts';

// The app's requests come first.
setPriority(constants.priority.PRIORITY_BELOW_NORMAL);
// The backend holds the other end. Without it nobody waits for the clip.
process.stdin.on('end', () => process.exit(1)).resume();
process.stdin.unref();

const order: ClipOrder = JSON.parse(process.argv[2] ?? '');
const seed = [...order.sentence].reduce((sum, letter) => (sum * 31 + (letter.codePointAt(0) ?? 0)) % 1_000_003, 7);
const frames = Math.max(1, Math.round(order.seconds * frameRate));
const folder = mkdtempSync(join(dirname(order.target), 'making-'));
process.on('exit', () => rmSync(folder, { recursive: true, force: true }));

/** Takes a file of ours along, since FFmpeg knows only this folder. */
function bring(file: string, name: string): string {
  copyFileSync(file, join(folder, name));
  return name;
}

/** Whatever the size in which it was drawn, an HD clip has so many pixels on its short side. */
const sharper = ({ width, height }: Size) => {
  const scale = 1080 / Math.min(width, height);
  const even = (value: number) => Math.round((value * scale) / 2) * 2;
  return `scale=${even(width)}:${even(height)}:flags=lanczos,unsharp=5:5:0.9:3:3:0,`;
};

/** The uploaded picture moves, or what the sentence tells is drawn. */
async function drawnFrames(): Promise<Footage> {
  const { picture, isPair = false, way = { kind: 'living' }, sentence, seconds, isHd } = order;
  const { size, draw } = picture
    ? await photoFilm({ picture, isPair, way, sentence, seconds })
    : { size: frame, draw: await rehearse(tellFilm(sentence)) };
  const pixels = new Int32Array(size.width * size.height);
  const bytes = new Uint8Array(pixels.buffer);
  return {
    ...size,
    pixels: 'rgba',
    count: frames,
    draw(index) {
      draw(index / frameRate, pixels);
      return bytes;
    },
    filter: `[0:v]${isHd ? sharper(size) : ''}format=yuv420p[seen]`,
  };
}

/** An uploaded video is drawn anew. */
function redrawn(video: string): Promise<Footage> {
  const style = order.way?.kind === 'drawn' ? order.way.style : 'pencil';
  return drawnVideo(folder, bring(video, 'source'), style, order.seconds);
}

/** What is seen, as an input of FFmpeg. */
async function see(): Promise<string[]> {
  const { film, video } = order;
  if (film && !video) {
    // A film that is already there goes round until the clip is over.
    const round = ['-stream_loop', '-1', '-i', bring(film, 'film.mp4'), '-frames:v', String(frames)];
    await runFfmpeg(folder, [...round, '-c:v', 'copy', 'seen.mp4']);
    return ['-i', 'seen.mp4'];
  }
  const footage = await (video ? redrawn(video) : drawnFrames());
  const draw = (index: number) => {
    // The backend counts them.
    process.stdout.write('.');
    return footage.draw(index);
  };
  return encodeInParts(folder, { ...footage, draw }, ['-c:v', 'libx264', '-preset', 'superfast', '-crf', '22']);
}

/** A video keeps its own sound. What has none gets music. */
async function addSound(): Promise<void> {
  const { video, music, seconds } = order;
  // Sound that begins late, or has gaps, stays in step with the pictures.
  const inStep = ['-vn', '-af', 'aresample=async=1:first_pts=0'];
  const hasSound =
    video &&
    (await runFfmpeg(folder, [...uploaded(bring(video, 'heard')), ...inStep, 'sound.wav']).then(
      () => true,
      () => false,
    ));
  if (hasSound) return;
  if (!music) return writeFileSync(join(folder, 'sound.wav'), compose(seconds, seed));
  const fade = `afade=t=out:st=${Math.max(0, seconds - 0.6)}:d=0.6`;
  const input = ['-stream_loop', '-1', '-i', bring(music, 'music')];
  await runFfmpeg(folder, [...input, '-t', String(seconds), '-af', fade, 'sound.wav']);
}

const [seen] = await Promise.all([see(), addSound()]).catch((error) => {
  if (!(error instanceof Refusal)) throw error;
  process.stderr.write(error.in(order.language));
  process.exit(refusal);
});
const both = [...seen, '-t', String(order.seconds), '-i', 'sound.wav', '-map', '0:v', '-map', '1:a'];
await runFfmpeg(folder, [
  ...both,
  '-c:v',
  'copy',
  '-c:a',
  'aac',
  '-b:a',
  '128k',
  '-movflags',
  '+faststart',
  'clip.mp4',
]);
renameSync(join(folder, 'clip.mp4'), order.target);
