import { type Clock, systemClock } from '../../../common/clock';
import { appLogError } from '../../../common/logger';
import { merged } from '../../../common/once';
import type { Disposable, Off } from '../../../common/scope';
import { type ReadonlySignal, signal } from '../../../common/signals';
import { isGiven } from '../../../media/picker/photo-picker';
import { deleteSavedPhoto, loadSavedPhotos, type SavedPhoto } from '../../../media/saved-photos';
import { photoLibrary } from '../../../platform/photo-library';

/** How many photos are loaded at a time. */
const page = 40;
/** A photo is in the library a moment before it is known what has made it, and many may come at once. */
const rest = 100;

export type SavedPhotosState =
  { kind: 'loading' } | { kind: 'refused' } | { kind: 'ready'; photos: readonly SavedPhoto[] };

/** What the app has saved to the device's photos, as far as it was looked at; it follows the library. */
export class SavedPhotos implements Disposable {
  readonly #state = signal<SavedPhotosState>({ kind: 'loading' });
  #hasMore = true;
  readonly #stop: Off;

  constructor(private readonly clock: Clock = systemClock) {
    void this.reload();
    let isFirst = true;
    this.#stop = photoLibrary.version.subscribe(() => {
      if (!isFirst) void this.clock.sleep(rest).then(() => this.reload());
      isFirst = false;
    });
  }

  get state(): ReadonlySignal<SavedPhotosState> {
    return this.#state;
  }

  get #photos(): readonly SavedPhoto[] {
    const state = this.#state.peek();
    return state.kind === 'ready' ? state.photos : [];
  }

  /** As many as were there before. */
  readonly reload = merged(async (): Promise<void> => {
    try {
      if (!isGiven(await photoLibrary.requestAccess())) {
        this.#state.value = { kind: 'refused' };
        return;
      }
      const count = Math.max(page, this.#photos.length);
      this.#show(await loadSavedPhotos(0, count), count);
    } catch (error) {
      appLogError('The saved photos were not loaded', error);
    }
  });

  readonly loadMore = merged(async (): Promise<void> => {
    if (!this.#hasMore) return;
    const known = this.#photos;
    const next = await loadSavedPhotos(known.length, page);
    // A change of the library counts more.
    if (this.#photos === known) this.#show([...known, ...next], known.length + page);
  });

  /** Gives false when it was gone already. */
  async remove({ id }: SavedPhoto): Promise<boolean> {
    if (!(await deleteSavedPhoto(id))) return false;
    this.#state.value = { kind: 'ready', photos: this.#photos.filter((photo) => photo.id !== id) };
    return true;
  }

  dispose(): void {
    this.#stop();
  }

  /** Photos that haven't changed stay the same objects: so their pictures stay, too. */
  #show(photos: readonly SavedPhoto[], wanted: number): void {
    const known = new Map(this.#photos.map((photo) => [photo.id, photo]));
    const asBefore = (photo: SavedPhoto) => {
      const before = known.get(photo.id);
      return before && before.madeBy?.id === photo.madeBy?.id ? before : photo;
    };
    this.#hasMore = photos.length >= wanted;
    this.#state.value = { kind: 'ready', photos: photos.map(asBefore) };
  }
}
