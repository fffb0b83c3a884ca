import { layOver } from '../base/people.ts';
import { type Photo, resize, resizeMask } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { dressed } from '../techniques/clothed.ts';
import { dots, rays } from '../techniques/comic-grounds.ts';
import { ground, type Sheet } from '../techniques/ground.ts';
import { type Ink, ink } from '../techniques/inks.ts';
import { paste } from '../techniques/panel.ts';
import { type PopInks, popPeople, popPicture } from '../techniques/pop.ts';
import { headsOf, scaled } from '../techniques/study.ts';
import { byHand, type Work } from './by-hand.ts';

interface Poster extends PopInks {
  /** For pictures without people: the inks in place of cyan, magenta and yellow. */
  three: readonly [string, string, string];
  ground: readonly [string, string, dots: string];
}

const posters: Poster[] = [
  {
    skin: ['#ffd9c4', '#ff4f86'],
    hair: ['#ffdc00', '#ff7a00'],
    clothes: ['#12b5e5', '#0a3f9c'],
    lips: '#e0002a',
    line: '#14101c',
    three: ['#00a8e8', '#ff2f7d', '#ffe000'],
    ground: ['#ff2f9b', '#ff6fb8', '#ffd400'],
  },
  {
    skin: ['#fff0b8', '#ff9a1f'],
    hair: ['#ff3f6e', '#8a0f5c'],
    clothes: ['#ffffff', '#12b07a'],
    lips: '#d4145a',
    line: '#10203c',
    three: ['#ff4f9a', '#ffb000', '#6fe8e0'],
    ground: ['#10b8c4', '#3fd4d0', '#fff04a'],
  },
  {
    skin: ['#ffe3ea', '#b05cff'],
    hair: ['#3ad0ff', '#1a4fe0'],
    clothes: ['#ffe100', '#ff5a2a'],
    lips: '#ff2f5a',
    line: '#1a0f3a',
    three: ['#7a4ff0', '#ff6a3a', '#ffe14a'],
    ground: ['#ffcf00', '#ffe04f', '#ff3f8a'],
  },
  {
    skin: ['#dff7ff', '#1f9fe0'],
    hair: ['#ff8a2a', '#c01f4a'],
    clothes: ['#ff5fa8', '#7a1fa0'],
    lips: '#ff2a3a',
    line: '#0f1440',
    three: ['#12b58a', '#8a3ff0', '#ffb0d8'],
    ground: ['#7a3ff0', '#9a6aff', '#3affc0'],
  },
];
const middleOf = (people: People, { w, h }: Sheet): [number, number] => {
  const { photo } = people;
  const [first] = headsOf(people);
  if (!first) return [w / 2, h * 0.42];
  return [(((first.left + first.right) / 2) * w) / photo.width, (((first.top + first.bottom) / 2) * h) / photo.height];
};

interface Manner {
  finer: number;
  coarse: number;
  isPet: boolean;
}

async function poster(people: People, inks: Poster, { finer, coarse, isPet }: Manner): Promise<Photo> {
  const { photo, mask } = isPet
    ? {
        photo: await popPicture(people, inks.three.map(ink) as [Ink, Ink, Ink], { finer, coarse }),
        mask: await resizeMask(people.mask, people.photo, people.photo.width * finer, people.photo.height * finer),
      }
    : await popPeople(await dressed(people), inks, { finer, coarse });
  const [a, b, spots] = inks.ground;
  const behind = await ground(photo, (sheet) => {
    const [x, y] = middleOf(people, sheet);
    const far = (u: number, v: number) => Math.hypot(u * sheet.w - x, v * sheet.h - y) / 1000;
    return `<rect width="${sheet.w}" height="${sheet.h}" fill="${a}"/>${rays(x, y, 14, b)}${dots(sheet, 20 * coarse, spots, (u, v) => Math.min(0.5, Math.max(0, far(u, v) - 0.36) * 1.1))}`;
  });
  return layOver(behind, photo, mask);
}

/** All stays in its place. */
const whole = (people: People, inks: Poster, manner: Manner): Promise<Photo> =>
  popPicture(people, inks.three.map(ink) as [Ink, Ink, Ink], manner);

const inksOf = (at: number) => posters[at % posters.length] as Poster;

/** The same four times, each in other inks. */
async function fourfold({ people, isAway, isPet, finer, coarse, round }: Work): Promise<Photo> {
  const quarter = await scaled(people, 0.5);
  const [width, height] = [people.photo.width * finer, people.photo.height * finer];
  const page = { width, height, data: new Uint8ClampedArray(width * height * 3) };
  const [w, h] = [Math.ceil(width / 2), Math.ceil(height / 2)];
  for (const at of posters.keys()) {
    const drawn = await (isAway ? poster : whole)(quarter, inksOf(at + round), { finer, isPet, coarse: coarse * 1.3 });
    paste(page, await resize(drawn, w, h), at % 2 ? width - w : 0, at > 1 ? height - h : 0);
  }
  return page;
}

export const popDots = byHand(
  ({ people, turn, round, ...manner }) => whole(people, inksOf(turn + round), manner),
  (work) => {
    const { people, isAway, turn, round, ...manner } = work;
    return turn === 1 ? fourfold(work) : (isAway ? poster : whole)(people, inksOf(turn + round), manner);
  },
  { isInked: true },
);
