import { clamp } from '../../common/numbers';
import type { Rect, Size } from '../../platform/window';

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

const centred = (photo: Size, area: Size, scale: number): View => ({
  x: (area.width - photo.width * scale) / 2,
  y: (area.height - photo.height * scale) / 2,
  scale,
});

/** Shows all of the photo, as large as the area allows. */
export const containing = (photo: Size, area: Size): View =>
  centred(photo, area, Math.min(area.width / photo.width, area.height / photo.height));

/** Fills the area with the photo, as small as that allows. */
export const covering = (photo: Size, area: Size): View =>
  centred(photo, area, Math.max(area.width / photo.width, area.height / photo.height));

/** How far the fingers may zoom: out to where the photo begins, and in from there by a factor. */
export interface Limits {
  home(photo: Size, area: Size): View;
  most: number;
}

/** The view that a picture comes to rest in when all fingers have left it. */
export function settled(view: View, { home, most }: Limits, photo: Size, area: Size, anchor: Point): View {
  const least = home(photo, area).scale;
  const { x, y, scale } = zoomed(view, clamp(view.scale, least, least * most) / view.scale, anchor);
  const along = (offset: number, room: number) => (room > 0 ? room / 2 : clamp(offset, room, 0));
  return { x: along(x, area.width - photo.width * scale), y: along(y, area.height - photo.height * scale), scale };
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
