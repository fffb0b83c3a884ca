import { files, type Path } from './files';
import { pictures } from './pictures';
import { tileOf, tileSide } from './tile-places';
import { WorkerQueue } from './worker-queue';

export interface TileCalls {
  drawTiles(pictures: readonly (Path | undefined)[], columns: number): Promise<ImageBitmap>;
}

const queue = new WorkerQueue<TileCalls>(
  () => new Worker(new URL('./tiles.worker.ts', import.meta.url), { type: 'module' }),
);

async function makeTile(picture: Path, tile: Path): Promise<void> {
  const { width, height } = await pictures.size(picture);
  const shortSide = width < height ? { width: tileSide } : { height: tileSide };
  const whole = await pictures.decode(picture, { ...shortSide, ground: 'white' });
  try {
    const scale = tileSide / Math.min(whole.width, whole.height);
    const [left, top] = [whole.width, whole.height].map((length) => (tileSide - length * scale) / 2) as [
      number,
      number,
    ];
    const square = await pictures.draw({ width: tileSide, height: tileSide }, (canvas) =>
      canvas.drawImage(whole, left, top, whole.width * scale, whole.height * scale),
    );
    const isWritten = await pictures.writeJpeg(square, tile, 85);
    square.close();
    if (!isWritten) throw new Error(`There is no place for ${tile}`);
  } finally {
    whole.close();
  }
}

/** The middle of a picture, 200 x 200. It is made once and kept beside the picture. */
export async function openTile(picture: Path): Promise<File> {
  const tile = tileOf(picture);
  try {
    return await files.open(tile);
  } catch {
    await makeTile(picture, tile);
    return files.open(tile);
  }
}

/**
 * Many tiles in one picture, row by row, with an empty place for each `undefined`. Single ones would cost the page a
 * millisecond each, which a list that scrolls doesn't have.
 */
export const drawTiles = (
  wanted: readonly (Path | undefined)[],
  columns: number,
  signal?: AbortSignal,
): Promise<ImageBitmap> => queue.ask('drawTiles', [wanted, columns], signal);

/** Removes a picture and its tile, as far as they are there. */
export async function removePicture(picture: Path): Promise<void> {
  await Promise.allSettled([files.remove(picture), files.remove(tileOf(picture))]);
}
