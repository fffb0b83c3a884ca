/*
 * Checks the outline of a subject on one real photo, by single points inside and outside it.
 */
import { expect, it } from 'vitest';
import { subjectOf } from './base/subject.ts';
import { UserPhoto } from './user-photo.ts';

it('takes a cup with all of its saucer, and nothing of the table', async () => {
  const user = await UserPhoto.open('tools/assets/photos/coffee.webp');
  const { width, height } = await user.at();
  const mask = (await subjectOf(user, 1024))?.mask;
  const at = (x: number, y: number) => mask?.[Math.floor(y * height) * width + Math.floor(x * width)];
  // Without a mask the fallback is 0 here and 1 below, so a missing subject fails both.
  expect([at(0.45, 0.2), at(0.16, 0.6), at(0.75, 0.6)].map((value) => Math.round(value ?? 0))).toEqual([1, 1, 1]);
  expect([at(0.05, 0.2), at(0.95, 0.5), at(0.1, 0.95)].map((value) => Math.round(value ?? 1))).toEqual([0, 0, 0]);
});
