import { expect, test } from 'vitest';
import { rect } from '../../../../tests/rect';
import { cropRectForBody } from './body-part';

test.each([
  ['a little room around a small body', rect(1000, 1000, 1100, 1200), rect(992, 992, 1108, 1208)],
  ['no more than 128 pixels around a large one', rect(500, 500, 3500, 3500), rect(436, 436, 3564, 3564)],
  ['what the photo has of it', rect(0, 1000, 1000, 4000), rect(0, 936, 1028.125, 4000)],
])('the part of a body has %s', (_, body, part) => {
  expect(cropRectForBody(body, { width: 4000, height: 4000 })).toEqual(part);
});
