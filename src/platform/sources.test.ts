import { expect, test } from 'vitest';
import { addressOf } from './sources';

test.each([
  ['https://a.example/b.png', 'https://a.example/b.png'],
  ['assets/images/a.png', '/assets/images/a.png'],
  ['asset://assets/images/a.png', '/assets/images/a.png'],
  ['/data/images/a.png', undefined],
  ['asset://__control/requests', undefined],
  ['asset://assets/../__control/requests', undefined],
  ['assets/%2e%2e/__control/requests', undefined],
  ['assets/..\\__control/requests', undefined],
  ['asset:////a.example/assets/b.html', undefined],
])('%s lies at %s', (source, address) => {
  expect(addressOf(source)).toBe(address);
});
