import { expect, test, vi } from 'vitest';
import { plainPicture } from '../../../tests/picture';
import { initAppDirectories, temporaryDirectory } from '../../data/directories';
import { files } from '../../platform/files';
import { pictures } from '../../platform/pictures';
import { PhotoPainting } from './painting';

test('the cut, its mask and its preview are written together, or none of them is', async () => {
  await initAppDirectories();
  const photo = `${temporaryDirectory()}/photo.png`;
  await files.write(photo, await plainPicture(400, 200));
  const painting = new PhotoPainting(photo);
  await painting.board.whenOpen();
  painting.cutTo({ left: 100, top: 0, right: 300, bottom: 200 });
  const written = async () => (await files.list(`${temporaryDirectory()}/magic`)).length;

  const write = vi.spyOn(pictures, 'writeJpeg').mockResolvedValueOnce(false);
  await expect(painting.write()).rejects.toThrow('no place');
  expect(await written()).toBe(0);

  write.mockRestore();
  expect((await painting.write()).size).toEqual({ width: 200, height: 200 });
  expect(await written()).toBe(3);
  painting.dispose();
});
