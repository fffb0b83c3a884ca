import { answerCalls } from '../platform/worker-answers';
import type { GalleryTextCalls } from './gallery-text';

/** What stands in the file for each work, by its id. */
const texts = new Map<string, string>();
let order: readonly string[] = [];

const calls: GalleryTextCalls = {
  async learn(file) {
    const { items } = JSON.parse(await file.text()) as { items: Record<string, unknown> };
    for (const [id, item] of Object.entries(items)) texts.set(id, JSON.stringify(item));
  },

  join(changed, ids) {
    for (const [id, text] of changed) texts.set(id, text);
    if (ids) {
      order = ids;
      const present = new Set(ids);
      for (const id of texts.keys()) if (!present.has(id)) texts.delete(id);
    }
    return new Blob([order.map((id) => `${JSON.stringify(id)}:${texts.get(id)}`).join()]);
  },
};

answerCalls(calls);
