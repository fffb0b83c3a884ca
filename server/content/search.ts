import { TemplateId } from '../../src/data/codes.ts';
import { closeness, comparable } from '../../src/features/search/closeness.ts';
import { readEdit } from '../words/edits.ts';
import { translations } from './language.ts';
import type { Listed } from './listed.ts';
import { wordsFor } from './search-words.ts';
import { listed } from './templates.ts';

const hotWords = ['sunset', 'neon', 'space', 'clay', 'painting', 'flowers', 'comic', 'snow', 'retro', 'friends'];

/** Up to four Latin letters, or two Korean signs, which are compared by their parts. */
const isShort = /^([a-z\d]{1,4}|[\u1100-\u11ff]{1,5})$/;
const isLatin = /^[a-z\d]/;
/** A word with a mistake in it fits at least so well. */
const leastWithMistakes = 75;

const anywhereYouSay = 132;
/** "AI" in the languages of the app; it tells nothing here. */
const isIdle = /^(ai|ki|ia)$/;
/** Nobody looks for more than this. */
const longestSentence = 100;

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
 * How well a word fits, without what is alike only by chance: "linkedin" has nothing to do with "ink", nor "upscale" with
 * "muscle".
 */
function fitOf(typed: string, word: string): number {
  const [short, long] = typed.length < word.length ? [typed, word] : [word, typed];
  const within = ` ${long} `;
  const score = closeness(typed, word);
  const begins = within.includes(` ${short}`);
  // Another letter or a longer end makes another word of a short one: "free" is no "fire", "cartel" no "car".
  if (isShort.test(short)) return begins && typed.length - word.length <= 2 ? score : 0;
  // German makes one word of several, and some scripts have no spaces at all.
  if (begins || within.includes(isLatin.test(short) ? `${short} ` : short)) return score;
  return within.includes(` ${short.slice(0, 1)}`) && score >= leastWithMistakes ? score : 0;
}

/** What follows words, for all that no template is named after: who looks for a dragon can have one told about. */
function followersOf(content: string): number[] {
  const said = readEdit(content.slice(0, longestSentence));
  const { parts, edits, styles, added, paints, place, hour, season, weather, things, actions } = said;
  const changes = [parts, edits, styles, added, paints];
  return [
    ...(changes.some(({ length }) => length) ? [TemplateId.chatEdit] : []),
    ...((place ?? hour ?? season ?? weather) ? [anywhereYouSay] : []),
    ...(things.length || actions.length ? [TemplateId.textToVideo] : []),
  ];
}

/**
 * Ids of the templates that fit the most of what was typed, also with mistakes in it: those that fit best first, then the
 * hottest.
 */
export function search(content: string, language = ''): number[] {
  const wanted = comparable(content)
    .split(/\s+/)
    .filter((text) => text && !isIdle.test(text));
  // Most is made of photos: who looks for a baby photo means the baby.
  const photo = ['photo', ...wordsFor('photo', language)].map(comparable);
  const weights = wanted.map((text) => (photo.some((word) => text.startsWith(word)) ? 0.5 : 1));
  const found = listed.map((entry) => {
    const words = wordsOf(entry, language).map(comparable);
    const fits = wanted.map((text) => Math.max(...words.map((word) => fitOf(text, word))));
    const total = fits.reduce((sum, fit) => sum + fit, 0);
    const count = weights.reduce((sum, weight, at) => sum + (fits[at] ? weight : 0), 0);
    return { id: entry.template.model_id, heat: entry.heat, count, total };
  });
  const most = Math.max(0.5, ...found.map(({ count }) => count));
  const fitting = found
    .filter(({ count }) => count === most)
    .sort((a, b) => b.total - a.total || b.heat - a.heat)
    .map(({ id }) => id);
  return fitting.length ? fitting : followersOf(content);
}
