import { expect, it } from 'vitest';
import { ofHex } from './colours.ts';
import { dyedCloth } from './dyed-cloth.ts';

it('leaves no rim of a white shirt whose outline is too narrow, and none of the wall in it', () => {
  const [width, height, end] = [200, 120, 100];
  const data = new Uint8ClampedArray(width * height * 3).map((_, part) => {
    const x = Math.floor(part / 3) % width;
    return x < end ? 225 : x < 180 ? ([150, 120, 80][part % 3] as number) : 5;
  });
  const worn = new Float32Array(width * height).map((_, at) => Number(at % width < end - 3));
  const made = dyedCloth({ data, width, height }, 90, worn, ofHex('#22345a')).data;
  const redAt = (x: number) => made[(60 * width + x) * 3] as number;
  expect(redAt(end - 2)).toBeLessThan(90);
  expect(redAt(end + 2)).toBeGreaterThan(135);
});
