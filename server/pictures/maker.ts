// Makes one picture after the other, as its parent process orders them.
import { availableParallelism } from 'node:os';
import process from 'node:process';
import sharp from 'sharp';
import { getReady } from './ahead.ts';
import { takeTurnsBy } from './kept.ts';
import { helpWith, make } from './make.ts';
import type { FromMaker, PictureOrder, ToMaker } from './order.ts';
import { Refusal } from './refusal.ts';

// On Linux, one thread is usual; large photos take several times as long then.
sharp.concurrency(Math.ceil(availableParallelism() / 2));

/** Milliseconds without an order after which its memory is better used elsewhere. */
const longestRest = 600_000;
let rest = setTimeout(() => process.exit(), longestRest);

const tell = (message: FromMaker) => process.send?.(message);

/** What is waited for, with how to go on. */
const turns = new Map<string, () => void>();
takeTurnsBy(async (name) => {
  await new Promise<void>((resolve) => {
    turns.set(name, resolve);
    tell({ wants: name });
  });
  return () => tell({ has: name });
});

async function follow(order: PictureOrder): Promise<void> {
  clearTimeout(rest);
  try {
    await make(order);
    tell({});
  } catch (error) {
    const { language } = order.wishes;
    tell(
      error instanceof Refusal ? { refusal: error.in(language) } : { fault: String((error as Error).stack ?? error) },
    );
  }
  rest = setTimeout(() => process.exit(), longestRest);
}

process.on('message', (message: ToMaker) => {
  if ('turn' in message) turns.get(message.turn)?.();
  else if ('getReady' in message)
    getReady(message.getReady).catch((error) => console.error('The studio is not ready yet:', error));
  // What goes wrong is told by the one that makes the picture.
  else if ('help' in message) helpWith(message.help, message.place).catch(() => undefined);
  else void follow(message.order);
});
process.on('disconnect', () => process.exit());
