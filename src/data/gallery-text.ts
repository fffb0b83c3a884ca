import { appLogWarning } from '../common/logger';
import { WorkerQueue } from '../platform/worker-queue';
import { type GalleryItem, galleryItem } from './gallery-item';

export type Items = ReadonlyMap<string, GalleryItem>;

export interface GalleryTextCalls {
  /** Takes over what stands in the stored file. */
  learn(file: File): Promise<void>;
  /** Gives the text of all works. Their ids are only told when they or their order have changed. */
  join(changed: [id: string, text: string][], ids: string[] | undefined): Blob;
}

/** Up to here, the text is built faster than a worker could be asked for it. */
const fewItems = 100;

const textOf = (item: GalleryItem): string => JSON.stringify(galleryItem.write(item));

const isSameList = (a: readonly string[], b: readonly string[] | undefined) =>
  a.length === b?.length && a.every((entry, place) => entry === b[place]);

/**
 * Builds the text of all works for their file. The texts of many works are kept by a worker, which is only told what has
 * changed: to save one work costs the page the same, however many there are.
 */
export class GalleryText {
  readonly #worker = new WorkerQueue<GalleryTextCalls>(
    () => new Worker(new URL('./gallery-text.worker.ts', import.meta.url), { type: 'module' }),
  );
  /** The works whose texts the worker has, or can read from the file. */
  #known: Items = new Map();
  #knownIds: readonly string[] | undefined;
  #hasLearnt = false;

  /** Tells which works were read from the file. */
  setLoaded(items: Items): void {
    this.#known = items;
  }

  /** Gives the members of the JSON object that holds the works. */
  async build(items: Items, openFile: () => Promise<File>): Promise<Blob> {
    if (items.size > fewItems) {
      try {
        return await this.#askWorker(items, openFile);
      } catch (error) {
        appLogWarning('The works are written without their worker', error);
        this.#known = new Map();
        this.#knownIds = undefined;
        this.#hasLearnt = true;
      }
    }
    return new Blob([Array.from(items, ([id, item]) => `${JSON.stringify(id)}:${textOf(item)}`).join()]);
  }

  async #askWorker(items: Items, openFile: () => Promise<File>): Promise<Blob> {
    if (!this.#hasLearnt && this.#known.size) await this.#worker.ask('learn', [await openFile()]);
    this.#hasLearnt = true;
    const changed = [...items].filter(([id, item]) => this.#known.get(id) !== item);
    const ids = [...items.keys()];
    const text = await this.#worker.ask('join', [
      changed.map(([id, item]) => [id, textOf(item)]),
      isSameList(ids, this.#knownIds) ? undefined : ids,
    ]);
    this.#known = items;
    this.#knownIds = ids;
    return text;
  }
}
