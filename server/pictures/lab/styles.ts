import type { Photo } from '../base/photo.ts';
import { freshen } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { clay } from '../techniques/clay.ts';
import { comic } from '../techniques/comic.ts';
import { oil } from '../techniques/oil.ts';
import { cellFor, enlarged, fewColours, smallSheet } from '../techniques/pixels.ts';
import { watercolor } from '../techniques/watercolor.ts';
import { ink } from './ink.ts';

/** Draws a whole picture, so many times as large. */
type Style = (people: People, finer: number) => Promise<Photo>;

const modelled: Style = (people, finer) =>
  clay({ ...people, mask: new Float32Array(people.mask.length).fill(1) }, { finer, round: 0.45 });

const pixels: Style = async (people, finer) => {
  const { photo } = people;
  const cell = cellFor(people);
  const small = fewColours(await smallSheet(freshen(photo, 0.7, 1.35), cell), 24);
  return enlarged(small, photo.width * finer, photo.height * finer, cell * finer);
};

export const styles: ReadonlyMap<string, Style> = new Map([
  ['clay', modelled],
  ['oil', (people, finer) => oil(people, { finer })],
  ['ink', ink],
  ['pixel', pixels],
  ['watercolor', (people, finer) => watercolor(people, { finer })],
  ['comic', (people, finer) => comic(people, { finer })],
]);
