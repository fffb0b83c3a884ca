import { device } from '../platform/device';

const leastMemory = 3200 * 2 ** 20;

/** Weak phones get fewer players at once and calmer pictures. */
export function isLowEndDevice(): boolean {
  const memory = device.totalMemoryBytes();
  const isMemoryKnown = memory > 0;
  return (isMemoryKnown && memory < leastMemory) || device.shortScreenSidePx() <= 800;
}
