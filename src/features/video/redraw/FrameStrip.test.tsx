import { expect, test, vi } from 'vitest';
import { renderPage } from '../../../ui/test-page';
import { FrameStrip } from './FrameStrip';
import { ClipTimeline } from './timeline';

test('a finger that rests on the film goes on with it, and chooses what it has come to', async () => {
  const timeline = new ClipTimeline({ duration: 60_000 });
  const settled = vi.fn();
  const screen = await renderPage(() => (
    <div style={{ width: 300 }}>
      <FrameStrip clip="/clip.mp4" timeline={timeline} onDrag={() => undefined} onSettled={settled} />
    </div>
  ));
  const film = screen.container.querySelector('[data-scrolls]') as HTMLElement;
  await expect.poll(() => film.scrollLeft).toBeGreaterThan(0);
  const touch = (type: string, touches: Touch[]) =>
    film.dispatchEvent(new TouchEvent(type, { bubbles: true, targetTouches: touches }));
  touch('touchstart', [new Touch({ identifier: 0, target: film })]);
  for (const way of [40, 80]) {
    film.scrollBy(way, 0);
    await new Promise((resolve) => setTimeout(resolve, 300));
  }
  expect(settled).not.toHaveBeenCalled();
  touch('touchend', []);
  await vi.waitFor(() => expect(settled).toHaveBeenCalledOnce());
  // 300 pixels show 37.5 s.
  expect(timeline.window.peek().start).toBeCloseTo((120 * 37_500) / 300, -2);
});
