import { expect, test } from 'vitest';
import { files } from '../platform/files';
import { clearTempWorkDirs, galleryDirectory, initAppDirectories } from './directories';

test('directories are known after start-up only, which also removes unfinished files', async () => {
  expect(galleryDirectory).toThrow('Not init.');
  await files.write('/.unfinished/half', 'x');
  await initAppDirectories();
  expect(galleryDirectory()).toBe('/data/.gallery');
  expect(await files.exists('/.unfinished/half')).toBe(false);
});

test('clearing takes files in the work folders only, and leaves the folders', async () => {
  for (const path of ['composites/a/b.png', 'composites/c.png', 'magic/d.png', 'downloads/e.mp4']) {
    await files.write(`/cache/${path}`, 'x');
  }
  await clearTempWorkDirs();
  expect(await files.list('/cache/composites')).toEqual([{ name: 'a', isFolder: true }]);
  expect(await files.list('/cache/composites/a')).toEqual([]);
  expect(await files.list('/cache/magic')).toEqual([]);
  expect(await files.exists('/cache/downloads/e.mp4')).toBe(true);
});
