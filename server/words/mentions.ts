import { chinese, japanese, korean, type Language, type SpacedLanguage, spaced, thai } from './languages.ts';
import type { Mention, Table } from './table.ts';

type Meaning = Pick<Mention, 'kind' | 'name'>;
interface Entry {
  meanings: Meaning[];
  isMany: boolean;
}
type Dictionary = Map<string, Entry>;

/** Small letters without accents, so that "Été" and "ete" are the same; marks of other scripts stay. */
const fold = (text: string) =>
  text
    .toLowerCase()
    .normalize('NFD')
    .replaceAll(/[\u0300-\u036f]/g, '')
    .normalize('NFC')
    .replaceAll('ß', 'ss')
    .replaceAll(/['’-]/g, ' ');

/** The words of a table, and what each can mean. */
function listed(table: Table): Dictionary {
  const dictionary: Dictionary = new Map();
  const rows = Object.entries(table).flatMap(([kind, names]) =>
    Object.entries<string>(names).flatMap(([name, words]) => {
      // With and without its accent it's the same word; counted twice, two of something would be one of each.
      const folded = new Set(words.split(' ').map((word) => fold(word.replaceAll('_', ' '))));
      return [...folded].map((word) => [word, { kind, name } as Meaning] as const);
    }),
  );
  for (const [word, meaning] of rows) {
    const isMany = word.endsWith('+');
    const plain = isMany ? word.slice(0, -1) : word;
    const known = dictionary.get(plain);
    if (known) known.meanings.push(meaning);
    else dictionary.set(plain, { meanings: [meaning], isMany });
  }
  return dictionary;
}

/** All words of a language with their other forms. */
function dictionaryOf(language: Language | SpacedLanguage): Dictionary {
  const dictionary = listed(language.table);
  if (!('changes' in language)) return dictionary;
  // A form never takes the place of a word that is listed itself.
  for (const [word, { meanings }] of [...dictionary]) {
    const [end, others, plurals = ''] = language.changes.find(([ending]) => ending.test(word)) ?? [/$/, ''];
    for (const [forms, isMany] of [[plurals, true] as const, [others, false] as const]) {
      for (const form of forms.split(' ').filter(Boolean)) {
        const changed = word.replace(end, form);
        if (!dictionary.has(changed)) dictionary.set(changed, { meanings, isMany });
      }
    }
  }
  return dictionary;
}

/** Worked out when a language is first read. */
const dictionaries = new Map<Language, Dictionary>();
function dictionaryFor(language: Language): Dictionary {
  const known = dictionaries.get(language) ?? dictionaryOf(language);
  dictionaries.set(language, known);
  return known;
}

let foreign: Dictionary | undefined;
/** Long words that another language has, since some go into all of them. */
function foreignWord(word: string): Entry | undefined {
  foreign ??= new Map(spaced.flatMap(({ table }) => [...listed(table)]));
  return word.length > 4 ? foreign.get(word) : undefined;
}

interface Token {
  word: string;
  at: number;
  end: number;
}

const tokensOf = (text: string): Token[] =>
  [...text.matchAll(/[\p{L}\p{M}\p{N}]+/gu)].map(({ 0: word, index: at }) => ({ word, at, end: at + word.length }));

const longestPhrase = 5;

/** A joined word means what its parts mean: the last one first, then the one that it begins with. */
function partsOf(word: string, dictionary: Dictionary): Entry[] {
  const known = (part: string) => (part.length > 3 ? dictionary.get(part) : undefined);
  const places = Array.from({ length: word.length }, (_, at) => at);
  const last = places.find((at) => known(word.slice(at)));
  const first = places.toReversed().find((at) => at <= (last ?? word.length) && known(word.slice(0, at)));
  return [known(word.slice(0, first ?? 0)), known(word.slice(last ?? word.length))].filter((entry) => !!entry);
}

/** How many words the longest phrase has that begins with one of them; 0 where none does. */
function phraseAt(tokens: readonly Token[], index: number, dictionary: Dictionary): number {
  let length = Math.min(longestPhrase, tokens.length - index);
  while (length > 0 && !dictionary.has(textOf(tokens, index, length))) length--;
  return length;
}

const textOf = (tokens: readonly Token[], index: number, length: number) =>
  tokens
    .slice(index, index + length)
    .map(({ word }) => word)
    .join(' ');

type Note = (entry: Entry, at: number, end: number) => void;

/** Gives the words that it doesn't know. */
function readSpaced(text: string, language: SpacedLanguage, note: Note): string[] {
  const dictionary = dictionaryFor(language);
  const small = new Set(language.small.split(' '));
  const tokens = tokensOf(text);
  const strange: string[] = [];
  for (let index = 0; index < tokens.length; index++) {
    const { word, at } = tokens[index] as Token;
    const length = phraseAt(tokens, index, dictionary);
    const found = (length > 1 || !small.has(word)) && dictionary.get(textOf(tokens, index, length));
    const { end } = tokens[index + Math.max(1, length) - 1] as Token;
    if (found) {
      note(found, at, end);
      index += length - 1;
    } else if (!small.has(word)) {
      const other = foreignWord(word);
      const entries = other ? [other] : language.isJoining ? partsOf(word, dictionary) : [];
      for (const entry of entries) note(entry, at, end);
      if (!entries.length) strange.push(word);
    }
  }
  return strange;
}

/** The language with the most words of a sentence. */
function spacedLanguageOf(text: string): SpacedLanguage {
  const tokens = tokensOf(text);
  const score = (language: SpacedLanguage) => {
    const [small, dictionary] = [new Set(language.small.split(' ')), dictionaryFor(language)];
    let [known, end] = [0, 0];
    for (const [index, { word }] of tokens.entries()) {
      end = Math.max(end, index + phraseAt(tokens, index, dictionary));
      if (index < end || small.has(word)) known++;
    }
    return known;
  };
  const scores = spaced.map(score);
  return spaced[scores.indexOf(Math.max(...scores))] as SpacedLanguage;
}

/** Korean puts these behind a word. */
const particles =
  /^(은|는|이|가|을|를|에|의|과|와|도|로|들|위|속|안|앞|옆|밑|한|색|으로|에서|에게|까지|마리|처럼|하고|하는|빛)*(?!\p{L})/u;

const isKorean = (word: string) => /\p{Script=Hangul}/u.test(word);

/** In scripts without spaces the longest word counts; it must not be a piece of another one. */
function readJoined(text: string, language: Language, note: Note): void {
  const dictionary = dictionaryFor(language);
  const starts = new Set<number>([text.length]);
  for (const { index } of new Intl.Segmenter('th', { granularity: 'word' }).segment(text)) starts.add(index);
  const isWhole = (word: string, at: number) => {
    const end = at + word.length;
    if (isKorean(word))
      return (
        (at === 0 || text[at - 1] === ' ' || word.length > 1) && (word.length > 1 || particles.test(text.slice(end)))
      );
    if (/[\p{Script=Thai}\p{Script=Hiragana}\p{Script=Katakana}]/u.test(word[0] as string))
      return starts.has(at) && starts.has(end);
    // What a joined word is comes last: a white horse is a horse, but a car park is no car.
    return word.length > 1 || starts.has(end) || /\p{Script=Hiragana}/u.test(text[end] as string);
  };
  const longest = Math.max(...[...dictionary.keys()].map((word) => word.length));
  for (let at = 0; at < text.length; at++) {
    for (let length = Math.min(longest, text.length - at); length > 0; length--) {
      const word = text.slice(at, at + length);
      const entry = dictionary.get(word);
      if (!entry || !isWhole(word, at)) continue;
      note(entry, at, at + length);
      at += length - 1;
      break;
    }
  }
}

function joinedLanguageOf(text: string): Language | undefined {
  if (/\p{Script=Thai}/u.test(text)) return thai;
  if (/\p{Script=Hangul}/u.test(text)) return korean;
  if (/[\p{Script=Hiragana}\p{Script=Katakana}]/u.test(text)) return japanese;
  if (!/\p{Script=Han}/u.test(text)) return undefined;
  // A short Japanese wish may have no kana: one that is known to its last sign.
  const covered = (language: Language) => {
    let sum = 0;
    readJoined(text, language, (_, at, end) => {
      sum += end - at;
    });
    return sum;
  };
  return covered(japanese) === text.length && covered(chinese) < text.length ? japanese : chinese;
}

/** Whoever writes more than this tells a whole story, which no picture holds. */
const longestRead = 1000;

interface Said {
  mentions: Mention[];
  isColorFirst: boolean;
  /** In which the mentions stand. */
  text: string;
  /** Words that nobody here knows, of languages that have spaces between them. */
  strange: string[];
}

/** All that a sentence speaks of, in its order. Nobody has to say which language it is in. */
export function mentionsIn(sentence: string): Said {
  const text = fold(sentence.slice(0, longestRead));
  const mentions: Mention[] = [];
  const note: Note = ({ meanings, isMany }, at, end) => {
    for (const meaning of meanings) mentions.push({ ...meaning, at, end, isMany } as Mention);
  };
  const joined = joinedLanguageOf(text);
  const language = joined ?? spacedLanguageOf(text);
  let strange: string[] = [];
  if (joined) readJoined(text, joined, note);
  else strange = readSpaced(text, language as SpacedLanguage, note);
  return { mentions, isColorFirst: language.isColorFirst, text, strange };
}
