import { expect, it } from 'vitest';
import type { Face } from '../base/faces.ts';
import { withHat } from './hat.ts';

const side = 200;

/** A head below a wide black brim, of which a net only sees the left side and the middle. */
function withBrim(wall: number) {
  const data = new Uint8ClampedArray(side * side * 3).fill(wall);
  const [mask, hat] = [new Float32Array(side * side), new Float32Array(side * side)];
  for (let at = 0; at < mask.length; at++) {
    const [x, y] = [at % side, Math.floor(at / side)];
    const isBrim = y < 40 && x > 20 && x < 180;
    if (isBrim) data.fill(15, at * 3, at * 3 + 3);
    if (isBrim && x < 140) hat[at] = 1;
    if (Math.hypot((x - 100) / 45, (y - 110) / 70) < 1 && !isBrim) {
      mask[at] = 1;
      data.set([190, 140, 110], at * 3);
    }
  }
  const face = { left: 60, right: 140, top: 45, bottom: 175 } as Face;
  return withHat(
    { photo: { width: side, height: side, data }, mask, faces: [face] },
    hat,
    new Float32Array(mask.length),
  );
}

it('gives somebody all of a brim that is cut off, but nothing of the wall', () => {
  const { mask } = withBrim(220) ?? { mask: [] };
  const covered = [30, 165, 190].map((x) => (mask[20 * side + x] as number) > 0.5);
  expect(covered).toEqual([true, true, false]);
});

it("can't tell a black hat from a black wall", () => {
  expect(withBrim(15)).toBeUndefined();
});
