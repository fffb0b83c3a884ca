/*
 * Paints a round head whose true hair is known, hands `hairMatte` an outline with deliberate
 * mistakes, and checks single pixels of the cover and of hair's own colours.
 */
import { expect, it } from 'vitest';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import { hairMatte } from './hair-matte.ts';

it('finds single hairs beside a rough outline, and the forehead and the wall within it', async () => {
  const side = 240;
  const [wall, hair, skin] = [
    [150, 190, 215],
    [48, 34, 28],
    [222, 176, 150],
  ] as const;
  // A head of hair around a face; its outline takes in some of the forehead and leaves out a lock.
  const [data, found, people] = [
    new Uint8ClampedArray(side * side * 3),
    new Float32Array(side * side),
    new Float32Array(side * side),
  ];
  for (let at = 0; at < side * side; at++) {
    const [x, y] = [at % side, Math.floor(at / side)];
    const far = Math.hypot(x - 120, y - 120);
    // Three columns wide, it rises out of the hair, which ends at row 40, and neither mask knows
    // of it.
    const isLock = Math.abs(x - 120) < 2 && y > 26 && y < 50;
    const isGap = Math.abs(x - 192) < 4 && Math.abs(y - 120) < 4;
    data.set(far < 48 ? skin : (far < 80 && !isGap) || isLock ? hair : wall, at * 3);
    // Above row 90 the outline begins at 36 instead of 48 and so takes in a strip of forehead; it
    // also covers the gap.
    found[at] = Number(far < 80 && far > (y < 90 ? 36 : 48));
    people[at] = Number(far < 80);
  }
  const points = Array.from({ length: 468 }, (): Point => [120, 130, 0]);
  for (const [at, point] of rings.oval.entries()) {
    // The oval runs along the edge of the painted skin, beginning at the top.
    const angle = (at / rings.oval.length) * 2 * Math.PI;
    points[point] = [120 + 48 * Math.sin(angle), 120 - 48 * Math.cos(angle), 0];
  }
  const face: Face = { score: 1, points, roll: 0, left: 72, right: 168, top: 72, bottom: 168 };
  const { cover, own } = await hairMatte({ data, width: side, height: side }, found, people, face);
  const coverAt = (x: number, y: number) => cover[y * side + x] as number;
  expect([coverAt(120, 55), coverAt(120, 37)].every((value) => value > 0.8)).toBe(true);
  // In turn: forehead within the outline, wall beside the lock, the midst of the face, and the
  // gap.
  expect([coverAt(120, 80), coverAt(104, 37), coverAt(120, 130), coverAt(192, 120)].every((value) => value < 0.1)).toBe(
    true,
  );
  expect(own.data[(55 * side + 120) * 3]).toBe(hair[0]);
});
