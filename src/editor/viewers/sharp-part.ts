import type { Clock } from '../../common/clock';
import { appLogError } from '../../common/logger';
import type { Disposable, Off } from '../../common/scope';
import { graphicsLosses } from '../../platform/graphics';
import { pictures } from '../../platform/pictures';
import { clipped } from '../../platform/rects';
import type { Rect } from '../../platform/window';
import type { CanvasPicture } from '../core/picture';
import { type Sheet, sheetAt } from '../core/sheets';

/** Larger photos would take more memory than a phone may have. */
const mostPixels = 50e6;

/** So much coarser than the screen isn't seen. */
const enough = 1.2;

interface Part extends Rect {
  picture: ImageBitmap;
  losses: number;
}

const holds = (a: Rect, b: Rect) => a.left <= b.left && a.top <= b.top && a.right >= b.right && a.bottom >= b.bottom;

/** What is seen of a photo in a close look, from the photo itself: its copy for the screen is too coarse for that. */
export class SharpPart implements Disposable {
  #part: Part | undefined;
  #isBusy = false;
  #isClosed = false;
  #cancel: Off = () => undefined;

  constructor(
    private readonly photo: CanvasPicture,
    private readonly clock: Clock,
    private readonly changed: () => void,
  ) {}

  /**
   * What there is of it, to lie on the copy; what is missing is read as soon as the photo rests. `pixel` is how wide one of
   * the photo's pixels is in those of the screen.
   */
  sheets(seen: Rect, pixel: number): Sheet[] {
    const { size, copy } = this.photo;
    /** As far as it can get sharper. */
    const scale = Math.min(1, pixel);
    this.#cancel();
    const isCoarse = (picture: ImageBitmap, width: number) => picture.width * enough < width * scale;
    if (!isCoarse(copy, size.width) || size.width * size.height > mostPixels) return [];
    const part = this.#part?.losses === graphicsLosses.peek() ? this.#part : undefined;
    const sheets = part ? [sheetAt(part, part.picture)] : [];
    const wanted = clipped(seen, size);
    // A finger can move all of the photo out of sight.
    if (wanted.left >= wanted.right || wanted.top >= wanted.bottom) return sheets;
    if (part && holds(part, wanted) && !isCoarse(part.picture, part.right - part.left)) return sheets;
    this.#cancel = this.clock.after(150, () => void this.#read(wanted, scale));
    return sheets;
  }

  dispose(): void {
    this.#isClosed = true;
    this.#cancel();
    this.#part?.picture.close();
    this.#part = undefined;
  }

  async #read(part: Rect, scale: number): Promise<void> {
    if (this.#isBusy) return;
    this.#isBusy = true;
    const { left, top, right, bottom } = part;
    const size = { width: Math.ceil((right - left) * scale), height: Math.ceil((bottom - top) * scale) };
    try {
      const picture = await this.photo.withWhole((whole) =>
        pictures.draw(size, (context) =>
          context.drawImage(whole, left, top, right - left, bottom - top, 0, 0, size.width, size.height),
        ),
      );
      if (this.#isClosed) return picture.close();
      this.#part?.picture.close();
      this.#part = { ...part, picture, losses: graphicsLosses.peek() };
      this.#isBusy = false;
      this.changed();
    } catch (error) {
      // It would fail again: the copy has to do.
      appLogError('A photo could not be read for a close look', error);
    }
  }
}
