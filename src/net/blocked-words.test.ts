/*
 * Checks which blocked words are found and where they start, first through findBlockedWords with
 * its rule for whole words, then on the trie alone.
 */
import { expect, test } from 'vitest';
import { WordTrie } from '../common/word-trie';
import { findBlockedWords } from './blocked-words';

// "bad-word" passes because the hyphen is no separator. In "abd" the trie finds "ab", but the "d"
// after it rules it out. The knife takes two UTF-16 units, so its end is 2 + 2 = 4, where the "!"
// stands.
test.each([
  { words: ['bad'], text: 'bad', found: [['bad', 0]] },
  { words: ['bad'], text: 'a #bad. bad', found: [['bad', 3], ['bad', 8]] }, // biome-ignore format: one case a line
  { words: ['bad'], text: 'badge bad-word', found: [] },
  { words: ['色情'], text: '有色情内容', found: [['色情', 1]] },
  { words: ['ab', 'abc'], text: 'abc', found: [['abc', 0]] },
  { words: ['ab', 'abc'], text: 'abd', found: [] },
  { words: ['very bad'], text: 'a very bad idea', found: [['very bad', 2]] },
  { words: ['🔪'], text: 'a 🔪!', found: [['🔪', 2]] },
  { words: ['', 'bad'], text: '', found: [] },
  { words: [], text: 'bad', found: [] },
])('$words in "$text"', ({ words, text, found }) => {
  expect(findBlockedWords(new WordTrie(words), text).map(({ word, start }) => [word, start])).toEqual(found);
});

test('takes the shortest word where a first hit is enough', () => {
  const trie = new WordTrie(['ab', 'abc']);
  // The trie itself ignores word boundaries: "ab" counts right after "x", and the search goes on
  // behind it.
  expect([...trie.find('xabcab', 'shortest')]).toEqual([
    { word: 'ab', start: 1 },
    { word: 'ab', start: 4 },
  ]);
});
