import { expect, it } from 'vitest';
import { stateAfter } from './jobs.ts';

it.each([
  [0, 'WAITING', 0, 3, 23],
  [2.5, 'WAITING', 0, 1, 21],
  [3, 'RENDERING', 0, 0, 20],
  [13, 'RENDERING', 0.5, 0, 10],
  [60, 'RENDERING', 0.99, 0, 1],
])('after %d s a render is %s', (seconds, draw_status, process, in_line, time_left_in_seconds) => {
  const progress = { process, in_line, time_left_in_seconds };
  expect(stateAfter(seconds, { inLine: 3, work: 20 })).toEqual({ draw_status, progress });
});
