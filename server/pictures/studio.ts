import { type ChildProcess, fork } from 'node:child_process';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import process from 'node:process';
import { Making } from './making.ts';
import type { FromMaker, PictureOrder, ToMaker } from './order.ts';
import { Refused } from './refusal.ts';
import { Turns } from './turns.ts';

/** Pictures that are made side by side; each keeps some processors busy with its nets. */
export const places = Math.max(1, Math.min(4, Math.floor(availableParallelism() / 2)));
/** Milliseconds after which a process counts as stuck. */
const longest = 180_000;

const makers = new Set<Maker>();
const waiting: Making[] = [];
const turns = new Turns<Maker>();

/** A process that makes one picture after the other. It ends after a long rest, and when this one ends. */
class Maker {
  making: Making | undefined;
  #watch: NodeJS.Timeout | undefined;
  readonly #process: ChildProcess = fork(join(import.meta.dirname, 'maker.ts'), {
    cwd: import.meta.dirname,
    // Colours of single pixels come and go by the million: with more room for them, less time goes into clearing away.
    execArgv: ['--max-semi-space-size=32', '--import', 'tsx'],
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
    // Planes of a photo come and go by the hundred: on Linux, large pages spare a tenth of the time.
    env: { GLIBC_TUNABLES: 'glibc.malloc.hugetlb=1', ...process.env },
  });

  constructor() {
    this.#process.on('message', (message: FromMaker) => this.#hear(message));
    this.#process.on('error', (error) => console.error('A process of the studio:', error));
    this.#process.on('exit', () => this.#leave());
    this.#rest();
  }

  getReady(place: number): void {
    this.#tell({ getReady: place });
  }

  make(making: Making): void {
    this.making = making;
    making.begin();
    this.#watch = setTimeout(() => this.#process.kill('SIGKILL'), longest);
    this.#process.ref();
    this.#process.channel?.ref();
    this.#tell({ order: making.order });
  }

  help(order: PictureOrder, place: number): void {
    this.#tell({ help: order, place });
  }

  /** Gives back what it was at. Nobody has to wait for a process at rest. */
  #rest(): Making | undefined {
    const { making } = this;
    this.making = undefined;
    clearTimeout(this.#watch);
    this.#process.unref();
    this.#process.channel?.unref();
    return making;
  }

  #tell(message: ToMaker): void {
    // One that has just ended can't be told; its exit is heard of.
    this.#process.send(message, () => undefined);
  }

  #hear(message: FromMaker): void {
    if ('wants' in message) turns.take(message.wants, this, () => this.#tell({ turn: message.wants }));
    else if ('has' in message) turns.leave(this, message.has);
    else {
      const { refusal, fault } = message;
      this.#rest()?.end(refusal ? new Refused(refusal) : fault ? new Error(fault) : undefined);
      giveOut();
    }
  }

  #leave(): void {
    const making = this.#rest();
    makers.delete(this);
    turns.leave(this);
    // It may have ended for reasons of its own, but hardly twice over the same picture.
    if (making && making.attempts < 2) waiting.unshift(making);
    else making?.end(new Error('The process that made the picture has ended.'));
    giveOut();
  }
}

/** Starts what is missing of the processes, so that nobody waits for them with the first photo. */
export function getReady(): void {
  while (makers.size < places) {
    const maker = new Maker();
    maker.getReady(makers.size);
    makers.add(maker);
  }
}

function giveOut(): void {
  const begun: PictureOrder[] = [];
  while (waiting.length) {
    let free = [...makers].find(({ making }) => !making);
    if (!free && makers.size < places) {
      free = new Maker();
      makers.add(free);
    }
    if (!free) return;
    const making = waiting.shift() as Making;
    free.make(making);
    begun.push(making.order);
  }
  const [order] = begun;
  if (!order) return;
  const idle = [...makers].filter(({ making }) => !making);
  for (const [turn, maker] of idle.entries()) maker.help(order, begun.length + turn);
}

/** Has pictures made, as many at a time as there are places. The first of each draw come before the others' second. */
export function makePictures(orders: readonly PictureOrder[]): Making[] {
  const makings = orders.map((order) => new Making(order));
  for (const making of makings) {
    const later = waiting.findIndex(({ order }) => order.place > making.order.place);
    waiting.splice(later < 0 ? waiting.length : later, 0, making);
  }
  giveOut();
  return makings;
}

/** Leaves out what hasn't been begun yet. */
export function giveUp(makings: readonly Making[]): void {
  for (const making of makings) {
    const place = waiting.indexOf(making);
    if (place >= 0) waiting.splice(place, 1);
  }
}

/** How many pictures come before this one. */
export const inLineBefore = (making: Making): number => Math.max(0, waiting.indexOf(making));
