import { expect, test } from 'vitest';
import { plainPicture } from '../../tests/picture';
import { files } from './files';
import { appAlbumId, photoLibrary } from './photo-library';

const place = (id: string) => `/data/photos/${id}`;

test('a damaged list costs no photo, and what a killed app has left is gone', async () => {
  const photo = await plainPicture(30, 20);
  await files.write(place('1700000000001'), photo);
  await files.write(place('1700000000002'), photo);
  await files.write(place('1700000000003'), 'no photo');
  await files.write(place('1700000000000'), photo);
  await files.write(place('index.json.earlier'), '[["1700000000000",30,20,"Holiday",7,7]]');
  await files.write(place('index.json'), '[["17');
  await photoLibrary.removeLeftovers();
  const found = [
    { id: '1700000000002', width: 30, height: 20 },
    { id: '1700000000001', width: 30, height: 20 },
  ];
  expect(await photoLibrary.assets(appAlbumId, 0, 40)).toEqual(found);
  expect(await photoLibrary.assets('Holiday', 0, 40)).toEqual([{ id: '1700000000000', width: 30, height: 20 }]);
  expect(JSON.parse(await files.readText(place('index.json')))).toHaveLength(3);

  await files.write(place('1700000000004'), photo);
  await photoLibrary.removeLeftovers();
  expect(await files.exists(place('1700000000004'))).toBe(false);
  expect(await photoLibrary.assets(appAlbumId, 0, 40)).toEqual(found);
  expect(await files.exists(place('1700000000001'))).toBe(true);
});
