import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import { see, side } from '../../base/parts.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { shareAt } from '../bend.ts';
import { leastView } from './glasses.ts';

/** How much of something there is at a place of the photo. */
export type Cover = (x: number, y: number) => number;

/** What of a head can move: skin and hair, but neither hats and glasses nor the wall beside it. And where hair is. */
export async function movableIn(
  photo: Photo,
  { left, top, right, bottom }: Face,
): Promise<{ movable: Cover; hairy: Cover }> {
  const [x, y, wide] = [(left + right) / 2, (top + bottom) / 2, Math.max((bottom - top) * 1.8, leastView)];
  const { kinds, person } = await see(photo, { x, y, width: wide, height: wide });
  const [hair, skin] = kinds;
  const soft = soften(
    person.map((value, at) => value * Math.min(1, (hair[at] as number) + (skin[at] as number))),
    side,
    side,
    6,
  ).map((value) => smooth(0.35, 0.95, value));
  const [fromX, fromY] = [x - wide / 2, y - wide / 2];
  const coverOf =
    (mask: Mask): Cover =>
    (u, v) =>
      shareAt(mask, side, ((u - fromX) / wide) * side, ((v - fromY) / wide) * side);
  return { movable: coverOf(soft), hairy: coverOf(hair) };
}
