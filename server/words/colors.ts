import type { Color } from './table.ts';

/** What people mean by a color of skin, from light to dark. */
export const skinColors: readonly Color[] = ['white', 'gold', 'brown', 'black'];

/** What the named colors look like on a thing. */
export const colorOf: Readonly<Record<Color, string>> = {
  red: '#d8362c',
  orange: '#f08a2c',
  yellow: '#f4c83a',
  green: '#3f9a4a',
  blue: '#3a7fd8',
  purple: '#8a5ac8',
  pink: '#f08ab8',
  brown: '#8f5c38',
  black: '#34363f',
  white: '#f6f5f2',
  grey: '#8f96a4',
  gold: '#e8b33a',
  silver: '#c4ccd8',
};
