import { expect, test } from 'vitest';
import { galleryDirectory, initAppDirectories } from '../../data/directories';
import { newGalleryItem } from '../../data/gallery-item';
import { cacheFileName } from '../../media/downloads/download-manager';
import { files } from '../../platform/files';
import { removeLostClips } from './lost-clips';

test('clips and covers without a work go, but none when there are no works at all', async () => {
  await initAppDirectories();
  const folder = galleryDirectory();
  const url = 'https://clips/c.mp4?token=1';
  const arriving = await cacheFileName(url, 'video');
  const kept = ['a.mp4', 't_1.png', arriving, 'demo.jpg', 'saved'];
  for (const name of ['a.mp4', 't_1.png', arriving, 'demo.jpg', 'saved/7.jpg', 'b.mp4', 't_2.png']) {
    await files.write(`${folder}/${name}`, 'content');
  }
  const names = async () => (await files.list(folder)).map(({ name }) => name).sort();

  await removeLostClips(async () => []);
  expect(await names()).toEqual([...kept, 'b.mp4', 't_2.png'].sort());

  const works = [
    newGalleryItem({ modelName: 'A', targetPath: `${folder}/a.mp4`, targetCoverPath: `${folder}/t_1.png` }),
    newGalleryItem({ modelName: 'C', targetUrl: url }),
  ];
  await removeLostClips(async () => {
    await files.write(`${folder}/later.mp4`, 'content');
    return works;
  });
  expect(await names()).toEqual([...kept, 'later.mp4'].sort());
});
