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

it.each([
  ['en', 'linkedin', 'Studio Light'],
  ['en', 'free', undefined],
  ['en', 'remove background', 'New Background'],
  ['en', 'baby photo', 'Then and Now'],
  ['de', 'Weihnachtskarte', 'Snow Day'],
  ['fr', 'chat', 'Text to Video'],
  ['ko', '비디오', 'Text to Video'],
  ['de', 'Einhorn', 'Text to Video'],
  ['es', 'otoño', 'Anywhere You Say'],
  ['ja', 'ニキビ', 'Chat Edit'],
])('in "%s", "%s" leads to %s, not to what only looks alike', (language, typed, name) => {
  const [first] = search(typed, language);
  expect(listed.find(({ template }) => template.model_id === first)?.template.model_name).toBe(name);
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
