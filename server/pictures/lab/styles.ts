/*
 * Ties the name of each style to the themes it offers and to the function that draws people in it.
 * The lab finds the style here first, then the theme among that style's own, builds the scene and
 * hands the finished picture to the drawing function.
 */
import { ownColours } from '../base/clean-cut.ts';
import type { Photo } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { comic } from '../techniques/comic.ts';
import { oil } from '../techniques/oil.ts';
import { cellFor, pixelPeople, pixelWorld } from '../techniques/pixels.ts';
import { amongToys } from '../techniques/toy.ts';
import { watercolor } from '../techniques/watercolor.ts';
import { ink } from './ink.ts';
import { clayThemes, type Themes, themes } from './themes.ts';

interface Style {
  themes: Themes;
  /** Draws people and their place anew, so many times as large. */
  draw: (people: People, finer: number) => Promise<Photo>;
}

const drawn = (draw: (people: People, finer: number) => Promise<Photo>): Style => ({ themes, draw });

const pixels = drawn(async (people, finer) => {
  // World and people get the same cell, measured once from the people; with two sizes their pixels
  // wouldn't line up.
  const cell = cellFor(people);
  return pixelPeople(people, await pixelWorld(people.photo, cell), cell, { finer });
});

/**
 * Only the first argument gets its photo changed by the mask; the toys still receive the unchanged
 * one beside it.
 */
const ofClay = (people: People, finer: number) =>
  amongToys({ ...people, photo: ownColours(people.photo, people.mask) }, people.photo, finer);

export const styles: ReadonlyMap<string, Style> = new Map([
  ['clay', { themes: clayThemes, draw: ofClay }],
  ['oil', drawn((people, finer) => oil(people, { finer, thick: 0.6 }))],
  ['ink', drawn(ink)],
  ['pixel', pixels],
  ['watercolor', drawn((people, finer) => watercolor(people, { finer }))],
  ['comic', drawn((people, finer) => comic(people, { finer }))],
]);
