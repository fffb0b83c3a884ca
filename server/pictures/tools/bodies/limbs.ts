import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { lightness, soften } from '../../base/planes.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
import type { Way } from './bend-person.ts';
import { type Body, bodySize, poseOf } from './body.ts';

/** An upper arm from the shoulder to the elbow, or a forearm from there to the wrist. */
export interface Limb {
  x: number;
  y: number;
  /** The way to its other end. */
  dx: number;
  dy: number;
  long: number;
  /** Half of its width. */
  half: number;
  isUpper: boolean;
  /** From 0 to 1: an arm that points at the camera shows little of its muscles. */
  shown: number;
  /** From 0 to 1: broad arms get more of light and shade than of width. */
  slim: number;
  /** On which side the outside of the arm is, as seen along it. */
  outer: -1 | 1;
}
type Joint = { x: number; y: number };

const valueAt = (mask: Mask, { width, height }: Photo, x: number, y: number) =>
  x < 0 || y < 0 || x >= width || y >= height ? 0 : (mask[Math.floor(y) * width + Math.floor(x)] as number);

/** A limb that is bare almost all along. */
function limbOf(
  photo: Photo,
  bare: Mask,
  [from, to]: readonly [Joint, Joint],
  tall: number,
  isUpper: boolean,
  outer: -1 | 1,
): Limb[] {
  const [dx, dy] = [to.x - from.x, to.y - from.y];
  const long = Math.hypot(dx, dy);
  if (long < tall * 0.35) return [];
  const [ax, ay] = [-dy / long, dx / long];
  let [seen, all] = [0, 0];
  const halves: number[] = [];
  for (let share = 0.1; share < 0.95; share += 0.1) {
    const [x, y] = [from.x + dx * share, from.y + dy * share];
    if (x < 0 || y < 0 || x >= photo.width || y >= photo.height) continue;
    all++;
    if (valueAt(bare, photo, x, y) < 0.5) continue;
    seen++;
    const [left, right] = [-1, 1].map((side) => {
      let far = 0;
      while (far < tall * 0.5 && valueAt(bare, photo, x + ax * far * side, y + ay * far * side) > 0.5) far++;
      return far;
    }) as [number, number];
    halves.push((left + right) / 2);
  }
  // A short sleeve leaves enough of an upper arm.
  if (all < 3 || seen < all * (isUpper ? 0.35 : 0.6)) return [];
  const half = clamp(halves.sort((a, b) => a - b)[halves.length >> 1] as number, tall * 0.15, tall * 0.36);
  // Slim arms get tone, but hardly any width: they would be somebody else's.
  const sturdy = smooth(0.2, 0.28, half / tall);
  // On broad arms much light and shade is blotches.
  const shown = (0.7 + 0.3 * sturdy) * (1 - 0.5 * smooth(0.29, 0.36, half / tall)) * smooth(0.3, 1.2, long / tall);
  return [
    {
      x: from.x,
      y: from.y,
      dx,
      dy,
      long,
      half,
      isUpper,
      shown,
      slim: (0.45 + 0.55 * smooth(0.37, 0.3, half / tall)) * (0.35 + 0.65 * sturdy),
      outer,
    },
  ];
}

/** The bare arms of everybody whose face is large enough. */
export async function armsIn(user: UserPhoto, { photo, tall, face: main }: Body, bare: Mask): Promise<Limb[]> {
  const faces = main.score ? (await clearFaces(user, bodySize)).filter((face) => tallOf(face) > tall * 0.5) : [main];
  const found = faces.map(async (face) => {
    const pose = await poseOf(user, photo, face);
    const sides = [
      [pose.leftShoulder, pose.leftElbow, pose.leftWrist],
      [pose.rightShoulder, pose.rightElbow, pose.rightWrist],
    ] as const;
    const own = tallOf(face);
    return sides.flatMap(([shoulder, elbow, wrist], at) => {
      // Near the edge of a photo elbows are unsure, but bare skin on the way to them is not.
      if (elbow.score < 0.08) return [];
      const outer = at ? 1 : -1;
      const upper = shoulder.score < 0.15 ? [] : limbOf(photo, bare, [shoulder, elbow], own, true, outer);
      const lower = wrist.score < 0.3 ? [] : limbOf(photo, bare, [elbow, wrist], own, false, outer);
      const [[arm], [forearm]] = [upper, lower];
      if (!arm || !forearm) return [...upper, ...lower];
      // A folded arm hides its own muscles.
      const folded = -(arm.dx * forearm.dx + arm.dy * forearm.dy) / (arm.long * forearm.long);
      return [{ ...arm, shown: arm.shown * (0.4 + 0.6 * smooth(0.95, 0.6, folded)) }, forearm];
    });
  });
  return (await Promise.all(found)).flat();
}

/** How full a limb is along its way: shoulder and biceps, or the muscle below the elbow. */
const fullness = (share: number, isUpper: boolean) =>
  isUpper
    ? smooth(-0.3, 0.1, share) * smooth(1.1, 0.75, share) * (1 - 0.3 * smooth(0.16, 0, Math.abs(share - 0.4)))
    : 0.6 * smooth(-0.1, 0.25, share) * smooth(0.8, 0.35, share);

/** Makes limbs thicker; what lies beside them gives way. */
export function fuller(limbs: readonly Limb[], amount: number): Way {
  return (x, y) => {
    let [u, v] = [x, y];
    for (const { x: fromX, y: fromY, dx, dy, long, half, isUpper, shown, slim } of limbs) {
      const share = ((x - fromX) * dx + (y - fromY) * dy) / (long * long);
      if (share < -1.5 || share > 1.2) continue;
      const on = clamp(share);
      const [ax, ay] = [x - fromX - dx * on, y - fromY - dy * on];
      const far = Math.hypot(ax, ay) / half;
      if (far > 2.5) continue;
      const full = fullness(share < 0 ? (share * long) / (half * 5) : share, isUpper);
      const by = amount * (1 - (1 - shown) * smooth(0.1, 0.5, share)) * slim * full * smooth(2.5, 1, far);
      u -= (ax * by) / (1 + by);
      v -= (ay * by) / (1 + by);
    }
    return [u, v];
  };
}

/** How far muscles stand out: where along a limb, how long and how wide. */
const muscles = {
  upper: [
    [0.1, 0.34, 1.15],
    [0.64, 0.32, 0.85],
  ],
  lower: [[0.25, 0.35, 0.9]],
} as const;

function reliefOf({ width, height }: Photo, limbs: readonly Limb[]): Mask {
  const relief = new Float32Array(width * height);
  for (const { x: fromX, y: fromY, dx, dy, long, half, isUpper, shown, outer } of limbs)
    for (const [place, reach, wide] of muscles[isUpper ? 'upper' : 'lower']) {
      const [cx, cy, most] = [fromX + dx * place, fromY + dy * place, Math.max(reach * long, wide * half)];
      for (let y = Math.max(0, Math.floor(cy - most)); y < Math.min(height, cy + most); y++)
        for (let x = Math.max(0, Math.floor(cx - most)); x < Math.min(width, cx + most); x++) {
          const across = ((y - cy) * dx - (x - cx) * dy) / (long * half * wide);
          // On the outside of an arm the shoulder reaches farther down.
          const along = ((x - cx) * dx + (y - cy) * dy) / (long * long * reach) - 0.35 * across * outer;
          const rest = 1 - along * along - across * across;
          if (rest > 0) relief[y * width + x] = (relief[y * width + x] as number) + rest ** 0.8 * half * 0.55 * shown;
        }
    }
  return relief;
}

/** Light and shade of muscles on bare skin: light from above, and more of what the photo has. */
export function lit(photo: Photo, limbs: readonly Limb[], bare: Mask, strength: number): Photo {
  const { width: w, height: h } = photo;
  const half = Math.max(...limbs.map((limb) => limb.half));
  const relief = soften(reliefOf(photo, limbs), w, h, half / 5);
  const inner = soften(bare, w, h, half / 5).map((value) => smooth(0.5, 0.95, value));
  const near = soften(new Float32Array(relief.map((value) => (value > 0 ? 1 : 0))), w, h, half);
  const own = new Float32Array(w * h).map((_, at) => lightness(photo.data, at * 3) * (bare[at] as number));
  const [fine, broad] = [half / 5, half * 1.3].map((radius) => {
    const cover = soften(bare, w, h, radius);
    return soften(own, w, h, radius).map((value, at) => value / Math.max(0.02, cover[at] as number));
  }) as [Mask, Mask];
  const data = photo.data.slice();
  for (let y = 2; y < h - 2; y++)
    for (let x = 2; x < w - 2; x++) {
      const at = y * w + x;
      const cover =
        (inner[at] as number) * (near[at] as number) * smooth(2, half, Math.min(x, y, w - 1 - x, h - 1 - y));
      if (cover < 0.01) continue;
      const down = (relief[at + 2 * w] as number) - (relief[at - 2 * w] as number);
      const across = (relief[at + 2] as number) - (relief[at - 2] as number);
      const slope = (down + 0.35 * across) / 4;
      const deeper = ((fine[at] as number) - (broad[at] as number)) / Math.max(50, broad[at] as number);
      // Too much light makes skin milky: most is done by shade.
      const relieved = 0.2 * clamp(slope, -1, 0.25) + 0.75 * clamp(deeper, -0.3, 0.07);
      // Light skin would turn white.
      const room = relieved > 0 ? smooth(245, 170, data[at * 3] as number) : 1;
      const times = 1 + cover * strength * relieved * room;
      // Shade on skin is warm.
      const warmer = times < 1 ? (1 - times) * 0.12 : 0;
      data[at * 3] = (data[at * 3] as number) * (times + warmer);
      data[at * 3 + 1] = (data[at * 3 + 1] as number) * times;
      data[at * 3 + 2] = (data[at * 3 + 2] as number) * (times - warmer);
    }
  return { ...photo, data };
}
