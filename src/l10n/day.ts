import { type L, languageTag } from './texts';

/** "Jan 05, 2026" in English; other languages write the day without a zero. */
export function shortDay(time: number, texts: L): string {
  const day = texts.localeName === 'en' ? '2-digit' : 'numeric';
  return new Intl.DateTimeFormat(languageTag(texts), { year: 'numeric', month: 'short', day }).format(time);
}
