/*
 * Paints a small scene of plain rectangles into a photo and its masks, runs withSpots once over
 * it, and reads one pixel from the middle of each doubtful patch.
 */
import { expect, it } from 'vitest';
import type { Photo } from '../../base/photo.ts';
import { withSpots } from './spots.ts';

it('gives a garment back its own small spots, but neither a belt nor the hand on it', () => {
  const [width, height, tall] = [120, 120, 60];
  const photo: Photo = { width, height, data: new Uint8ClampedArray(width * height * 3) };
  const [worn, clothes, outline] = [0, 0, 1].map((value) => new Float32Array(width * height).fill(value)) as [
    Float32Array,
    Float32Array,
    Float32Array,
  ];
  // The last pair goes into `worn` and `clothes`. Later calls overwrite earlier ones, so the
  // garment has to come first.
  const paint = (top: number, bottom: number, left: number, right: number, rgb: number[], [own, all]: number[]) => {
    for (let y = top; y < bottom; y++)
      for (let x = left; x < right; x++) {
        const at = y * width + x;
        photo.data.set(rgb, at * 3);
        worn[at] = own as number;
        clothes[at] = all as number;
      }
  };
  paint(0, 90, 0, 120, [200, 170, 30], [1, 1]);
  // Its 64 pixels stay below the limit of 60 * 60 * 0.05 = 180 for a spot; the hand has 400.
  paint(0, 8, 0, 8, [225, 195, 45], [0, 1]);
  paint(90, 120, 0, 120, [40, 60, 120], [0, 1]);
  paint(40, 60, 50, 70, [205, 150, 130], [0, 0]);
  const whole = withSpots(photo, worn, clothes, outline, tall);
  expect([whole[3 * width + 3], whole[95 * width + 60], whole[50 * width + 60]]).toEqual([1, 0, 0]);
});
