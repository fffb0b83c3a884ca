import { expect, test } from 'vitest';
import { wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { fitted, rectToView, toPhoto, toView, type View } from '../core/view';
import { doubleTapped, faceAt, lookAt, regionAt } from './close-looks';

const area = { width: 400, height: 800 };
const portrait = { width: 1000, height: 1000 };
const panorama = { width: 20_000, height: 100 };
const single = { most: 8, isTapFull: false };
const face = { most: 2, isTapFull: true };
const whole = (photo: Size) => fitted(wholeOf(photo), wholeOf(area), false);
/** In times the size at which all of the photo shows. */
const closeness = (view: View, photo: Size) => Math.round((view.scale / whole(photo).scale) * 1000) / 1000;

test.each([
  ['a square fills the area and a quarter more', portrait, single, 2.5],
  ['a panorama stops at the limit', panorama, single, 8],
  ['one that fills the area anyway', area, single, 1.25],
  ['one dot', { width: 1, height: 1 }, single, 2.5],
  ['one whose faces are chosen is twice as large', area, face, 2],
])('a double tap comes closer, a second one goes back: %s', (_, photo, how, expected) => {
  const at = { x: 150, y: 400 };
  const close = doubleTapped(whole(photo), at, photo, area, how);
  expect(closeness(close, photo)).toBe(expected);
  expect(toView(close, toPhoto(whole(photo), at)).x).toBeCloseTo(at.x);
  expect(doubleTapped(close, { x: 9, y: 9 }, photo, area, how)).toEqual(whole(photo));
});

const square = (x: number, y: number, side: number): Rect => ({ left: x, top: y, right: x + side, bottom: y + side });

test.each([
  ['fills half of the width', square(400, 400, 200), 8, 2.5, [100, 300, 300, 500]],
  ['never smaller than the whole photo', square(100, 100, 800), 8, 1, [40, 240, 360, 560]],
  ['not too close to a small one', square(500, 500, 10), 8, 3.674, undefined],
  ['within the limit of the view', square(400, 400, 200), 2, 2, [120, 320, 280, 480]],
  ['no empty strip beside one at the edge', square(0, 400, 200), 8, 2.5, [0, 300, 200, 500]],
])('looks at a region: %s', (_, region, most, expected, seen) => {
  const view = lookAt(region, portrait, area, most);
  expect(closeness(view, portrait)).toBe(expected);
  const { left, top, right, bottom } = rectToView(view, region);
  if (seen) expect([left, top, right, bottom].map(Math.round)).toEqual(seen);
});

test('a tap means the region whose middle is nearest, or none', () => {
  const regions = [square(0, 0, 100), square(60, 0, 100), square(60, 0, 100)];
  expect(regionAt(regions, { x: 70, y: 50 })).toBe(regions[0]);
  expect(regionAt(regions, { x: 90, y: 50 })).toBe(regions[1]);
  expect(regionAt(regions, { x: 160, y: 50 })).toBeUndefined();
});

test('a tap means the first face around it, but not the hair above', () => {
  const faces = [{ left: 0, top: 0, right: 100, bottom: 200 }, square(60, 0, 100)];
  expect(faceAt(faces, { x: 90, y: 60 })).toBe(faces[0]);
  expect(faceAt(faces, { x: 90, y: 40 })).toBe(faces[1]);
  expect(faceAt(faces, { x: 10, y: 40 })).toBeUndefined();
});
