import { clamp } from '../../common/numbers';
import type { Rect } from '../../platform/window';

export interface Point {
  x: number;
  y: number;
}

/** How a canvas shows its photo: each of the photo's own pixels is `scale` wide, the first one lies at (x, y). */
export interface View extends Point {
  scale: number;
}

export const toView = (view: View, { x, y }: Point): Point => ({
  x: view.x + x * view.scale,
  y: view.y + y * view.scale,
});

export const toPhoto = (view: View, { x, y }: Point): Point => ({
  x: (x - view.x) / view.scale,
  y: (y - view.y) / view.scale,
});

const mapped = ({ left, top, right, bottom }: Rect, map: (point: Point) => Point): Rect => {
  const [start, end] = [map({ x: left, y: top }), map({ x: right, y: bottom })];
  return { left: start.x, top: start.y, right: end.x, bottom: end.y };
};

export const rectToView = (view: View, rect: Rect): Rect => mapped(rect, (point) => toView(view, point));
export const rectToPhoto = (view: View, rect: Rect): Rect => mapped(rect, (point) => toPhoto(view, point));

export const moved = (view: View, by: Point): View => ({ ...view, x: view.x + by.x, y: view.y + by.y });

/** Larger by the factor; what lies at the anchor stays there. */
export const zoomed = ({ x, y, scale }: View, factor: number, anchor: Point): View => ({
  x: anchor.x + (x - anchor.x) * factor,
  y: anchor.y + (y - anchor.y) * factor,
  scale: scale * factor,
});

export const middleOf = ({ left, top, right, bottom }: Rect): Point => ({
  x: (left + right) / 2,
  y: (top + bottom) / 2,
});

const width = ({ left, right }: Rect) => right - left;
const height = ({ top, bottom }: Rect) => bottom - top;

/** Shows a part of the photo in the middle of an area: all of it, or as much as fills the area. */
export function fitted(part: Rect, area: Rect, fills: boolean): View {
  const pick = fills ? Math.max : Math.min;
  const scale = pick(width(area) / width(part), height(area) / height(part));
  return {
    x: (area.left + area.right - (part.left + part.right) * scale) / 2,
    y: (area.top + area.bottom - (part.top + part.bottom) * scale) / 2,
    scale,
  };
}

/** A rectangle moved within the room that it lies in, until its middle is as near to a place as can be. */
export function centredOn(rect: Rect, place: Point, room: Rect): Rect {
  const { x, y } = middleOf(rect);
  const across = clamp(place.x - x, room.left - rect.left, room.right - rect.right);
  const down = clamp(place.y - y, room.top - rect.top, room.bottom - rect.bottom);
  return mapped(rect, (corner) => ({ x: corner.x + across, y: corner.y + down }));
}

/** How far fingers may zoom. */
export interface Limits {
  /** Out to where the picture just fills its area; otherwise to where all of it shows. */
  fills: boolean;
  /** In to so many times that size. */
  most: number;
}

/** The view that a part of the photo comes to rest in when the fingers have left it; the anchor is where they were. */
export function settled(view: View, part: Rect, area: Rect, { fills, most }: Limits, anchor: Point): View {
  const least = fitted(part, area, fills).scale;
  const sized = zoomed(view, clamp(view.scale, least, least * most) / view.scale, anchor);
  const seen = rectToView(sized, part);
  /** Into the middle when there is room on both sides, else only as far as one side is empty. */
  const shift = (start: number, end: number, from: number, to: number) =>
    end - start < to - from ? (from + to - start - end) / 2 : Math.min(0, from - start) + Math.max(0, to - end);
  return moved(sized, {
    x: shift(seen.left, seen.right, area.left, area.right),
    y: shift(seen.top, seen.bottom, area.top, area.bottom),
  });
}

/** The view for an area of another size: the same place in the middle, as large as before beside the whole part. */
export function carriedOver(view: View, part: Rect, from: Rect, to: Rect, limits: Limits): View {
  const factor = fitted(part, to, limits.fills).scale / fitted(part, from, limits.fills).scale;
  const [before, middle] = [middleOf(from), middleOf(to)];
  const by = { x: middle.x - before.x, y: middle.y - before.y };
  return settled(zoomed(moved(view, by), factor, middle), part, to, limits, middle);
}

export const between = (from: View, to: View, part: number): View => ({
  x: from.x + (to.x - from.x) * part,
  y: from.y + (to.y - from.y) * part,
  scale: from.scale + (to.scale - from.scale) * part,
});

/** How many milliseconds a move takes for each pixel of its way and for each whole step of its scale. */
export interface Pace {
  pixel: number;
  scale: number;
}

/** The time of a move; nothing for one too short to be seen, which is a jump. */
export function moveTime(from: View, to: View, pace: Pace, most = 200): number {
  const way = Math.hypot(to.x - from.x, to.y - from.y) * pace.pixel;
  const time = Math.min(most, Math.max(way, Math.abs(to.scale - from.scale) * pace.scale));
  return time < 16 ? 0 : time;
}

/** The smallest rectangle with all the points in it, and a margin around them. */
export const around = (points: readonly Point[], margin: number): Rect => ({
  left: Math.min(...points.map(({ x }) => x)) - margin,
  top: Math.min(...points.map(({ y }) => y)) - margin,
  right: Math.max(...points.map(({ x }) => x)) + margin,
  bottom: Math.max(...points.map(({ y }) => y)) + margin,
});
