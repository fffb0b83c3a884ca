import { expect, test } from 'vitest';
import { Places } from './places';

/** Lets promises settle. */
const settled = () => new Promise((resolve) => setTimeout(resolve));

function visitors(places: Places) {
  const inside = new Set<string>();
  const refused: string[] = [];
  const leave: Record<string, () => void> = {};
  function come(name: string): void {
    const end = new AbortController();
    leave[name] = () => {
      inside.delete(name);
      end.abort();
    };
    void places.take(end.signal).then((isIn) => (isIn ? inside.add(name) : refused.push(name)));
  }
  return { come, leave: (name: string) => leave[name]?.(), inside, refused };
}

test('a place that is left goes to the one who has waited longest', async () => {
  const { come, leave, inside } = visitors(new Places(2));
  for (const name of 'abcd') come(name);
  await settled();
  expect([...inside]).toEqual(['a', 'b']);
  leave('c');
  leave('a');
  leave('a');
  await settled();
  expect([...inside]).toEqual(['b', 'd']);
  leave('b');
  leave('d');
  for (const name of 'efg') come(name);
  await settled();
  expect([...inside]).toEqual(['e', 'f']);
});

test('the first of a line that is too long goes away with nothing and may come again', async () => {
  const { come, leave, inside, refused } = visitors(new Places(1, 2));
  for (const name of 'abcd') come(name);
  await settled();
  expect(refused).toEqual(['b']);
  come('b');
  await settled();
  expect(refused).toEqual(['b', 'c']);
  for (const name of 'ad') leave(name);
  await settled();
  expect([...inside]).toEqual(['b']);
});

test('a place given to someone who left in the same moment is not lost', async () => {
  const { come, leave, inside } = visitors(new Places(1));
  for (const name of 'abc') come(name);
  await settled();
  leave('a');
  leave('b');
  await settled();
  expect([...inside]).toEqual(['c']);
});
