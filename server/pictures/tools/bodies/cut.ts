import { clamp } from '../../../art/kit/color.ts';
import type { Body } from './body.ts';

export type Place = readonly [x: number, y: number];

/** How a garment is cut: which way its cloth falls, from the neck down and along each sleeve. */
export interface Cut {
  neck: Place;
  /** The middle of the hips. */
  hem: Place;
  /** From the shoulder over the elbow to the wrist, as far as they can be told. */
  sleeves: Place[][];
}

/** Below this a joint is guessed. */
const least = 0.25;

const placeOf = ({ x, y }: { x: number; y: number }): Place => [x, y];

export function cutOf({ pose, middle, shoulders, hips, tall }: Body): Cut {
  const sides = [
    [pose.leftShoulder, pose.leftElbow, pose.leftWrist],
    [pose.rightShoulder, pose.rightElbow, pose.rightWrist],
  ] as const;
  const surest = Math.max(pose.leftShoulder.score, pose.rightShoulder.score);
  const lean = clamp((middle(hips) - middle(shoulders)) / Math.max(1, hips - shoulders), -0.35, 0.35);
  return {
    neck: [middle(shoulders), shoulders],
    hem: [middle(shoulders) + lean * tall, shoulders + tall],
    sleeves: sides.flatMap(([shoulder, elbow, wrist]) => {
      if (shoulder.score < least) return [];
      // An arm that the photo cuts off hangs down.
      if (elbow.score < least) {
        const aside = Math.sign(shoulder.x - middle(shoulders)) * tall * 0.2;
        const isHanging = surest > 0.35 && wrist.score < least;
        return isHanging ? [[placeOf(shoulder), [shoulder.x + aside, shoulder.y + tall * 1.3]]] : [];
      }
      return [[shoulder, elbow, ...(wrist.score < least ? [] : [wrist])].map(placeOf)];
    }),
  };
}

/** The same in a smaller or larger copy of the photo, or in a part of it. */
export function placedCut({ neck, hem, sleeves }: Cut, scale: number, left = 0, top = 0): Cut {
  const placed = ([x, y]: Place): Place => [x * scale - left, y * scale - top];
  return { neck: placed(neck), hem: placed(hem), sleeves: sleeves.map((sleeve) => sleeve.map(placed)) };
}
