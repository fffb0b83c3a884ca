import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { promisedFilm, videoSamples } from '../content/video-samples.ts';
import { mediaFolder } from '../storage.ts';
import { makeClip } from './clip-maker.ts';
import { runFfmpeg } from './ffmpeg.ts';

let folder: string;
beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), 'clip-'));
});
afterAll(() => rmSync(folder, { recursive: true }));

it('draws a clip with sound whose first picture shows the subject', async () => {
  await makeClip({ target: join(folder, 'clip.mp4'), seconds: 0.5, sentence: 'A red balloon over the sea' });
  await runFfmpeg(folder, ['-i', 'clip.mp4', '-frames:v', '1', 'first.png']);
  await runFfmpeg(folder, ['-i', 'clip.mp4', '-ac', '1', '-ar', '1000', '-f', 's16le', 'sound.raw']);
  const { data, info } = await sharp(join(folder, 'first.png')).raw().toBuffer({ resolveWithObject: true });
  expect(info).toMatchObject({ width: 720, height: 1280, channels: 3 });
  let reds = 0;
  for (let at = 0; at < data.length; at += 3)
    if ((data[at] as number) > 1.6 * Math.max(data[at + 1] as number, data[at + 2] as number)) reds++;
  expect(reds / (720 * 1280)).toBeGreaterThan(0.03);
  expect(readFileSync(join(folder, 'sound.raw')).some((byte) => byte > 0)).toBe(true);
});

it('leaves nothing of a clip that fails', async () => {
  const target = join(mkdtempSync(join(folder, 'broken-')), 'clip.mp4');
  const video = join(folder, 'broken');
  writeFileSync(video, 'no video');
  await expect(makeClip({ target, video, seconds: 1, sentence: '' })).rejects.toThrow(/Invalid data/);
  expect(readdirSync(dirname(target))).toEqual([]);
});

it('tells why nothing can be made of a photo, in the language of who sent it', async () => {
  const picture = join(import.meta.dirname, '../../tools/assets/photos/coffee.webp');
  const order = { target: join(folder, 'none.mp4'), picture, way: { kind: 'hug' }, seconds: 1, sentence: '' } as const;
  await expect(makeClip({ ...order, language: 'de' })).rejects.toThrow(/^Wähle ein Foto von zwei Personen/);
});

it.each(videoSamples)('has the film that "$name" promises', ({ prompt }) => {
  expect(existsSync(join(mediaFolder, 'films', `${promisedFilm(prompt)}.mp4`))).toBe(true);
});
