import { expect, test } from 'vitest';
import { scarfIn } from './scarf.ts';

const [w, h, tall] = [120, 160, 40];

/** A grey garment from the chin down, with a strip in another hue in its middle. */
function found(isPrinted: boolean): number {
  const [light, red, yellow] = [0, 1, 2].map(() => new Float32Array(w * h)) as [
    Float32Array,
    Float32Array,
    Float32Array,
  ];
  for (let at = 0; at < w * h; at++) {
    light[at] = isPrinted && Math.floor(at / w / 4) % 2 ? 0.8 : 0.4;
    if (Math.abs((at % w) - 60) < 12) yellow[at] = 0.04;
  }
  return scarfIn({ light, red, yellow }, new Uint8Array(w * h).fill(1), w, [60, 10], tall).length;
}

test('a scarf hangs before plain cloth, never before a print', () => {
  expect(found(false)).toBeGreaterThan(1000);
  expect(found(true)).toBe(0);
});
