import { expect, it } from 'vitest';
import { Picture } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import type { Light } from '../places/light.ts';
import { before, litWhole } from './own-edges.ts';

const side = 200;
const light: Light = { key: [1, 1, 1], from: [0, 0, 1], around: [0.4, 0.4, 0.4] };

it('keeps a dark hair that the outline has missed, and nothing of the white wall around it', () => {
  const mask = new Float32Array(side * side);
  const data = new Uint8ClampedArray(side * side * 3).fill(240);
  for (let at = 0; at < mask.length; at++) {
    const [x, y] = [at % side, Math.floor(at / side)];
    mask[at] = Number(Math.hypot(x - 100, y - 110) < 50);
    const isHair = x >= 100 && x < 103 && y > 52 && y < 70;
    if (mask[at] || isHair) data.fill(40, at * 3, at * 3 + 3);
  }
  // Forehead, chin and cheeks of the mesh.
  const points = Object.assign([], { 10: [100, 55], 152: [100, 175], 234: [70, 115], 454: [130, 115] });
  const face = { left: 70, right: 130, top: 55, bottom: 175, points } as unknown as Face;
  const people = { photo: { width: side, height: side, data }, mask, faces: [face] };
  const lit = litWhole({ whole: people, cut: people }, light);
  const place = Picture.paint({ width: side, height: side }, () => [0, 0.5, 0]);
  const picture = before(place, lit);
  const at = (x: number, y: number) => [...picture.data.subarray((y * side + x) * 4, (y * side + x) * 4 + 3)];
  expect(lit.isBusy).toBe(false);
  expect(at(101, 57)[1]).toBeLessThan(0.2);
  expect(at(94, 56)[0]).toBeLessThan(0.08);
  expect(at(94, 56)[1]).toBeCloseTo(0.55, 1);
});
