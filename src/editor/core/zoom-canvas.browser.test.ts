import { expect, test } from 'vitest';
import { toPhoto } from './view';
import { ZoomCanvas } from './zoom-canvas';

async function showCanvas(canvas: ZoomCanvas) {
  const element = document.body.appendChild(document.createElement('canvas'));
  const resize = async (width: number, height: number) => {
    element.style.cssText = `position: fixed; inset: 0 auto auto 0; width: ${width}px; height: ${height}px`;
    await expect.poll(() => canvas.area).toEqual({ width, height });
  };
  canvas.attach(element);
  await resize(400, 300);
  const touch = (type: string, clientX: number, clientY: number) =>
    element.dispatchEvent(new PointerEvent(`pointer${type}`, { pointerId: 1, isPrimary: true, clientX, clientY }));
  return { resize, touch };
}

const options = { limits: { fills: true, most: 4 }, pace: { pixel: 0, scale: 0 }, paint: () => undefined };

test('a canvas of another size goes on showing the same place of the photo', async () => {
  const canvas = new ZoomCanvas(options);
  const { resize } = await showCanvas(canvas);
  canvas.setPhoto({ width: 800, height: 600 });
  canvas.moveTo({ x: -300, y: -200, scale: 1 });
  const place = toPhoto(canvas.view, { x: 200, y: 150 });
  await resize(200, 150);
  expect(canvas.view.scale).toBe(0.5);
  expect(toPhoto(canvas.view, { x: 100, y: 75 })).toEqual(place);
});

test.each([0.5, 2])('the same photo in %d times its size shows the same place', async (factor) => {
  const canvas = new ZoomCanvas(options);
  await showCanvas(canvas);
  canvas.setPhoto({ width: 800, height: 600 });
  canvas.moveTo({ x: -300, y: -200, scale: 1 });
  canvas.setPhoto({ width: 800 * factor, height: 600 * factor });
  expect(canvas.view).toEqual({ x: -300, y: -200, scale: 1 / factor });
});

test('a finger that came before the photo draws nothing', async () => {
  const drawn: string[] = [];
  const note = (name: string) => () => void drawn.push(name);
  const pen = { start: note('start'), move: note('move'), end: note('end'), drop: note('drop') };
  const canvas = new ZoomCanvas({ ...options, pen });
  const { touch } = await showCanvas(canvas);
  touch('down', 10, 10);
  canvas.setPhoto({ width: 800, height: 600 });
  touch('move', 40, 40);
  touch('up', 40, 40);
  expect(drawn).toEqual([]);
  touch('down', 10, 10);
  touch('up', 10, 10);
  expect(drawn).toEqual(['start', 'end']);
});
