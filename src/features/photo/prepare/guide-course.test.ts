import { expect, test } from 'vitest';
import { guideAt } from './guide-course';

test.each([
  [0, 'away', undefined, false],
  [2100, 'there', undefined, false],
  [2900, 'pressing', undefined, false],
  [3400, 'gone', undefined, false],
  [3500, 'gone', 50, false],
  [4400, 'gone', 50, false],
  [4500, 'gone', 60, false],
  [6500, 'gone', 100, false],
  [7000, 'gone', 10, false],
  [11_400, 'gone', 90, false],
  [11_500, 'gone', 100, true],
])('after %i ms the hand is %s, the strength %s', (ms, hand, strength, isDone) => {
  expect(guideAt(ms)).toMatchObject({ hand, strength, isDone });
});
