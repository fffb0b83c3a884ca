import { clamp } from '../../common/numbers';
import { wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import { fitted, middleOf, type Point, settled, toView, type View, zoomed } from '../core/view';

/** How close one can look at a photo, in times the size at which all of it shows. */
export interface Closeness {
  /** With two fingers. */
  most: number;
  /** A double tap comes as close as that; otherwise only a little closer than what fills the area. */
  isTapFull: boolean;
}

/** The sizes of a photo at which it fits the area, fills it, and is as large as a tap makes it. */
function sizes(photo: Size, area: Size, most: number) {
  const fit = fitted(wholeOf(photo), wholeOf(area), false);
  const cover = Math.min(fitted(wholeOf(photo), wholeOf(area), true).scale, fit.scale * most);
  return { fit, cover, closest: Math.min(Math.max(cover, fit.scale * 3.674), fit.scale * most) };
}

const resting = (view: View, photo: Size, area: Size, most: number, anchor: Point): View =>
  settled(view, wholeOf(photo), wholeOf(area), { fills: false, most }, anchor);

/** Closer, around the tapped place; or all of the photo again. */
export function doubleTapped(view: View, at: Point, photo: Size, area: Size, { most, isTapFull }: Closeness): View {
  const { fit, cover, closest } = sizes(photo, area, most);
  const limit = isTapFull ? fit.scale : (fit.scale + cover) / 2;
  if (view.scale > limit * 1.001) return fit;
  const scale = isTapFull ? fit.scale * most : Math.min(cover * 1.25, closest);
  return resting(zoomed(view, scale / view.scale, at), photo, area, most, at);
}

/** A region in the middle, filling this share of the area at most. */
export function lookAt(region: Rect, photo: Size, area: Size, most: number, share = 0.5): View {
  const { fit, closest } = sizes(photo, area, most);
  const near = fitted(region, wholeOf(area), false).scale * share;
  const scale = clamp(near, fit.scale, closest);
  const middle = { x: area.width / 2, y: area.height / 2 };
  const place = toView({ x: 0, y: 0, scale }, middleOf(region));
  return resting({ x: middle.x - place.x, y: middle.y - place.y, scale }, photo, area, most, middle);
}

const contains = ({ left, top, right, bottom }: Rect, { x, y }: Point) =>
  left <= x && x < right && top <= y && y < bottom;

/** Of faces, the first one around a place. What sticks out of a face's square is hair or neck. */
export const faceAt = (faces: readonly Rect[], place: Point): Rect | undefined =>
  faces.find((face) => {
    const { x, y } = middleOf(face);
    const half = Math.min(face.right - face.left, face.bottom - face.top) / 2;
    return contains({ left: x - half, top: y - half, right: x + half, bottom: y + half }, place);
  });

/** Of the regions around a place, the one whose middle is nearest. */
export function regionAt(regions: readonly Rect[], place: Point): Rect | undefined {
  const distance = (region: Rect) => {
    const { x, y } = middleOf(region);
    return Math.hypot(x - place.x, y - place.y);
  };
  return regions
    .filter((region) => contains(region, place))
    .toSorted((a, b) => distance(a) - distance(b))
    .at(0);
}
