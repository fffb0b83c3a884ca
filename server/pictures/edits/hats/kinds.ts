/*
 * Describes each hat that can be put on a head: how it sits, how it is built and what it is made
 * of. An entry joins plain data with two functions: `sheets` passes a fit and the measures of the
 * cut to a builder in shapes.ts, and `stuffs` turns one colour into a list of materials. The two
 * must agree on order, since a sheet names its material only by the index 0 or 1.
 */
import { type Color, color, scale } from '../../../art/kit/color.ts';
import { brimmed, cone, crowned, type Fit, knitted, peaked, pointed } from './shapes.ts';
import { cotton, dotted, felt, fur, knit, metal, plush, ribbon, type Stuff, stitched, straw } from './stuffs.ts';
import type { Sheet } from './surface.ts';

/**
 * `sheets` builds from the fit it is given and not from the entry's own, so a caller can pass one
 * that is wider or leans.
 */
export interface Kind {
  fit: Fit;
  /** How much larger it gets for much hair, at the most. */
  most?: number;
  /** Stands on the hair, and leaves it as it is. */
  isUpon?: boolean;
  /** Leans aside where it would stand before somebody's face. */
  isLeaning?: boolean;
  /** `side` is where it may hang down, -1 or 1. */
  sheets(fit: Fit, high: number, side: number): Sheet[];
  stuffs(colour: Color): Stuff[];
  /** When none is named, picture by picture. */
  colours: readonly string[];
}

/**
 * Shared by the five hats with a brim, so a change moves them all. The tilt turns around z = 8:
 * the front stays near 6.7 cm, while the back at z = -10.1 sinks to 6.7 - 18.1 * sin(0.07), about
 * 5.4 cm.
 */
const usualFit: Fit = { up: 6.7, middle: -4.1, tilt: 0.07, half: [8.2, 10.1] };

const white: Color = color('#dedad2');

/**
 * `satisfies` checks every entry against `Kind` but keeps the literal keys, from which `KindName`
 * is made.
 */
export const kinds = {
  fedora: {
    fit: usualFit,
    sheets: (fit, high) =>
      brimmed(fit, {
        ...{ high: 10.3 * high, brim: 6.3, sides: 1.6, front: 0.9, back: 1 },
        ...{ taper: 0.14, dent: 2.6, pinch: 0.4, corners: 4, band: 0.2 },
      }),
    stuffs: (colour) => [felt(colour), ribbon(scale(colour, 0.3))],
    colours: ['#6b4a34', '#33353b', '#b9a184', '#4a1f25'],
  },
  beanie: {
    fit: { up: 6.3, middle: -4.1, tilt: 0.24, half: [8.3, 10.2] },
    // Only the cap grows with `high`; the turned-up edge stays 5.8 cm.
    sheets: (fit, high) => knitted(fit, 12 * high, 5.8, 2),
    stuffs: (colour) => [knit(colour, 56, 46), knit(colour, 56, 16)],
    colours: ['#8a2b2f', '#3b4a5e', '#c08a2e', '#c9bda6'],
  },
  straw: {
    fit: usualFit,
    sheets: (fit, high) =>
      brimmed(fit, {
        ...{ high: 9.4 * high, brim: 8.6, sides: -0.4, front: 1.1, back: -0.6 },
        ...{ taper: 0.12, dent: 0.7, pinch: 0.08, corners: 3.2, band: 0.24 },
      }),
    // The band keeps its own colour, whichever straw is chosen.
    stuffs: (colour) => [straw(colour, 24), ribbon(color('#2a2624'))],
    colours: ['#d9b778', '#dfc28c', '#c49a5c', '#e6d3a8'],
  },
  cowboy: {
    fit: usualFit,
    sheets: (fit, high) =>
      brimmed(fit, {
        ...{ high: 11.4 * high, brim: 8.2, sides: 5.6, front: 1.6, back: 1.2 },
        ...{ taper: 0.1, dent: 3, pinch: 0.45, corners: 4, band: 0.1 },
      }),
    stuffs: (colour) => [felt(colour), ribbon(scale(colour, 0.35))],
    colours: ['#7a5b42', '#5d564f', '#4f3626', '#b99d78'],
  },
  topHat: {
    fit: usualFit,
    // A high `corners` makes the wall meet the top almost squarely: halfway round the bend it is
    // still at 0.93 of both width and height, where a circle would be at 0.71.
    sheets: (fit, high) =>
      brimmed(fit, {
        ...{ high: 15 * high, brim: 4.9, sides: 2.2, front: 0.5, back: 0.5 },
        ...{ taper: 0.02, dent: 0, pinch: 0, corners: 9, band: 0.2 },
      }),
    stuffs: (colour) => [felt(colour), ribbon(scale(colour, 0.35))],
    colours: ['#26262b'],
  },
  witch: {
    fit: usualFit,
    // Only 5 of the 25 cm grow with `high`. With `corners` near 1 the outline is almost a straight
    // cone, and `lean` moves the tip 4.5 cm aside and as far back.
    sheets: (fit, high) =>
      brimmed(fit, {
        ...{ high: 20 + 5 * high, brim: 8.4, sides: -0.6, front: 0.8, back: 0.5 },
        ...{ taper: 0, dent: 0, pinch: 0, corners: 1.3, band: 0.12, lean: 4.5 },
      }),
    stuffs: (colour) => [felt(colour), ribbon(color('#5b2d82'))],
    colours: ['#232028'],
  },
  santa: {
    fit: { up: 6.2, middle: -4.1, tilt: 0.16, half: [8.1, 10] },
    // The only kind that uses `side`. The length is 33 cm times this factor, so a `high` of 1.16
    // gives 1.064 and about 35 cm.
    sheets: (fit, high, side) => pointed(fit, 0.6 + 0.4 * high, side),
    stuffs: (colour) => [plush(colour), fur(white)],
    colours: ['#a3161e'],
  },
  cap: {
    fit: { up: 8.3, middle: -4.1, tilt: 0.26, half: [8.2, 10.1] },
    most: 1.16,
    sheets: (fit, high) => peaked(fit, 8.4 * high),
    stuffs: (colour) => [cotton(colour, 6), stitched(colour)],
    colours: ['#27344f', '#9c2a2a', '#2b2b2e', '#d8d2c4'],
  },
  party: {
    fit: { up: 11.6, middle: -3.6, tilt: 0.05, half: [5.4, 5.4] },
    isUpon: true,
    isLeaning: true,
    sheets: (fit, high) => cone(fit, 16 * high),
    stuffs: (colour) => [dotted(colour, white), fur(white)],
    colours: ['#e0457b', '#2f86c9', '#f0a92b', '#45a86b'],
  },
  crown: {
    fit: { up: 8.6, middle: -3.8, tilt: 0.16, half: [7.9, 9.2] },
    isUpon: true,
    // This is the height of the points; between them the ring falls to 0.42 of it, about 2.8 cm.
    sheets: (fit, high) => crowned(fit, 6.6 * high),
    stuffs: (colour) => [metal(colour), fur(white)],
    colours: ['#e0a53a'],
  },
} satisfies Record<string, Kind>;
export type KindName = keyof typeof kinds;

export const colourOf = (hex: string): Color => color(hex);
