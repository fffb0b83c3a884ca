import { once } from '../../common/once';
import type { Disposable } from '../../common/scope';
import { CanvasPicture } from '../../editor/core/picture';
import type { Path } from '../../platform/files';
import { pictures, type Source } from '../../platform/pictures';
import type { PackPiece } from './pack-layout';

/** Enough for the four or five packs between which people go back and forth. */
const mostKept = 12;

/**
 * Opens the pictures of packs for a photo. Those asked for last stay open, so that a pack stands at once when it is put on
 * again.
 */
export class PackPictures implements Disposable {
  /** Those asked for last come last. */
  readonly #opened = new Map<Path, Promise<CanvasPicture>>();
  /** For packs that show the photo once more, and smaller; one does so three times. */
  readonly #smallPhoto = once(async () => {
    const { picture, jpeg } = await pictures.convert(this.photo, 90, { maxSide: 800 });
    picture.close();
    this.#small = await CanvasPicture.open(await jpeg, { isTransparent: true });
    return this.#small;
  });
  #small: CanvasPicture | undefined;

  constructor(private readonly photo: Source) {}

  /** Whoever gets the picture closes it. */
  async open({ isPhoto, image }: PackPiece, folder: Path): Promise<CanvasPicture> {
    const picture = await (isPhoto ? this.#smallPhoto() : this.#openFile(`${folder}/${image}`));
    return picture.again();
  }

  dispose(): void {
    this.#small?.close();
    for (const path of [...this.#opened.keys()]) this.#close(path);
  }

  #openFile(path: Path): Promise<CanvasPicture> {
    const picture = this.#opened.get(path) ?? CanvasPicture.open(path, { isTransparent: true });
    this.#opened.delete(path);
    this.#opened.set(path, picture);
    picture.catch(() => this.#opened.delete(path));
    for (const oldest of [...this.#opened.keys()].slice(0, -mostKept)) this.#close(oldest);
    return picture;
  }

  #close(path: Path): void {
    this.#opened.get(path)?.then(
      (picture) => picture.close(),
      () => undefined,
    );
    this.#opened.delete(path);
  }
}
