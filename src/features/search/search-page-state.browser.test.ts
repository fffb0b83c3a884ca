import { beforeEach, expect, it } from 'vitest';
import { TestClock } from '../../common/test-clock';
import { appPrefs } from '../../data/settings';
import { preferences } from '../../platform/preferences';
import { Origin, SearchPageState } from './search-page-state';
import type { Found } from './search-service';

beforeEach(() => preferences.load());

function newPage() {
  const clock = new TestClock();
  const answers = new Map<string, (found: Found) => void>();
  const asked: string[] = [];
  const page = new SearchPageState(
    {
      searchTemplates: (query) => new Promise((resolve) => void answers.set(query, resolve)),
      suggestKeywords: async (typed) => {
        asked.push(typed);
        return [`${typed}!`];
      },
    },
    clock,
  );
  async function answer(query: string): Promise<void> {
    answers.get(query)?.({ templates: [], nothingFound: false });
    await clock.turn(0);
  }
  return { page, clock, asked, answer };
}

it('suggests once the user pauses, and forgets it with the text', async () => {
  const { page, clock, asked } = newPage();
  for (const text of ['s', 'su', 'sun']) {
    page.type(text);
    await clock.turn(400);
  }
  expect(asked).toEqual([]);
  await clock.turn(100);
  expect(asked).toEqual(['sun']);
  expect(page.suggestions.peek()).toEqual(['sun!']);
  page.type('');
  expect([page.state.peek().kind, page.suggestions.peek()]).toEqual(['normal', []]);
  page.type('sun');
  await clock.turn(500);
  void page.runSearch(Origin.button);
  expect([page.state.peek().kind, page.suggestions.peek()]).toEqual(['searching', []]);
});

it('shows only what the newest search found, and nothing once the field is empty', async () => {
  const { page, answer } = newPage();
  void page.runSearch(Origin.button, 'slow');
  void page.runSearch(Origin.button, 'fast');
  await answer('fast');
  expect(page.state.peek()).toMatchObject({ kind: 'search', query: 'fast' });
  await answer('slow');
  expect(page.state.peek()).toMatchObject({ kind: 'search', query: 'fast' });

  void page.runSearch(Origin.button, 'late');
  page.type('lat');
  expect(page.state.peek().kind).toBe('searching');
  page.type('');
  await answer('late');
  expect(page.state.peek().kind).toBe('normal');
});

it('remembers the last six searches, each once', () => {
  const { page } = newPage();
  for (const words of ['a', 'b', 'c', 'd', 'e', 'f', ' b ', 'g', '  ']) void page.runSearch(Origin.button, words);
  expect(page.history.peek()).toEqual(['g', 'b', 'f', 'e', 'd', 'c']);
  expect(appPrefs.searchHistory.get()).toEqual(page.history.peek());
});
