import { signal } from '../common/signals';

/**
 * How often the system has taken away what the graphics chip kept, as it does with an app in the background. All that
 * was drawn on a canvas before is empty then, also pictures made from one. What was read from a file stays.
 */
export const graphicsLosses = signal(0);

let watched: OffscreenCanvas | undefined;

/** Begins to count them. */
export function watchGraphics(): void {
  if (watched) return;
  // The chip keeps none that are much smaller.
  watched = new OffscreenCanvas(300, 300);
  watched.getContext('2d')?.fillRect(0, 0, 1, 1);
  watched.addEventListener('contextrestored', () => graphicsLosses.value++);
}
