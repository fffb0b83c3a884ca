import { afterEach, expect, test, vi } from 'vitest';
import { plainPicture } from '../../../tests/picture';
import { fingersOn } from '../../../tests/touch';
import { until } from '../../common/signals';
import { files } from '../../platform/files';
import { graphicsLosses } from '../../platform/graphics';
import { pictures } from '../../platform/pictures';
import type { Size } from '../../platform/window';
import type { Point } from '../core/view';
import type { Brush } from '../strokes/stroke';
import { veiled } from './looks';
import { newMagicBoard } from './magic-board';
import { markingBrush, newMaskBoard, renderStrokeMask } from './mask-board';
import type { StrokeBoard } from './stroke-board';
import { exportBoardImage, newTouchUpBoard, revealBrush, saveResultImage, touchUpStrokesSize } from './touch-up';

const size = { width: 800, height: 400 };
const ends: (() => void)[] = [];
afterEach(() => {
  for (const end of ends.splice(0)) end();
});

const plain = (color: string) => plainPicture(size.width, size.height, color);

const drawn = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));

/** Puts a board on the page, 400 x 400, with fingers for it. */
async function show(board: StrokeBoard) {
  const element = document.body.appendChild(document.createElement('canvas'));
  element.style.cssText = 'position: fixed; left: 0; top: 0; width: 400px; height: 400px';
  const leave = board.canvas.attach(element);
  ends.push(() => {
    leave();
    element.remove();
    board.dispose();
  });
  await until(board.photo, ({ kind }) => kind !== 'loading');
  await drawn();
  const touch = fingersOn(element);
  /** Leaves the last finger down when told so. */
  function draw(from: Point, to: Point, { isLifted = true } = {}): void {
    touch('down', from);
    for (let part = 1; part <= 20; part++) {
      touch('move', { x: from.x + ((to.x - from.x) * part) / 20, y: from.y + ((to.y - from.y) * part) / 20 });
    }
    if (isLifted) touch('up', to);
  }
  const pixels = async () => {
    await drawn();
    const { width, height } = element;
    return element.getContext('2d')?.getImageData(0, 0, width, height).data as Uint8ClampedArray;
  };
  /** Red and blue, 0 to 255, at a place of the canvas. */
  const colorAt = async ({ x, y }: Point) => {
    const all = await pixels();
    const at = (Math.round((y * element.height) / 400) * element.width + Math.round((x * element.width) / 400)) * 4;
    return [all[at], all[at + 2]];
  };
  return { element, touch, draw, pixels, colorAt };
}

const strokesOn = (board: StrokeBoard) => [board.strokes.value.kept.length, board.strokes.value.undone.length];
const middle = { x: 200, y: 200 };

/** How far two pictures are apart where they differ most. */
const difference = (a: Uint8ClampedArray, b: Uint8ClampedArray) =>
  a.reduce((most, value, index) => Math.max(most, Math.abs(value - (b[index] ?? 999))), 0);

test('a touch-up is the same when it is undone and redone, saved and opened again, and can still be undone', async () => {
  const path = '/cache/touch-up.png';
  await files.write(path, await plain('rgb(255 0 0)'));
  const before = await plain('rgb(0 0 255)');
  const board = newTouchUpBoard(before, path);
  const { draw, pixels, colorAt } = await show(board);
  const untouched = await pixels();

  draw({ x: 100, y: 200 }, { x: 300, y: 200 });
  expect(await colorAt(middle)).toEqual([expect.closeTo(157, -1), expect.closeTo(97, -1)]);
  draw({ x: 200, y: 150 }, { x: 200, y: 250 });
  // The second stroke adds to the first one.
  expect(await colorAt(middle)).toEqual([expect.closeTo(97, -1), expect.closeTo(157, -1)]);
  const touchedUp = await pixels();

  board.undo();
  board.undo();
  board.undo();
  expect(difference(await pixels(), untouched)).toBe(0);
  board.redo();
  board.redo();
  board.redo();
  expect(difference(await pixels(), touchedUp)).toBe(0);

  expect(await saveResultImage(board, path)).toBe(true);
  const again = newTouchUpBoard(before, path);
  const second = await show(again);
  expect(difference(await second.pixels(), touchedUp)).toBe(0);
  const file = pictures.pixels(await pictures.decode(path));
  const exported = pictures.pixels(await exportBoardImage(again));
  expect(difference(file, exported)).toBeLessThan(12);

  again.undo();
  again.undo();
  expect(difference(await second.pixels(), untouched)).toBe(0);
  expect(await saveResultImage(again, path)).toBe(true);
  expect(
    difference(
      pictures.pixels(await pictures.decode(path)),
      pictures.pixels(await pictures.decode(await plain('rgb(255 0 0)'))),
    ),
  ).toBe(0);
});

test('a result that was made anew after its touch-up is opened as it is now', async () => {
  const path = '/cache/made-anew.png';
  await files.write(path, await plain('rgb(255 0 0)'));
  const board = newTouchUpBoard(await plain('rgb(0 0 255)'), path);
  const { draw } = await show(board);
  draw({ x: 100, y: 200 }, { x: 300, y: 200 });
  expect(await saveResultImage(board, path)).toBe(true);
  await files.write(path, await plain('rgb(0 0 0)'));
  const { colorAt } = await show(newTouchUpBoard(await plain('rgb(0 0 255)'), path));
  expect(await colorAt(middle)).toEqual([0, 0]);
});

test('when the disk is full, the old file stays', async () => {
  const path = '/cache/full.png';
  await files.write(path, await plain('red'));
  const board = newTouchUpBoard(await plain('blue'), path);
  const { draw } = await show(board);
  draw({ x: 100, y: 200 }, { x: 300, y: 200 });
  const old = await files.readBytes(path);
  const write = vi.spyOn(files, 'write').mockRejectedValueOnce(new DOMException('Full', 'QuotaExceededError'));
  expect(await saveResultImage(board, path)).toBe(false);
  write.mockRestore();
  expect(await files.readBytes(path)).toEqual(old);
  expect(await saveResultImage(board, path)).toBe(true);
});

test('repairing takes away all paint, whatever the opacity', async () => {
  const path = '/cache/repair.png';
  await files.write(path, await plain('rgb(255 0 0)'));
  const board = newTouchUpBoard(await plain('rgb(0 0 255)'), path);
  const { draw, colorAt } = await show(board);
  for (let round = 0; round < 5; round++) draw({ x: 100, y: 200 }, { x: 300, y: 200 });
  board.brush = { ...board.brush, erases: true, width: 36 };
  draw({ x: 150, y: 200 }, { x: 250, y: 200 });
  expect(await colorAt(middle)).toEqual([expect.closeTo(255, -1), expect.closeTo(0, -1)]);
});

test.each([12, 24, 36])('a soft stroke of %i px looks the same when its finger has left', async (width) => {
  const path = '/cache/soft.png';
  await files.write(path, await plain('rgb(255 0 0)'));
  const board = newTouchUpBoard(await plain('rgb(0 0 255)'), path);
  const { touch, draw, pixels } = await show(board);
  draw({ x: 100, y: 150 }, { x: 300, y: 250 });
  board.brush = { ...board.brush, width, opacity: 0.6 };
  draw({ x: 100, y: 250 }, { x: 300, y: 150 }, { isLifted: false });
  const growing = await pixels();
  touch('up', { x: 300, y: 150 });
  expect(difference(await pixels(), growing)).toBeLessThan(4);
});

test('a mask painted at two zooms fits its photo to the pixel', async () => {
  const board = newMaskBoard(await plain('white'));
  const { touch, draw } = await show(board);
  board.brush = { ...markingBrush, width: 20 };
  // The photo's pixels are half as large as the screen's: this is 20 to 60 in its height.
  draw({ x: 100, y: 120 }, { x: 300, y: 120 });

  touch('down', { x: 150, y: 200 });
  touch('down', { x: 250, y: 200 }, 2);
  touch('move', { x: 100, y: 200 });
  touch('move', { x: 300, y: 200 }, 2);
  touch('up', { x: 100, y: 200 });
  touch('up', { x: 300, y: 200 }, 2);
  await expect.poll(() => board.canvas.view).toEqual({ x: -200, y: 0, scale: 1 });
  // Now they are as large: this is 290 to 310.
  draw({ x: 100, y: 300 }, { x: 300, y: 300 });

  const mask = await renderStrokeMask(board);
  const pixels = pictures.pixels(mask);
  const column = Array.from({ length: size.height }, (_, y) => pixels[(y * size.width + 400) * 4]);
  const white = column.flatMap((value, y) => (value === 255 ? [y] : []));
  expect([mask.width, mask.height]).toEqual([size.width, size.height]);
  expect([white[0], white[39], white[40], white.at(-1)]).toEqual([20, 59, 290, 309]);
  expect(column.filter((value) => value !== 0)).toHaveLength(60);
});

test.each<[string, Brush]>([
  ['sharp', markingBrush],
  ['soft', { ...revealBrush, opacity: 1 }],
])('a %s stroke that is taken back leaves no trace, also when the photo is seen from near', async (_, brush) => {
  const board = newMaskBoard(await plain('white'));
  board.brush = brush;
  const { draw, pixels } = await show(board);
  board.canvas.zoomIn(5);
  await expect.poll(() => board.canvas.isMoving).toBe(false);
  const untouched = await pixels();
  draw({ x: 100, y: 201.3 }, { x: 300, y: 201.3 });
  await pixels();
  board.undo();
  expect(difference(await pixels(), untouched)).toBe(0);
});

test('a board shows all of it again when the system has taken away what canvases held', async () => {
  const canvases = new Set<OffscreenCanvas>();
  const { getContext } = OffscreenCanvas.prototype;
  const watched = vi.spyOn(OffscreenCanvas.prototype, 'getContext');
  watched.mockImplementation(function (this: OffscreenCanvas, ...args: unknown[]) {
    canvases.add(this);
    return Reflect.apply(getContext, this, args);
  });
  const board = newMaskBoard(await plain('white'));
  board.brush = markingBrush;
  const { draw, pixels } = await show(board);
  for (const y of [150, 200, 250, 280]) draw({ x: 100, y }, { x: 300, y });
  await pixels();
  const before = await pixels();
  watched.mockRestore();
  for (const canvas of canvases) canvas.getContext('2d')?.reset();
  graphicsLosses.value++;
  expect(difference(await pixels(), before)).toBe(0);
  board.undo();
  board.redo();
  expect(difference(await pixels(), before)).toBe(0);
});

test('a veil leaves nothing to recognise', async () => {
  const canvas = new OffscreenCanvas(800, 800);
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  context.fillStyle = 'white';
  context.fillRect(0, 0, 800, 800);
  context.fillStyle = 'black';
  for (let x = 0; x < 800; x += 40) context.fillRect(x, 0, 20, 800);
  const board = newMaskBoard(await canvas.convertToBlob());
  const { colorAt } = await show(board);
  const along = () => Promise.all([205, 215].map(async (x) => (await colorAt({ x, y: 200 }))[0]));
  expect(await along()).toEqual([0, 255]);
  board.look = veiled(12);
  expect(await along()).toEqual([expect.closeTo(110, -1), expect.closeTo(110, -1)]);
});

test('a cut photo is painted as if there were no more of it; inverted, all is painted but the strokes', async () => {
  const path = '/cache/magic.png';
  await files.write(path, await plain('white'));
  const board = newMagicBoard(path);
  const { draw, colorAt } = await show(board);
  const cut = { left: 400, top: 0, right: 800, bottom: 400 };
  board.canvas.showPart(cut);
  const [dim, painted] = [
    [95, 95],
    [83, 255],
  ];
  expect(await colorAt({ x: 200, y: 20 })).toEqual(dim);

  board.brush = { ...board.brush, width: 40 };
  draw({ x: 100, y: 200 }, { x: 300, y: 200 });
  expect(board.strokes.value.kept[0]?.brush.width).toBe(40);
  const around = () =>
    Promise.all(
      [
        { x: 200, y: 190 },
        { x: 200, y: 240 },
      ].map(colorAt),
    );
  expect(await around()).toEqual([painted, dim]);
  board.invert();
  expect(await around()).toEqual([dim, painted]);
  const mask = pictures.pixels(await renderStrokeMask(board, cut, { width: 40, height: 40 }));
  expect([20, 30].map((row) => mask[(row * 40 + 20) * 4])).toEqual([0, 255]);
  board.invert();
  expect(strokesOn(board)).toEqual([1, 1]);
  expect(await around()).toEqual([painted, dim]);

  // Brushes grow with the photo.
  board.canvas.zoomIn(2);
  await expect.poll(() => board.canvas.isMoving).toBe(false);
  draw({ x: 100, y: 100 }, { x: 300, y: 100 });
  expect(board.strokes.value.kept[1]?.brush.width).toBe(40);
});

test('what is no stroke leaves no trace', async () => {
  const board = newMaskBoard(await plain('white'));
  board.brush = markingBrush;
  const { element, touch, draw, pixels } = await show(board);
  const untouched = await pixels();

  touch('down', middle);
  expect(difference(await pixels(), untouched)).toBe(0);
  touch('up', middle);
  draw({ x: 100, y: 200 }, { x: 300, y: 200 }, { isLifted: false });
  touch('cancel', middle);
  draw({ x: 100, y: 200 }, { x: 300, y: 200 }, { isLifted: false });
  for (const finger of [2, 3]) touch('down', middle, finger);
  for (const finger of [3, 2, 1]) touch('up', middle, finger);
  await expect.poll(() => strokesOn(board)).toEqual([0, 0]);
  expect(difference(await pixels(), untouched)).toBe(0);

  // Beside the photo there is nothing to paint on, now or later.
  draw({ x: 20, y: 40 }, { x: 380, y: 60 });
  expect(difference(await pixels(), untouched)).toBe(0);

  // When the canvas changes its size, the finger points elsewhere: the stroke ends where it was.
  draw({ x: 100, y: 200 }, { x: 200, y: 200 }, { isLifted: false });
  element.style.height = '300px';
  await drawn();
  await drawn();
  touch('move', { x: 390, y: 290 });
  touch('up', { x: 390, y: 290 });
  const places = board.strokes.value.kept.at(-1)?.points ?? [];
  expect([places[0]?.x, Math.max(...places.map(({ x }) => x)), places.at(-1)?.y]).toEqual([200, 390, 200]);
});

test('photos that can not be opened fail the board, and all that is asked of it', async () => {
  const board = newMaskBoard('/cache/absent.jpg');
  const { draw } = await show(board);
  draw({ x: 100, y: 200 }, { x: 300, y: 200 });
  board.undo();
  expect(board.photo.value.kind).toBe('failed');
  await expect(renderStrokeMask(board)).rejects.toThrow();
});

test.each<[Size, Size]>([
  [
    { width: 300, height: 200 },
    { width: 150, height: 100 },
  ],
  [
    { width: 2000, height: 1500 },
    { width: 768, height: 576 },
  ],
  [
    { width: 4000, height: 3000 },
    { width: 1000, height: 750 },
  ],
  [
    { width: 1, height: 1 },
    { width: 1, height: 1 },
  ],
])('a photo of %o keeps its soft strokes in %o', (photo, kept) => {
  expect(touchUpStrokesSize(photo)).toEqual(kept);
});

test('a double tap leads close to the photo, the next one back to all of it; a slow one does neither', async () => {
  const board = newMaskBoard(await plain('white'));
  const { touch } = await show(board);
  const tap = () => ['down', 'up'].map((type) => touch(type, middle));
  const scale = async () => {
    await expect.poll(() => board.canvas.isMoving).toBe(false);
    return board.canvas.view.scale;
  };
  tap();
  await new Promise((resolve) => setTimeout(resolve, 350));
  tap();
  expect(board.canvas.isMoving).toBe(false);
  tap();
  expect(await scale()).toBe(1);
  for (let taps = 0; taps < 2; taps++) tap();
  expect(await scale()).toBe(0.5);
  expect(strokesOn(board)).toEqual([0, 0]);
});
