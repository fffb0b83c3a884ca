import { expect, test } from 'vitest';
import { type LoadState, loaded, loading } from '../../common/load-state';
import { signal } from '../../common/signals';
import { TestClock } from '../../common/test-clock';
import { builtInInterests, findInterests, type Interest } from './interests';

const ours = builtInInterests.slice(0, 2);

test.each([
  { what: 'a list that is there', comesAfter: 0, introList: ours, asked: 0, found: ours },
  { what: 'a list that comes late', comesAfter: 2000, introList: ours, asked: 2000, found: ours },
  { what: 'a configuration without a list', comesAfter: 0, introList: undefined, asked: 0, found: builtInInterests },
  { what: 'none in time', comesAfter: 9000, introList: ours, asked: 3000, found: builtInInterests },
])('with $what the page shows interests after $asked ms', async ({ comesAfter, introList, asked, found }) => {
  const clock = new TestClock();
  const content = signal<LoadState<{ introList: readonly Interest[] | undefined }>>(loading);
  clock.after(comesAfter, () => {
    content.value = loaded({ introList });
  });
  let shown: readonly Interest[] | undefined;
  void findInterests(content as Parameters<typeof findInterests>[0], clock).then((list) => {
    shown = list;
  });
  if (asked > 0) {
    await clock.turn(asked - 1);
    expect(shown).toBeUndefined();
  }
  await clock.turn(1);
  expect(shown).toEqual(found);
});
