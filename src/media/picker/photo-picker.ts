import { systemClock } from '../../common/clock';
import { failed, type LoadState, loaded, loading } from '../../common/load-state';
import { appLogError } from '../../common/logger';
import { type Disposable, Scope } from '../../common/scope';
import { effect, type Signal, signal } from '../../common/signals';
import { texts } from '../../l10n/texts';
import type { Path } from '../../platform/files';
import { type Album, type Asset, type LibraryAccess, photoLibrary } from '../../platform/photo-library';
import { track } from '../../tracking/events';
import { showToast } from '../../ui/toasts';
import type { PickerItem } from './import';
import type { PickedPhoto } from './picked-photo';
import type { Preparation } from './preparations';
import { preparePhoto } from './prepare-photo';
import { offeredPhotos, RecentPhotos } from './recent-photos';
import type { SamplePhoto } from './samples';

/** What a feature asks for. */
export interface PhotoRequest {
  preparation: Preparation;
  samples: readonly SamplePhoto[];
  /** Pictures that the template brings with it. */
  demos?: readonly string[] | undefined;
  count: 1 | 2;
  /** Which two photos are wanted. */
  pair?: 'couple' | 'halfBody';
}

export const isGiven = (access: LibraryAccess): boolean => access === 'authorized' || access === 'limited';

/** Asks for the photos of the device. */
export async function requestPhotoAccess(): Promise<LibraryAccess> {
  const access = await photoLibrary.requestAccess();
  const kind = access === 'authorized' ? 'ALL' : access === 'limited' ? 'PART' : 'NONE';
  track('AInewuser_pic_auth', { pic_auth_type: kind });
  return access;
}

/** One open picker: what it shows, and what was chosen in it. */
export class PhotoPicker implements Disposable {
  readonly access: Signal<LibraryAccess>;
  readonly chosen = signal<readonly PickedPhoto[]>([]);
  readonly albums = signal<LoadState<readonly Album[]>>(loading);
  /** The album that is open in the list of albums. */
  readonly openAlbumId = signal<string | undefined>(undefined);
  /** How often the user has tapped a photo too many. */
  readonly tooMany = signal(0);
  readonly recent: RecentPhotos;
  readonly #scope = new Scope();

  constructor(
    readonly request: PhotoRequest,
    access: LibraryAccess,
    private readonly close: (photos: PickedPhoto[]) => void,
  ) {
    this.access = signal(access);
    this.recent = new RecentPhotos(offeredPhotos(request.samples, request.demos ?? []));
    void this.recent.load();
    this.#scope.keep('library', () => ({
      dispose: effect(() => {
        photoLibrary.version.value;
        void this.#loadAlbums();
      }),
    }));
  }

  /** Makes a tapped photo ready and chooses it, unless it won't do. */
  async pick(item: PickerItem): Promise<void> {
    const { count, preparation } = this.request;
    if (this.chosen.peek().length === count) {
      this.tooMany.value++;
      return;
    }
    const prepared = await preparePhoto(item, preparation);
    // Another one may have come first.
    if (!prepared || this.#scope.signal.aborted || this.chosen.peek().length === count) return;
    if (item.kind !== 'sample') void this.#remember(prepared.origin);
    this.chosen.value = [...this.chosen.peek(), prepared.photo];
    if (count === 1) this.finish();
  }

  /** Takes as many as are wanted. */
  async pickFiles(files: readonly File[]): Promise<void> {
    for (const file of files.slice(0, this.request.count)) await this.pick({ kind: 'file', file });
  }

  readonly pickAsset = ({ id }: Asset): void => void this.pick({ kind: 'asset', id });

  /** Lets the user put more photos into the library. They appear as they come in; a single one is also chosen. */
  async addPhotos(from: 'files' | 'folder'): Promise<void> {
    try {
      const { added, refused } = await photoLibrary.addPhotos(from);
      const isOnlyOne = from === 'files' && added.length + refused === 1;
      if (added[0] && isOnlyOne && !this.#scope.signal.aborted) this.pickAsset(added[0]);
      if (!refused) return;
    } catch (error) {
      appLogError('The photos could not be kept', error);
    }
    if (!this.#scope.signal.aborted) showToast(texts.value.imageLoadError);
  }

  remove(photo: PickedPhoto): void {
    this.chosen.value = this.chosen.peek().filter((other) => other !== photo);
  }

  finish(): void {
    this.close([...this.chosen.peek()]);
  }

  async askAccess(): Promise<LibraryAccess> {
    this.access.value = await requestPhotoAccess();
    return this.access.value;
  }

  dispose(): void {
    this.#scope.dispose();
  }

  async #loadAlbums(): Promise<void> {
    this.albums.value = await photoLibrary.albums().then(loaded, failed);
  }

  async #remember(path: Path): Promise<void> {
    await this.recent.add(path);
    // The photos move only when the eye has left the one that was tapped.
    await systemClock.sleep(1000);
    if (!this.#scope.signal.aborted) await this.recent.load();
  }
}
