import { expect, it } from 'vitest';
import type { Face } from './faces.ts';
import { withOpenHair } from './open-hair.ts';

const [width, height] = [240, 240];
const face: Face = { left: 85, right: 155, top: 80, bottom: 180, points: [], score: 1, roll: 0 };
const isWithin = (x: number, y: number, [left, top, right, bottom]: readonly number[]) =>
  x >= (left as number) && y >= (top as number) && x < (right as number) && y < (bottom as number);

it('opens hair where the place shows between locks, but neither where light nor where shade lies on it', () => {
  const [gap, shine, shade] = [
    [70, 60, 80, 90],
    [70, 110, 80, 140],
    [70, 160, 80, 190],
  ] as const;
  const data = new Uint8ClampedArray(width * height * 3);
  const [outline, person, hair, front] = [0, 0, 0, 0].map(() => new Float32Array(width * height)) as [
    Float32Array,
    Float32Array,
    Float32Array,
    Float32Array,
  ];
  for (let at = 0; at < outline.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    const isIn = (area: readonly number[]) => isWithin(x, y, area);
    const isHair = isIn([50, 40, 190, 240]);
    data.set(
      !isHair || isIn(gap) || isIn(shine) ? [150, 140, 230] : isIn(shade) ? [30, 18, 12] : [110, 70, 45],
      at * 3,
    );
    outline[at] = hair[at] = front[at] = Number(isHair);
    person[at] = isIn(gap) || isIn(shade) ? 0.8 : Number(isHair);
  }
  const open = withOpenHair({ data, width, height }, outline, { person, hair }, front, [face]);
  const left = [gap, shine, shade].map(([x, y]) => Math.round(open[(y + 15) * width + x + 5] as number));
  expect(left).toEqual([0, 1, 1]);
});
