import { expect, test, vi } from 'vitest';
import { renderPage } from '../../../ui/test-page';
import { FrameStrip } from './FrameStrip';
import { ClipTimeline } from './timeline';

/** Whoever takes hold of the film, and lets go. */
const holders = {
  finger(film: HTMLElement) {
    const touch = (type: string, targetTouches: Touch[]) =>
      film.dispatchEvent(new TouchEvent(type, { bubbles: true, targetTouches }));
    touch('touchstart', [new Touch({ identifier: 0, target: film })]);
    return () => touch('touchend', []);
  },
  mouse(film: HTMLElement) {
    const tell = (type: string, buttons: number) =>
      film.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'mouse', buttons }));
    tell('pointerdown', 1);
    return () => tell('pointerup', 0);
  },
};

test.each(['finger', 'mouse'] as const)(
  'a %s that rests on the film goes on with it, and chooses what it has come to',
  async (holder) => {
    const timeline = new ClipTimeline({ duration: 60_000 });
    const settled = vi.fn();
    const screen = await renderPage(() => (
      <div style={{ width: 300 }}>
        <FrameStrip clip="/clip.mp4" timeline={timeline} onDrag={() => undefined} onSettled={settled} />
      </div>
    ));
    const film = screen.container.querySelector('[data-scrolls]') as HTMLElement;
    await expect.poll(() => film.scrollLeft).toBeGreaterThan(0);
    const letGo = holders[holder](film);
    for (const way of [40, 80]) {
      film.scrollBy(way, 0);
      await new Promise((resolve) => setTimeout(resolve, 300));
    }
    expect(settled).not.toHaveBeenCalled();
    letGo();
    await vi.waitFor(() => expect(settled).toHaveBeenCalledOnce());
    // 300 pixels show 37.5 s.
    expect(timeline.window.peek().start).toBeCloseTo((120 * 37_500) / 300, -2);
  },
);
