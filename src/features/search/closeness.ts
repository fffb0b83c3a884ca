import { WRatio } from 'fuzzball';

/** From here on two texts count as the same with a mistake, or as a part of one another. */
const closeEnough = 70;
/** Nobody looks for more than this; the rest would only take time. */
const longestText = 100;

/**
 * A text as it is compared: in small letters, without accents. Only the marks of European letters go, since Thai writes
 * vowels as marks.
 */
export const comparable = (text: string): string =>
  text
    .slice(0, longestText)
    .toLowerCase()
    .normalize('NFKD')
    .replaceAll(/[\u0300-\u036f]/g, '')
    .trim();

/** How well a word fits what was typed, up to 100.5; 0 when it doesn't. Both are comparable texts. */
export function closeness(typed: string, word: string): number {
  const score = WRatio(typed, word, { full_process: false });
  if (score < closeEnough) return 0;
  // Of equal ones the word that begins with the text is meant.
  return word.startsWith(typed) ? score + 0.5 : score;
}
