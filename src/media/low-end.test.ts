import { expect, test, vi } from 'vitest';
import { device } from '../platform/device';
import { isLowEndDevice } from './low-end';

test.each([
  [3199, 1080, true],
  [3200, 1080, false],
  [8192, 800, true],
  [0, 720, true],
  [0, 801, false],
])('a phone with %i MiB and a screen of %i pixels', (memory, side, isLowEnd) => {
  vi.spyOn(device, 'totalMemoryBytes').mockReturnValue(memory * 2 ** 20);
  vi.spyOn(device, 'shortScreenSidePx').mockReturnValue(side);
  expect(isLowEndDevice()).toBe(isLowEnd);
});
