/*
 * Checks how a style sheet's text is rewritten, from single declarations up to media queries.
 */
import { expect, test } from 'vitest';
import { countFromScreen } from './screen-units';

// A row whose second entry is undefined falls back to `expected = css`, so that text must come out
// unchanged.
test.each([
  ['width: 100vw', 'width: calc(100 * var(--screen-vw, 1vw))'],
  [
    'height: min(300px, 100dvh - 2.5vh)',
    'height: min(300px, calc(100 * var(--screen-vh, 1vh)) - calc(2.5 * var(--screen-vh, 1vh)))',
  ],
  ['@media (min-width: 540px) and (height < 600px) {', '@container screen (min-width: 540px) and (height < 600px) {'],
  ['@media (prefers-reduced-motion: reduce) { a { width: 1px } }', undefined],
  ['@media (min-width: 600px) and (pointer: fine) {', undefined],
  ['background: url("a-10vw.svg"); width: var(--a10vw)', undefined],
])('%s', (css, expected = css) => {
  expect(countFromScreen(css)).toBe(expected);
});
