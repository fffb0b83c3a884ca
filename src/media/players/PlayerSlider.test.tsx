import { expect, test, vi } from 'vitest';
import { signal } from '../../common/signals';
import type { VideoPlayer } from '../../platform/video-player';
import { renderPage } from '../../ui/test-page';
import { PlayerSlider } from './PlayerSlider';
import { wholeClip } from './playing';

test('a clip stands still when its thumb is taken up again before it has got there', async () => {
  const arrivals: (() => void)[] = [];
  const player = {
    element: { currentTime: 0 },
    state: signal({ playing: false, completed: false, duration: 10_000 }),
    position: signal(0),
    seek: () => new Promise<void>((resolve) => arrivals.push(resolve)),
    play: vi.fn(),
    pause: vi.fn(),
  };
  const screen = await renderPage(() => (
    <PlayerSlider player={player as unknown as VideoPlayer} span={wholeClip} playsAfter />
  ));
  const thumb = screen.getByRole('slider').element();
  const feel = (kind: string) => thumb.dispatchEvent(new PointerEvent(kind, { bubbles: true }));
  const arrive = async (place: number) => {
    arrivals[place]?.();
    await new Promise((resolve) => setTimeout(resolve));
    return player.play.mock.calls.length;
  };
  for (const kind of ['pointerdown', 'pointerup', 'pointerdown']) feel(kind);
  expect(await arrive(0)).toBe(0);
  feel('pointerup');
  expect(await arrive(1)).toBe(1);
});
