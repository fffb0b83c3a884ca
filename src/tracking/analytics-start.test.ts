import { expect, test } from 'vitest';
import { analyticsLanguage, timeZoneHours } from './analytics-start';

test.each([
  ['de', 'AT', 'de'],
  ['zh', 'CN', 'zh-Hans'],
  ['zh', 'TW', 'zh-Hant'],
  ['zh', undefined, 'zh-Hant'],
])('the language %s in %s is told as %s', (language, country, expected) => {
  expect(analyticsLanguage(language, { language, ...(country && { country }) })).toBe(expected);
});

test.each([
  [-330, 6],
  [-345, 6],
  [210, -4],
  [570, -10],
  [-60, 1],
])('%i minutes behind UTC are %i hours', (minutes, hours) => {
  expect(timeZoneHours(minutes)).toBe(hours);
});
