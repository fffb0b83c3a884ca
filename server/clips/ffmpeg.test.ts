import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { framesInput, runFfmpeg } from './ffmpeg.ts';

it('tells what FFmpeg says when it gives up in the middle of the frames', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'ffmpeg-'));
  const input = ['-f', 'rawvideo', '-pix_fmt', 'rgba', '-s', '720x1280', '-i', framesInput];
  const frame = new Uint8Array(720 * 1280 * 4);
  const run = runFfmpeg(folder, [...input, '-c:v', 'nonsense', 'clip.mp4'], { count: 100, draw: () => frame });
  await expect(run).rejects.toThrow(/nonsense/);
  rmSync(folder, { recursive: true });
});
