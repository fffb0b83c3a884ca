import { smooth } from '../../art/kit/color.ts';
import { layOver } from '../base/people.ts';
import { type Photo, resizeMask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { freshen, readableFaces } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { clay } from '../techniques/clay.ts';
import { comic } from '../techniques/comic.ts';
import { oil } from '../techniques/oil.ts';
import { cellFor, enlarged, fewColours, smallSheet } from '../techniques/pixels.ts';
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
  const behind = await clay({ ...people, mask: all, faces: [] }, { finer, round: 0.45 });
  const figure = await clay(people, { finer, taken });
  const { width, height } = figure;
  const cover = finer === 1 ? mask : await resizeMask(mask, photo, width, height);
  const edge = soften(cover, width, height, width / 240).map((value) => smooth(0.42, 0.6, value));
  return layOver(behind, figure, edge);
};

const pixels: Style = async (people, finer) => {
  const photo = await readableFaces(freshen(people.photo, 0.7, 1.35), people.faces, 0.2);
  const cell = cellFor(people);
  const small = fewColours(await smallSheet(photo, cell), 24, people.faces, cell);
  return enlarged(small, photo.width * finer, photo.height * finer, cell * finer);
};

export const styles: ReadonlyMap<string, Style> = new Map([
  ['clay', modelled],
  ['oil', (people, finer) => oil(people, { finer, thick: 0.6 })],
  ['ink', ink],
  ['pixel', pixels],
  ['watercolor', (people, finer) => watercolor({ ...people, photo: freshen(people.photo, 0.6, 1.3) }, { finer })],
  ['comic', (people, finer) => comic(people, { finer })],
]);
