import { clamp } from '../../art/kit/color.ts';
import { findPose, type Pose } from '../base/pose.ts';
import type { People } from './frame.ts';

interface Point {
  x: number;
  y: number;
}
type Joint = Pose['leftElbow'];
export type Arm = readonly [shoulder: Joint, elbow: Joint, wrist: Joint];

/** Below these scores nobody knows where an elbow and a wrist are: those that something hides have a bit more. */
const [knownElbow, knownWrist] = [0.25, 0.2];
/** How thick an arm is, and how far a hand reaches beyond its wrist, in heights of a face. */
const [thick, hand] = [0.22, 0.55];
/** How much of the half disc beyond a wrist its hand fills at least. */
const leastHand = 0.25;

const between = (a: Point, b: Point, share: number): Point => ({
  x: a.x + (b.x - a.x) * share,
  y: a.y + (b.y - a.y) * share,
});

/** How much of what lies around a point is somebody; with `ahead`, only of what lies on that side of it. */
function coverAt({ mask, photo: { width, height } }: People, { x, y }: Point, radius: number, ahead?: Point): number {
  let [own, all] = [0, 0];
  for (let down = -radius; down <= radius; down += radius / 6)
    for (let across = -radius; across <= radius; across += radius / 6) {
      if (Math.hypot(across, down) > radius || (ahead && across * ahead.x + down * ahead.y < 0)) continue;
      const column = Math.round(clamp(x + across, 2, width - 3));
      const row = Math.round(clamp(y + down, 0, height - 3));
      // An arm may well go on outside of the photo; a hand does if it is seen to reach the side.
      const isOut = Math.abs(column - x - across) > 1 || Math.abs(row - y - down) > 1;
      own += isOut && !ahead ? 1 : (mask[row * width + column] as number);
      all++;
    }
  return own / all;
}

/** Where an arm of which the outline lacks the rest ends. `tall` is the height of its owner's face. */
export function endOfArm(people: People, tall: number, [shoulder, elbow, wrist]: Arm): Point | undefined {
  if (elbow.score < knownElbow) return undefined;
  const isWhole = wrist.score >= knownWrist;
  const bones: [Point, Point][] = isWhole
    ? [
        [shoulder, elbow],
        [elbow, wrist],
      ]
    : [[shoulder, elbow]];
  for (const [from, to] of bones)
    for (let share = 0.2; share <= 1; share += 0.1) {
      const point = between(from, to, share);
      if (coverAt(people, point, tall * thick) < 0.25) return point;
    }
  if (!isWhole) return undefined;
  const ahead = { x: wrist.x - elbow.x, y: wrist.y - elbow.y };
  return coverAt(people, wrist, tall * hand, ahead) < leastHand ? wrist : undefined;
}

/** The rows above arms that end at something of their photo: behind a table, a glass or somebody who isn't theirs. */
export async function stumpsOf(people: People): Promise<number[]> {
  const rows: number[] = [];
  for (const { left, right, top, bottom } of people.faces) {
    const tall = bottom - top;
    const view = { x: (left + right) / 2, y: bottom + tall, width: tall * 6, height: tall * 6 };
    const pose = await findPose(people.photo, view);
    for (const side of ['left', 'right'] as const) {
      const end = endOfArm(people, tall, [pose[`${side}Shoulder`], pose[`${side}Elbow`], pose[`${side}Wrist`]]);
      if (end) rows.push(end.y - tall * thick);
    }
  }
  return rows;
}
