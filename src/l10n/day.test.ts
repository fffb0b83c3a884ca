import { expect, test } from 'vitest';
import { shortDay } from './day';
import { de } from './de';
import { en } from './en';
import { ja } from './ja';

test.each([
  [en, 'Jan 05, 2026'],
  [de, '5. Jan. 2026'],
  [ja, '2026年1月5日'],
])('a day is written as in the language ($localeName)', (texts, written) => {
  expect(shortDay(new Date(2026, 0, 5).getTime(), texts)).toBe(written);
});
