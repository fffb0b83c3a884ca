import { clamp } from '../../../common/numbers';
import { clipped } from '../../../platform/rects';
import type { Rect, Size } from '../../../platform/window';
import type { PartRule } from '../engine/tool';

/** The part of a photo that belongs to a body, with a little room around it. */
export function cropRectForBody({ left, top, right, bottom }: Rect, photo: Size): Rect {
  const room = (length: number) => clamp(0.05625 * length, 16, 128) / 2;
  const [x, y] = [room(right - left), room(bottom - top)];
  return clipped({ left: left - x, top: top - y, right: right + x, bottom: bottom + y }, photo);
}

/** Of several persons, the main one. */
export const bodyPart: PartRule = {
  of: (photo) => photo.bodies?.[0] && cropRectForBody(photo.bodies[0], photo),
  longest: 1280,
  quality: 90,
  edge: 32,
};
