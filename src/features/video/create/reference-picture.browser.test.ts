import { expect, test, vi } from 'vitest';
import { loaded } from '../../../common/load-state';
import { signal } from '../../../common/signals';
import { initAppDirectories } from '../../../data/directories';
import { appPrefs } from '../../../data/settings';
import { detectFacesShared } from '../../../media/faces/detect';
import { appRouter } from '../../../navigation/routes';
import { files } from '../../../platform/files';
import { preferences } from '../../../platform/preferences';
import { pickReferencePicture } from './reference-picture';

vi.mock('../../../media/faces/detect', () => ({ detectFacesShared: vi.fn() }));
vi.mock('../../../media/picker/pick-photo', () => ({ pickFromGallery: async () => ({ path: '/photo.jpg' }) }));
vi.mock('../../catalog', async (original) => ({
  ...(await original<object>()),
  homeCatalog: { content: signal(loaded({ soraFaceBlock: true })) },
}));

test('a picture is taken when nobody can say whether there is a face in it', async () => {
  await initAppDirectories();
  await preferences.load();
  await appPrefs.textToVideoGuideShown.set(true);
  vi.spyOn(appRouter, 'push').mockResolvedValue(await createImageBitmap(new ImageData(72, 128)));
  vi.mocked(detectFacesShared).mockRejectedValue(new Error('The worker has died.'));
  const path = await pickReferencePicture();
  expect(path && (await files.exists(path))).toBe(true);
});
