import { clamp } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Place } from './cut.ts';
import { turned } from './face.ts';

/** A face as it lies when its head is upright. */
export interface Upright {
  points: readonly Place[];
  /** From one outer corner of the eyes to the other. */
  span: number;
  /** From 0 to 1: how much of its expression is lost because it looks aside. */
  aside: number;
  /** Turns a place back from upright. */
  back(place: Place): Place;
}

export function upright(face: Face): Upright {
  const [cos, sin] = [Math.cos(face.roll), Math.sin(face.roll)];
  const to = (x: number, y: number): Place => [x * cos + y * sin, y * cos - x * sin];
  const points = face.points.map(([x, y]) => to(x, y));
  return {
    points,
    span: (points[263] as Place)[0] - (points[33] as Place)[0],
    aside: clamp(turned(face) - 0.35),
    back: ([u, v]) => [u * cos - v * sin, u * sin + v * cos],
  };
}
