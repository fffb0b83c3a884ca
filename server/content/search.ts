import { closeness, comparable } from '../../src/features/search/closeness.ts';
import { translations } from './language.ts';
import type { Listed } from './listed.ts';
import { wordsFor } from './search-words.ts';
import { listed } from './templates.ts';

const hotWords = ['sunset', 'neon', 'space', 'clay', 'painting', 'flowers', 'comic', 'snow', 'retro', 'friends'];

/** People who write Japanese see these signs until they choose others. */
const inHiragana = (text: string) =>
  text.replaceAll(/[ァ-ヶ]/g, (sign) => String.fromCharCode(sign.charCodeAt(0) - 0x60));

/** The words that lead to a template: the user's own first, then the English ones. */
function wordsOf({ template, words }: Listed, language: string): string[] {
  const name = template.model_name;
  const own = [translations[language]?.[name] ?? name, ...words.flatMap((word) => wordsFor(word, language))];
  const read = language === 'ja' ? own.map(inHiragana) : [];
  const all = new Map<string, string>();
  for (const word of [...own, ...read, name, ...words])
    all.set(word.toLowerCase(), all.get(word.toLowerCase()) ?? word);
  return [...all.values()];
}

/** The search index for users of a language, as the app gets it. */
export const searchInfo = (language = '') => ({
  search_info: listed.map((entry) => ({
    model: translations[language]?.[entry.template.model_name] ?? entry.template.model_name,
    model_id: String(entry.template.model_id),
    key_words: wordsOf(entry, language),
    heat: entry.heat,
  })),
  top_word: hotWords.map((word, index) => ({
    content: wordsFor(word, language)[0] ?? word,
    heat: String(1000 - 37 * index),
  })),
  sensitive_word: ['nude', 'gore'],
});

/**
 * Ids of the templates that fit the most of what was typed, also with mistakes in it: those that fit best first, then the
 * hottest.
 */
export function search(content: string, language = ''): number[] {
  const wanted = comparable(content).split(/\s+/).filter(Boolean);
  const found = listed.map((entry) => {
    const words = wordsOf(entry, language).map(comparable);
    const fits = wanted.map((text) => Math.max(...words.map((word) => closeness(text, word))));
    const total = fits.reduce((sum, fit) => sum + fit, 0);
    return { id: entry.template.model_id, heat: entry.heat, count: fits.filter(Boolean).length, total };
  });
  const most = Math.max(1, ...found.map(({ count }) => count));
  return found
    .filter(({ count }) => count === most)
    .sort((a, b) => b.total - a.total || b.heat - a.heat)
    .map(({ id }) => id);
}
