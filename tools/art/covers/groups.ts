/*
 * Describes the sitters for a group photo and hands the resulting `Draw` to `made` as the starting
 * picture. Sitters are painted in list order, so the list runs from the upper row with smaller
 * heads to the person in front; moving an entry changes who covers whom.
 */
import { cast } from '../../../server/art/people/cast.ts';
import { made } from './by-recipe.ts';
import { type Draw, photoOf } from './compose.ts';

/** Five friends squeezed into one picture. */
const friends = photoOf(
  [
    { look: { ...cast.kai, mouth: 'happy05' }, outfit: 'hoodie', colors: ['#2f7f8a', '#22626c', '#f4efe6'], lean: 5 },
    { x: 0.34, y: 0.36, head: 0.28 },
  ],
  [
    {
      look: { ...cast.ada, mouth: 'happy05' },
      outfit: 'sweater',
      colors: ['#f0b93a'],
      lean: -5,
      mirrored: true,
      build: 0.88,
    },
    { x: 0.66, y: 0.37, head: 0.28 },
  ],
  [
    { look: { ...cast.rosa, mouth: 'happy05' }, outfit: 'tee', colors: ['#e8e2d8'], lean: 7, build: 0.88 },
    { x: 0.19, y: 0.62, head: 0.3 },
  ],
  [
    { look: { ...cast.tom, mouth: 'happy05' }, outfit: 'shirt', colors: ['#c9482f'], lean: -6, mirrored: true },
    { x: 0.81, y: 0.62, head: 0.3 },
  ],
  [
    {
      look: { ...cast.yuki, mouth: 'happy05' },
      outfit: 'hoodie',
      colors: ['#7a5be0', '#6344c8', '#ffffff'],
      lean: -3,
      build: 0.88,
    },
    { x: 0.5, y: 0.66, head: 0.31 },
  ],
);

/**
 * `friends` is passed uncalled, so its size is still open at this point.
 */
export const groupCovers: Record<string, Draw> = { 'best-friends': made({ template: 127 }, friends) };
