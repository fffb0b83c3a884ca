import { clamp } from '../../common/numbers';
import type { Point } from '../../platform/detection';
import { areaOf, commonArea, grown, sizeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import type { RotatedRect } from '../rotated-rect';
import { expandRectInImage } from './room';

/** What a cut is made by; all places are in the photo's pixels. */
export interface MeasuredFace {
  box: Rect;
  eyes: readonly [Point, Point];
  /** The 478 points of its mesh. */
  landmarks: readonly Point[];
}

/** A head that leans less is left as it is. */
const leastLean = (5 * Math.PI) / 180;

const middleOf = ({ left, top, right, bottom }: Rect): Point => [(left + right) / 2, (top + bottom) / 2];
const angleOf = ([ax, ay]: Point, [bx, by]: Point): number => Math.atan2(by - ay, bx - ax);

const around = ([x, y]: Point, { width, height }: Size): Rect => ({
  left: x - width / 2,
  top: y - height / 2,
  right: x + width / 2,
  bottom: y + height / 2,
});

function turned([x, y]: Point, [cx, cy]: Point, angle: number): Point {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return [cx + (x - cx) * cos - (y - cy) * sin, cy + (y - cy) * cos + (x - cx) * sin];
}

/** The largest rectangle of an angle within an upright one. */
function largestTurned({ width, height }: Size, angle: number): Size {
  const [sin, cos] = [Math.abs(Math.sin(angle)), Math.abs(Math.cos(angle))];
  const [short, long] = [Math.min(width, height), Math.max(width, height)];
  if (short > 2 * sin * cos * long && Math.abs(sin - cos) >= 1e-6) {
    const ratio = cos ** 2 - sin ** 2;
    return { width: (width * cos - height * sin) / ratio, height: (height * cos - width * sin) / ratio };
  }
  const half = short / 2;
  return width >= height ? { width: half / sin, height: half / cos } : { width: half / cos, height: half / sin };
}

/** The part of a rectangle that lies within another. */
const shareWithin = (rect: Rect, frame: Rect): number => commonArea(rect, frame) / areaOf(rect);

/** How far it is from a place in the photo to its border. */
function wayOut([x, y]: Point, angle: number, { width, height }: Size): number {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return Math.min((cos > 0 ? width - x : x) / Math.abs(cos), (sin > 0 ? height - y : y) / Math.abs(sin));
}

/** Where to cut a face out of a photo so that its eyes are level, with some room around it. */
export function alignAndCropFace({ box, eyes, landmarks }: MeasuredFace, photo: Size): RotatedRect {
  const at = (place: number) => landmarks[place] as Point;
  let angle = angleOf(...eyes);
  // The irises tell small angles better.
  if (Math.abs(angle) < leastLean) angle = angleOf(at(468), at(473));
  const isLevel = Math.abs(angle) < leastLean;

  const room = expandRectInImage(box, [], isLevel ? 1.6 : 1.72, photo);
  const [x, y] = middleOf(room);
  if (isLevel) return { center: { x, y }, size: sizeOf(room), angle: 0 };
  const size = largestTurned(sizeOf(room), angle);
  const face = grown(box, clamp(1 / Math.abs(Math.cos(angle)), 1, 1.3));
  if (shareWithin(face, around([x, y], size)) > 0.965) return { center: { x, y }, size, angle };

  // Near the photo's border there is less room on one side, so the cut begins from the face.
  const middle = middleOf(box);
  const least = largestTurned(sizeOf(box), angle);
  const reach = (places: readonly number[], axis: 0 | 1) =>
    2 * Math.max(...places.map((place) => Math.abs(turned(at(place), middle, -angle)[axis] - middle[axis])));
  const needed = around(middle, {
    width: clamp(reach([454, 234], 0), 1.075 * least.width, 1.45 * least.width),
    height: clamp(reach([10, 152], 1), 1.075 * least.height, 1.45 * least.height),
  });
  const half = 0.8 * Math.max(needed.right - needed.left, needed.bottom - needed.top);
  const free = (quarters: number) => Math.min(half, wayOut(middle, angle + (quarters * Math.PI) / 2, photo));
  const cut: Rect = {
    left: Math.min(middle[0] - free(2), needed.left),
    top: Math.min(middle[1] - free(3), needed.top),
    right: Math.max(middle[0] + free(0), needed.right),
    bottom: Math.max(middle[1] + free(1), needed.bottom),
  };
  const [cx, cy] = turned(middleOf(cut), middle, angle);
  return { center: { x: cx, y: cy }, size: sizeOf(cut), angle };
}
