import { type Clock, systemClock } from '../../common/clock';
import { appLogWarning } from '../../common/logger';
import type { Disposable, Off } from '../../common/scope';
import { signal } from '../../common/signals';
import type { DrawModel } from '../../data/draw-model';
import { appPrefs } from '../../data/settings';
import { track } from '../../tracking/events';
import { searchRecordUploader } from './record-sender';
import { insertSearchRecord } from './search-records';
import type { Found, SearchService } from './search-service';

/** What the page shows below its field. */
export type SearchState =
  { kind: 'normal' } | { kind: 'input' } | { kind: 'searching' } | ({ kind: 'search'; query: string } & Found);

/** Where the words of a search came from, as events call it. */
export const Origin = { button: 'A', keyboard: 'B', history: 'C', hotWord: 'D', suggestion: 'E' } as const;
type Origin = (typeof Origin)[keyof typeof Origin];

/** Always the same one, so that a further letter draws nothing anew below the field. */
const typing: SearchState = { kind: 'input' };
const longestHistory = 6;
const typingPause = 500;

async function remember(query: string): Promise<void> {
  try {
    await insertSearchRecord(query);
    searchRecordUploader.start();
  } catch (error) {
    appLogWarning('The search will not be reported', error);
  }
}

export class SearchPageState implements Disposable {
  readonly text = signal('');
  readonly state = signal<SearchState>({ kind: 'normal' });
  readonly suggestions = signal<readonly string[]>([]);
  readonly history = signal<readonly string[]>(appPrefs.searchHistory.get());
  /** Only the newest search may show what it found. */
  #search = 0;
  #stopWaiting: Off = () => undefined;
  #hasSearched = false;
  #hasUsedResult = false;

  constructor(
    private readonly service: Pick<SearchService, 'searchTemplates' | 'suggestKeywords'>,
    private readonly clock: Clock = systemClock,
  ) {
    track('AIDAUuser_search_click');
    track('search_click');
  }

  type(text: string): void {
    this.text.value = text;
    if (!text.trim()) this.#begin({ kind: 'normal' });
    else if (this.state.peek().kind !== 'searching') {
      this.state.value = typing;
      this.#stopWaiting();
      this.#stopWaiting = this.clock.after(typingPause, () => void this.#suggest(text));
    }
  }

  /** Ends what is under way. Gives the number of the search that may follow. */
  #begin(state: SearchState): number {
    this.#stopWaiting();
    this.suggestions.value = [];
    this.state.value = state;
    return ++this.#search;
  }

  async #suggest(text: string): Promise<void> {
    const words = await this.service.suggestKeywords(text.trim());
    if (this.text.peek() === text && this.state.peek() === typing) this.suggestions.value = words;
  }

  /** Searches for what is in the field, or for other words, which it then shows there. */
  async runSearch(origin: Origin, words = this.text.peek()): Promise<void> {
    if (origin === Origin.history) track('AIDAUuser_search_history');
    track('search_ask', { Search_type: origin });
    const query = words.trim();
    if (!query) return;
    this.#hasSearched = true;
    this.#addSearchHistory(query);
    void remember(query);
    this.text.value = words;
    const search = this.#begin({ kind: 'searching' });
    const found = await this.service.searchTemplates(query);
    if (search !== this.#search) return;
    if (found.nothingFound) track('search_empty');
    this.state.value = { kind: 'search', query, ...found };
  }

  #addSearchHistory(query: string): void {
    const others = this.history.peek().filter((entry) => entry !== query);
    this.#setHistory([query, ...others].slice(0, longestHistory));
  }

  clearSearchHistory(): void {
    this.#setHistory([]);
  }

  #setHistory(history: string[]): void {
    this.history.value = history;
    void appPrefs.searchHistory.set(history);
  }

  noteUse({ id }: DrawModel): void {
    this.#hasUsedResult = true;
    track('AIDAUuser_search_modelstart', { model_id: id });
    track('search_modelstart', { model_id: id });
    track('search_success');
  }

  dispose(): void {
    this.#search++;
    this.#stopWaiting();
    if (!this.#hasSearched || this.#hasUsedResult) return;
    track('AIDAUuser_search_leave');
    track('search_leave');
  }
}
