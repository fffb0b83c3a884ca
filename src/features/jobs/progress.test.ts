import { expect, test } from 'vitest';
import { type Course, follow, type Pace, shownAt } from './progress';

const waiting: Pace = { every: 100, limit: 0.3, time: 'holds' };
const rendering: Pace = { every: 50, limit: 0.99, time: 'runs' };
const course = (given: Partial<Course>): Course => ({
  fraction: 0.05,
  inLine: -1,
  secondsLeft: -1,
  since: 1000,
  pace: waiting,
  ...given,
});

test.each<[string, Partial<Course>, number, [fraction: number, secondsLeft: number]]>([
  ['a thousandth for each step', {}, 250, [0.052, -1]],
  ['waits at the limit', {}, 60_000, [0.3, -1]],
  ['stays above the limit', { fraction: 0.5 }, 60_000, [0.5, -1]],
  ['counts the time down', { secondsLeft: 20 }, 3900, [0.089, 17]],
  ['holds the time with the progress', { secondsLeft: 60 }, 60_000, [0.3, 35]],
  ['never says that no time is left', { secondsLeft: 5, pace: rendering }, 60_000, [0.99, 1]],
  ['a clock that was set back', { secondsLeft: 5 }, -5000, [0.05, 5]],
])('%s', (_, given, passed, [fraction, secondsLeft]) => {
  const shown = shownAt(course(given), 1000 + passed);
  expect(shown.fraction).toBeCloseTo(fraction, 6);
  expect(shown.secondsLeft).toBe(secondsLeft);
});

test.each<[string, [number, number, number], [number, number, number]]>([
  ['a better answer', [0.6, 2, 30], [0.6, 2, 30]],
  ['a worse one', [0.2, 7, 55], [0.5, 7, 40]],
  ['one that knows nothing', [0, -1, -1], [0.5, 4, 40]],
  ['one beyond the end', [1.2, 0, 0], [1, 0, 0]],
])('%s', (_, [process, inLine, secondsLeft], [fraction, place, left]) => {
  const known = course({ fraction: 0.5, inLine: 4, secondsLeft: 40 });
  expect(follow(known, { process, inLine, secondsLeft }, 1000, () => rendering)).toEqual({
    fraction,
    inLine: place,
    secondsLeft: left,
    since: 1000,
    pace: rendering,
  });
});
