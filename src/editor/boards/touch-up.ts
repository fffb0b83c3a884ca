import { appLogError } from '../../common/logger';
import { LruMap } from '../../common/lru-map';
import { clamp } from '../../common/numbers';
import { texts } from '../../l10n/texts';
import { files, type Path } from '../../platform/files';
import { pictures, type Source } from '../../platform/pictures';
import { readSource } from '../../platform/sources';
import type { Size } from '../../platform/window';
import { showLoadingDialog } from '../../ui/dialogs';
import { showToast } from '../../ui/toasts';
import type { Brush, Stroke } from '../strokes/stroke';
import type { StrokeSheet } from '../strokes/stroke-sheet';
import { touchedUp } from './looks';
import { StrokeBoard } from './stroke-board';

/** Brings back what the photo was before. */
export const revealBrush: Brush = { kind: 'soft', erases: false, width: 24, opacity: 0.4 };
/** Takes that back again. */
export const repairBrush: Brush = { ...revealBrush, erases: true };

/** Soft strokes look the same on a smaller picture, which is quicker to draw. */
export function touchUpStrokesSize({ width, height }: Size): Size {
  const scale = clamp(768 / Math.max(width, height), 0.25, 0.5);
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
}

/**
 * The latest touch-ups: what their files were before. A result that is opened again shows its strokes over that, and
 * they can still be taken back, until something else is written there.
 */
const touchedUpFiles = new LruMap<Path, { untouched: Blob; strokes: readonly Stroke[] }>(20);

/** The file can then be replaced. */
const inMemory = async (path: Path): Promise<Blob> => new Blob([await (await readSource(path)).arrayBuffer()]);

/** A result on which strokes bring back what the photo was before. */
export function newTouchUpBoard(before: Source, result: Path): StrokeBoard {
  const earlier = touchedUpFiles.get(result);
  return new StrokeBoard(
    { photo: earlier?.untouched ?? inMemory(result), hidden: before },
    { look: touchedUp, color: 'white', strokesSize: ({ size }) => touchUpStrokesSize(size) },
    revealBrush,
    earlier?.strokes,
  );
}

/** Both photos at the result's own size, as the board shows them. */
export async function exportBoardImage(board: StrokeBoard): Promise<ImageBitmap> {
  const { photo, hidden, strokes } = await board.whenOpen();
  const { size } = photo;
  const painted = drawStrokes(strokes, size);
  return photo.withWhole((wholePhoto) =>
    hidden.withWhole(async (wholeHidden) => {
      const strokesPicture = await painted;
      const picture = await pictures.draw(size, (context) =>
        touchedUp(context, {
          size,
          photo: wholePhoto,
          hidden: wholeHidden,
          paintStrokes: () => {
            // What is soft already gains nothing from more, which takes three times as long.
            context.imageSmoothingQuality = 'low';
            context.drawImage(strokesPicture, 0, 0, size.width, size.height);
            context.imageSmoothingQuality = 'medium';
          },
        }),
      );
      strokesPicture.close();
      return picture;
    }),
  );
}

/** At half the photo's size, which soft strokes need no more than. */
async function drawStrokes(strokes: StrokeSheet, photo: Size): Promise<ImageBitmap> {
  const half = (side: number) => Math.max(1, Math.floor(side / 2));
  const size = { width: half(photo.width), height: half(photo.height) };
  // The photos are being opened meanwhile.
  await new Promise((resolve) => setTimeout(resolve));
  return pictures.draw(size, (context) => {
    context.scale(size.width / photo.width, size.height / photo.height);
    strokes.paintSharp(context);
  });
}

/** Puts the touched-up picture in the place of the result's file. When that fails, it says so and the file stays. */
export async function saveResultImage(board: StrokeBoard, result: Path): Promise<boolean> {
  const closeLoading = showLoadingDialog({ backAllowed: false });
  const isSaved = await save(board, result).catch((error) => {
    appLogError(`The touch-up of ${result} could not be saved`, error);
    return false;
  });
  closeLoading();
  if (!isSaved) showToast(texts.value.saveFailed);
  return isSaved;
}

async function save(board: StrokeBoard, result: Path): Promise<boolean> {
  const { photo } = await board.whenOpen();
  const strokes = board.strokes.value.kept;
  if (strokes.length) {
    const picture = await exportBoardImage(board);
    const isWritten = await pictures.writeJpeg(picture, result, 90);
    picture.close();
    if (!isWritten) return false;
  } else await files.write(result, photo.file);
  touchedUpFiles.set(result, { untouched: photo.file, strokes });
  const stopWatching = files.onWritten(result, () => {
    stopWatching();
    touchedUpFiles.delete(result);
  });
  return true;
}
