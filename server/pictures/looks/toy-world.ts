import { Picture, type Size } from '../../art/kit/picture.ts';
import { fromArt, type Photo, toArt } from '../base/photo.ts';
import { cutSides, type People } from '../places/frame.ts';
import { photographed, viewed } from '../places/views.ts';
import { comic } from '../techniques/comic.ts';
import type { Ink } from '../techniques/inks.ts';
import { inPanel } from '../techniques/panel.ts';
import { amongToys } from '../techniques/toy.ts';
import { byHand, type Work } from './by-hand.ts';

/**
 * How high the toys before people are, and how much of them lies below the picture, in widths of their strip: behind a whole hill
 * people would stand to their waists in it. And how bright white is in the view that tells what it covers.
 */
const strip = { tall: 0.18, low: 0.055, white: 0.6 };

/** How far down faces reach, with their necks and some of their shoulders: heads alone would lie among the houses. */
const lowestNeck = ({ faces }: People) => Math.max(0, ...faces.map(({ top, bottom }) => bottom + (bottom - top) * 0.8));

/** Toys before people, who look into this world like giants. Who is seen down to the feet stands in it. */
async function toysBefore(view: string, people: People, size: Size, isMirrored: boolean): Promise<Picture | undefined> {
  if (!cutSides(people.mask, people.photo).bottom) return;
  const side = Math.max(size.width, size.height);
  const neck = (lowestNeck(people) * size.height) / people.photo.height;
  const drop = Math.max(strip.low * side, neck - (size.height - strip.tall * side));
  if (drop > strip.tall * side * 0.7) return;
  const square = { width: side, height: side };
  const [toys, cover] = (await Promise.all(
    ['front', 'cover'].map((part) => viewed({ view: `${view}-${part}` }, square, isMirrored)),
  )) as [Picture, Picture];
  return lowered(toys, cover, size, Math.round(drop));
}

/** The lower middle of a square strip of toys, so much lower. */
function lowered(toys: Picture, cover: Picture, { width, height }: Size, drop: number): Picture {
  const out = new Picture(width, height);
  const [left, top] = [(toys.width - width) >> 1, toys.height - height - drop];
  for (let y = Math.max(0, -top); y < height; y++)
    for (let x = 0; x < width; x++) {
      const [from, to] = [((y + top) * toys.width + x + left) * 4, (y * width + x) * 4];
      for (let part = 0; part < 3; part++) out.data[to + part] = toys.data[from + part] as number;
      out.data[to + 3] = Math.min(1, (cover.data[from] as number) / strip.white);
    }
  return out;
}

/** Who stays in a place of their own is on a card before the toys. */
const card: { share: number; edge: [Ink, number][] } = { share: 0.84, edge: [[[255, 250, 240], 14]] };

/** A village in summer, one in a winter's night, blossoms and balloons, and a bay, with people drawn as on a toy's box. */
async function made({ people, isAway, finer, turn, round }: Work): Promise<Photo> {
  const [view, isMirrored] = [`toys-${turn + 1}`, round % 2 === 1];
  const size = { width: people.photo.width * finer, height: people.photo.height * finer };
  const ground = await photographed({ view }, size, isMirrored, isAway ? people : undefined);
  if (!isAway)
    return inPanel(ground, await comic(people, { finer, isSoft: true, isBold: true }), card.share, card.edge);
  const figures = await amongToys(people, ground, finer);
  const toys = await toysBefore(view, people, size, isMirrored);
  return toys ? fromArt(toArt(figures).over(toys)) : figures;
}

export const toyWorld = byHand(({ people, finer }) => comic(people, { finer, isSoft: true }), made, {
  most: 5,
});
