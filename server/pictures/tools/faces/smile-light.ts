import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Place } from './cut.ts';
import { lineThrough } from './lowered-lid.ts';

/** From the wing of the nose past the corner of the mouth: there the skin folds when a cheek rises. */
const folds = [
  [129, 203, 206, 216, 212],
  [358, 423, 426, 436, 432],
] as const;
const corners = [61, 291] as const;
const steps = 48;

const bump = (far: number, wide: number) => Math.exp(-((far / wide) ** 2));

/**
 * The light of a smile: the cheek rounds itself towards it, and below it lies a soft fold. `places`: where the points of the mesh
 * have gone. Changes a colour at a place, by a share.
 */
export function smileLight(
  face: Face,
  places: ReadonlyMap<number, Place>,
  by: number,
): (x: number, y: number, share: number, colour: number[]) => void {
  const [cos, sin] = [Math.cos(face.roll), Math.sin(face.roll)];
  const level = (at: number): Place => {
    const [x, y] = places.get(at) ?? (face.points[at] as Place);
    return [x * cos + y * sin, y * cos - x * sin];
  };
  const [a, b] = [face.points[33], face.points[263]] as [Place, Place];
  const unit = Math.hypot(a[0] - b[0], a[1] - b[1], ((a[2] ?? 0) as number) - ((b[2] ?? 0) as number));
  const sides = folds.map((fold, side) => {
    const line = fold.map(level);
    const [first, last] = [line[0] as Place, line.at(-1) as Place];
    const exact = lineThrough(line.map(([u, v]): Place => [v, u]));
    const long = last[1] - first[1];
    const at = (step: number) => exact(first[1] + (long * step) / steps);
    const soft = Array.from({ length: steps + 1 }, (_, step) => {
      let sum = 0;
      for (let near = -8; near <= 8; near++) sum += at(step + near) / 17;
      return sum;
    });
    // Seen from aside, the far cheek is narrow.
    const cheek = Math.abs(level(side ? 454 : 234)[0] - level(corners[side] as number)[0]) / unit;
    return {
      out: side ? 1 : -1,
      top: first[1],
      long,
      soft,
      corner: level(corners[side] as number),
      wide: Math.min(1, cheek / 0.35),
    };
  });
  return (x, y, share, colour) => {
    const [u, v] = [x * cos + y * sin, y * cos - x * sin];
    let light = 0;
    for (const { out, top, long, soft, corner, wide } of sides) {
      const down = (v - top) / long;
      if (down < -0.1 || down > 1.25) continue;
      const fold = soft[Math.max(0, Math.min(steps, Math.round(down * steps)))] as number;
      const far = ((u - fold) * out) / unit / Math.max(0.3, wide);
      if (far < -0.25 || far > 0.4) continue;
      const along = smooth(0.05, 0.5, down) * smooth(1.15, 0.6, down);
      light +=
        along * wide * (0.08 * bump(far - 0.13, 0.08) - 0.09 * bump(far, 0.032) - 0.08 * bump(far + 0.025, 0.065));
      light -= 0.1 * wide * bump(Math.hypot(u - corner[0] - out * unit * 0.012, v - corner[1]) / unit, 0.028);
    }
    if (!light) return;
    const more = light * by ** 1.5 * share;
    for (let part = 0; part < 3; part++) {
      const own = colour[part] as number;
      // Light that comes through skin is red, also in its folds.
      colour[part] = own + more * (more > 0 ? (255 - own) * 0.5 : own * (0.6 + part * 0.3));
    }
  };
}
