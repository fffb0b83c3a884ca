import { expect, it } from 'vitest';
import { pieces } from './planes.ts';

it("doesn't join what lies at both sides of a photo", () => {
  const mask = Uint8Array.from([0, 0, 0, 1, 1, 0, 0, 1, 1, 0, 0, 0]);
  expect(pieces(mask, 4)).toEqual([
    [3, 7],
    [4, 8],
  ]);
});
