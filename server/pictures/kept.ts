import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { deserialize, serialize } from 'node:v8';
import { deflateSync, inflateSync } from 'node:zlib';
import { keptFolder } from '../storage.ts';
import { writeWhole } from '../whole-file.ts';

/** Waits for the turn at what a name stands for; the answer ends the turn. */
type TakeTurn = (name: string) => Promise<() => void>;
let takeTurn: TakeTurn = async () => () => undefined;
/** Several processes work on pictures of one photo; this keeps them from finding out the same thing at once. */
export function takeTurnsBy(way: TakeTurn): void {
  takeTurn = way;
}

const memory = new Map<string, Promise<unknown>>();
const mostInMemory = 24;

/**
 * Works something out once, for all pictures and all processes, and keeps it between two starts. Whoever changes how it is
 * worked out gives it another name.
 */
export function kept<T>(name: string, make: () => Promise<T>): Promise<T> {
  const known = memory.get(name) as Promise<T> | undefined;
  const value = known ?? findOrMake(name, make);
  memory.delete(name);
  memory.set(name, value);
  if (!known) value.catch(() => memory.delete(name));
  if (memory.size > mostInMemory) memory.delete(memory.keys().next().value as string);
  return value;
}

async function findOrMake<T>(name: string, make: () => Promise<T>): Promise<T> {
  const path = join(await keptFolder(), name);
  const endTurn = await takeTurn(name);
  try {
    const old = await readFile(path).catch(() => undefined);
    if (old) {
      try {
        return deserialize(inflateSync(old));
      } catch (error) {
        console.error(`${path} is damaged and made anew:`, error);
      }
    }
    const made = await make();
    const content = deflateSync(serialize(made), { level: 1 });
    const written = writeWhole(path, (unfinished) => writeFile(unfinished, content));
    await written.catch((error) => console.error(`${path} is not kept:`, error));
    return made;
  } finally {
    endTurn();
  }
}
