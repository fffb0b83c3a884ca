import type { Size } from '../../platform/window';
import type { CanvasPicture } from '../core/picture';
import type { Sheet } from '../core/sheets';
import type { Point } from '../core/view';

/** A picture that lies on the photo. */
export interface Sticker {
  readonly picture: CanvasPicture;
  /** Of the box that the picture is fitted into, at scale 1. */
  readonly size: Size;
  readonly fit: 'cover' | 'scale-down';
  /** One that can't be touched. */
  readonly isLocked: boolean;
  /** Its middle, in the photo's pixels. */
  center: Point;
  scale: number;
  /** In radians, clockwise. */
  angle: number;
  isMirrored: boolean;
}

/** Of the picture in its box, at scale 1. */
export function drawnSize({ picture, size, fit }: Sticker): Size {
  const { width, height } = picture.size;
  const ratios = [size.width / width, size.height / height];
  const scale = fit === 'cover' ? Math.max(...ratios) : Math.min(1, ...ratios);
  return { width: width * scale, height: height * scale };
}

/** How it lies on the photo. */
export function stickerSheet(sticker: Sticker): Sheet {
  const { center, scale, angle, isMirrored, size, fit } = sticker;
  const picture = sticker.picture.copy;
  const { width, height } = drawnSize(sticker);
  return {
    picture,
    transform: [
      `translate(${center.x}px, ${center.y}px) rotate(${angle}rad)`,
      `scale(${((isMirrored ? -1 : 1) * scale * width) / picture.width}, ${(scale * height) / picture.height})`,
      `translate(${-picture.width / 2}px, ${-picture.height / 2}px)`,
    ].join(' '),
    ...(fit === 'cover' && { inset: [(1 - size.height / height) / 2, (1 - size.width / width) / 2] }),
  };
}

type Place = Pick<Sticker, 'size' | 'center' | 'scale' | 'angle'>;
export type Handle = 'delete' | 'mirror' | 'turn';

/** On the screen. */
export const handleSize = 26;
/** A finger needs more room than the drawing, but not at the cost of the sticker itself. */
const fingerSize = 44;

const corners: Record<Handle, Point> = { delete: { x: -1, y: -1 }, mirror: { x: -1, y: 1 }, turn: { x: 1, y: 1 } };

/** Where a point of the photo lies seen from the sticker's middle, as if it lay straight and at scale 1. */
function inSticker({ center, scale, angle }: Place, { x, y }: Point): Point {
  const [dx, dy] = [(x - center.x) / scale, (y - center.y) / scale];
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
  return { x: dx * cos + dy * sin, y: dy * cos - dx * sin };
}

export function stickerContains(place: Place, point: Point): boolean {
  const { x, y } = inSticker(place, point);
  const { width, height } = place.size;
  return Math.abs(x) < width / 2 && Math.abs(y) < height / 2;
}

/** A corner's place on the photo. */
export function handlePlace({ size, center, scale, angle }: Place, handle: Handle): Point {
  const [x, y] = [(corners[handle].x * size.width * scale) / 2, (corners[handle].y * size.height * scale) / 2];
  const [sin, cos] = [Math.sin(angle), Math.cos(angle)];
  return { x: center.x + x * cos - y * sin, y: center.y + x * sin + y * cos };
}

/** The handle under a finger, at the scale in which the photo is shown. */
export function handleAt(place: Place, point: Point, viewScale: number): Handle | undefined {
  const reach = (stickerContains(place, point) ? handleSize : fingerSize) / 2 / viewScale;
  const distances = (Object.keys(corners) as Handle[]).map((handle) => {
    const { x, y } = handlePlace(place, handle);
    return { handle, distance: Math.max(Math.abs(x - point.x), Math.abs(y - point.y)) };
  });
  const [nearest] = distances.filter(({ distance }) => distance < reach).sort((a, b) => a.distance - b.distance);
  return nearest?.handle;
}

/** A scale at which the sticker can still be found: its longer side is no smaller than a handle. */
export const findableScale = ({ size }: Place, scale: number, viewScale: number): number =>
  Math.max(scale, handleSize / viewScale / Math.max(size.width, size.height));

/** Turned and scaled around its middle so that its corner lies under the finger. */
export function turnedTo(place: Place, finger: Point, viewScale: number): Pick<Sticker, 'scale' | 'angle'> {
  const { center, size } = place;
  const [x, y] = [finger.x - center.x, finger.y - center.y];
  const scale = Math.hypot(x, y) / (Math.hypot(size.width, size.height) / 2);
  return {
    scale: findableScale(place, scale, viewScale),
    angle: Math.atan2(y, x) - Math.atan2(size.height, size.width),
  };
}
