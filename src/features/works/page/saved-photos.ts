import { type Clock, systemClock } from '../../../common/clock';
import { appLogError, appLogWarning } from '../../../common/logger';
import { merged } from '../../../common/once';
import type { Disposable, Off } from '../../../common/scope';
import { type ReadonlySignal, signal } from '../../../common/signals';
import { isGiven } from '../../../media/picker/photo-picker';
import { deleteSavedPhoto, loadSavedPhotos, openSavedTile, type SavedPhoto } from '../../../media/saved-photos';
import { photoLibrary } from '../../../platform/photo-library';

/** How many photos are loaded at a time. */
const page = 40;
/** As many as the first screen shows; they don't wait for the others. */
const firstSight = 8;
/** A photo is in the library a moment before it is known what has made it, and many may come at once. */
const rest = 100;

/** A photo in the list. Its small copy is opened with it, so that nothing is waited for once it comes into sight. */
export interface ListedPhoto extends SavedPhoto {
  /** The copy's address; null when the photo can't be read. */
  tile: string | null;
}

export type SavedPhotosState =
  { kind: 'loading' } | { kind: 'refused' } | { kind: 'ready'; photos: readonly ListedPhoto[] };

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

  get #photos(): readonly ListedPhoto[] {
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
      if (this.#state.peek().kind !== 'ready') await this.#load(0, firstSight);
      await this.#load(0, Math.max(page, this.#photos.length));
    } catch (error) {
      appLogError('The saved photos were not loaded', error);
    }
  });

  readonly loadMore = merged(async (): Promise<void> => {
    if (this.#hasMore) await this.#load(this.#photos.length, page);
  });

  /** Gives false when it was gone already. */
  async remove({ id }: SavedPhoto): Promise<boolean> {
    if (!(await deleteSavedPhoto(id))) return false;
    this.#show(this.#photos.filter((photo) => photo.id !== id));
    return true;
  }

  dispose(): void {
    this.#stop();
    this.#show([]);
  }

  async #load(from: number, count: number): Promise<void> {
    const before = this.#photos;
    const found = await loadSavedPhotos(from, count);
    const photos = await Promise.all(found.map((photo) => this.#open(photo)));
    // What comes after the last one is of no use when that was deleted meanwhile; the library's change brings it.
    if (from && this.#photos !== before) return;
    this.#hasMore = photos.length === count;
    this.#show([...before.slice(0, from), ...photos]);
  }

  /** A photo that hasn't changed stays the same object, and so its picture stays, too. */
  async #open(photo: SavedPhoto): Promise<ListedPhoto> {
    const known = this.#photos.find(({ id }) => id === photo.id);
    if (known) return known.madeBy?.id === photo.madeBy?.id ? known : { ...known, ...photo };
    const tile = await openSavedTile(photo.id).catch((error) => {
      appLogWarning(`The saved photo ${photo.id} can't be read`, error);
      return undefined;
    });
    return { ...photo, tile: tile ? URL.createObjectURL(tile) : null };
  }

  #show(photos: readonly ListedPhoto[]): void {
    const gone = this.#photos.filter(({ id }) => !photos.some((photo) => photo.id === id));
    this.#state.value = { kind: 'ready', photos };
    for (const { tile } of gone) if (tile) URL.revokeObjectURL(tile);
  }
}
