import type { Photo } from '../base/photo.ts';
import { type Ink, ink } from '../techniques/inks.ts';
import { cellsFor, pixelPeople, pixelWorld, stamp } from '../techniques/pixels.ts';
import { headsOf } from '../techniques/study.ts';
import { byHand, type Work } from './by-hand.ts';
import { placeToDraw } from './place-to-draw.ts';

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

/** A piece of ground that hangs in the air, with grass, snow or sand on it. */
function platform(
  small: Photo,
  left: number,
  top: number,
  tiles: number,
  [light, cover, earth, dark]: readonly [Ink, Ink, Ink, Ink],
): void {
  const inks = { a: light, b: cover, c: earth, d: dark, e: line };
  const tile = ['eeeeeeee', 'aaaaaaaa', 'abbabbab', 'bbcbbcbb', 'cccccdcc', 'cdcccccc', 'ccccdccd', 'eeeeeeee'];
  for (let at = 0; at < tiles; at++) stamp(small, tile, left + at * 8, top, inks);
  for (const x of [left - 1, left + tiles * 8]) stamp(small, ['.', 'e', 'e', 'e', 'e', 'e', 'e', '.'], x, top, inks);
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

async function plain({ people, coarse, finer }: Work): Promise<Photo> {
  const cells = cellsFor(people, coarse);
  return pixelPeople(people, await pixelWorld(people.photo, cells.world), cells, { finer });
}

/** Two platforms, the higher one with coins, on the side where nobody stands. */
function furnish(world: Photo, { ground }: Level, isRight: boolean): void {
  const { width: w, height: h } = world;
  platform(world, isRight ? w - 30 : -2, Math.round(h * 0.4), 4, ground);
  platform(world, isRight ? -2 : w - 22, Math.round(h * 0.56), 3, ground);
  for (let coin = 0; coin < 3; coin++)
    stamp(world, signs.coin, (isRight ? w - 27 : 3) + coin * 9, Math.round(h * 0.4) - 10, golds);
}

async function made({ people, isAway, finer, coarse, turn, round }: Work): Promise<Photo> {
  const { photo } = people;
  const level = levels[turn] as Level;
  const cells = cellsFor(people, coarse);
  const view = level.views[round % level.views.length] as string;
  const world = await pixelWorld(isAway ? await placeToDraw(view, photo, round % 2 === 1) : photo, cells.world);
  if (isAway) {
    const [first] = headsOf(people);
    furnish(world, level, first !== undefined && first.left + first.right < photo.width);
  }
  for (let life = 0; life < 4; life++) stamp(world, signs.heart, 4 + life * 9, 4, life < 3 ? reds : spent);
  for (let found = 0; found < 1 + ((turn + round) % 3); found++)
    stamp(world, found % 2 ? signs.gem : signs.star, world.width - 12 - found * 10, 4, found % 2 ? blues : golds);
  return pixelPeople(people, world, cells, { finer, isAway });
}

export const pixelQuest = byHand(plain, made, { isInked: true });
