/*
 * Paints a body and four areas that the close look doesn't take for somebody, then reads the
 * middle of each after opening. Their colour, their place and the look from afar must part the two
 * that go from the two that stay.
 */
import { expect, it } from 'vitest';
import type { Face, Point } from './faces.ts';
import { withOpenings } from './openings.ts';

const [width, height] = [200, 240];
/**
 * Only the four points set below give the face its extent; the rest lie in its middle.
 */
const points = Array.from({ length: 468 }, (): Point => [100, 50, 0]);
points[10] = [100, 30, 0];
points[152] = [100, 70, 0];
points[234] = [85, 50, 0];
points[454] = [115, 50, 0];
const face: Face = { left: 85, right: 115, top: 30, bottom: 70, points, score: 1, roll: 0 };

const isWithin = (x: number, y: number, [left, top, right, bottom]: readonly number[]) =>
  x >= (left as number) && y >= (top as number) && x < (right as number) && y < (bottom as number);

it('opens what shows of the wall beside somebody, but neither a skirt nor hair that is only known from afar', () => {
  const [body, gap, heap, skirt, hair] = [
    [50, 20, 150, 240],
    [60, 100, 72, 130],
    [150, 150, 185, 200],
    [70, 190, 130, 240],
    [88, 20, 112, 29],
  ] as const;
  const data = new Uint8ClampedArray(width * height * 3);
  const [outline, seen, afar, front] = [0, 0, 0, 0].map(() => new Float32Array(width * height)) as [
    Float32Array,
    Float32Array,
    Float32Array,
    Float32Array,
  ];
  for (let at = 0; at < outline.length; at++) {
    const [x, y] = [at % width, Math.floor(at / width)];
    const isIn = (area: readonly number[]) => isWithin(x, y, area);
    const isBody = isIn(body) && !isIn(gap);
    data.set(isIn(hair) ? [12, 10, 10] : isIn(heap) ? [40, 60, 120] : isBody ? [190, 60, 50] : [150, 140, 220], at * 3);
    // Gap and skirt share the wall's colour, so the look from afar has to outweigh it for the
    // skirt.
    if (isIn(skirt)) data.set([150, 140, 220], at * 3);
    outline[at] = front[at] = Number(isIn(body) || isIn(heap));
    // From afar, a narrow gap is half somebody.
    afar[at] = isIn(gap) ? 0.45 : Number(isIn(body));
    seen[at] = Number(isBody && !isIn(skirt) && !isIn(hair));
  }
  // The gap's 360 pixels are 0.225 of the face's height squared. Without colour its odds are 0.6 -
  // 0.49 - 0.22, just below zero: likeness to the wall has to open it.
  const open = withOpenings({ data, width, height }, outline, seen, afar, front, [face]);
  const shown = [gap, heap, skirt, hair].map(([left, top, right, bottom]) =>
    Math.round(open[Math.floor((top + bottom) / 2) * width + Math.floor((left + right) / 2)] as number),
  );
  expect(shown).toEqual([0, 0, 1, 1]);
});
