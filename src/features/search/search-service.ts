import { failed, type LoadState, loaded, loading } from '../../common/load-state';
import { appLogError, appLogWarning } from '../../common/logger';
import { wholeNumber } from '../../common/numbers';
import { type ReadonlySignal, signal } from '../../common/signals';
import { WordTrie } from '../../common/word-trie';
import type { DrawModel } from '../../data/draw-model';
import type { SearchConfig } from '../../net/api/answers';

export interface KnownWord {
  text: string;
  /** How often it leads to something that people use. */
  heat: number;
}

export interface WordCalls {
  /** The words that fit what was typed, also with mistakes in it; the best one first. */
  find(typed: string, words: readonly KnownWord[]): string[];
}

/** What the search needs from the rest of the app. */
export interface SearchSources {
  config(): Promise<SearchConfig>;
  templateIds(query: string): Promise<number[]>;
  /** Ids of templates that suit this user. */
  recommendedIds(): Promise<number[]>;
  template(id: number | undefined): DrawModel | undefined;
  findWords(typed: string, words: readonly KnownWord[]): Promise<string[]>;
  /** The name of the language in which the app speaks. */
  language: ReadonlySignal<string>;
}

export interface Found {
  templates: readonly DrawModel[];
  /** Nothing fits; the templates are recommendations. */
  nothingFound: boolean;
}

interface Index {
  entries: SearchConfig['entries'];
  words: readonly KnownWord[];
  sensitiveWords: WordTrie;
}

const mostHotWords = 10;

function readIndex({ entries, sensitiveWords }: SearchConfig): Index {
  const heats = new Map<string, number>();
  for (const { keyWords, heat } of entries) {
    for (const word of keyWords) heats.set(word, Math.max(heat, heats.get(word) ?? 0));
  }
  return {
    entries,
    words: Array.from(heats, ([text, heat]) => ({ text, heat })),
    sensitiveWords: new WordTrie(sensitiveWords.map((word) => word.toLowerCase())),
  };
}

function shuffled<T>(items: readonly T[]): T[] {
  const left = [...items];
  return items.flatMap(() => left.splice(Math.floor(Math.random() * left.length), 1));
}

/** Knows which words lead to which templates. It lives as long as the app, and follows its language. */
export class SearchService {
  readonly #hotWords = signal<LoadState<readonly string[]>>(loading);
  #index: Index | undefined;
  #running: Promise<void> | undefined;

  constructor(private readonly sources: SearchSources) {
    sources.language.subscribe(() => void this.loadSearchIndex({ force: true }));
  }

  get hotWords(): ReadonlySignal<LoadState<readonly string[]>> {
    return this.#hotWords;
  }

  /** Joins a load that runs already, unless that one is to be replaced. It never rejects. */
  loadSearchIndex({ force = false } = {}): Promise<void> {
    if (this.#running && !force) return this.#running;
    const run: Promise<void> = this.#load(() => this.#running === run).finally(() => {
      if (this.#running === run) this.#running = undefined;
    });
    this.#running = run;
    return run;
  }

  async #load(isNewest: () => boolean): Promise<void> {
    this.#hotWords.value = loading;
    try {
      const config = await this.sources.config();
      if (!isNewest()) return;
      this.#index = readIndex(config);
      const words = shuffled(config.topWords.map(({ content }) => content));
      this.#hotWords.value = loaded(words.slice(0, mostHotWords));
    } catch (error) {
      if (!isNewest()) return;
      appLogWarning('The search index was not loaded', error);
      this.#hotWords.value = failed(error);
    }
  }

  /** Without an index it loads that first, so that nobody who types at once is told that there is nothing. */
  async #ready(): Promise<Index | undefined> {
    if (!this.#index) await this.loadSearchIndex();
    return this.#index;
  }

  /** It never rejects. */
  async searchTemplates(query: string): Promise<Found> {
    const index = await this.#ready();
    if (!query || !index?.words.length) return { templates: [], nothingFound: false };
    const isBlocked = !index.sensitiveWords.find(query.toLowerCase(), 'shortest').next().done;
    const templates = isBlocked ? [] : await this.#find(query, index);
    if (templates.length) return { templates, nothingFound: false };
    const recommended = await this.sources.recommendedIds().catch(() => []);
    return { templates: this.#templates(recommended), nothingFound: true };
  }

  async #find(query: string, index: Index): Promise<DrawModel[]> {
    try {
      return this.#templates(await this.sources.templateIds(query));
    } catch (error) {
      appLogError('The backend did not search', error);
      return this.#matchSearchIndex(query, index);
    }
  }

  /** What the single best word leads to, the hottest first. */
  async #matchSearchIndex(query: string, { entries, words }: Index): Promise<DrawModel[]> {
    const [best] = await this.#findWords(query, words);
    if (best === undefined) return [];
    const found = entries.filter(({ keyWords }) => keyWords.includes(best)).sort((a, b) => b.heat - a.heat);
    return this.#templates(found.map(({ modelId }) => wholeNumber(modelId)));
  }

  /** The words that may be meant, the best one first. */
  async suggestKeywords(typed: string): Promise<string[]> {
    const index = await this.#ready();
    return index ? this.#findWords(typed, index.words) : [];
  }

  async #findWords(typed: string, words: readonly KnownWord[]): Promise<string[]> {
    try {
      return await this.sources.findWords(typed, words);
    } catch (error) {
      appLogError('The words were not compared', error);
      return [];
    }
  }

  #templates(ids: readonly (number | undefined)[]): DrawModel[] {
    return ids.flatMap((id) => this.sources.template(id) ?? []);
  }
}
