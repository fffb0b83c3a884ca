import { expect, test } from 'vitest';
import { LruMap } from './lru-map';

test('forgets the entry that was not used for the longest time', () => {
  const map = new LruMap<number, string>(10);
  for (let key = 0; key < 10; key++) map.set(key, 'old');
  map.get(0);
  map.set(1, 'new');
  map.set(10, 'new');
  expect(map.size).toBe(10);
  expect([map.get(0), map.get(1), map.get(2), map.get(10)]).toEqual(['old', 'new', undefined, 'new']);

  const none = new LruMap<number, string>(0);
  none.set(1, 'x');
  expect(none.size).toBe(0);
});
