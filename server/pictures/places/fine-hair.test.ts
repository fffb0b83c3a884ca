/*
 * Runs fineHairOf on a painted head, a disc of skin within a ring of hair, and reads single pixels
 * of the mask it finds.
 */
import { expect, test } from 'vitest';
import type { Face } from '../base/faces.ts';
import { fineHairOf } from './fine-hair.ts';

test('keeps single hairs before a calm wall, and shows what lies between locks', async () => {
  const size = 300;
  const data = new Uint8ClampedArray(size * size * 3);
  const [mask, locks] = [new Float32Array(size * size), new Float32Array(size * size)];
  // The strand's pixel is 97 from the middle, outside the outline's 92, so its cover has to be
  // added. The gap's is about 72 away, inside the outline, so its cover has to be taken away.
  const [hairAt, gapAt] = [53 * size + 150, 120 * size + 85];
  for (let at = 0; at < size * size; at++) {
    const [x, y] = [at % size, Math.floor(at / size)];
    const far = Math.hypot(x - 150, y - 150);
    const isHair = far < 90 || (x > 148 && x < 152 && y > 46 && y < 150);
    const isGap = Math.hypot(x - 85, y - 120) < 6;
    data.set(isHair && !isGap ? (far < 50 ? [225, 170, 140] : [60, 35, 25]) : [40, 150, 190], at * 3);
    mask[at] = Number(far < 92);
    locks[at] = Number(far < 92 && far > 50);
  }
  const face = { left: 110, right: 190, top: 95, bottom: 205, points: [] } as unknown as Face;
  const found = await fineHairOf({ photo: { data, width: size, height: size }, mask, faces: [face], marks: { locks } });
  expect(found?.mask[hairAt]).toBeGreaterThan(0.4);
  // Eight pixels beside the strand is bare wall.
  expect(found?.mask[hairAt + 8]).toBeLessThan(0.1);
  expect(found?.mask[gapAt]).toBeLessThan(0.2);
  expect(found?.mask[150 * size + 150]).toBe(1);
});
