import { expect, test } from 'vitest';
import { initAppDirectories, storedFacesDirectory } from '../../data/directories';
import { demoFacePath, listFaceHistory, upsertFaceHistory } from '../../data/face-history';
import { files } from '../../platform/files';
import { copyDiyLabFaces } from './stored-faces';

test('faces are found where they lie now; those without a file are forgotten', async () => {
  await initAppDirectories();
  await files.write(`${storedFacesDirectory()}/moved.jpg`, 'face');
  await files.write('/data/here.jpg', 'face');
  await upsertFaceHistory('/old/img_diy_lab_face_demo.png', 'assets/images/img_diy_lab_face_demo.png');
  for (const path of ['/old/moved.jpg', '/data/here.jpg', '/old/gone.jpg']) await upsertFaceHistory(path);

  const before = await listFaceHistory();
  const faces = await copyDiyLabFaces();
  expect(faces.map(({ localPath }) => localPath)).toEqual([
    '/data/here.jpg',
    `${storedFacesDirectory()}/moved.jpg`,
    await demoFacePath(),
  ]);
  expect(await listFaceHistory()).toEqual(faces);
  expect(before.map(({ id }) => id)).toEqual(expect.arrayContaining(faces.map(({ id }) => id)));
});
