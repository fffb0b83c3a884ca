import { expect, it } from 'vitest';
import { search, searchInfo } from './search.ts';
import { wordsFor } from './search-words.ts';
import { listed } from './templates.ts';

const goldenHour = 101;

it.each([
  ['en', 'sunst'],
  ['de', 'Sonnenunt'],
  ['de', 'Sonenuntergang'],
  ['de', 'sunset'],
  ['fr', 'ete'],
  ['ja', 'ゆうや'],
  ['ja', 'ゆうたけ'],
  ['ja', 'sunset'],
  ['ko', '노으'],
  ['th', 'พระอา'],
  ['th', 'พระอาทิดย์ตก'],
  ['th', 'sunset'],
  ['zh-Hant', '日'],
])('in "%s", "%s" finds the sunset first', (language, typed) => {
  expect(search(typed, language)[0]).toBe(goldenHour);
});

it.each(['', '  ', '😀', 'xyzzy', 'qwertyuiop', 'a'.repeat(10_000)])('finds nothing for "%.12s"', (typed) => {
  expect(search(typed, 'en')).toEqual([]);
});

it('prefers what fits all the words', () => {
  expect(search('neon city').slice(0, 2)).toEqual([102, 302]);
});

it.each(['de', 'es', 'fr', 'ja', 'ko', 'pt', 'th', 'zh', 'zh-Hant'])('has every word in "%s"', (language) => {
  const words = new Set(listed.flatMap((entry) => entry.words));
  expect([...words].filter((word) => !wordsFor(word, language)[0]?.trim())).toEqual([]);
  const hotWords = searchInfo(language).top_word.map(({ content }) => content);
  expect(hotWords.filter((word) => !search(word, language).length)).toEqual([]);
});
