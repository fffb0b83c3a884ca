import { expect, test } from 'vitest';
import type { DrawStatus } from '../../data/draw-status';
import { follow, shownAt } from '../jobs';
import { videoPace, waitingPace } from './pace';

test.each<[DrawStatus, number, number, number, number]>([
  ['WAITING', 0.1, 69, 100, 0.3],
  ['RENDERING', 0.1, 69, 100, 0.99],
  ['RENDERING', 0.5, 49, 100, 0.99],
  ['RENDERING', 0.3, 20, 28, 0.99],
  ['RENDERING', 0.995, 20, 100, 0.99],
  ['RENDERING', 0.3, -1, 100, 0.99],
  ['RENDERING', 0.3, 0, 1, 0.99],
])('%s at %d with %d s left takes %d ms for a thousandth', (status, fraction, secondsLeft, every, limit) => {
  expect(videoPace({ fraction, secondsLeft, inLine: 0 }, status, waitingPace)).toMatchObject({ every, limit });
});

test('whatever the backend says, the progress never falls and the time left never rises', () => {
  let course = { fraction: 0.05, inLine: -1, secondsLeft: -1, since: 0, pace: waitingPace };
  let last = shownAt(course, 0);
  // Repeats itself, but not within this test.
  const noise = (index: number) => ((index * 7919) % 101) / 100;
  for (let now = 0; now < 90_000; now += 100) {
    if (now % 3100 === 0) {
      const answer = { process: noise(now) * 0.9, inLine: 0, secondsLeft: Math.round(noise(now + 1) * 80) - 5 };
      course = follow(course, answer, now, (shown) =>
        videoPace(shown, now < 20_000 ? 'WAITING' : 'RENDERING', course.pace),
      );
    }
    const shown = shownAt(course, now);
    expect(shown.fraction).toBeGreaterThanOrEqual(last.fraction);
    expect(shown.fraction).toBeLessThanOrEqual(1);
    if (last.secondsLeft >= 0) expect(shown.secondsLeft).toBeLessThanOrEqual(last.secondsLeft);
    last = shown;
  }
});
