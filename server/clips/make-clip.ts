// Makes one clip; its order comes as JSON in the first argument.
import { mkdtempSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import process from 'node:process';
import { Camera, pictureLayer } from './camera.ts';
import { drawCaption } from './caption.ts';
import type { ClipOrder } from './clip-maker.ts';
import { framesInput, runFfmpeg } from './ffmpeg.ts';
import { frame, frameRate } from './frame.ts';
import { drawScene } from './scene.ts';
import { compose } from './sound.ts';

const order: ClipOrder = JSON.parse(process.argv[2] ?? '');
const seed = [...order.caption].reduce((sum, letter) => (sum * 31 + (letter.codePointAt(0) ?? 0)) % 1_000_003, 7);

async function makeIn(folder: string): Promise<void> {
  const layers = order.picture ? [await pictureLayer(order.picture)] : await drawScene(seed);
  const camera = new Camera(layers);
  const pixels = new Int32Array(frame.width * frame.height);
  const bytes = new Uint8Array(pixels.buffer);
  const count = order.seconds * frameRate;
  const draw = (index: number) => {
    camera.take(index / count, pixels);
    return bytes;
  };
  writeFileSync(join(folder, 'sound.wav'), compose(order.seconds, seed));
  writeFileSync(join(folder, 'caption.png'), await drawCaption(order.caption, frame));
  const raw = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', `${frame.width}x${frame.height}`, '-r', String(frameRate)];
  await runFfmpeg(
    folder,
    [
      ...[...raw, '-i', framesInput, '-i', 'caption.png', '-i', 'sound.wav'],
      ...['-filter_complex', '[0][1]overlay,format=yuv420p[v]', '-map', '[v]', '-map', '2:a'],
      ...['-c:v', 'libx264', '-preset', 'veryfast', '-crf', '22', '-c:a', 'aac', '-b:a', '128k'],
      ...['-movflags', '+faststart', 'clip.mp4'],
    ],
    { count, draw },
  );
}

const folder = mkdtempSync(join(dirname(order.target), 'making-'));
try {
  await makeIn(folder);
  renameSync(join(folder, 'clip.mp4'), order.target);
} finally {
  rmSync(folder, { recursive: true, force: true });
}
