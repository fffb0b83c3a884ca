import { clamp } from '../../../art/kit/color.ts';
import { rings } from '../../base/mesh.ts';
import type { Place } from './cut.ts';
import { type FaceCanvas, middleOf } from './face-canvas.ts';

/** How much redder closed lips are than the skin around them, at the least. */
const leastRed = 0.06;

/** Whether the mesh has closed lips beside their place, as below large sunglasses: moved and turned, it would fit far better. */
export function areLipsElsewhere(canvas: FaceCanvas): boolean {
  const { photo, colours, unit } = canvas;
  const { width, height } = photo;
  const reds = canvas.blur(
    colours.red.map((red, at) => red / Math.max(0.05, colours.light[at] as number)),
    0.015,
  );
  const [outer, inner] = [canvas.at(rings.lips), canvas.at(rings.mouth)];
  const [x, y] = middleOf(outer);
  /** A place on a lip, and one just outside of it. */
  const pairs = outer.map(([u, v], at) => {
    const [a, b] = inner[at] as Place;
    const out = 1 + (0.07 * unit) / Math.max(1, Math.hypot(u - x, v - y));
    return [u * 0.6 + a * 0.4 - x, v * 0.6 + b * 0.4 - y, (u - x) * out, (v - y) * out] as const;
  });
  const redAt = (u: number, v: number) =>
    reds[clamp(Math.round(v), 0, height - 1) * width + clamp(Math.round(u), 0, width - 1)] as number;
  const redness = (across: number, down: number, turn: number, size: number) => {
    const [left, top, cos, sin] = [x + across * unit, y + down * unit, Math.cos(turn) * size, Math.sin(turn) * size];
    let sum = 0;
    for (const [a, b, u, v] of pairs)
      sum +=
        redAt(left + a * cos - b * sin, top + a * sin + b * cos) -
        redAt(left + u * cos - v * sin, top + u * sin + v * cos);
    return sum / pairs.length;
  };
  const own = redness(0, 0, 0, 1);
  if (own > leastRed * 0.65) return false;
  const steps = [-4, -3, -2, -1, 0, 1, 2, 3, 4];
  return steps.some((across) =>
    steps.some((down) =>
      steps.some((turn) => redness(across * 0.03, down * 0.03, turn * 0.07, 1.15) > Math.max(leastRed, own * 2)),
    ),
  );
}
