import { expect, test } from 'vitest';
import { files } from './files';
import { pictures } from './pictures';

const folder = '/cache/trial-pictures';
const colors = { red: [255, 0, 0], lime: [0, 255, 0], blue: [0, 0, 255], white: [255, 255, 255] };

/** Four fields of different colours: red and lime above blue and white. */
const fields = (width: number, height: number) =>
  pictures.draw({ width, height }, (canvas) => {
    Object.keys(colors).forEach((color, place) => {
      canvas.fillStyle = color;
      canvas.fillRect((place % 2) * (width / 2), place < 2 ? 0 : height / 2, width / 2, height / 2);
    });
  });

/** What is seen in the four quarters, row by row. */
function look(picture: ImageBitmap): string {
  const pixels = pictures.pixels(picture);
  const seen = [1, 3, 1, 3].map((quarter, place) => {
    const x = Math.trunc((picture.width * quarter) / 4);
    const y = Math.trunc((picture.height * (place < 2 ? 1 : 3)) / 4);
    const [...pixel] = pixels.subarray((y * picture.width + x) * 4, (y * picture.width + x) * 4 + 3);
    return Object.entries(colors).find(([, color]) => color.every((part, i) => Math.abs(part - (pixel[i] ?? 0)) < 40));
  });
  return seen.map((color) => color?.[0]).join(' ');
}

async function jpeg(width: number, height: number): Promise<Uint8Array<ArrayBuffer>> {
  const picture = await fields(width, height);
  expect(await pictures.writeJpeg(picture, `${folder}/fields.jpg`, 95)).toBe(true);
  picture.close();
  return files.readBytes(`${folder}/fields.jpg`);
}

/** Writes into a JPEG how the camera was held. */
function turned(photo: Uint8Array<ArrayBuffer>, turn: number): Blob {
  const entry = [0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, turn, 0, 0];
  const tiff = [...'MM\0*\0\0\0\u0008\0\u0001'].map((letter) => letter.charCodeAt(0));
  const body = [...'Exif\0\0'].map((letter) => letter.charCodeAt(0)).concat(tiff, entry, [0, 0, 0, 0]);
  const segment = new Uint8Array([0xff, 0xe1, 0, body.length + 2, ...body]);
  return new Blob([photo.slice(0, 2), segment, photo.slice(2)]);
}

test('shows photos upright, however the camera was held', async () => {
  const photo = await jpeg(80, 40);
  const seen: string[] = [];
  for (let turn = 1; turn <= 8; turn++) {
    const file = turned(photo, turn);
    const { picture, jpeg: written } = await pictures.convert(file, 95);
    const { width, height } = picture;
    expect(await pictures.size(file)).toEqual({ width, height });
    seen.push(`${width} x ${height} ${look(picture)}`);
    expect(look(await pictures.decode(await written))).toBe(look(picture));
  }
  expect(seen).toEqual([
    '80 x 40 red lime blue white',
    '80 x 40 lime red white blue',
    '80 x 40 white blue lime red',
    '80 x 40 blue white red lime',
    '40 x 80 red blue lime white',
    '40 x 80 blue red white lime',
    '40 x 80 white lime blue red',
    '40 x 80 lime white red blue',
  ]);
});

test.each([
  [{ width: 60, height: 30 }, {}, '60 x 30'],
  [{ width: 60, height: 30 }, { maxSide: 40 }, '40 x 20'],
  [{ width: 30, height: 61 }, { maxSide: 40 }, '20 x 40'],
  [{ width: 60, height: 30 }, { width: 30 }, '30 x 15'],
  [{ width: 60, height: 30 }, { height: 10 }, '20 x 10'],
  [{ width: 60, height: 30 }, { maxSide: 4000 }, '60 x 30'],
  [{ width: 20_000, height: 100 }, { maxSide: 4000 }, '4000 x 20'],
  [{ width: 20_000, height: 2 }, { maxSide: 4000 }, '4000 x 1'],
  [{ width: 1, height: 1 }, { maxSide: 4000 }, '1 x 1'],
])('decodes %o with the limits %o as %s', async (size, limits, expected) => {
  const drawn = await pictures.draw(size, (canvas) => canvas.fillRect(0, 0, size.width, size.height));
  expect(await pictures.writePng(drawn, `${folder}/sized.png`)).toBe(true);
  drawn.close();
  expect(await pictures.size(`${folder}/sized.png`)).toEqual(size);
  const { width, height } = await pictures.decode(`${folder}/sized.png`, limits);
  expect(`${width} x ${height}`).toBe(expected);
});

test('refuses files that are no pictures, and goes on', async () => {
  const photo = await jpeg(80, 40);
  const damaged = photo.map((byte, place) => (place > 100 ? 0x55 : byte));
  for (const content of ['', 'a text', damaged]) {
    const file = new File([content], 'photo.jpg', { type: 'image/jpeg' });
    await expect(pictures.decode(file)).rejects.toThrow();
    await expect(pictures.size(file)).rejects.toThrow();
  }
  for (const absent of [`${folder}/absent.jpg`, 'assets/images/absent.jpg']) {
    await expect(pictures.decode(absent)).rejects.toThrow();
  }
  await expect(pictures.draw({ width: 0, height: 5 }, () => {})).rejects.toThrow('Invalid image dimensions.');
  expect((await pictures.decode(new Blob([photo]))).width).toBe(80);
});

test('two who open and write a picture at once get their own', async () => {
  const photo = new Blob([await jpeg(80, 40)]);
  const both = await Promise.all([pictures.convert(photo, 95), pictures.convert(photo, 95, { maxSide: 40 })]);
  const sizes = await Promise.all(
    both.map(async ({ picture, jpeg: written }) => [picture.width, (await pictures.size(await written)).width]),
  );
  expect(sizes).toEqual([
    [80, 80],
    [40, 40],
  ]);
  await expect(pictures.convert(new Blob(['a text']), 95)).rejects.toThrow();
});

test('cuts out what lies within the picture', async () => {
  const picture = await fields(80, 40);
  const cut = await pictures.crop(picture, { left: 40.9, top: -10, right: 200, bottom: 20.9 });
  expect([cut?.width, cut?.height, cut && look(cut)]).toEqual([40, 20, 'lime lime lime lime']);
  expect(await pictures.crop(picture, { left: 90, top: 0, right: 100, bottom: 10 })).toBeNull();
});

test('keeps what is transparent, or gives it a ground', async () => {
  const half = await pictures.draw({ width: 80, height: 40 }, (canvas) => {
    canvas.fillStyle = '#ff000080';
    canvas.fillRect(0, 0, 40, 40);
  });
  expect(await pictures.writePng(half, `${folder}/half.png`)).toBe(true);
  const kept = pictures.pixels(await pictures.decode(`${folder}/half.png`));
  expect([...kept.subarray(0, 4), ...kept.subarray(-4)]).toEqual([255, 0, 0, 128, 0, 0, 0, 0]);
  const grounded = pictures.pixels(await pictures.decode(`${folder}/half.png`, { ground: 'white' }));
  expect([...grounded.subarray(0, 4), ...grounded.subarray(-4)]).toEqual([255, 127, 127, 255, 255, 255, 255, 255]);
});

test('tells when a picture could not be written', async () => {
  expect(await pictures.writeJpeg(await fields(8, 8), `${folder}/file.jpg`, 90)).toBe(true);
  expect(await pictures.writeJpeg(await fields(8, 8), `${folder}/file.jpg/below-a-file.jpg`, 90)).toBe(false);
  const picture = await fields(8, 8);
  picture.close();
  expect(await pictures.writeJpeg(picture, `${folder}/closed.jpg`, 90)).toBe(false);
});
