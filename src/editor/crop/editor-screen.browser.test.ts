import { expect, onTestFinished, test } from 'vitest';
import { page } from 'vitest/browser';
import { graphicsLosses } from '../../platform/graphics';
import { pictures } from '../../platform/pictures';
import { ImageEditor } from './image-editor';

/** Four fields, so that a turn or a mirror shows. */
function fields(width: number, height: number, colours: readonly [string, string, string, string]): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  for (const [index, colour] of colours.entries()) {
    context.fillStyle = colour;
    context.fillRect((index % 2) * (width / 2), Math.floor(index / 2) * (height / 2), width / 2, height / 2);
  }
  return canvas.convertToBlob({ type: 'image/png' });
}

test('the screen shows what is saved: a long photo, stickers cut, turned and mirrored, and a doodle below them', async () => {
  const place = document.body.appendChild(document.createElement('div'));
  place.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 400px; height: 100px';
  const element = place.appendChild(document.createElement('canvas'));
  element.style.cssText = 'display: block; width: 100%; height: 100%';
  const photo = await fields(6000, 1500, ['#803030', '#308030', '#303080', '#808030']);
  const source = await fields(80, 40, ['#ff8080', '#80ff80', '#8080ff', '#ffff80']);
  const size = { width: 40, height: 40 };
  const sticker = { size, fit: 'cover', isLocked: false, scale: 15 } as const;
  const snapshot = {
    window: { left: 0, top: 0, right: 6000, bottom: 1500 },
    photoPlace: { x: 0, y: 0, scale: 1 },
    frame: undefined,
    stickers: [
      { ...sticker, picture: source, center: { x: 1500, y: 750 }, angle: Math.PI / 2, isMirrored: false },
      { ...sticker, picture: source, center: { x: 4500, y: 750 }, angle: 0, isMirrored: true },
    ],
    doodles: [{ width: 150, points: [600, 3000, 5400].map((x) => ({ x, y: 750 })) }],
  };
  const editor = new ImageEditor(photo, { snapshot });
  const leave = editor.attach(element);
  onTestFinished(() => {
    leave();
    editor.dispose();
    place.remove();
  });
  const saved = pictures.pixels(await editor.exportEditorImage({ width: 400, height: 100 }));
  await expect.poll(() => editor.scale).toBeCloseTo(1 / 15);

  /** How many of the colours differ from the saved ones; along the edges, some always do. */
  async function difference(): Promise<number> {
    // The page of a test may be shown smaller than it is.
    const screenshot = await fetch(`data:image/png;base64,${await page.screenshot({ element: place, save: false })}`);
    const size = { resizeWidth: 400, resizeHeight: 100 };
    const shown = pictures.pixels(await createImageBitmap(await screenshot.blob(), size));
    return saved.filter((value, index) => Math.abs(value - (shown[index] ?? 0)) > 40).length / saved.length;
  }
  await expect.poll(difference).toBeLessThan(0.03);

  // As the system does while the app is in the background.
  for (const canvas of place.querySelectorAll('canvas')) {
    canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(null);
  }
  expect(await difference()).toBeGreaterThan(0.5);
  graphicsLosses.value++;
  await expect.poll(difference).toBeLessThan(0.03);
});
