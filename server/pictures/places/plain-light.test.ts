/*
 * Tints a real photo and checks that `inPlainLight` brings skin back towards its own colour, and
 * hardly touches the photo as it was. Photo, mask and faces are loaded once, all at 512 so that
 * they fit each other, and the tests share them: none may change them in place.
 */
import { expect, it } from 'vitest';
import type { Photo } from '../base/photo.ts';
import { seen } from '../base/seen.ts';
import { UserPhoto } from '../user-photo.ts';
import type { People } from './frame.ts';
import { inPlainLight } from './plain-light.ts';

const user = await UserPhoto.open('tools/assets/photos/astronaut.webp');
const [photo, mask, faces] = [await user.at(512), await user.people(512), await user.faces(512)];
const people = { photo, mask, faces } as People;

/** How red and how yellow the middle of the face is. */
function skinOf({ data, width }: Photo): [red: number, yellow: number] {
  // Hair and background would blur the mean, so it takes 30 to 70 percent of the width and 40 to
  // 70 percent of the height.
  const { left, right, top, bottom } = people.faces[0] as People['faces'][number];
  let [red, yellow, all] = [0, 0, 0];
  for (let y = Math.round(top * 0.6 + bottom * 0.4); y < top * 0.3 + bottom * 0.7; y++)
    for (let x = Math.round(left * 0.7 + right * 0.3); x < left * 0.3 + right * 0.7; x++, all++) {
      const own = seen(data, (y * width + x) * 3);
      red += own[1];
      yellow += own[2];
    }
  return [red / all, yellow / all];
}

it.each([
  ['violet', [0.97, 0.86, 1.2]],
  ['green', [0.86, 1.04, 0.95]],
])('takes %s light off skin', async (_, light) => {
  const lit = photo.data.map((value, at) => value * (light[at % 3] as number));
  const plain = await inPlainLight({ ...people, photo: { ...photo, data: lit } });
  const [red, yellow] = skinOf(photo);
  // Distance in red and yellow alone, so a change in brightness doesn't count. More than half of
  // the cast has to go.
  const off = (one: Photo) => Math.hypot(skinOf(one)[0] - red, skinOf(one)[1] - yellow);
  expect(off(plain.photo)).toBeLessThan(off({ ...photo, data: lit }) / 2);
});

it('leaves people in white light as they are', async () => {
  const [red, yellow] = skinOf((await inPlainLight(people)).photo);
  // Not strictly equal: skin beyond `spread` from the usual tint is shifted even where no lamp is
  // found.
  expect(Math.hypot(red - skinOf(photo)[0], yellow - skinOf(photo)[1])).toBeLessThan(0.004);
});
