import { smooth } from '../../art/kit/color.ts';
import { see, side } from '../base/parts.ts';
import { type Mask, resizeMask } from '../base/photo.ts';
import { findPose } from '../base/pose.ts';
import type { People } from './frame.ts';

/** Below it, a joint is guessed. */
const leastScore = 0.25;

/** The hands of the one who is seen best. What lies on people must not lie on them. */
export async function handsOf({ photo, faces }: People): Promise<Mask> {
  const { width: w, height: h } = photo;
  const hands = new Float32Array(w * h);
  const [first] = faces;
  if (!first) return hands;
  const pose = await findPose(photo);
  const joints = [
    [pose.leftElbow, pose.leftWrist],
    [pose.rightElbow, pose.rightWrist],
  ] as const;
  const seen = joints.filter(([, wrist]) => wrist.score > leastScore);
  if (!seen.length) return hands;
  const { kinds } = await see(photo, { x: w / 2, y: h / 2, width: w, height: h });
  const [, skin, , face] = kinds;
  const bare = await resizeMask(
    skin.map((value, at) => value - (face[at] as number)),
    { width: side, height: side },
    w,
    h,
  );
  const reach = (first.bottom - first.top) * 0.75;
  for (const [elbow, wrist] of seen) {
    // A hand goes on where the forearm ends.
    const [x, y] = [wrist.x + (wrist.x - elbow.x) * 0.25, wrist.y + (wrist.y - elbow.y) * 0.25];
    for (let v = Math.max(0, Math.floor(y - reach)); v < Math.min(h, y + reach); v++)
      for (let u = Math.max(0, Math.floor(x - reach)); u < Math.min(w, x + reach); u++) {
        const at = v * w + u;
        const near = smooth(1, 0.75, Math.hypot(u - x, v - y) / reach);
        hands[at] = Math.max(hands[at] as number, near * smooth(0.35, 0.65, bare[at] as number));
      }
  }
  return hands;
}
