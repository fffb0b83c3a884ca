import { expect, test, vi } from 'vitest';
import { plainPicture } from '../../tests/picture';
import { files } from './files';
import { type Asset, allPhotosId, appAlbumId, photoLibrary } from './photo-library';
import { systemPicker } from './system-picker';
import { TileSheet } from './tiles';

const photo = async (color: string, lastModified: number): Promise<File> =>
  new File([await plainPicture(300, 200, color, 'image/jpeg')], `${color}.jpg`, { lastModified });

test('photos lie in their albums, newest first, each once', async () => {
  const red = await photoLibrary.add(await photo('red', 1), 'Holiday');
  const lime = await photoLibrary.add(await photo('lime', 2));
  const blue = await photoLibrary.add(await photo('blue', 3), 'Holiday');
  expect(await photoLibrary.add(await photo('red', 1))).toEqual(red);

  expect(await photoLibrary.assets(allPhotosId, 0, 40)).toEqual([red, blue, lime]);
  expect(await photoLibrary.assets(allPhotosId, 1, 1)).toEqual([blue]);
  expect(await photoLibrary.assets('Holiday', 0, 40)).toEqual([red, blue]);
  expect(await photoLibrary.albums()).toEqual([
    { id: allPhotosId, name: '', count: 3, cover: red.id },
    { id: 'Holiday', name: 'Holiday', count: 2, cover: red.id },
  ]);
  const stored = JSON.parse(await files.readText('/data/photos/index.json')) as [string][];
  expect(stored.map(([id]) => id)).toEqual([lime.id, blue.id, red.id]);

  const host = document.createElement('div');
  const sheet = new TileSheet(host);
  const probe = new OffscreenCanvas(824, 616).getContext('2d') as OffscreenCanvasRenderingContext2D;
  const colorsAt = (...places: [number, number][]) => {
    probe.clearRect(0, 0, 824, 616);
    probe.drawImage(host.querySelector('canvas') as HTMLCanvasElement, 0, 0);
    return places.map(([x, y]) => [...probe.getImageData(x, y, 1, 1).data].map((part) => part > 127));
  };
  const [none, green, blueish] = [
    [false, false, false, false],
    [false, true, false, true],
    [false, false, true, true],
  ];
  const places: [number, number][] = [
    [100, 100],
    [308, 100],
    [100, 308],
  ];
  photoLibrary.showThumbnails(sheet, [undefined, lime.id, 'lost', red.id, blue.id]);
  await expect.poll(() => colorsAt(...places)).toEqual([none, green, blueish]);
  sheet.clear();
  await expect.poll(() => colorsAt(...places)).toEqual([none, none, none]);
});

test('photos that are added together come newest first, and stay where they are', async () => {
  const [old, young] = [await photo('navy', 101), await photo('pink', 103)];
  const damaged = new File(['text'], 'middle.jpg', { lastModified: 102 });
  vi.spyOn(systemPicker, 'pickImages').mockResolvedValue([old, damaged, young]);
  const firsts: Promise<Asset[]>[] = [];
  const stop = photoLibrary.version.subscribe(() => void firsts.push(photoLibrary.assets(allPhotosId, 0, 1)));
  const { added, refused } = await photoLibrary.addPhotos('files');
  stop();
  const [first, second] = await photoLibrary.assets(allPhotosId, 0, 2);
  expect([added, refused]).toEqual([[first, second], 1]);
  expect(await (await photoLibrary.file(first?.id ?? '')).text()).toBe(await young.text());
  expect(await (await photoLibrary.file(second?.id ?? '')).text()).toBe(await old.text());
  expect((await Promise.all(firsts)).slice(1)).toEqual([[first], [first]]);
});

test('photos of the same size and time are two', async () => {
  const bitmap = (shade: number) => {
    const pixels = new Uint8Array(54 + 64 * 64 * 3).fill(shade, 54);
    const header = [0x42, 0x4d, 0, 0, 0, 0, 0, 0, 0, 0, 54, 0, 0, 0, 40, 0, 0, 0, 64, 0, 0, 0, 64, 0, 0, 0, 1, 0, 24];
    pixels.set(header);
    return new File([pixels], 'scan.bmp', { lastModified: 7 });
  };
  const first = await photoLibrary.add(bitmap(50));
  const second = await photoLibrary.add(bitmap(200));
  expect(second.id).not.toBe(first.id);
  expect(await photoLibrary.add(bitmap(50))).toEqual(first);
});

test('a saved picture appears in the album of the app; a damaged photo nowhere', async () => {
  await files.write('/cache/result.jpg', await photo('white', 4));
  const saved = await photoLibrary.saveImage('/cache/result.jpg');
  expect(await photoLibrary.assets(appAlbumId, 0, 40)).toEqual([saved]);

  const before = await files.list('/data/photos');
  const whole = await photo('black', 5);
  await expect(photoLibrary.add(new File([whole.slice(0, 400)], 'cut.jpg'))).rejects.toThrow();
  expect(await files.list('/data/photos')).toEqual(before);
});
