import { expect, onTestFinished, test, vi } from 'vitest';
import { hostWindow } from '../../platform/window';
import { PaintedCanvas } from './painted-canvas';

test('a canvas that is slow to draw has fewer pixels while its picture moves, and all of them when it rests', async () => {
  vi.spyOn(hostWindow, 'metrics').mockReturnValue({ ...hostWindow.metrics(), pixelRatio: 3 });
  const element = document.body.appendChild(document.createElement('canvas'));
  element.style.cssText = 'width: 100px; height: 80px';
  const drawn: string[] = [];
  const canvas = new PaintedCanvas(element, {
    paint(context, { right, bottom }) {
      const end = performance.now() + 20;
      while (performance.now() < end);
      drawn.push(`${element.width} x ${element.height}, ${context.getTransform().a}, ${right} x ${bottom}`);
    },
  });
  onTestFinished(() => {
    canvas.dispose();
    element.remove();
    vi.restoreAllMocks();
  });
  await vi.waitFor(() => expect(canvas.size.width).toBe(100));

  canvas.animate(600, () => undefined);
  await vi.waitFor(() => expect(drawn).toContain('150 x 120, 1.5, 100 x 80'));
  await vi.waitFor(() => expect(drawn.at(-1)).toBe('300 x 240, 3, 100 x 80'));
});
