import { expect, test } from 'vitest';
import { formatCompactCount } from './numbers';

test.each([
  [999, 'en', '999'],
  [1000, 'en', '1.00K'],
  [12_345, 'de', '12,3K'],
  [999_999, 'en', '999K'],
  [1_000_000, 'en', '1.00M'],
  [1_500_000_000, 'en', '1.50B'],
])('%i in "%s" is short for %s', (count, locale, text) => {
  expect(formatCompactCount(count, locale)).toBe(text);
});
