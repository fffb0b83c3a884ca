import { bool, type Infer, listOf, optional, real, record, required, text } from '../../common/record';
import { sizeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';

const piece = record({
  /** "FRAME" or "STICKER"; what else there may be is left out. */
  type: required('type', text),
  /** Left, top, width and height. */
  rect: optional('rect', listOf(real), []),
  image: optional('image', text, ''),
  isLocked: optional('locked', bool, false),
  /** It shows the photo itself once more. */
  isPhoto: optional('origin', bool, false),
});

/** What lies in a pack, from the back to the front. */
export const packLayout = record({
  width: optional('width', real, 0),
  height: optional('height', real, 0),
  pieces: required('children', listOf(piece)),
});
export type PackPiece = Infer<typeof piece>;

export interface Place {
  size: Size;
  position: { x: number; y: number };
}

/** In the layout's own units, which are the pixels of its frame. */
export const placeOnFrame = ([left = 0, top = 0, width = 0, height = 0]: readonly number[]): Place => ({
  size: { width, height },
  position: { x: left, y: top },
});

/**
 * Without a frame, a pack has to suit photos of any shape: a sticker is as large as if the whole layout lay on the photo, and
 * what lies in a corner of the one lies in that corner of the other.
 */
export function placeOnPhoto(rect: readonly number[], layout: Size, photo: Rect): Place {
  const { size, position } = placeOnFrame(rect);
  const room = sizeOf(photo);
  const scale = Math.min(room.width / layout.width, room.height / layout.height);
  if (!(scale > 0 && Number.isFinite(scale))) throw new Error('The layout has no size.');
  const along = (start: number, side: 'width' | 'height') => {
    const [free, freeInLayout] = [room[side] - size[side] * scale, layout[side] - size[side]];
    return freeInLayout > 0 ? (free * start) / freeInLayout : free / 2;
  };
  return {
    size: { width: size.width * scale, height: size.height * scale },
    position: { x: photo.left + along(position.x, 'width'), y: photo.top + along(position.y, 'height') },
  };
}

/** The lists' stickers are drawn for a screen as dense as this. */
const listDensity = 2.75;

/** A single sticker, wholly on the part of the photo that is seen; each further one lies a little beside the last. */
export function placeSingle(rect: readonly number[], count: number, photo: Rect): Place {
  const { size, position } = placeOnFrame(rect);
  const room = sizeOf(photo);
  const scale = Math.min(1 / listDensity, room.width / size.width, room.height / size.height);
  const placed = { width: size.width * scale, height: size.height * scale };
  const shift = 14 * (count % 6);
  return {
    size: placed,
    position: {
      x: photo.left + Math.min(position.x + shift, room.width - placed.width),
      y: photo.top + Math.min(position.y + shift, room.height - placed.height),
    },
  };
}
