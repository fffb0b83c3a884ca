import type { Photo } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { comic } from '../techniques/comic.ts';
import { oil } from '../techniques/oil.ts';
import { cellFor, pixelPeople, pixelWorld } from '../techniques/pixels.ts';
import { watercolor } from '../techniques/watercolor.ts';
import { ink } from './ink.ts';
import { clayThemes, type Themes, themes } from './themes.ts';

interface Style {
  themes: Themes;
  /** Draws people and their place anew, so many times as large. Without, both stay as they are. */
  draw?: (people: People, finer: number) => Promise<Photo>;
}

const drawn = (draw: (people: People, finer: number) => Promise<Photo>): Style => ({ themes, draw });

const pixels = drawn(async (people, finer) => {
  const cell = cellFor(people);
  return pixelPeople(people, await pixelWorld(people.photo, cell), cell, { finer });
});

export const styles: ReadonlyMap<string, Style> = new Map([
  // Hair and faces of clay were dolls, or strangers: as themselves, people are giants in a little world.
  ['clay', { themes: clayThemes }],
  ['oil', drawn((people, finer) => oil(people, { finer, thick: 0.6 }))],
  ['ink', drawn(ink)],
  ['pixel', pixels],
  ['watercolor', drawn((people, finer) => watercolor(people, { finer }))],
  ['comic', drawn((people, finer) => comic(people, { finer }))],
]);
