import { pictures, type Source } from '../../platform/pictures';
import type { Brush, Stroke } from '../strokes/stroke';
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

/** The strokes in white on black, at the photo's own size. */
export async function renderStrokeMask(board: StrokeBoard): Promise<ImageBitmap> {
  const { photo, strokes } = await board.whenOpen();
  return pictures.draw(photo.size, (context) => {
    strokes.paintSharp(context, 'white');
    context.globalCompositeOperation = 'destination-over';
    context.fillRect(0, 0, photo.size.width, photo.size.height);
  });
}
