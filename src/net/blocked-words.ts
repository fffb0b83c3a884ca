import { once } from '../common/once';
import { type WordMatch, WordTrie } from '../common/word-trie';
import { readSource } from '../platform/sources';
import { appState } from './app-state';

const separators = new Set(
  " \u00a0\u2002\u3000\ufeff@#$%*＇'『』“”「」;；?？:：、,，。.．!！()（）〔〕<>《》＜＞⟪⟫[]【】［］{}｛｝",
);
const isBoundary = (char: string | undefined) => char === undefined || separators.has(char);
/** Chinese and Japanese put no space between words. */
const standsAnywhere = /^[\u4e00-\u9fa5\u3040-\u30ff\u31f0-\u31ff]/;

/** The blocked words of a text; those of other scripts count only as whole words. */
export function findBlockedWords(trie: WordTrie, text: string): WordMatch[] {
  return [...trie.find(text, 'longest')].filter(
    ({ word, start }) =>
      standsAnywhere.test(word) || (isBoundary(text[start - 1]) && isBoundary(text[start + word.length])),
  );
}

async function readOwnList(): Promise<Set<string>> {
  const list = await (await readSource('assets/raw/black.word')).text();
  return new Set(list.split('\n').map((word) => word.trim().toLowerCase()));
}

/** The backend's list when it has come by the first use, else the one that comes with the app. */
const loadFilter = once(async () => {
  const words = appState.blockedWords.value;
  return new WordTrie(words?.size ? words : await readOwnList());
});

/** The words that keep a prompt from being sent, in the order of their places. */
export async function blockedWordsIn(prompt: string): Promise<string[]> {
  const matches = findBlockedWords(await loadFilter(), prompt.toLowerCase());
  return matches.map(({ word }) => word);
}
