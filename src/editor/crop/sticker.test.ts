import { expect, test } from 'vitest';
import { handleAt, handlePlace, stickerContains, turnedTo } from './sticker';

const flat = { size: { width: 200, height: 100 }, center: { x: 500, y: 500 }, scale: 1, angle: 0 };
const upright = { ...flat, scale: 0.5, angle: Math.PI / 2 };

test.each([
  [flat, 599, 549, true],
  [flat, 500, 551, false],
  [upright, 524, 549, true],
  [upright, 526, 500, false],
])('a touch lies on a sticker as it is turned and scaled: %#', (place, x, y, isOn) => {
  expect(stickerContains(place, { x, y })).toBe(isOn);
});

test.each([
  ['delete', flat, 400, 450, 1, 'delete'],
  ['mirror', flat, 400, 550, 1, 'mirror'],
  ['turn', flat, 600, 550, 1, 'turn'],
  ['one that has turned along', upright, 475, 550, 1, 'turn'],
  ['outside, with room for a finger', flat, 619, 569, 1, 'turn'],
  ['inside, where the sticker needs its room', flat, 585, 535, 1, undefined],
  ['the same on a photo shown at half its size', flat, 585, 535, 0.5, 'turn'],
  ['none in the fourth corner', flat, 600, 450, 1, undefined],
])('handles: %s', (_, place, x, y, scale, handle) => {
  expect(handleAt(place, { x, y }, scale)).toBe(handle);
});

test('the handle stays under the finger that turns it, until the sticker gets too small to be found', () => {
  const finger = { x: 430, y: 560 };
  const turned = { ...flat, ...turnedTo(flat, finger, 1) };
  const handle = handlePlace(turned, 'turn');
  expect([handle.x, handle.y]).toEqual([expect.closeTo(finger.x), expect.closeTo(finger.y)]);
  expect(turnedTo(flat, flat.center, 0.5).scale * flat.size.width * 0.5).toBe(26);
});
