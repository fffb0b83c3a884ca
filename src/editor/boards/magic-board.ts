import type { Source } from '../../platform/pictures';
import type { Stroke } from '../strokes/stroke';
import { onDimmed } from './looks';
import { markingBrush } from './mask-board';
import { StrokeBoard } from './stroke-board';

export const magicColor = '#5305ff';

/** Where people paint over what the magic brush is to change. */
export const newMagicBoard = (photo: Source, strokes?: readonly Stroke[]): StrokeBoard =>
  new StrokeBoard(
    { photo },
    { look: onDimmed, color: magicColor, strokesSize: ({ copy }) => copy, most: 2.4, brushOn: 'photo' },
    markingBrush,
    strokes,
  );
