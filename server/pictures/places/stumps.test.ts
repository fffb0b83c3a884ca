/*
 * Checks where `endOfArm` lets a hanging arm end, by masks that show it down to different rows,
 * and when it finds no end.
 */
import { expect, it } from 'vitest';
import { type Arm, endOfArm } from './stumps.ts';

const [width, height, tall] = [400, 600, 100];

/** Somebody whose arm hangs down at x = 100 as far as it is seen, beside a trunk that the photo cuts off. */
const seenDownTo = (end: number) => ({
  photo: { data: new Uint8ClampedArray(width * height * 3), width, height },
  mask: Float32Array.from({ length: width * height }, (_, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    // The trunk begins 60 columns from the arm's middle, beyond the 55 that the search around a
    // hand reaches, so it never counts as arm.
    return Number(y > 180 && ((x > 80 && x < 120 && y < end) || (x > 160 && x < 300)));
  }),
  faces: [],
});
const arm = (elbow: number, wrist: number, score = 0.6): Arm => [
  { x: 100, y: 200, score },
  { x: 100, y: elbow, score },
  { x: 100, y: wrist, score },
];

// `rows` holds the lowest and highest row allowed; a hidden hand gives the wrist itself, so both
// are 420.
it.each([
  ['a whole arm with its hand', 470, arm(310, 420), undefined],
  ['an arm that the photo cuts off', height, arm(400, 580), undefined],
  ['an upper arm behind a neighbour', 250, arm(310, 420), [250, 310]],
  ['a forearm behind a table', 350, arm(310, 420), [340, 420]],
  ['a hand behind a glass', 425, arm(310, 420), [420, 420]],
  ['an arm that nobody is sure of', 250, arm(310, 420, 0.1), undefined],
])('finds where an arm ends in the air: %s', (_, seen, joints, rows) => {
  const end = endOfArm(seenDownTo(seen), tall, joints)?.y;
  if (!rows) return expect(end).toBeUndefined();
  expect(end).toBeGreaterThanOrEqual(rows[0] as number);
  expect(end).toBeLessThanOrEqual(rows[1] as number);
});
