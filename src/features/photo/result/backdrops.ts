import { appLogWarning } from '../../../common/logger';
import type { Disposable } from '../../../common/scope';
import { type ReadonlySignal, type Signal, signal } from '../../../common/signals';
import { blurredFile } from '../../../media/blurred-picture';
import type { Path } from '../../../platform/files';

/** Blurred copies of photos, for what stands in front of them; each is made once and small enough to stay. */
export class Backdrops implements Disposable {
  readonly #copies = new Map<Path, Signal<string | undefined>>();

  /** The address of the copy, once there is one. Behind a veil nothing can be made out any more. */
  of(photo: Path, isVeiled = false): ReadonlySignal<string | undefined> {
    const known = this.#copies.get(photo);
    if (known) return known;
    const address = signal<string | undefined>(undefined);
    this.#copies.set(photo, address);
    this.#make(photo, isVeiled ? 20 : 4, address).catch((error) => appLogWarning(`${photo} was not blurred`, error));
    return address;
  }

  dispose(): void {
    for (const { value } of this.#copies.values()) if (value) URL.revokeObjectURL(value);
    this.#copies.clear();
  }

  async #make(photo: Path, strength: number, address: Signal<string | undefined>): Promise<void> {
    const file = await blurredFile(photo, { scale: 0.2, strength, gray: 117 });
    if (this.#copies.get(photo) === address) address.value = URL.createObjectURL(file);
  }
}
