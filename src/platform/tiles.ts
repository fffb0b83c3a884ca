import { files, type Path } from './files';
import { pictures } from './pictures';
import { sheetSize, tileOf, tileSide } from './tile-places';

/** What the worker is told. It never answers: a page that scrolls has no time to listen. */
export type TileOrder =
  | { sheet: number; canvas: OffscreenCanvas }
  | { sheet: number; pictures: readonly (Path | undefined)[] }
  | { sheet: number; end: 'clear' | 'close' };

let worker: Worker | undefined;

function startWorker(): Worker {
  const started = new Worker(new URL('./tiles.worker.ts', import.meta.url), { type: 'module' });
  started.onerror = () => {
    started.terminate();
    if (worker === started) worker = undefined;
  };
  return started;
}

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
 * Shows twelve tiles in three rows. A worker draws them straight to the screen, since each picture that came to the page
 * would cost it some milliseconds and later its removal, which a list that scrolls doesn't have.
 */
export class TileSheet {
  static #last = 0;
  readonly #host: HTMLElement;
  readonly #id = ++TileSheet.#last;
  /** The one that has the canvas. */
  #worker: Worker | undefined;

  constructor(host: HTMLElement) {
    this.#host = host;
  }

  /** What was shown stays until the new tiles are there. The place of an `undefined` stays empty. */
  show(pictures: readonly (Path | undefined)[]): void {
    worker ??= startWorker();
    if (this.#worker !== worker) this.#open(worker);
    this.#tell({ sheet: this.#id, pictures });
  }

  /** For a sheet that moves to another place. */
  clear(): void {
    this.#tell({ sheet: this.#id, end: 'clear' });
  }

  close(): void {
    this.#tell({ sheet: this.#id, end: 'close' });
    this.#host.replaceChildren();
  }

  /** A canvas can be given away only once, so a new worker gets a new one. */
  #open(owner: Worker): void {
    this.#worker = owner;
    const canvas = Object.assign(document.createElement('canvas'), sheetSize);
    this.#host.replaceChildren(canvas);
    const drawn = canvas.transferControlToOffscreen();
    this.#tell({ sheet: this.#id, canvas: drawn }, [drawn]);
  }

  #tell(order: TileOrder, given: Transferable[] = []): void {
    this.#worker?.postMessage(order, given);
  }
}

/** Removes a picture and its tile, as far as they are there. */
export async function removePicture(picture: Path): Promise<void> {
  await Promise.allSettled([files.remove(picture), files.remove(tileOf(picture))]);
}
