import { expect, test } from 'vitest';
import type { FaceBox } from '../../../platform/detection';
import { facePart } from './face-part';

const face = (left: number, side: number): FaceBox => {
  return { left, top: 100, right: left + side, bottom: 100 + side, score: 1, points: [] };
};
const [small, large] = [face(100, 50), face(160, 100)];
const photo = { path: '/photo', width: 1000, height: 1000 };

test.each([
  ['the chosen face, up to the next one', [small, large], small, { left: 85, right: 160 }],
  ['the largest face as long as none is chosen', [small, large], undefined, { left: 150, right: 290 }],
  ['nothing where there is no face', [], undefined, undefined],
])('a face tool works on %s', (_, faces, chosen, part) => {
  const found = facePart(24).of({ ...photo, faces }, chosen);
  expect(found && { left: found.left, right: found.right }).toEqual(part);
});
