import { computed } from '../../common/signals';
import { texts } from '../../l10n/texts';
import { fetchPersonalizedPool, fetchSearchConfig, searchTemplateIds } from '../../net/api/lists';
import { WorkerQueue } from '../../platform/worker-queue';
import { homeCatalog } from '../catalog';
import { SearchService, type WordCalls } from './search-service';

const worker = new WorkerQueue<WordCalls>(
  () => new Worker(new URL('./words.worker.ts', import.meta.url), { type: 'module' }),
  { restAfter: 60_000 },
);

/** Made with the first visit of the search page, which loads the index. */
export const searchService = new SearchService({
  config: fetchSearchConfig,
  templateIds: searchTemplateIds,
  recommendedIds: fetchPersonalizedPool,
  template: (id) => homeCatalog.templateById(id),
  findWords: (typed, words) => worker.ask('find', [typed, words]),
  language: computed(() => texts.value.localeName),
});
