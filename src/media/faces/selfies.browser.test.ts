import { expect, test } from 'vitest';
import { initAppDirectories } from '../../data/directories';
import { pictures } from '../../platform/pictures';
import { decodePhoto } from '../decode-photo';
import { checkFacesInImage, cropImageToFile } from './selfies';

const open = (name: string) => decodePhoto(`assets/images/${name}`);
const woman = 'history_sample36.jpg';

test('a head that leans is upright in the file of its face', async () => {
  await initAppDirectories();
  const upright = await open(woman);
  const leaning = await pictures.draw({ width: 1600, height: 1600 }, (canvas) => {
    canvas.translate(800, 800);
    canvas.rotate(0.4);
    canvas.drawImage(upright, -600, -600, 1200, 1200);
  });
  const found = await checkFacesInImage(leaning);
  if (found.state !== 'ok') throw new Error(found.state);
  const path = await cropImageToFile(leaning, found.face);
  const again = await checkFacesInImage(await pictures.decode(path));
  if (again.state !== 'ok') throw new Error(again.state);
  const [[ax, ay], [bx, by]] = again.face.eyes;
  expect(Math.abs(Math.atan2(by - ay, bx - ax))).toBeLessThan(0.07);
});

test('a photo without a face, or with two, is none to learn from', async () => {
  const [left, right] = await Promise.all([open(woman), open('history_sample39.jpg')]);
  const both = await pictures.draw({ width: 2000, height: 1000 }, (canvas) => {
    canvas.drawImage(left, 0, 0, 1000, 1000);
    canvas.drawImage(right, 1000, 0, 1000, 1000);
  });
  expect(await checkFacesInImage(both)).toEqual({ state: 'multipleFaces' });
  expect(await checkFacesInImage(await open('img_t2v_good_sample.webp'))).toEqual({ state: 'noFaces' });
});

test.each([
  ['seen from the side', 'history_sample19.jpg', 1000],
  ['too small', woman, 150],
])('a face that is %s is unclear', async (_, name, side) => {
  const photo = await open(name);
  const shown = await pictures.draw({ width: side, height: side }, (canvas) =>
    canvas.drawImage(photo, 0, 0, side, side),
  );
  expect(await checkFacesInImage(shown)).toEqual({ state: 'failed' });
});
