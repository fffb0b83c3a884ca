import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { runFfmpeg } from './ffmpeg.ts';
import { encodeInParts, type Footage } from './parts.ts';

let folder: string;
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'parts-'));
});
afterEach(() => rmSync(folder, { recursive: true }));

const size = { width: 32, height: 32 };
const count = 61;
/** Each frame is a little brighter than the one before. */
const footage: Footage = {
  ...size,
  count,
  draw: (index) => new Uint8Array(size.width * size.height * 4).fill(4 * index),
  pixels: 'rgba',
  filter: '[0:v]format=yuv420p[seen]',
};
const encoding = ['-c:v', 'libx264', '-preset', 'superfast'];

it('joins the parts with every frame once and in its place', async () => {
  const joined = await encodeInParts(folder, footage, encoding);
  await runFfmpeg(folder, [...joined, '-f', 'rawvideo', '-pix_fmt', 'gray', 'seen']);
  const bytes = readFileSync(join(folder, 'seen'));
  const seen = Array.from({ length: bytes.length / 1024 }, (_, index) => Math.round((bytes[index * 1024] ?? 0) / 4));
  expect(seen).toEqual(Array.from({ length: count }, (_, index) => index));
});

it('fails as a whole when one frame does', async () => {
  const draw = (index: number) => {
    if (index === count - 1) throw new Error('no picture');
    return footage.draw(index);
  };
  await expect(encodeInParts(folder, { ...footage, draw }, encoding)).rejects.toThrow('no picture');
});
