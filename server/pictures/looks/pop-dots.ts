import { layOver } from '../base/people.ts';
import { type Photo, resize, resizeMask } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { dots, rays } from '../techniques/comic-grounds.ts';
import { ground, type Sheet } from '../techniques/ground.ts';
import { paste } from '../techniques/panel.ts';
import { edged, type PopInks, pop } from '../techniques/pop.ts';
import { faceWidth, headsOf, scaled } from '../techniques/study.ts';
import { byHand, type Work } from './by-hand.ts';

interface Poster extends PopInks {
  ground: readonly [string, string, dots: string];
}

const posters: Poster[] = [
  { line: '#14103c', shade: '#1560d8', light: '#a8ecff', ground: ['#ff2f9b', '#ff6fb8', '#ffd400'] },
  { line: '#3a0a3c', shade: '#f0306e', light: '#ffd9a0', ground: ['#10b8c4', '#3fd4d0', '#fff04a'] },
  { line: '#1c1050', shade: '#8a3fe8', light: '#ffc4ec', ground: ['#ffcf00', '#ffe04f', '#ff3f8a'] },
  { line: '#0c2440', shade: '#0f9a8c', light: '#fff0a0', ground: ['#7a3ff0', '#9a6aff', '#3affc0'] },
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
  isToned?: boolean;
}

/** People before rays that start at a head. */
async function poster(people: People, inks: Poster, manner: Manner): Promise<Photo> {
  const photo = await pop(people, inks, manner);
  const mask = edged(photo, await resizeMask(people.mask, people.photo, photo.width, photo.height));
  const [a, b, spots] = inks.ground;
  const behind = await ground(photo, (sheet) => {
    const [x, y] = middleOf(people, sheet);
    const far = (u: number, v: number) => Math.hypot(u * sheet.w - x, v * sheet.h - y) / 1000;
    return `<rect width="${sheet.w}" height="${sheet.h}" fill="${a}"/>${rays(x, y, 14, b)}${dots(sheet, 20 * manner.coarse, spots, (u, v) => Math.min(0.5, Math.max(0, far(u, v) - 0.36) * 1.1))}`;
  });
  return layOver(behind, photo, mask);
}

const inksOf = (at: number) => posters[at % posters.length] as Poster;

/** How wide a face has to be, as a share of the picture, to be known in a quarter of it. */
const smallest = 0.13;

/** The same four times, each in other inks. */
async function fourfold({ people, isAway, finer, coarse, round }: Work): Promise<Photo> {
  const quarter = await scaled(people, 0.5);
  const [width, height] = [people.photo.width * finer, people.photo.height * finer];
  const page = { width, height, data: new Uint8ClampedArray(width * height * 3) };
  const [w, h] = [Math.ceil(width / 2), Math.ceil(height / 2)];
  for (const at of posters.keys()) {
    const drawn = await (isAway ? poster : pop)(quarter, inksOf(at + round), {
      finer,
      coarse: coarse * 1.3,
      isToned: true,
    });
    paste(page, await resize(drawn, w, h), at % 2 ? width - w : 0, at > 1 ? height - h : 0);
  }
  return page;
}

export const popDots = byHand(
  ({ people, isGrey: isToned, turn, round, finer, coarse }) =>
    pop(people, inksOf(turn + round), { finer, coarse, isToned }),
  (work) => {
    const { people, isAway, isGrey: isToned, turn, round, finer, coarse } = work;
    if (turn === 1 && faceWidth(people) > smallest * people.photo.width) return fourfold(work);
    return (isAway ? poster : pop)(people, inksOf(turn + round), { finer, coarse, isToned });
  },
  { isInked: true },
);
