import { clamp } from '../../../art/kit/color.ts';
import type { Mask } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { cross, type Head, seenAt, unit, type Vector } from './head.ts';
import type { HeadLight } from './light.ts';
import { type Sheet, type View, viewOf } from './surface.ts';

/** A hat as the light sees it: what lies behind it is in its shade. */
export interface Shade {
  head: Head;
  view: View;
  /** What it covers, from sharp to soft. */
  covers: Mask[];
}

/** Pixels of a centimetre in the light's view. */
const fine = 6;
const side = 72 * fine;
/** A shade gets softer with every few centimetres below the hat. */
const softness = [0.6, 1.3, 2.4, 4];

export function shadeOf(sheets: readonly Sheet[], { from, harsh }: HeadLight): Shade | undefined {
  const right = unit(cross([0, 1, 0], from));
  const up = cross(from, right);
  const axes = [0, 1, 2].map((part): Vector => [right[part] as number, up[part] as number, from[part] as number]);
  const head: Head = { scale: fine, x: side / 2, y: side / 2, axes: axes as never, far: 1e6 };
  const view = viewOf(sheets, head, { width: side, height: side }, 1, 40);
  if (!view) return undefined;
  const cover = Float32Array.from(view.sheet, (value) => Math.min(1, value));
  const covers = softness.map((soft) => soften(cover, view.width, view.height, soft * fine * (1.9 - harsh)));
  return { head, view, covers };
}

const around = [
  [0, 0],
  [0.9, 0.5],
  [-0.9, -0.5],
  [0.5, -0.9],
  [-0.5, 0.9],
] as const;

/** How much of the light a hat takes from a place on itself; `soft` in centimetres. */
export function hiddenOnHat({ head, view }: Shade, a: number, b: number, c: number, soft: number): number {
  // So far away that nothing seems larger.
  const [right, up, ahead] = head.axes;
  const x = head.x + fine * (right[0] * a + up[0] * b + ahead[0] * c);
  const y = head.y - fine * (right[1] * a + up[1] * b + ahead[1] * c);
  const near = right[2] * a + up[2] * b + ahead[2] * c;
  let hidden = 0;
  for (let at = 0; at < around.length; at++) {
    const [dx, dy] = around[at] as readonly [number, number];
    const u = Math.round(x + dx * soft * fine) - view.left;
    const v = Math.round(y + dy * soft * fine) - view.top;
    if (u < 0 || v < 0 || u >= view.width || v >= view.height) continue;
    hidden += clamp(((view.near[v * view.width + u] as number) - near - 0.8) * 1.5);
  }
  return hidden / around.length;
}

/** How much of the light a hat takes from a place so far below it. */
export function hiddenBelow({ head, view, covers }: Shade, place: Vector, below: number): number {
  const [x, y] = seenAt(head, place);
  const [u, v] = [x - view.left, y - view.top];
  if (u < 0 || v < 0 || u >= view.width - 1 || v >= view.height - 1) return 0;
  const [left, top] = [Math.floor(u), Math.floor(v)];
  const at = top * view.width + left;
  const [across, down] = [u - left, v - top];
  const soft = clamp(below / 4, 0, covers.length - 1.001);
  const level = Math.floor(soft);
  let hidden = 0;
  for (let more = 0; more < 2; more++) {
    const cover = covers[level + more] as Mask;
    const upper = (cover[at] as number) * (1 - across) + (cover[at + 1] as number) * across;
    const lower = (cover[at + view.width] as number) * (1 - across) + (cover[at + view.width + 1] as number) * across;
    hidden += (upper * (1 - down) + lower * down) * (more ? soft - level : 1 - soft + level);
  }
  return hidden;
}
