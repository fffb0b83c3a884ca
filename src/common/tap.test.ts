import { expect, test } from 'vitest';
import { TapGuard, TapThrottle } from './tap';

test.each([
  {
    name: 'one button counts from the last touch',
    of: new TapGuard(),
    times: [0, 200, 400, 600, 1100],
    passes: [0, 1100],
  },
  {
    name: 'the app counts from the last accepted tap',
    of: new TapThrottle(),
    times: [0, 200, 400, 600],
    passes: [0, 400],
  },
])('$name', ({ of, times, passes }) => {
  expect(times.filter((at) => of.accept(at))).toEqual(passes);
});
