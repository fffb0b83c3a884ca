import type { Photo } from '../base/photo.ts';
import { freshen } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { comic } from '../techniques/comic.ts';
import { flat } from '../techniques/inks.ts';
import { oil } from '../techniques/oil.ts';
import { board } from '../techniques/paper.ts';
import { layPeople, layPicture } from '../techniques/paper-people.ts';
import { cellFor, enlarged, fewColours, pixelSheet } from '../techniques/pixels.ts';
import { watercolor } from '../techniques/watercolor.ts';
import { ink } from './ink.ts';

interface Staged extends People {
  /** The people in the light of their own photo. */
  taken: Photo;
}

/** Draws a whole picture, so many times as large. */
type Style = (people: Staged, finer: number) => Promise<Photo>;

/** People are pressed onto the place, in the light of their own photo. */
const modelled: Style = async ({ taken, ...people }, finer) => {
  const { width, height } = people.photo;
  const page = board(flat({ width: width * finer, height: height * finer }, [255, 255, 255]));
  await layPicture(page, people, finer, 1);
  await layPeople(page, { ...people, photo: taken }, finer);
  return page;
};

const pixels: Style = async (people, finer) => {
  const { width, height } = people.photo;
  const cell = cellFor(people);
  const small = fewColours(await pixelSheet(people, cell), 24, people.faces, cell);
  return enlarged(small, width * finer, height * finer, cell * finer);
};

export const styles: ReadonlyMap<string, Style> = new Map([
  ['clay', modelled],
  ['oil', (people, finer) => oil(people, { finer, thick: 0.6 })],
  ['ink', ink],
  ['pixel', pixels],
  ['watercolor', (people, finer) => watercolor({ ...people, photo: freshen(people.photo, 0.6, 1.3) }, { finer })],
  ['comic', (people, finer) => comic(people, { finer })],
]);
