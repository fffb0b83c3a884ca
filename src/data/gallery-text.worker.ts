import { answerCalls } from '../platform/worker-answers';
import type { GalleryTextCalls } from './gallery-text';

/** What stands in the file for each work, by its id. */
const texts = new Map<string, string>();
let order: readonly string[] | undefined;

/** A worker that has taken the place of one that died lacks them. To write a file without them would lose the works. */
function textOf(id: string): string {
  const text = texts.get(id);
  if (text === undefined) throw new Error(`The text of the work "${id}" is missing.`);
  return `${JSON.stringify(id)}:${text}`;
}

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
    if (!order) throw new Error('The order of the works is missing.');
    return new Blob([order.map(textOf).join()]);
  },
};

answerCalls(calls);
