import { smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import type { Body } from './body.ts';
import type { Limb } from './limbs.ts';

/** The belly of a muscle in the frame it lies in: its middle, half of its length and width, how far it stands out, how it leans. */
type Belly = readonly [x: number, y: number, wide: number, long: number, high: number, lean?: number];

/** Where bellies lie in a photo: `x` and `y` are the frame's own units there. */
interface Frame {
  origin: readonly [number, number];
  x: readonly [number, number];
  y: readonly [number, number];
  /** Pixels for one unit of height. */
  deep: number;
  /** How flat bellies are on top: round ones on a trunk were eggs. */
  edge?: number;
}

/** Across an arm in halves of its width, outwards; along it in lengths. */
const upperArm: readonly Belly[] = [
  [0.3, 0.1, 1.15, 0.42, 0.8, 0.1],
  [-0.2, 0.64, 0.72, 0.34, 0.6],
  [0.85, 0.6, 0.45, 0.36, 0.45],
];
const forearm: readonly Belly[] = [
  [0.45, 0.24, 0.62, 0.4, 0.45],
  [-0.45, 0.3, 0.6, 0.42, 0.4],
];
/** Across a trunk in halves of the shoulders' width, down it in the same length. Each has its like on the other side. */
const trunk: Record<'chest' | 'belly', readonly Belly[]> = {
  chest: [[0.49, 0.52, 0.48, 0.42, 0.34, -0.15]],
  belly: [
    [0.17, 1.28, 0.18, 0.17, 0.05, 0.1],
    [0.17, 1.6, 0.18, 0.17, 0.05, 0.05],
    [0.16, 1.93, 0.17, 0.18, 0.05],
    [0.15, 2.38, 0.16, 0.29, 0.04],
    [0.58, 1.9, 0.22, 0.5, 0.07, 0.15],
    [0.68, 1.15, 0.16, 0.07, 0.04, 0.5],
    [0.66, 1.35, 0.16, 0.07, 0.04, 0.5],
    [0.62, 1.55, 0.16, 0.07, 0.04, 0.5],
  ],
};

function raise(relief: Mask, { width, height }: Photo, frame: Frame, bellies: readonly Belly[]): void {
  const { origin, x: across, y: along, deep, edge = 2 } = frame;
  const area = across[0] * along[1] - across[1] * along[0];
  if (!area) return;
  for (const [mx, my, wide, long, high, lean = 0] of bellies) {
    const [cx, cy] = [origin[0] + across[0] * mx + along[0] * my, origin[1] + across[1] * mx + along[1] * my];
    const reach = Math.hypot(...across) * wide + Math.hypot(...along) * long;
    const [cos, sin] = [Math.cos(lean), Math.sin(lean)];
    for (let y = Math.max(0, Math.floor(cy - reach)); y < Math.min(height, cy + reach); y++)
      for (let x = Math.max(0, Math.floor(cx - reach)); x < Math.min(width, cx + reach); x++) {
        const u = ((x - cx) * along[1] - (y - cy) * along[0]) / area;
        const v = ((y - cy) * across[0] - (x - cx) * across[1]) / area;
        const [p, q] = [(u * cos + v * sin) / wide, (v * cos - u * sin) / long];
        const rest = 1 - Math.abs(p) ** edge - Math.abs(q) ** edge;
        if (rest <= 0) continue;
        const at = y * width + x;
        // Where two of them meet there is a furrow.
        relief[at] = Math.max(relief[at] as number, high * deep * rest);
      }
  }
}

const frameOf = ({ x, y, dx, dy, long, half, shown, outer }: Limb): Frame => {
  const thick = -outer * half;
  return { origin: [x, y], x: [(-dy / long) * thick, (dx / long) * thick], y: [dx, dy], deep: half * shown };
};

/** How far muscles stand out, in pixels. */
export function reliefOf(body: Body, arms: readonly Limb[], isMan: boolean): Mask {
  const { photo, pose, tall, middle, shoulders, half, hips } = body;
  const relief = new Float32Array(photo.width * photo.height);
  const { leftShoulder: a, rightShoulder: b } = pose;
  if (Math.min(a.score, b.score) > 0.2) {
    const [left, right] = a.x < b.x ? [a, b] : [b, a];
    const x = [(right.x - left.x) / 2, (right.y - left.y) / 2] as const;
    const unit = Math.max(half, tall * 0.9);
    const lean = (middle(hips) - middle(shoulders)) / Math.max(tall, hips - shoulders);
    // Of whom sits, knees are where a belly would be.
    const isUpright = Math.min(pose.leftHip.score, pose.rightHip.score) > 0.4 && hips - shoulders > tall * 2;
    const front = smooth(0.9, 1.5, (right.x - left.x) / tall);
    const origin = [(left.x + right.x) / 2, (left.y + right.y) / 2] as const;
    for (const side of [-1, 1]) {
      const frame = { origin, x: [x[0] * side, x[1] * side], y: [lean * unit, unit], deep: unit * front } as const;
      raise(relief, photo, { ...frame, edge: 3 }, [...(isMan ? trunk.chest : []), ...(isUpright ? trunk.belly : [])]);
    }
  }
  for (const arm of arms) raise(relief, photo, frameOf(arm), arm.isUpper ? upperArm : forearm);
  return relief;
}
