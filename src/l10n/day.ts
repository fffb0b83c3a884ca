import type { L } from './en';

/** "Jan 05, 2026" in English; other languages write the day without a zero. */
export function shortDay(time: number, { localeName }: L): string {
  const day = localeName === 'en' ? '2-digit' : 'numeric';
  return new Intl.DateTimeFormat(localeName.replace('_', '-'), { year: 'numeric', month: 'short', day }).format(time);
}
