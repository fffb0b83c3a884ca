/*
 * Runs the editor in a browser with plain pictures and compares what it reports or exports. Some
 * tests never attach a canvas; there, awaiting an export or a frame is what waits for the photo.
 * Others attach one of a chosen size, poll until its scale is right, and only then send touches,
 * since the numbers they expect depend on that scale.
 */
import { expect, test, vi } from 'vitest';
import { plainPicture } from '../../../tests/picture';
import { fingersOn } from '../../../tests/touch';
import { CanvasPicture } from '../core/picture';
import { ImageEditor } from './image-editor';
import { fixedRatio } from './ratio-range';

const picture = (width: number, height: number, color = 'transparent') => plainPicture(width, height, color);

test('a cut asked for before the photo is there, or a canvas, has the shape that was asked for', async () => {
  const editor = new ImageEditor(await picture(400, 300), { mode: 'crop', range: fixedRatio(0.5) });
  // The photo is still being opened, so there is no stage to ask yet.
  expect(editor.editorCropRect()).toBeUndefined();
  const { width, height } = await editor.exportEditorImage();
  expect([width, height]).toEqual([150, 300]);
  expect(editor.editorHasCrop()).toBe(true);
  editor.applyEditorCrop();
  // Half as wide as high makes 150 of 300, and (400 - 150) / 2 = 125 is left at each side.
  expect(editor.editorCropRect()).toEqual({ left: 125, top: 0, right: 275, bottom: 300 });
});

test('what belongs to another mode changes nothing', async () => {
  const editor = new ImageEditor(await picture(400, 300));
  // Waits for the photo. Before that both snapshots would be undefined, and comparing them would
  // prove nothing.
  await editor.exportEditorImage();
  const before = editor.requestEditorSnapshot();
  editor.applyEditorCrop();
  editor.resetEditorCrop();
  editor.applyEditorFrame();
  editor.editorClearFrame();
  // The new range is remembered, but the reset that follows it reaches the stage only in crop
  // mode.
  editor.setCropRatioRange(fixedRatio(1));
  expect(editor.requestEditorSnapshot()).toEqual(before);
  expect([editor.editorHasCrop(), editor.editorHasDoodle(), editor.undoEditorDoodle()]).toEqual([false, false, 0]);
});

test('a frame that was set up but not applied goes with its mode', async () => {
  const editor = new ImageEditor(await picture(400, 300), { mode: 'frame' });
  await editor.editorSetupFrame(await picture(100, 100));
  expect(editor.editorHasCrop()).toBe(true);
  editor.changeEditorMode('normal');
  expect(editor.editorHasCrop()).toBe(false);
  editor.changeEditorMode('frame');
  // The first frame went with its mode, so it takes a new one before there is anything to apply.
  await editor.editorSetupFrame(await picture(100, 100));
  editor.applyEditorFrame();
  // Without a subject the frame shows the middle: a square of 300 leaves (400 - 300) / 2 = 50 at
  // each side.
  expect(editor.editorCropRect()).toEqual({ left: 50, top: 0, right: 350, bottom: 300 });
});

test('of two frames the one that was asked for last stays, and none that was taken away meanwhile', async () => {
  const editor = new ImageEditor(await picture(400, 300), { mode: 'frame' });
  await editor.exportEditorImage();
  const [square, tall] = [
    await CanvasPicture.open(await picture(100, 100)),
    await CanvasPicture.open(await picture(50, 100)),
  ];
  // Lets the test decide when the square frame is open, so that it can come after the tall one
  // although it was asked for first.
  let squareIsOpen = () => {};
  const slow = new Promise<CanvasPicture>((resolve) => {
    squareIsOpen = () => resolve(square);
  });
  // The first call gets the slow picture and the second the tall one, so the two names passed as
  // sources are never opened.
  const open = vi.spyOn(CanvasPicture, 'open').mockReturnValueOnce(slow).mockResolvedValueOnce(tall);
  const first = editor.editorSetupFrame('square');
  await editor.editorSetupFrame('tall');
  squareIsOpen();
  await first;
  // The tall frame's cut, 150 wide. Had the late square won, it would reach from 50 to 350.
  expect(editor.editorCropRect()).toEqual({ left: 125, top: 0, right: 275, bottom: 300 });
  open.mockRestore();

  const late = editor.editorSetupFrame(await picture(100, 100));
  // Comes while the frame is still being opened. It forgets the latest request, so the picture is
  // closed on arrival instead of set.
  editor.editorClearFrame();
  await late;
  expect(editor.editorHasCrop()).toBe(false);
});

// Neither shape fits 102 pixels evenly: 102 * 60 / 73 is about 83.8, so an edge of the cut falls
// between two pixels, once across and once down.
test.each([
  [60, 73],
  [73, 60],
])('no edge of the photo looks out from under a frame of %d x %d', async (width, height) => {
  const editor = new ImageEditor(await picture(102, 102, 'red'), { mode: 'frame' });
  await editor.editorSetupFrame(await picture(width, height, 'blue'));
  const result = await editor.exportEditorImage();
  const context = new OffscreenCanvas(result.width, result.height).getContext(
    '2d',
  ) as OffscreenCanvasRenderingContext2D;
  context.drawImage(result, 0, 0);
  const { data } = context.getImageData(0, 0, result.width, result.height);
  // Each pixel has four bytes with red first. The frame is pure blue, so any red above 0 comes
  // from the photo.
  expect(data.filter((value, at) => at % 4 === 0 && value > 0)).toHaveLength(0);
});

test('a photo that was dragged out of its frame comes back, and a frame begins with the subject', async () => {
  const editor = new ImageEditor(await picture(300, 400), { mode: 'frame' });
  const element = document.body.appendChild(document.createElement('canvas'));
  element.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 300px; height: 400px';
  editor.attach(element);
  // Has to be there before the frame is set. The subject's middle is at 110 and the frame shows
  // 150 of the height, hence 35 to 185; the photo's own middle would give 125 to 275.
  editor.subject = { left: 100, top: 60, right: 200, bottom: 160 };
  await editor.editorSetupFrame(await picture(200, 100));
  expect(editor.editorCropRect()).toEqual({ left: 0, top: 35, right: 300, bottom: 185 });
  await expect.poll(() => editor.scale).toBe(1);
  const touch = fingersOn(element);
  touch('down', { x: 100, y: 150 });
  touch('move', { x: 180, y: 390 });
  touch('up', { x: 180, y: 390 });
  // Read right after the finger is up, without waiting for a move to end: the drag by 80 and 240
  // has left no trace.
  expect(editor.requestEditorSnapshot()?.photoPlace).toEqual({ x: 0, y: 35, scale: 1 });
});

test('an editor that goes closes all its pictures', async () => {
  const closed = vi.spyOn(ImageBitmap.prototype, 'close');
  const editor = new ImageEditor(await picture(400, 300), { mode: 'frame' });
  await editor.editorSetupFrame(await picture(100, 100));
  editor.applyEditorFrame();
  editor.changeEditorMode('frame');
  await editor.editorSetupFrame(await picture(50, 100));
  editor.dispose();
  // The photo, the applied frame and the one set up after it. The set counts a picture once even
  // if it is closed twice.
  expect(new Set(closed.mock.contexts).size).toBe(3);
  closed.mockRestore();
});

test('a zoomed picture keeps its place on a canvas of another size, and on the next one', async () => {
  const editor = new ImageEditor(await picture(800, 600), { mode: 'doodle' });
  await editor.exportEditorImage();
  const show = async (width: number, scale: number) => {
    const element = document.body.appendChild(document.createElement('canvas'));
    element.style.cssText = `position: fixed; inset: 0 auto auto 0; width: ${width}px; aspect-ratio: 4 / 3`;
    const leave = editor.attach(element);
    await expect.poll(() => editor.scale).toBeCloseTo(scale);
    return { element, leave };
  };
  // 400 canvas pixels for 800 of the photo make 0.5.
  const { element, leave } = await show(400, 0.5);
  const touch = (type: string, finger: number, x: number) => fingersOn(element)(type, { x, y: 150 }, finger);
  touch('down', 1, 190);
  touch('down', 2, 210);
  // The fingers go from 20 apart to 40, which doubles the scale from 0.5 to 1.
  touch('move', 2, 230);
  touch('up', 1, 190);
  touch('up', 2, 230);
  expect(editor.scale).toBeCloseTo(1);
  element.style.width = '200px';
  // The whole photo would now fit at 0.25; the picture stays zoomed to twice that.
  await expect.poll(() => editor.scale).toBeCloseTo(0.5);
  leave();
  await show(400, 1);
});

test('fingers that cut a photo leave its stickers alone; a line ends where its canvas changed its size', async () => {
  const editor = new ImageEditor(await picture(400, 300), { mode: 'crop' });
  const element = document.body.appendChild(document.createElement('canvas'));
  element.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 400px; height: 300px';
  editor.attach(element);
  // Selected on purpose, as a pinch turns to a selected sticker before anything else.
  await editor.editorAddSticker(
    { source: await picture(50, 50), size: { width: 50, height: 50 } },
    { isSelected: true },
  );
  await expect.poll(() => editor.scale).toBe(1);
  const touch = (type: string, finger: number, x: number) => fingersOn(element)(type, { x, y: 20 }, finger);
  const stickers = editor.requestEditorSnapshot()?.stickers;
  touch('down', 1, 190);
  touch('down', 2, 210);
  touch('move', 2, 230);
  touch('cancel', 1, 190);
  touch('cancel', 2, 230);
  expect(editor.requestEditorSnapshot()?.stickers).toEqual(stickers);

  editor.changeEditorMode('doodle');
  // Does nothing in crop mode, so the change of mode has to come first.
  editor.fitEditorView();
  await expect.poll(() => editor.scale).toBe(1);
  touch('down', 1, 100);
  touch('move', 1, 200);
  element.style.width = '200px';
  // The stage must have heard of the new size before the finger moves on, or the next place would
  // still join the line.
  await expect.poll(() => editor.scale).toBe(0.5);
  touch('move', 1, 180);
  touch('up', 1, 180);
  // The places at 100 and 200. The one at 180 came after the change of size and is left out.
  expect(editor.requestEditorSnapshot()?.doodles[0]?.points).toHaveLength(2);
});

test('a finger that stops the crop window on its way to another shape changes nothing about what is kept', async () => {
  const editor = new ImageEditor(await picture(400, 300), { mode: 'crop' });
  const element = document.body.appendChild(document.createElement('canvas'));
  element.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 400px; height: 300px';
  editor.attach(element);
  await editor.exportEditorImage();
  await expect.poll(() => editor.scale).toBe(1);
  editor.setCropRatioRange(fixedRatio(1));
  // Comes down straight after the new range, while the window has hardly left its old shape.
  // Holding a sight makes what is shown its goal, so what is kept must not be taken from there.
  element.dispatchEvent(new PointerEvent('pointerdown', { isPrimary: true, clientX: 200, clientY: 150 }));
  const { width, height } = await editor.exportEditorImage();
  // The largest square in 400 x 300, not a shape from the middle of the move.
  expect([width, height]).toEqual([300, 300]);
});
