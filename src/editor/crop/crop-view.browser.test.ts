import { expect, test } from 'vitest';
import { pictures } from '../../platform/pictures';
import { CropView } from './crop-view';

/** A photo whose colour tells the place. */
async function photo(width: number, height: number): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  for (let x = 0; x < width; x += 10) {
    context.fillStyle = `rgb(${x / 2} 100 200)`;
    context.fillRect(x, 0, 10, height);
  }
  return canvas.convertToBlob({ type: 'image/png' });
}

function showWindow(view: CropView) {
  const element = document.body.appendChild(document.createElement('canvas'));
  element.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 200px; height: 200px';
  view.canvas.attach(element);
  return (type: string, clientX: number) =>
    element.dispatchEvent(new PointerEvent(`pointer${type}`, { pointerId: 1, isPrimary: true, clientX, clientY: 50 }));
}

test('while a photo springs back, a cut has what the window will show then', async () => {
  const view = new CropView();
  const touch = showWindow(view);
  await view.show(await photo(400, 200));
  await expect.poll(() => view.canvas.view.x).toBe(-100);
  touch('down', 20);
  touch('move', 180);
  expect(view.canvas.view.x).toBe(60);
  touch('up', 180);
  expect(view.canvas.isMoving).toBe(true);
  const cut = await view.exportCanvasImage({ width: 100, height: 100 });
  if (!cut) throw new Error('There is no cut.');
  const row = pictures.pixels(cut).slice(0, 400);
  expect([...row.slice(8, 12), ...row.slice(388, 392)]).toEqual([0, 100, 200, 255, 95, 100, 200, 255]);
});

test('the last photo counts, and one that is none leaves nothing to cut', async () => {
  const view = new CropView();
  showWindow(view);
  const first = view.show(await photo(400, 200));
  await Promise.all([first, view.show(await photo(200, 400))]);
  expect(view.photo.value).toEqual({ kind: 'loaded', value: { width: 200, height: 400 } });
  await view.show(new Blob(['no picture']));
  expect(view.photo.value.kind).toBe('failed');
  expect(await view.exportCanvasImage({ width: 100, height: 100 })).toBeUndefined();
});
