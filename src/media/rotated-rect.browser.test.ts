import { expect, test } from 'vitest';
import { pictures } from '../platform/pictures';
import { drawRotated } from './rotated-rect';

test('fills a rectangle that is turned around its middle', async () => {
  const halves = await pictures.draw({ width: 2, height: 1 }, (canvas) => {
    canvas.fillStyle = 'red';
    canvas.fillRect(0, 0, 1, 1);
    canvas.fillStyle = 'blue';
    canvas.fillRect(1, 0, 1, 1);
  });
  const turned = await pictures.draw({ width: 100, height: 100 }, (canvas) => {
    canvas.imageSmoothingEnabled = false;
    drawRotated(canvas, halves, { center: { x: 40, y: 50 }, size: { width: 60, height: 20 }, angle: Math.PI / 2 });
  });
  const pixels = pictures.pixels(turned);
  const at = (x: number, y: number) => [...pixels.subarray((y * 100 + x) * 4, (y * 100 + x) * 4 + 4)];
  expect([at(33, 22), at(47, 48)]).toEqual(Array(2).fill([255, 0, 0, 255]));
  expect([at(33, 52), at(47, 78)]).toEqual(Array(2).fill([0, 0, 255, 255]));
  expect([at(28, 50), at(40, 18), at(52, 50)]).toEqual(Array(3).fill([0, 0, 0, 0]));
});
