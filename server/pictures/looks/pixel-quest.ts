import { finish } from '../../art/kit/finish.ts';
import type { Picture, Size } from '../../art/kit/picture.ts';
import { arctic, desert, lake, meadow } from '../../art/scenes/places.ts';
import { layOver } from '../base/people.ts';
import { fromArt, type Photo } from '../base/photo.ts';
import { type Ink, ink } from '../techniques/inks.ts';
import { isFull } from '../techniques/panel.ts';
import { cellFor, enlarged, fewColours, pixelPeople, pixelSheet, smallSheet, stamp } from '../techniques/pixels.ts';
import { headsOf } from '../techniques/study.ts';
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
  place: (size: Size, round: number) => Picture;
  ground: readonly [Ink, Ink, Ink, Ink];
  /** The light of a picture that shows no other place. */
  hour: Ink;
}
const inks = (...hexes: string[]) => hexes.map(ink) as [Ink, Ink, Ink, Ink];

const levels: Level[] = [
  {
    place: (size, round) =>
      meadow(size, { seed: 3 + round, horizon: 0.62, sun: { across: 0.22, up: 0.26, size: 0.07 } }),
    hour: [1, 1, 1],
    ground: inks('#c8f06a', '#4fa83a', '#a8683a', '#7a4530'),
  },
  {
    place: (size, round) => arctic(size, { seed: 5 + round, horizon: 0.66, time: 2 + round }),
    hour: [0.5, 0.66, 1.12],
    ground: inks('#ffffff', '#b8e0f4', '#5a7fb0', '#3b5580'),
  },
  {
    place: (size, round) => desert(size, { seed: 2 + round, horizon: 0.5, sun: { across: -0.24, up: 0.2 } }),
    hour: [1.14, 0.84, 0.62],
    ground: inks('#ffe6a8', '#e8b060', '#b56a3a', '#8a4836'),
  },
  {
    place: (size, round) => lake(size, { seed: 4 + round, horizon: 0.56, sun: { across: 0.26, up: 0.36 } }),
    hour: [0.94, 0.92, 1.1],
    ground: inks('#f0f4c0', '#7ac0a0', '#8a6a8a', '#5a4470'),
  },
];

/** A picture that shows no other place gets another hour, less of it where a face is near. */
function shine({ data }: Photo, hour: Ink, share: number): void {
  for (let at = 0; at < data.length; at++)
    data[at] = (data[at] as number) * (1 + share * ((hour[at % 3] as number) - 1));
}

const sizeOf = ({ people: { photo }, finer }: Work) => [photo.width * finer, photo.height * finer] as const;

async function plain(work: Work): Promise<Photo> {
  const cell = cellFor(work.people, work.coarse);
  const small = fewColours(await pixelSheet(work.people, cell), 24, work.people, cell);
  return enlarged(small, ...sizeOf(work), cell * work.finer);
}

/** A place of the game with two platforms, the higher one with coins on the side where nobody stands. */
async function levelFor({ place, ground }: Level, { width: w, height: h }: Size, round: number, isRight: boolean) {
  // Twice as fine, then shrunk: else single pixels would jump out.
  const far = finish(place({ width: w * 2, height: h * 2 }, round), {
    ...{ bloom: 0.3, grain: 0, vignette: 0, exposure: 1.15, saturation: 1.25 },
  });
  const small = await smallSheet(await fromArt(far), 2);
  platform(small, isRight ? w - 30 : -2, Math.round(h * 0.4), 4, ground);
  platform(small, isRight ? -2 : w - 22, Math.round(h * 0.56), 3, ground);
  for (let coin = 0; coin < 3; coin++)
    stamp(small, signs.coin, (isRight ? w - 27 : 3) + coin * 9, Math.round(h * 0.4) - 10, golds);
  return small;
}

async function made(work: Work): Promise<Photo> {
  const { people, isAway, finer, coarse, turn, round } = work;
  const level = levels[turn] as Level;
  const cell = cellFor(people, isAway ? coarse : 1.4 * coarse);
  let small: Photo;
  if (isAway) {
    const [first] = headsOf(people);
    const isRight = first !== undefined && first.left + first.right < people.photo.width;
    const { photo, mask } = await pixelPeople(people, cell);
    small = layOver(await levelFor(level, photo, round, isRight), photo, mask);
  } else small = await pixelSheet(people, cell);
  if (!isAway || isFull(people.mask)) shine(small, level.hour, 0.35);
  small = fewColours(small, 24, people, cell);
  for (let life = 0; life < 4; life++) stamp(small, signs.heart, 4 + life * 9, 4, life < 3 ? reds : spent);
  for (let found = 0; found < 1 + ((turn + round) % 3); found++)
    stamp(small, found % 2 ? signs.gem : signs.star, small.width - 12 - found * 10, 4, found % 2 ? blues : golds);
  return enlarged(small, ...sizeOf(work), cell * finer);
}

export const pixelQuest = byHand(plain, made, { isInked: true });
