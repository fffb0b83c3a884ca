import { expect, test } from 'vitest';
import { drawStroke } from './draw-stroke';
import { type Brush, finished, type Stroke } from './stroke';

const photo = { width: 100, height: 100 };

function stroke(kind: Brush['kind'], points: [x: number, y: number][], { erases = false, width = 10 } = {}): Stroke {
  return { brush: { kind, erases, width, opacity: 1 }, points: points.map(([x, y]) => ({ x, y })) };
}

const square: [number, number][] = [
  [20, 20],
  [80, 20],
  [80, 80],
  [20, 80],
  [20, 25],
];
const lasso = finished(stroke('lasso', square)) as Stroke;
const across = (kind: Brush['kind'], options = {}) => {
  const points = [0, 50, 100].map((x): [number, number] => [x, 50]);
  return stroke(kind, points, options);
};
const corners: [number, number][] = [
  [0, 0],
  [100, 60],
];
const inversion = stroke('inversion', corners);

/** Whether the middle, a place above it, and the lower edge are painted. */
test.each<[string, Stroke[], string]>([
  ['a line', [across('line')], '#··'],
  ['an open lasso, while it is drawn', [stroke('lasso', square)], '···'],
  ['a closed one', [lasso], '##·'],
  ['a line that takes paint away', [lasso, across('line', { erases: true })], '·#·'],
  ['a soft one', [lasso, across('soft', { erases: true })], '·#·'],
  ['an inversion', [lasso, across('line', { erases: true }), inversion], '#··'],
  ['a second one brings all back', [lasso, inversion, inversion], '##·'],
])('%s', (_, strokes, expected) => {
  const context = new OffscreenCanvas(100, 100).getContext('2d') as OffscreenCanvasRenderingContext2D;
  for (const one of strokes) drawStroke(context, one, 'white', photo);
  const seen = [50, 35, 95].map((y) => {
    const [, , , alpha = 0] = context.getImageData(50, y, 1, 1).data;
    return alpha > 240 ? '#' : alpha < 15 ? '·' : alpha;
  });
  expect(seen.join('')).toBe(expected);
});
