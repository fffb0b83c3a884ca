import type { Disposable } from '../../common/scope';
import { CanvasPicture } from '../../editor/core/picture';
import type { Path } from '../../platform/files';
import { pictures, type Source } from '../../platform/pictures';
import type { PackPiece } from './pack-layout';

/** Enough for the four or five packs between which people go back and forth. */
const mostKept = 12;
/** Stands for the photo itself, which some packs show once more, and smaller; one does so three times. */
const smallPhoto = '';

/**
 * Opens the pictures of packs for a photo. Those asked for last stay open, so that a pack stands at once when it is put on
 * again.
 */
export class PackPictures implements Disposable {
  /** Those asked for last come last. */
  readonly #opened = new Map<Path, Promise<CanvasPicture>>();

  constructor(private readonly photo: Source) {}

  /** Whoever gets the picture closes it. */
  async open({ isPhoto, image }: PackPiece, folder: Path): Promise<CanvasPicture> {
    const path = isPhoto ? smallPhoto : `${folder}/${image}`;
    const picture = this.#opened.get(path) ?? this.#open(path);
    this.#opened.delete(path);
    this.#opened.set(path, picture);
    picture.catch(() => this.#opened.delete(path));
    for (const oldest of [...this.#opened.keys()].slice(0, -mostKept)) this.#close(oldest);
    return (await picture).again();
  }

  dispose(): void {
    for (const path of [...this.#opened.keys()]) this.#close(path);
  }

  async #open(path: Path): Promise<CanvasPicture> {
    if (path !== smallPhoto) return CanvasPicture.open(path, { isTransparent: true });
    const { picture, jpeg } = await pictures.convert(this.photo, 90, { maxSide: 800 });
    picture.close();
    return CanvasPicture.open(await jpeg, { isTransparent: true });
  }

  #close(path: Path): void {
    this.#opened.get(path)?.then(
      (picture) => picture.close(),
      () => undefined,
    );
    this.#opened.delete(path);
  }
}
