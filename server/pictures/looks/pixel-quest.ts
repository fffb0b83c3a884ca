import type { Photo } from '../base/photo.ts';
import { photographed } from '../places/views.ts';
import { type Ink, ink } from '../techniques/inks.ts';
import { cellFor, doubled, pixelPeople, pixelWorld, stamp } from '../techniques/pixels.ts';
import { headsOf, unitOf } from '../techniques/study.ts';
import { byHand, type Work } from './by-hand.ts';

const signs = {
  heart: ['.11.11.', '1221221', '1232221', '1222221', '.12221.', '..121..', '...1...'],
  star: ['...1...', '..121..', '1112111', '1322221', '.12221.', '.12121.', '.11.11.'],
  coin: ['..111..', '.12221.', '1232221', '1232421', '1232421', '1222421', '.12221.', '..111..'],
  gem: ['.11111.', '1233221', '1322241', '.12241.', '..121..', '...1...'],
};
const line = ink('#1a1c2c');
type Signs = Record<string, Ink>;
const reds: Signs = { 1: line, 2: ink('#e43b44'), 3: ink('#ffd0c0') };
const spent: Signs = { 1: line, 2: ink('#566c86'), 3: ink('#94b0c2') };
const golds: Signs = { 1: line, 2: ink('#ffcd46'), 3: ink('#fff6c0'), 4: ink('#d9862a') };
const blues: Signs = { 1: line, 2: ink('#41a6f6'), 3: ink('#d8f6ff'), 4: ink('#2a5ac0') };

/** Puts signs onto a world of any fineness, in places that count from its upper left corner in pixels of the signs. */
class Board {
  readonly #doublings: number;
  readonly width: number;
  readonly height: number;

  constructor(
    private readonly world: Photo,
    cell: number,
    unit: number,
  ) {
    this.#doublings = Math.max(0, Math.round(Math.log2((7 * unit) / cell)));
    this.width = Math.floor(world.width / 2 ** this.#doublings);
    this.height = Math.floor(world.height / 2 ** this.#doublings);
  }

  put(sign: readonly string[], left: number, top: number, inks: Signs): void {
    let rows = sign;
    for (let time = 0; time < this.#doublings; time++) rows = doubled(rows);
    stamp(this.world, rows, left * 2 ** this.#doublings, top * 2 ** this.#doublings, inks);
  }

  /** A piece of ground that hangs in the air, with grass, snow or sand on it. */
  platform(left: number, top: number, tiles: number, [light, cover, earth, dark]: readonly [Ink, Ink, Ink, Ink]) {
    const tile = ['eeeeeeee', 'aaaaaaaa', 'abbabbab', 'bbcbbcbb', 'cccccdcc', 'cdcccccc', 'ccccdccd', 'eeeeeeee'];
    const whole = tile.map((row, at) => (at % 7 ? `e${row.repeat(tiles)}e` : `.${row.repeat(tiles)}.`));
    this.put(whole, left - 1, top, { a: light, b: cover, c: earth, d: dark, e: line });
  }
}

interface Level {
  views: readonly string[];
  ground: readonly [Ink, Ink, Ink, Ink];
}
const inks = (...hexes: string[]) => hexes.map(ink) as [Ink, Ink, Ink, Ink];

const levels: Level[] = [
  {
    views: ['meadow-day-3', 'mountains-day-3', 'flowers-day-2'],
    ground: inks('#c8f06a', '#4fa83a', '#a8683a', '#7a4530'),
  },
  {
    views: ['arctic-day-1', 'mountains-day-winter-1', 'forest-day-winter-1'],
    ground: inks('#ffffff', '#b8e0f4', '#5a7fb0', '#3b5580'),
  },
  {
    views: ['beach-day-1', 'desert-day-2', 'beach-day-2'],
    ground: inks('#ffe6a8', '#e8b060', '#b56a3a', '#8a4836'),
  },
  {
    views: ['flowers-dusk-2', 'petals-dusk-1', 'mountains-dusk-1'],
    ground: inks('#f0f4c0', '#7ac0a0', '#8a6a8a', '#5a4470'),
  },
];

async function plain({ people, isGrey, coarse, finer }: Work): Promise<Photo> {
  const cell = cellFor(people, coarse);
  return pixelPeople(people, await pixelWorld(people.photo, cell), cell, { finer, isPrint: isGrey });
}

/** Two platforms, the higher one with coins, on the side where nobody stands. */
function furnish(board: Board, { ground }: Level, isRight: boolean): void {
  const { width: w, height: h } = board;
  board.platform(isRight ? w - 30 : -2, Math.round(h * 0.4), 4, ground);
  board.platform(isRight ? -2 : w - 22, Math.round(h * 0.56), 3, ground);
  for (let coin = 0; coin < 3; coin++)
    board.put(signs.coin, (isRight ? w - 27 : 3) + coin * 9, Math.round(h * 0.4) - 10, golds);
}

async function made({ people, isAway, isGrey, finer, coarse, turn, round }: Work): Promise<Photo> {
  const { photo } = people;
  const level = levels[turn] as Level;
  const cell = cellFor(people, coarse);
  const view = level.views[round % level.views.length] as string;
  const world = await pixelWorld(isAway ? await photographed({ view: view }, photo, round % 2 === 1) : photo, cell);
  const board = new Board(world, cell, unitOf(photo));
  if (isAway) {
    const [first] = headsOf(people);
    furnish(board, level, first !== undefined && first.left + first.right < photo.width);
  }
  for (let life = 0; life < 4; life++) board.put(signs.heart, 4 + life * 9, 4, life < 3 ? reds : spent);
  for (let found = 0; found < 1 + ((turn + round) % 3); found++)
    board.put(found % 2 ? signs.gem : signs.star, board.width - 12 - found * 10, 4, found % 2 ? blues : golds);
  return pixelPeople(people, world, cell, { finer, isAway, isPrint: isGrey });
}

export const pixelQuest = byHand(plain, made, { isInked: true });
