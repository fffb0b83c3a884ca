import type { LoadState } from '../../../common/load-state';
import type { Disposable, Off } from '../../../common/scope';
import { effect, type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import { PhotoViewer } from '../../../editor/viewers/photo-viewer';
import type { Path } from '../../../platform/files';
import type { Rect, Size } from '../../../platform/window';

/** So many photos that were seen last show again at once. */
const mostKept = 4;

interface Shows extends Disposable {
  readonly photo: ReadonlySignal<LoadState<Size>>;
}

interface Views<View> {
  open(path: Path): View;
  /** Its photo is wanted, for the first time or again. */
  want?(view: View, path: Path): void;
  /** It has been closed. */
  left?(path: Path): void;
  /** It shows its photo now, in the place of another one. */
  follow?(before: View): void;
}

/** Leads from one photo to the next: the old one stays until the new one can be seen. Those beside it are made ready. */
export class SeenPhotos<View extends Shows> implements Disposable {
  /** Shows the photo. */
  readonly front: ReadonlySignal<View>;
  /** Those seen last come last. */
  readonly #views = new Map<Path, View>();
  readonly #changes = signal(0);
  readonly #stop: Off;

  constructor(
    private readonly path: ReadonlySignal<Path>,
    beside: ReadonlySignal<readonly Path[]>,
    private readonly kind: Views<View>,
  ) {
    const front: Signal<View> = signal(this.#open(path.peek()));
    this.front = front;
    this.#stop = effect(() => {
      this.#changes.value;
      const view = this.#open(path.value);
      kind.want?.(view, path.value);
      const before = front.peek();
      if (view.photo.value.kind === 'loading') return;
      if (view !== before) {
        front.value = view;
        kind.follow?.(before);
      }
      for (const other of beside.value) {
        const next = this.#open(other);
        kind.want?.(next, other);
      }
      // It was seen last, whatever is ready beside it.
      this.#open(path.value);
    });
  }

  /** What is in front shows the photo that is wanted, no longer the one before it, nor its file as it was. */
  get isSettled(): boolean {
    return this.#views.get(this.path.peek()) === this.front.peek();
  }

  /** Its file has changed. */
  renew(path: Path): void {
    this.#close(path);
    this.#changes.value++;
  }

  dispose(): void {
    this.#stop();
    for (const path of [...this.#views.keys()]) this.#close(path);
  }

  #close(path: Path): void {
    this.#views.get(path)?.dispose();
    this.#views.delete(path);
    this.kind.left?.(path);
  }

  #open(path: Path): View {
    const view = this.#views.get(path) ?? this.kind.open(path);
    this.#views.delete(path);
    this.#views.set(path, view);
    const [oldest] = this.#views.keys();
    if (this.#views.size > mostKept && oldest !== undefined) this.#close(oldest);
    return view;
  }
}

/** To look at; the part of them is seen from near. */
export const seenPhotos = (
  path: ReadonlySignal<Path>,
  beside: ReadonlySignal<readonly Path[]>,
  part: ReadonlySignal<Rect | undefined>,
) =>
  new SeenPhotos(path, beside, {
    open: () => new PhotoViewer(),
    want(viewer, source) {
      void viewer.show(source);
      viewer.settleOn(part.value);
    },
  });
