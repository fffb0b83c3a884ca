import { expect, test } from 'vitest';
import { detection, type Point } from '../../platform/detection';
import { pictures } from '../../platform/pictures';
import { decodePhoto } from '../decode-photo';
import { detectBodies, detectFacesShared, meshInFaceBox } from './detect';

const woman = 'history_sample36.jpg';
const man = 'history_sample39.jpg';
const coffee = 'img_t2v_good_sample.webp';

const open = (name: string) => decodePhoto(`assets/images/${name}`);

/** Both side by side, 4000 wide, with the grain of a photo taken at night. */
async function group(): Promise<ImageBitmap> {
  const [left, right] = await Promise.all([open(woman), open(man)]);
  return pictures.draw({ width: 4000, height: 2000 }, (canvas) => {
    canvas.drawImage(left, 0, 0, 2000, 2000);
    canvas.drawImage(right, 2000, 0, 2000, 2000);
    const photo = canvas.getImageData(0, 0, 4000, 2000);
    for (let i = 0; i < photo.data.length; i++) (photo.data[i] as number) += ((i * 7919) % 101) - 50;
    canvas.putImageData(photo, 0, 0);
  });
}

test('two who ask at once before anything is loaded both get their answer', async () => {
  const [photo, other] = await Promise.all([open(woman), open(man)]);
  const shares: number[] = [];
  const stop = detection.fetched.subscribe((share) => void shares.push(share));
  const answers = await Promise.all([detectFacesShared(photo), detectFacesShared(other), detectBodies(photo)]);
  stop();
  expect(answers.map((found) => found?.length)).toEqual([1, 1, 1]);
  expect(shares.some((share) => share > 0 && share < 1)).toBe(true);
  expect(shares.at(-1)).toBe(1);
});

test('finds the people of a group in a large, grainy photo', async () => {
  const photo = await group();
  const faces = await detectFacesShared(photo);
  const bodies = await detectBodies(photo);
  for (const found of [faces ?? [], bodies ?? []]) {
    const middles = found.map(({ left, right }) => (left + right) / 2).sort((a, b) => a - b);
    expect(middles).toEqual([expect.closeTo(1000, -3), expect.closeTo(3200, -3)]);
  }
});

test.each([
  [1, 1],
  [4, 2],
  [6, 1],
])('finds the faces of drawn people in sample %d', async (sample, count) => {
  expect(await detectFacesShared(await open(`history_sample${sample}.jpg`))).toHaveLength(count);
});

const blank = (width: number, height: number) =>
  pictures.draw({ width, height }, (canvas) => canvas.fillRect(0, 0, width, height));

test.each([
  ['things', () => open(coffee)],
  ['1 x 1 pixels', () => blank(1, 1)],
  ['20,000 x 100 pixels', () => blank(20_000, 100)],
])('finds nobody in a photo of %s', async (_, make) => {
  const photo = await make();
  expect(await detectFacesShared(photo)).toEqual([]);
  expect(await detectBodies(photo)).toEqual([]);
  const { state, landmarks } = await meshInFaceBox(photo, { left: 0, top: 0, right: 300, bottom: 300 });
  expect({ state, landmarks }).toEqual({ state: 'failed', landmarks: [] });
});

test('measures a face in pixels of the photo', async () => {
  const photo = await open(woman);
  const [face] = (await detectFacesShared(photo)) ?? [];
  if (!face) throw new Error('There is no face.');
  const { state, landmarks, roll } = await meshInFaceBox(photo, face);
  expect(state).toBe('successful');
  expect(landmarks).toHaveLength(478);
  expect(Math.abs(roll)).toBeLessThan(0.2);
  const distance = ([x0, y0]: Point, [x1, y1]: Point) => Math.hypot(x1 - x0, y1 - y0);
  [468, 473].forEach((iris, eye) => {
    expect(distance(landmarks[iris] as Point, face.points[eye] as Point)).toBeLessThan(12);
  });
});

test('a rectangle beyond the photo is measured as far as there is a photo', async () => {
  const photo = await open(woman);
  const beyond = { left: -500, top: -500, right: 5000, bottom: 5000 };
  expect((await detection.mesh(photo, beyond)).state).toBe('successful');
  expect((await detection.mesh(photo, { left: 900, top: 0, right: 1200, bottom: 100 })).state).toBe('failed');
});
