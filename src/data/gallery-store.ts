import { appLogError } from '../common/logger';
import { merged } from '../common/once';
import { type Codec, int, json, listOf, optional, record } from '../common/record';
import { uniqueTime } from '../common/unique-time';
import { earlier, files } from '../platform/files';
import { appStorage } from './app-storage';
import { type GalleryItem, galleryItem, type RenderOrder, renderOrder } from './gallery-item';
import { GalleryText } from './gallery-text';

export interface Gallery {
  /** By their ids, newest first. */
  items: ReadonlyMap<string, GalleryItem>;
  orders: readonly RenderOrder[];
}

const name = 'GalleryData';
const place = { persistent: true };

const storedGallery = record({
  version: optional('version', int, 1),
  items: optional('items', json, {}),
  orders: optional('orders', listOf(json), []),
});

/** The file of the user's video works. It is written whole. */
export class GalleryStore {
  readonly #text = new GalleryText();
  #version = 1;
  /** Something in the file can't be read, so it is copied before it is overwritten. */
  #isDamaged = false;

  readonly #codec: Codec<Gallery> = {
    read: (value) => {
      const { version, items, orders } = storedGallery.read(value);
      this.#version = version;
      const readable = Object.entries(items as object).flatMap(([id, item]) =>
        this.#readOne(galleryItem, item).map((work) => [id, { ...work, id }] as const),
      );
      return { items: new Map(readable), orders: orders.flatMap((order) => this.#readOne(renderOrder, order)) };
    },
    write: async ({ items, orders }) => {
      const path = await appStorage.path(name, place);
      if (this.#isDamaged) {
        // When a write was cut off, only the file before it was there to read.
        const read = (await files.exists(path)) ? path : earlier(path);
        await files.copy(read, `${path}.damaged-${uniqueTime()}`);
      }
      this.#isDamaged = false;
      const texts = await this.#text.build(items, () => files.open(path));
      const rest = JSON.stringify(orders.map(renderOrder.write));
      return new Blob([`{"version":${this.#version},"items":{`, texts, `},"orders":${rest}}`]);
    },
  };

  async load(): Promise<Gallery> {
    const gallery = await appStorage.read(name, this.#codec, place);
    if (gallery) this.#text.setLoaded(gallery.items);
    return gallery ?? { items: new Map(), orders: [] };
  }

  /** Ends when what stands in the gallery now is on the disk. Calls that come together share one write. */
  readonly save = merged((current: () => Gallery) => appStorage.write(name, this.#codec, current(), place));

  /** One that can't be read must not cost the user the others. */
  #readOne<T>(codec: Codec<T>, value: unknown): T[] {
    try {
      return [codec.read(value)];
    } catch (error) {
      this.#isDamaged = true;
      appLogError('A stored video work can not be read', error);
      return [];
    }
  }
}
