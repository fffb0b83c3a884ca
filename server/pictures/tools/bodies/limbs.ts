import { smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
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
    // In a sleeve beside a trunk only the outer side tells.
    const thin = Math.min(left, right) * 1.1;
    halves.push(Math.max(left, right) > thin * 1.6 ? thin : (left + right) / 2);
  }
  // A short sleeve leaves enough of an upper arm.
  if (all < 3 || seen < all * (isUpper ? 0.35 : 0.6)) return [];
  const wide = halves.sort((a, b) => a - b)[halves.length >> 1] as number;
  // So broad is a leg before the arm.
  if (wide > tall * 0.38) return [];
  const half = Math.max(wide, tall * 0.15);
  // Slim arms get tone, but hardly any width: they would be somebody else's.
  const sturdy = smooth(0.2, 0.28, half / tall);
  // On broad arms much light and shade is blotches.
  const shown = (0.7 + 0.3 * sturdy) * (1 - 0.7 * smooth(0.29, 0.36, half / tall)) * smooth(0.3, 1.2, long / tall);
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
    // Among friends, the joints found may be somebody else's.
    const [x, y] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
    if (face.score && Math.hypot(pose.nose.x - x, pose.nose.y - y) > own * 0.6) return [];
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
