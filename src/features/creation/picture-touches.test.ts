import type { PointerEvent } from 'react';
import { expect, test, vi } from 'vitest';
import { acceptTap } from '../../common/tap';
import { TestClock } from '../../common/test-clock';
import { pictureTouches } from './picture-touches';

const place = { clientX: 0, clientY: 0, isPrimary: true, button: 0, target: { closest: () => null } };

test('the second half of a double tap on a button is no tap on the picture', async () => {
  const now = vi.spyOn(performance, 'now').mockReturnValue(1000);
  const clock = new TestClock();
  const onTap = vi.fn();
  const touches = pictureTouches({ onTap, onHold: () => false, onLetGo: () => undefined }, clock);
  async function tapAt(time: number): Promise<void> {
    now.mockReturnValue(time);
    touches.onPointerDown(place as unknown as PointerEvent);
    touches.onPointerUp();
    await clock.turn(300);
  }
  acceptTap();
  await tapAt(1200);
  expect(onTap).not.toHaveBeenCalled();
  await tapAt(1700);
  expect(onTap).toHaveBeenCalledOnce();
});
