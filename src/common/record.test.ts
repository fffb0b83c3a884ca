import { expect, test } from 'vitest';
import { int, listOf, oneOf, optional, record, required, text } from './record';

const item = record({ id: required('item_id', int), kind: optional('kind', oneOf('clip', 'still'), 'still') });
const list = record({ name: optional('name', text), items: required('items', listOf(item)) });

test('reads a record by its own keys and writes it back', () => {
  const value = list.read({ items: [{ item_id: 2.9, kind: 'clip', unknown: true }, { item_id: 3 }], name: null });
  expect(value).toEqual({
    name: undefined,
    items: [
      { id: 2, kind: 'clip' },
      { id: 3, kind: 'still' },
    ],
  });
  expect(list.write(value)).toEqual({
    name: null,
    items: [
      { item_id: 2, kind: 'clip' },
      { item_id: 3, kind: 'still' },
    ],
  });
});

test.each([
  [[], 'an object expected, found a list'],
  [{}, 'items: a list is missing'],
  [{ items: [{ item_id: 1 }, { item_id: 'x' }] }, 'items[1].item_id: a number expected, found string'],
  [{ items: [{ item_id: 1, kind: 'x' }] }, 'items[0].kind: `x` is not one of the supported values: clip, still'],
])('names the field that is wrong in %j', (value, message) => {
  expect(() => list.read(value)).toThrow(message);
});
