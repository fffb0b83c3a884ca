import { expect, test } from 'vitest';
import { parseHexColor } from './hex-color';

test.each(['#abc', '#abcd', '#aabbcc', '#AABBCCDD'])('"%s" is a color', (text) => {
  expect(parseHexColor(text)).toBe(text);
  expect(CSS.supports('color', text)).toBe(true);
});

test.each([undefined, '', '#ab', '#abcde', '#abcdeff', '#aabbccdde', '#123xyz', 'red'])('"%s" is none', (text) => {
  expect(parseHexColor(text)).toBeUndefined();
});
