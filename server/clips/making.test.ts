import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Making } from './making.ts';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
});
afterEach(() => {
  vi.useRealTimers();
});

it('tells how far a clip really is when the machine is much slower than usual', () => {
  const making = new Making({ from: 'words', seconds: 8, isHd: false, isPair: false });
  const told = () => {
    const { process, time_left_in_seconds } = making.state.progress;
    return [Math.round(process * 10), time_left_in_seconds];
  };
  making.begin();
  vi.advanceTimersByTime(10_000);
  making.addFrames(1);
  for (let quarter = 0; quarter < 3; quarter++) {
    vi.advanceTimersByTime(20_000);
    making.addFrames(48);
  }
  expect(told()).toEqual([8, 16]);
  vi.advanceTimersByTime(20_000);
  making.addFrames(47);
  expect(told()).toEqual([10, 1]);
});
