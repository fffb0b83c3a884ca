import { pictures, type Source } from '../../platform/pictures';
import type { Brush } from '../strokes/stroke';
import { marked } from './looks';
import { StrokeBoard } from './stroke-board';

export const lassoBrush: Brush = { kind: 'lasso', erases: false, width: 25, opacity: 1 };
export const markingBrush: Brush = { ...lassoBrush, kind: 'line' };

/** Where people mark what is to go, or to be painted anew. */
export const newMaskBoard = (photo: Source, hidden?: Source): StrokeBoard =>
  new StrokeBoard(
    { photo, ...(hidden && { hidden }) },
    { look: marked, color: '#6a31fd', strokesSize: ({ copy }) => copy },
    lassoBrush,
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
