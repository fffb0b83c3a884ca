import { expect, test } from 'vitest';
import { rect } from '../../../tests/rect';
import type { Point } from '../../platform/detection';
import type { Rect } from '../../platform/window';
import { alignAndCropFace } from './face-crop';

/** A face whose eyes lie on a line of this angle through its middle. */
function leaning(box: Rect, degrees: number) {
  const [x, y] = [(box.left + box.right) / 2, (box.top + box.bottom) / 2];
  const half = (box.right - box.left) / 2;
  const angle = (degrees * Math.PI) / 180;
  const at = (across: number, down: number): Point => [
    x + half * (across * Math.cos(angle) - down * Math.sin(angle)),
    y + half * (down * Math.cos(angle) + across * Math.sin(angle)),
  ];
  const landmarks: Point[] = Array(478).fill(at(0, 0));
  const places = { 468: at(-0.4, 0), 473: at(0.4, 0), 234: at(-0.9, 0), 454: at(0.9, 0), 10: at(0, -1), 152: at(0, 1) };
  for (const [place, point] of Object.entries(places)) landmarks[Number(place)] = point;
  return { box, eyes: [at(-0.4, 0), at(0.4, 0)] as const, landmarks };
}

test.each([
  ['level eyes', 0, rect(100, 100, 200, 220), 800, { x: 150, y: 160 }, [192, 192], 0],
  ['eyes that are nearly level', 4, rect(100, 100, 200, 220), 800, { x: 150, y: 160 }, [192, 192], 0],
  ['a head that leans', 30, rect(440, 440, 560, 560), 1000, { x: 500, y: 500 }, [151.1, 151.1], 0.5236],
])('cuts out %s', (_, degrees, box, height, center, size, angle) => {
  const crop = alignAndCropFace(leaning(box, degrees), { width: 1000, height });
  expect([crop.center.x, crop.center.y]).toEqual([expect.closeTo(center.x), expect.closeTo(center.y)]);
  expect([crop.size.width, crop.size.height]).toEqual(size.map((side) => expect.closeTo(side, 1)));
  expect(crop.angle).toBeCloseTo(angle, 4);
});

test.each([-30, 30, 100, 170])('a face in the corner is wholly in the cut when it leans by %d degrees', (degrees) => {
  const face = leaning(rect(10, 10, 130, 130), degrees);
  const { center, size, angle } = alignAndCropFace(face, { width: 1000, height: 1000 });
  for (const place of [10, 152, 234, 454]) {
    const [x, y] = face.landmarks[place] as Point;
    const across = (x - center.x) * Math.cos(angle) + (y - center.y) * Math.sin(angle);
    const down = (y - center.y) * Math.cos(angle) - (x - center.x) * Math.sin(angle);
    expect(Math.abs(across)).toBeLessThanOrEqual(size.width / 2);
    expect(Math.abs(down)).toBeLessThanOrEqual(size.height / 2);
  }
});
