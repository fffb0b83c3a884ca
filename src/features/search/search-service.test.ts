import { expect, it, vi } from 'vitest';
import { signal } from '../../common/signals';
import type { DrawModel } from '../../data/draw-model';
import { SearchService, type SearchSources } from './search-service';

const config = {
  entries: [
    { model: 'Dune Sea', modelId: '2', keyWords: ['sun', 'sand'], heat: 5 },
    { model: 'Golden Hour', modelId: '1', keyWords: ['sunset', 'sun'], heat: 9 },
    { model: 'Lost', modelId: 'none', keyWords: ['sun'], heat: 7 },
  ],
  topWords: Array.from({ length: 25 }, (_, place) => ({ content: `word ${place}`, heat: '1' })),
  sensitiveWords: ['gore'],
};
const refuse = () => Promise.reject(new Error('no network'));

function newService(more: Partial<SearchSources> = {}) {
  const sources = {
    config: async () => config,
    templateIds: vi.fn(async () => [1, 99]),
    recommendedIds: async () => [3],
    template: (id: number | undefined) => (id && id < 10 ? ({ id } as DrawModel) : undefined),
    findWords: async (typed: string) => (typed === 'sn' ? ['sun', 'sunset'] : []),
    language: signal('en'),
    ...more,
  };
  return { service: new SearchService(sources), sources };
}

const found = (...ids: number[]) => ({ templates: ids.map((id) => ({ id })), nothingFound: false });
const recommended = { templates: [{ id: 3 }], nothingFound: true };

it.each<[string, string, Partial<SearchSources>, object]>([
  ['gives what the backend finds and the app knows', 'sunset', {}, found(1)],
  ['recommends where nothing fits', 'sunset', { templateIds: async () => [] }, recommended],
  ['matches by itself when the backend fails, the hottest first', 'sn', { templateIds: refuse }, found(1, 2)],
  ['recommends where that finds nothing either', 'xyz', { templateIds: refuse }, recommended],
  ['finds nothing without an index', 'sunset', { config: refuse }, found()],
  [
    'has nothing left without a network',
    'xyz',
    { templateIds: refuse, recommendedIds: refuse },
    { templates: [], nothingFound: true },
  ],
])('%s', async (_what, query, more, result) => {
  expect(await newService(more).service.searchTemplates(query)).toEqual(result);
});

it('never sends a blocked word', async () => {
  const { service, sources } = newService();
  expect(await service.searchTemplates('some GORE')).toEqual(recommended);
  expect(sources.templateIds).not.toHaveBeenCalled();
});

it('offers ten hot words, and those of the new language after a change', async () => {
  const language = signal('en');
  const german = { ...config, topWords: [{ content: 'Sonne', heat: '1' }] };
  const { service } = newService({ language, config: async () => (language.peek() === 'de' ? german : config) });
  await service.loadSearchIndex();
  const words = service.hotWords.peek();
  expect(new Set(words.kind === 'loaded' ? words.value : []).size).toBe(10);
  language.value = 'de';
  await service.loadSearchIndex();
  expect(service.hotWords.peek()).toEqual({ kind: 'loaded', value: ['Sonne'] });
});
