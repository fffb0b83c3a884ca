/*
 * Runs one piece of work through three copies of the module at once, to see that a value is made
 * once and then handed on through a file. The copies share the queue of turns and the data folder,
 * but neither their memory nor their way of taking turns.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { Turns } from './turns.ts';

const folder = mkdtempSync(join(tmpdir(), 'kept-'));
beforeAll(() => {
  process.env.BACKEND_DATA = folder;
});
afterAll(() => rmSync(folder, { recursive: true }));

/** The module as another process has it, with a memory of its own. */
async function asInProcess(turns: Turns<object>) {
  vi.resetModules();
  const { shared, takeTurnsBy } = await import('./kept.ts');
  const who = {};
  takeTurnsBy(async (name) => {
    await new Promise<void>((go) => turns.take(name, who, go));
    return () => turns.leave(who, name);
  });
  return shared;
}

it('hands what one process works out to those that want it as well, and leaves a failure to the next', async () => {
  const turns = new Turns<object>();
  // Each import follows a reset, so each copy starts with an empty map and can't answer from
  // another's memory.
  const processes = [await asInProcess(turns), await asInProcess(turns), await asInProcess(turns)];
  let attempts = 0;
  const work = async () => {
    if (++attempts === 1) throw new Error('Out of memory');
    return { mask: Float32Array.of(0, 0.3, 1), signLit: undefined };
  };
  const made = await Promise.allSettled(processes.map((shared) => shared('cut', work)));
  const value = { mask: Float32Array.of(0, 0.3, 1), signLit: undefined };
  expect(made.filter(({ status }) => status === 'rejected')).toHaveLength(1);
  expect(made.filter(({ status }) => status === 'fulfilled')).toEqual([
    { status: 'fulfilled', value },
    { status: 'fulfilled', value },
  ]);
  // The first turn fails and leaves no file, the second makes the value and writes it, the third
  // reads it: two attempts for three callers.
  expect(attempts).toBe(2);
});
