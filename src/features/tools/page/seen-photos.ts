import type { Disposable, Off } from '../../../common/scope';
import { effect, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import { PhotoViewer } from '../../../editor/viewers/photo-viewer';
import type { Path } from '../../../platform/files';
import type { Rect } from '../../../platform/window';

/** So many photos that were seen last show again at once. */
const mostKept = 4;

/** Leads from one photo to the next: the old one stays until the new one can be seen. */
export class SeenPhotos implements Disposable {
  /** Shows the photo. */
  readonly front: ReadonlySignal<PhotoViewer>;
  /** Those seen last come last. */
  readonly #viewers = new Map<Path, PhotoViewer>();
  readonly #stop: Off;

  /** The part of them is seen from near. */
  constructor(path: ReadonlySignal<Path>, part: ReadonlySignal<Rect | undefined>) {
    const front: Signal<PhotoViewer> = signal(this.#open(path.peek()));
    this.front = front;
    this.#stop = effect(() => {
      const viewer = this.#open(path.value);
      viewer.settleOn(part.value);
      if (viewer.photo.value.kind !== 'loading') front.value = viewer;
    });
  }

  dispose(): void {
    this.#stop();
    for (const viewer of this.#viewers.values()) viewer.dispose();
    this.#viewers.clear();
  }

  #open(path: Path): PhotoViewer {
    const viewer = this.#viewers.get(path) ?? new PhotoViewer();
    this.#viewers.delete(path);
    this.#viewers.set(path, viewer);
    void viewer.show(path);
    const [oldest] = this.#viewers.keys();
    if (this.#viewers.size > mostKept && oldest !== undefined) {
      this.#viewers.get(oldest)?.dispose();
      this.#viewers.delete(oldest);
    }
    return viewer;
  }
}
