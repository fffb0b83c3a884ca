/*
 * Checks on a bare stub of a body that broadening shoulders spares the hands: one held beside them
 * stays put, and one in front of the chest moves without being stretched.
 */
import { expect, it } from 'vitest';
import type { Body } from './body.ts';
import { shaped, withOwnHands } from './figure.ts';

const at = (x: number, y: number, score = 0.5) => ({ x, y, score });
/**
 * A score of 0 keeps a joint below the 0.25 from which joints count.
 */
const hidden = at(0, 0, 0);
const bodyWith = (leftWrist: object, rightWrist: object) =>
  ({
    ...{
      face: { left: 270, right: 330, bottom: 100 },
      tall: 80,
      half: 70,
      head: 20,
      shoulders: 140,
      waist: 260,
      hips: 340,
      feet: 600,
    },
    photo: { width: 600, height: 700 },
    middle: () => 300,
    pose: {
      ...{ leftShoulder: hidden, leftElbow: hidden, leftWrist },
      ...{ rightShoulder: hidden, rightElbow: hidden, rightWrist },
    },
  }) as unknown as Body;

it('broadens shoulders, and leaves a hand held beside them as it is', () => {
  const way = shaped(bodyWith(at(450, 170), at(290, 330)), { shoulders: 0.2, chest: 0.2 }, 1);
  // A way gives the place a pixel is read from, so reading nearer to the middle at 300 makes the
  // body broader.
  expect(way(235, 160)[0]).toBeGreaterThan(240);
  expect(way(440, 160)).toEqual([440, 160]);
});

it('moves a hand at the collar with the chest, but keeps its width', () => {
  const body = bodyWith(at(350, 170), hidden);
  const way = withOwnHands(body, shaped(body, { shoulders: 0.3, chest: 0.3 }, 1));
  expect(way(350, 170)[0]).toBeLessThan(349);
  expect(way(365, 170)[0] - way(335, 170)[0]).toBeCloseTo(30);
});
