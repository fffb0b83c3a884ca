import { layOver } from '../base/people.ts';
import { type Photo, resizeMask } from '../base/photo.ts';
import { freshen } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { clayAlike, clayEdge } from '../techniques/clay-alike.ts';
import { comic } from '../techniques/comic.ts';
import { oil } from '../techniques/oil.ts';
import { cellFor, enlarged, fewColours, pixelSheet } from '../techniques/pixels.ts';
import { watercolor } from '../techniques/watercolor.ts';
import { ink } from './ink.ts';

interface Staged extends People {
  /** The people in the light of their own photo. */
  taken: Photo;
}

/** Draws a whole picture, so many times as large. */
type Style = (people: Staged, finer: number) => Promise<Photo>;

/** People are lumps of their own, pressed onto a flat ground. */
const modelled: Style = async ({ taken, ...people }, finer) => {
  const { photo, mask } = people;
  const all = new Float32Array(mask.length).fill(1);
  const behind = await clayAlike({ ...people, mask: all, faces: [] }, { finer, round: 0.45 });
  const figure = await clayAlike({ ...people, photo: taken }, { finer });
  const { width, height } = figure;
  const cover = finer === 1 ? mask : await resizeMask(mask, photo, width, height);
  return layOver(behind, figure, clayEdge(cover, figure));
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
