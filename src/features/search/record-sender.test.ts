import { expect, it, vi } from 'vitest';
import { TestClock } from '../../common/test-clock';
import { SearchRecordUploader } from './record-sender';
import type { SearchRecord } from './search-records';

function newSender(...ids: number[]) {
  const clock = new TestClock();
  const rows = ids.map((id) => ({ id }) as SearchRecord);
  const sent: number[] = [];
  const records = vi.fn(async () => [...rows]);
  const sender = new SearchRecordUploader(
    {
      records,
      send: ({ id }) => void sent.push(id),
      async remove(id) {
        await clock.sleep(100);
        rows.splice(
          rows.findIndex((row) => row.id === id),
          1,
        );
      },
    },
    clock,
  );
  return { sender, clock, rows, sent, records };
}

it('sends a minute after the first search, and stops when nothing is left', async () => {
  const { sender, clock, rows, sent, records } = newSender(1);
  sender.start();
  await clock.turn(10_000);
  rows.push({ id: 2 } as SearchRecord);
  sender.start();
  await clock.turn(49_000);
  expect(sent).toEqual([]);
  await clock.turn(2000);
  expect(sent).toEqual([1, 2]);
  await clock.turn(600_000);
  expect(records).toHaveBeenCalledTimes(2);

  rows.push({ id: 3 } as SearchRecord);
  sender.start();
  await clock.turn(61_000);
  expect(sent).toEqual([1, 2, 3]);
});

it('sends nothing twice when it is asked while it sends', async () => {
  const { sender, clock, sent } = newSender(1, 2);
  const both = Promise.all([sender.sendNow(), sender.sendNow()]);
  await clock.turn(1000);
  await both;
  expect(sent).toEqual([1, 2]);
});
