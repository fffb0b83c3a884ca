import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { framesInput, runFfmpeg, uploaded } from './ffmpeg.ts';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'ffmpeg-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

const raw = (size: string) => ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', size, '-i', framesInput];

it('tells what FFmpeg says when it gives up in the middle of the frames', async () => {
  const frame = new Uint8Array(720 * 1280 * 4);
  const run = runFfmpeg(folder, [...raw('720x1280'), '-c:v', 'nonsense', 'clip.mp4'], {
    count: 100,
    draw: () => frame,
  });
  await expect(run).rejects.toThrow(/nonsense/);
});

it("takes a user's video, but no playlist that names another file", async () => {
  const frame = new Uint8Array(16 * 16 * 4);
  await runFfmpeg(folder, [...raw('16x16'), 'private.mp4'], { count: 5, draw: () => frame });
  await runFfmpeg(folder, [...uploaded('private.mp4'), 'clip.mp4']);
  writeFileSync(join(folder, 'upload'), 'ffconcat version 1.0\nfile private.mp4\n');
  await expect(runFfmpeg(folder, [...uploaded('upload'), 'clip.mp4'])).rejects.toThrow(/whitelist/);
});
