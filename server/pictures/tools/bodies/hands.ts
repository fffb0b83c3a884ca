import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Pose } from '../../base/pose.ts';
import type { Way } from './bend-person.ts';
import type { Body } from './body.ts';

interface Place {
  x: number;
  y: number;
}
const between = (a: Place, b: Place, share: number): Place => ({
  x: a.x + (b.x - a.x) * share,
  y: a.y + (b.y - a.y) * share,
});

type Shift = readonly [x: number, y: number];

/** A piece of an arm, how far around it all belongs to it, and where its ends go. */
interface Piece {
  from: Place;
  to: Place;
  reach: number;
  shifts: readonly [from: Shift, to: Shift];
}
const isSeen = ({ score }: Pose['nose']) => score > 0.25;

const armsOf = ({ leftShoulder, leftElbow, leftWrist, rightShoulder, rightElbow, rightWrist }: Pose) =>
  [
    [leftShoulder, leftElbow, leftWrist],
    [rightShoulder, rightElbow, rightWrist],
  ] as const;

const shiftAt = (way: Way, { x, y }: Place): Shift => {
  const [u, v] = way(x, y);
  return [u - x, v - y];
};

/** What lies on one of the pieces goes where its middle line goes, and neither swells nor gets thinner. */
function keeping({ photo: { height }, face, tall }: Body, pieces: readonly Piece[], way: Way): Way {
  const [faceX, faceY] = [(face.left + face.right) / 2, face.bottom - tall / 2];
  return (x, y) => {
    const [u, v] = way(x, y);
    // Below the photo there is nothing that could come up with it; and joints may be guessed in a face.
    const free = smooth(tall * 0.65, tall * 0.95, Math.hypot(x - faceX, y - faceY));
    let [most, all, byX, byY] = [0, 0, 0, 0];
    for (const { from, to, reach, shifts } of free ? pieces : []) {
      const [dx, dy] = [to.x - from.x, to.y - from.y];
      const share = clamp(((x - from.x) * dx + (y - from.y) * dy) / Math.max(1, dx * dx + dy * dy));
      const [ax, ay] = [from.x + dx * share, from.y + dy * share];
      const near = smooth(reach * 2.4, reach, Math.hypot(x - ax, y - ay)) * smooth(0, reach * 1.5, height - y) * free;
      if (near < 0.001) continue;
      const [[startX, startY], [endX, endY]] = shifts;
      // Between two of them there is no seam.
      const weight = near ** 3;
      most = Math.max(most, near);
      all += weight;
      byX += (startX + (endX - startX) * share) * weight;
      byY += (startY + (endY - startY) * share) * weight;
    }
    return most ? [u + (x + byX / all - u) * most, v + (y + byY / all - v) * most] : [u, v];
  };
}

/** Hands go along as they are, whatever becomes of the arms behind them. */
export const withOwnHands = (body: Body, way: Way): Way =>
  keeping(
    body,
    armsOf(body.pose).flatMap(([, elbow, wrist]) => {
      if (!isSeen(wrist)) return [];
      const long = Math.hypot(wrist.x - elbow.x, wrist.y - elbow.y);
      if (isSeen(elbow) && long) {
        const hand = between(elbow, wrist, 1 + (body.tall * 0.3) / long);
        const shift = shiftAt(way, hand);
        return [{ from: hand, to: hand, reach: body.tall * 0.42, shifts: [shift, shift] }];
      }
      // An elbow beyond the photo's side: the hand comes in from there, and its fingers reach for the collar.
      const off = body.middle(wrist.y) - wrist.x;
      const tips = {
        x: wrist.x + Math.sign(off) * Math.min(Math.abs(off), body.tall * 0.8),
        y: wrist.y - body.tall * 0.1,
      };
      const shift = shiftAt(way, between(wrist, tips, 0.6));
      return [{ from: wrist, to: tips, reach: body.tall * 0.4, shifts: [shift, shift] }];
    }),
    way,
  );
