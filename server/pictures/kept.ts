import { access, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import process from 'node:process';
import { deserialize, serialize } from 'node:v8';
import { deflateSync, inflateSync } from 'node:zlib';
import { keptFolder } from '../storage.ts';
import { writeWhole } from '../whole-file.ts';

/** Waits for the turn at what a name stands for; the answer ends the turn. */
type TakeTurn = (name: string) => Promise<() => void>;
let takeTurn: TakeTurn | undefined;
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
export const kept = <T>(name: string, make: () => Promise<T>): Promise<T> =>
  remembered(name, () => findOrMake(name, make));

/** Whether that is known already. */
export const isKept = async (name: string): Promise<boolean> =>
  memory.has(name) ||
  access(join(await keptFolder(), name)).then(
    () => true,
    () => false,
  );

/** Works something out once for all processes that make pictures now. None of it lasts, so its name needn't change with the way. */
export const shared = <T>(name: string, make: () => Promise<T>): Promise<T> =>
  remembered(name, () => (takeTurn ? takeOrHandOn(name, make, takeTurn) : make()));

function remembered<T>(name: string, find: () => Promise<T>): Promise<T> {
  const known = memory.get(name) as Promise<T> | undefined;
  const value = known ?? find();
  memory.delete(name);
  memory.set(name, value);
  if (!known) value.catch(() => memory.delete(name));
  if (memory.size > mostInMemory) memory.delete(memory.keys().next().value as string);
  return value;
}

async function findOrMake<T>(name: string, make: () => Promise<T>): Promise<T> {
  const path = join(await keptFolder(), name);
  const endTurn = await takeTurn?.(name);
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
    endTurn?.();
  }
}

/** Milliseconds for which others find what was handed on. */
const shortly = 60_000;

async function takeOrHandOn<T>(name: string, make: () => Promise<T>, takeTurn: TakeTurn): Promise<T> {
  // Those who work for the same parent work in the same way. What a process that was ended leaves is removed as unfinished.
  const path = join(await keptFolder(), `making-${process.ppid}-${name}`);
  const endTurn = await takeTurn(name);
  try {
    const old = await readFile(path).catch(() => undefined);
    if (old) return deserialize(old);
    const made = await make();
    const written = writeWhole(path, (unfinished) => writeFile(unfinished, serialize(made)));
    await written.catch((error) => console.error(`${path} is not handed on:`, error));
    setTimeout(() => void rm(path, { force: true }), shortly).unref();
    return made;
  } finally {
    endTurn();
  }
}
