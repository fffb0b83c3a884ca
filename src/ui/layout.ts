import { useSyncExternalStore } from 'react';
import { hostWindow, type Size } from '../platform/window';

/** How wide pages, dialogs and toasts may become: all of a phone, a phone-shaped middle of anything larger. */
export function adaptiveContentSize({ width, height }: Size): { isPhone: boolean; size: Size } {
  if (width < 600 || height / width >= 1.5) return { isPhone: true, size: { width, height } };
  const wide = { width: 0.7 * width, height: (0.7 * width * 16) / 9 };
  return { isPhone: false, size: height < wide.height ? { width: 0.6 * width, height } : wide };
}

/** `adaptiveContentSize` of the window, followed while it changes. */
export function useContentSize(): ReturnType<typeof adaptiveContentSize> {
  const key = useSyncExternalStore(hostWindow.onMetrics, () => {
    const { width, height } = hostWindow.metrics().size;
    return `${width}x${height}`;
  });
  const [width = 0, height = 0] = key.split('x').map(Number);
  return adaptiveContentSize({ width, height });
}
