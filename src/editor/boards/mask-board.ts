import type { Source } from '../../platform/pictures';
import { sizeOf, wholeOf } from '../../platform/rects';
import type { Rect, Size } from '../../platform/window';
import type { Brush, Stroke } from '../strokes/stroke';
import { drawPart } from './draw-part';
import { marked } from './looks';
import { StrokeBoard } from './stroke-board';

export const lassoBrush: Brush = { kind: 'lasso', erases: false, width: 25, opacity: 1 };
export const markingBrush: Brush = { ...lassoBrush, kind: 'line' };

interface MaskOptions {
  /** How close two fingers bring the photo. */
  most?: number;
  /** Those that lie on it already. */
  strokes?: readonly Stroke[] | undefined;
}

/** Where people mark what is to go, or to be painted anew. */
export const newMaskBoard = (photo: Source, { most, strokes }: MaskOptions = {}): StrokeBoard =>
  new StrokeBoard(
    { photo },
    { look: marked, color: '#6a31fd', strokesSize: ({ copy }) => copy, most },
    lassoBrush,
    strokes,
  );

/** The strokes in white on black, on all of the photo or a part of it: as large as that is, or in a size of its own. */
export async function renderStrokeMask(board: StrokeBoard, part?: Rect, size?: Size): Promise<ImageBitmap> {
  const { photo, strokes } = await board.whenOpen();
  const seen = part ?? wholeOf(photo.size);
  return drawPart(seen, size ?? sizeOf(seen), (context) => {
    strokes.paintSharp(context, 'white');
    context.globalCompositeOperation = 'destination-over';
    context.fillRect(0, 0, photo.size.width, photo.size.height);
  });
}
