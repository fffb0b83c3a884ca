/*
 * Drives the viewer in a real browser with simulated fingers and checks what comes out: the view,
 * the chosen region, the marks and the pixels themselves. Each test puts a viewer on the page
 * through one helper, which also hands back the gestures and measurements bound to that canvas,
 * and leaves its cleanup in a shared list that is emptied after the test. Photos are drawn as
 * stripes, so that sharpness can be read as contrast. Reading sharp pixels and moving the picture
 * take real time, so results are polled for, and fixed waits stand where nothing should have
 * changed.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fingersOn } from '../../../tests/touch';
import type { FaceSides } from '../../media/faces/sides';
import { files } from '../../platform/files';
import type { Rect, Size } from '../../platform/window';
import { Frames } from '../core/frames';
import type { Point } from '../core/view';
import { faceChoice, PhotoViewer } from './photo-viewer';

const ends: (() => void)[] = [];
afterEach(() => {
  // Taking the functions out of the list while running them keeps a later test from ending the
  // same viewer twice.
  for (const end of ends.splice(0)) end();
});

/** Black and white stripes, so thin that a copy for the screen shows them as grey. */
function striped({ width, height }: Size, color = 'black'): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  context.fillStyle = 'white';
  context.fillRect(0, 0, width, height);
  context.fillStyle = color;
  // Two coloured pixels in every four; with white as the colour the photo is even and has no
  // contrast at all.
  for (let x = 0; x < width; x += 4) context.fillRect(x, 0, 2, height);
  return canvas.convertToBlob({ type: 'image/png' });
}

/** A viewer on the page, 400 x 400, and fingers for it. */
function show(viewer: PhotoViewer) {
  const place = document.body.appendChild(document.createElement('div'));
  // In the corner of the window, the canvas has the same coordinates as the page, which the
  // drawing in `contrast` relies on.
  place.style.cssText = 'position: fixed; left: 0; top: 0';
  const element = place.appendChild(document.createElement('canvas'));
  element.style.cssText = 'display: block; width: 400px; height: 400px';
  const leave = viewer.attach(element);
  ends.push(() => {
    leave();
    place.remove();
    viewer.dispose();
  });
  const touch = fingersOn(element);
  // The fingers start 40 apart around the middle and end 40 times `factor` apart: a factor of 8
  // takes them to x 40 and 360. The middle stays at (200, 200), so the zoom has a fixed centre.
  function spread(factor: number): void {
    touch('down', { x: 180, y: 200 });
    touch('down', { x: 220, y: 200 }, 2);
    touch('move', { x: 200 - 20 * factor, y: 200 });
    touch('move', { x: 200 + 20 * factor, y: 200 }, 2);
    touch('up', { x: 0, y: 0 });
    touch('up', { x: 0, y: 0 }, 2);
  }
  /** How far the pixels in the middle lie apart, 0 to 255. */
  function contrast(): number {
    const context = new OffscreenCanvas(400, 400).getContext('2d') as OffscreenCanvasRenderingContext2D;
    for (const layer of place.querySelectorAll('canvas')) {
      const { x, y, width, height } = layer.getBoundingClientRect();
      // The attached canvas is left out, and only the other layers are put together, each where it
      // lies on the page.
      if (layer !== element) context.drawImage(layer, x, y, width, height);
    }
    const { data } = context.getImageData(180, 200, 40, 1);
    // Four bytes make a pixel, red first; for black, white and grey the red alone is enough.
    const reds = data.filter((_, index) => index % 4 === 0);
    return Math.max(...reds) - Math.min(...reds);
  }
  function tap(at: Point): void {
    touch('down', at);
    touch('up', at);
  }
  /** Where each mark begins and how it is coloured, the top one last. */
  const marks = () =>
    [...place.querySelectorAll('g > path:last-child')].map((line) => [
      Math.round(line.getBoundingClientRect().x / 10) * 10,
      line.getAttribute('stroke')?.slice(0, 3),
    ]);
  return { touch, spread, tap, contrast, marks };
}

test('a close look is as sharp as the photo itself', async () => {
  const viewer = new PhotoViewer();
  const { spread, contrast } = show(viewer);
  await viewer.show(await striped({ width: 4000, height: 3000 }));
  spread(8);
  // The whole photo fits at 400 / 4000 = 0.1, and eight times that is 0.8.
  await vi.waitFor(() => expect(viewer.view.scale).toBeCloseTo(0.8));
  await vi.waitFor(() => expect(contrast()).toBeGreaterThan(150));
});

test('a photo that was dragged out of sight is as sharp when it comes back', async () => {
  const viewer = new PhotoViewer();
  const { touch, spread, contrast } = show(viewer);
  await viewer.show(await striped({ width: 4000, height: 3000 }));
  spread(8);
  touch('down', { x: 200, y: 200 });
  touch('move', { x: 200, y: 5000 });
  // Longer than the 150 ms after which a sharp part is read, with the finger still down. Nothing
  // may be read for an empty part: after a read that fails, `SharpPart` starts no other.
  await new Promise((resolve) => setTimeout(resolve, 400));
  touch('up', { x: 200, y: 5000 });
  await vi.waitFor(() => expect(contrast()).toBeGreaterThan(150));
});

test('another photo of the same shape is seen from as near, any other one whole; a damaged one is none', async () => {
  const viewer = new PhotoViewer();
  const { spread } = show(viewer);
  await viewer.show(await striped({ width: 800, height: 400 }));
  await vi.waitFor(() => expect(viewer.view.scale).toBe(0.5));
  spread(4);
  // The middle of the photo, (400, 200), stays in the middle of the canvas: 200 - 400 * 2 = -600
  // and 200 - 200 * 2 = -200.
  await vi.waitFor(() => expect(viewer.view).toEqual({ x: -600, y: -200, scale: 2 }));

  const [first, second] = [await striped({ width: 400, height: 400 }), await striped({ width: 1600, height: 800 })];
  // The square photo is overtaken before it is open and must not be put on the canvas, or its
  // other shape would reset the view to the whole.
  await Promise.all([viewer.show(first), viewer.show(second)]);
  // Twice as many pixels at half the scale cover the same place: 1600 * 1 is as wide as 800 * 2.
  expect(viewer.view).toEqual({ x: -600, y: -200, scale: 1 });

  await viewer.show(await striped({ width: 400, height: 800 }));
  expect(viewer.view).toEqual({ x: 100, y: 0, scale: 0.5 });
  await viewer.show(new Blob(['no picture']));
  expect(viewer.photo.value.kind).toBe('failed');
});

test('a file that is written anew is shown at once, from as near as before', async () => {
  const path = '/cache/touched-up.png';
  await files.write(path, await striped({ width: 800, height: 800 }, 'white'));
  const viewer = new PhotoViewer();
  const { spread, contrast } = show(viewer);
  await viewer.show(path);
  // Fingers that come before the canvas has its size zoom nothing.
  await vi.waitFor(() => expect(viewer.view.scale).toBe(0.5));
  spread(4);
  await vi.waitFor(() => expect(viewer.view.scale).toBe(2));
  expect(contrast()).toBe(0);
  // The path stays the same, so `show` is not called again; the viewer hears of the writing and
  // opens the file anew.
  await files.write(path, await striped({ width: 800, height: 800 }));
  await vi.waitFor(() => expect(contrast()).toBe(255));
  expect(viewer.view.scale).toBe(2);
});

test('of several faces the largest one is chosen while all can be seen; every tap on it looks at it', async () => {
  const face = (left: number, side: number): Rect => ({ left, top: 0, right: left + side, bottom: side });
  const viewer = new PhotoViewer(faceChoice);
  const { tap } = show(viewer);
  await viewer.show(await striped({ width: 800, height: 800 }));
  const faces = [face(0, 100), face(300, 200), face(600, 200)];
  viewer.offerRegions(faces);
  // Two faces tie at 200 x 200; sorting keeps their order, so the first of them wins.
  expect(viewer.region.value).toBe(faces[1]);
  await new Promise((resolve) => setTimeout(resolve, 500));
  // Together the faces span the full width of 800, so looking at all of them moves nothing,
  // although one is chosen.
  expect(viewer.view.scale).toBe(0.5);
  const animate = vi.spyOn(Frames.prototype, 'animate');
  // At scale 0.5 this is (400, 100) in the photo, the middle of the face that is chosen already.
  tap({ x: 200, y: 50 });
  expect(animate.mock.lastCall?.[0], 'the time that it takes').toBe(300);
  animate.mockRestore();
  // The face is centred sideways, 200 - 400 = -200; centring it in height would give 100 and bare
  // the canvas above the photo, so y stays 0.
  await vi.waitFor(() => expect(viewer.view).toEqual({ x: -200, y: 0, scale: 1 }));
});

test('a photo settles on a part that is small, and stays whole around a large one', async () => {
  const viewer = new PhotoViewer();
  show(viewer);
  await viewer.show(await striped({ width: 800, height: 800 }));
  viewer.settleOn({ left: 300, top: 300, right: 500, bottom: 500 });
  // The region fills 0.8 of the canvas: 320 / 200 = 1.6, well over 1.5 times the whole photo's
  // 0.5.
  await vi.waitFor(() => expect(viewer.view).toEqual({ x: -440, y: -440, scale: 1.6 }));
  // Here 320 / 700 is about 0.46, short of the 0.75 that a closer view has to exceed.
  viewer.settleOn({ left: 0, top: 0, right: 700, bottom: 700 });
  await vi.waitFor(() => expect(viewer.view).toEqual({ x: 0, y: 0, scale: 0.5 }));
});

test('a face is marked by its sides, one that could not be measured by corners; the chosen one lies on top', async () => {
  const viewer = new PhotoViewer(faceChoice);
  const { tap, marks } = show(viewer);
  await viewer.show(await striped({ width: 400, height: 400 }));
  const [left, right] = [0, 200].map((x): Rect => ({ left: x, top: 0, right: x + 200, bottom: 400 })) as [Rect, Rect];
  viewer.offerRegions([left, right]);
  await new Promise((resolve) => setTimeout(resolve, 500));
  // Regions alone draw no marks, even with one of them chosen; these wait for `markRegions`.
  expect(marks()).toEqual([]);
  const side = (x: number, chin: number): FaceSides['left'] => [
    [x, 200],
    [chin, 350],
  ];
  // The left face is missing from the map, which is how a face without measured sides is told.
  viewer.markRegions(new Map([[right, { left: side(233, 290), right: side(367, 310) }]]));
  await vi.waitFor(() => expect(marks()).toHaveLength(2));
  tap({ x: 300, y: 200 });
  // The choice is made within the tap itself, so it can be checked before the picture or the marks
  // have followed.
  expect([viewer.region.value, viewer.tapped.value]).toEqual([right, right]);
  await vi.waitFor(() =>
    expect(marks()).toEqual([
      [0, 'whi'],
      [220, 'url'],
    ]),
  );
});
