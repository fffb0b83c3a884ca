import { beforeAll, expect, test } from 'vitest';
import { plainPicture } from '../../../tests/picture';
import { initAppDirectories } from '../../data/directories';
import { files } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import { videoPlayers } from '../../platform/video-player';
import { makeBeforeAfterClip } from './before-after-clip';
import { probeVideo } from './probe';

const [red, blue, wide, to] = ['/cache/red.png', '/cache/blue.png', '/cache/wide.png', '/cache/composites/a/clip.mp4'];

const paint = async (path: string, color: string, width: number, height: number) =>
  files.write(path, await plainPicture(width, height, color));

beforeAll(async () => {
  await initAppDirectories();
  await Promise.all([paint(red, 'red', 300, 400), paint(blue, 'blue', 600, 804), paint(wide, 'blue', 600, 500)]);
});

const leftovers = async () => (await files.list('/cache/VideoMaker')).filter(({ name }) => name.endsWith('.png'));

test('one picture is wiped away from the other, with music; nothing else is left', async () => {
  const progress: number[] = [];
  await makeBeforeAfterClip({ before: red, after: blue, to }, { onProgress: (share) => progress.push(share) });
  expect(await probeVideo(to)).toMatchObject({ width: 288, height: 384, hasSound: true });
  expect(Math.abs(((await probeVideo(to))?.duration ?? 0) - 5000)).toBeLessThan(150);
  expect(progress.at(-1)).toBeCloseTo(1);
  expect(await leftovers()).toEqual([]);

  const player = videoPlayers.create(to);
  await player.initialize();
  /** What is seen at the left and at the right edge. */
  const colours = async (ms: number) => {
    await player.seek(ms);
    const frame = await createImageBitmap(player.element);
    const pixels = pictures.pixels(frame);
    return [10, 278].map((x) => ((pixels[(192 * 288 + x) * 4] ?? 0) > 128 ? 'red' : 'blue'));
  };
  for (const [ms, seen] of [
    [200, ['red', 'red']],
    [2000, ['blue', 'red']],
    [4500, ['blue', 'blue']],
  ] as const) {
    // The player tells that it is there a little before its frame is.
    await expect.poll(() => colours(ms)).toEqual(seen);
  }
  player.dispose();
});

test('pictures of other shapes, and a cancelled job, leave nothing behind', async () => {
  await files.remove(to);
  await expect(makeBeforeAfterClip({ before: red, after: wide, to })).rejects.toThrow('Image Aspect error! 0.75, 1.2');
  const end = new AbortController();
  const options = { signal: end.signal, onProgress: () => end.abort('enough') };
  await expect(makeBeforeAfterClip({ before: red, after: blue, to }, options)).rejects.toBe('enough');
  expect([await files.exists(to), await leftovers()]).toEqual([false, []]);
});
