/*
 * Describes what things can be made of, as a row of colours and a formula for the grain. Each
 * grain is worked out from the place alone, without the photo, so the same place gives the same
 * value again. Low values mean dark, high ones light. `own` tells how much that counts against the
 * light of the photo.
 */
import { clouds, noise, ridges } from '../../../art/kit/random.ts';
import type { Color, Material } from '../../../words/table.ts';
import type { MotifName } from './motifs.ts';

/** What something can be made of. Places are in hundredths of the picture's size. */
export interface Stuff {
  /** From its shadows to its lights. */
  colours: readonly string[];
  /** Where it is dark or light by itself, from 0 to 1. */
  grain(x: number, y: number): number;
  /** How much of the light comes from its own grain, not from the photo. */
  own: number;
  /** What lies there where new things are wanted. */
  sheds: MotifName;
}

/**
 * Brings a sine from -1 to 1 into the range from 0 to 1.
 */
const wave = (value: number) => 0.5 + 0.5 * Math.sin(value);
/** Strands that run down. */
const strands = (x: number, y: number, wide: number, long: number) =>
  0.6 * noise(x / wide + 2 * noise(x / 9, y / 9, 3), y / long) + 0.4 * noise(x / wide / 0.45, y / long / 0.5, 7);

const hammered = (x: number, y: number) => 0.25 + 0.6 * clouds(x / 5, y / 5, 4, 3);

/**
 * Only some colours are metals, so a lookup can give undefined.
 */
export const metals: Partial<Record<Color, Stuff>> = {
  gold: { colours: ['#3d2206', '#9c6314', '#e0a52e', '#ffe48a', '#fffbe0'], grain: hammered, own: 0.3, sheds: 'star' },
  silver: {
    colours: ['#23262e', '#6d7480', '#b4bcc8', '#eef2f7', '#ffffff'],
    grain: hammered,
    own: 0.3,
    sheds: 'diamond',
  },
};

export const materials: Readonly<Record<Material, Stuff>> = {
  wood: {
    colours: ['#3c2010', '#7a4722', '#a86a38', '#cf965c', '#e8bd88'],
    grain(x, y) {
      // Boards are 9 hundredths wide. Their number goes into the noise and the rings, so the
      // pattern breaks off from one board to the next.
      const plank = Math.floor(x / 9);
      // Leaves a dark seam of 2.5% on both edges of a board, where the grain drops to 0.
      const gap = Math.abs(x / 9 - plank - 0.5) > 0.475 ? 0 : 1;
      const ring = wave(x * 2.2 + 9 * noise(x / 7, y / 30, plank * 3) + plank * 2.4);
      return gap * (0.22 + 0.4 * ring + 0.3 * noise(x * 2.5, y / 5, plank));
    },
    own: 0.6,
    sheds: 'leaf',
  },
  fur: {
    colours: ['#4a2f1c', '#8e6238', '#c59a64', '#ecd2a4', '#fff4dc'],
    grain: (x, y) => 0.1 + 0.85 * strands(x, y, 0.5, 3.4),
    own: 0.55,
    sheds: 'feather',
  },
  wool: {
    colours: ['#6d3a34', '#b0584c', '#d98a74', '#f2bfa8', '#fff0e4'],
    grain(x, y) {
      // Rows bend by up to 0.65 towards the edges of a column, which makes the slanted stitches of
      // knitting.
      const [column, row] = [x / 1.7, y / 1.3 + Math.abs(((x / 1.7) % 1) - 0.5) * 1.3];
      return 0.15 + 0.75 * Math.sqrt(Math.abs(Math.sin(column * Math.PI)) * Math.abs(Math.sin(row * Math.PI)));
    },
    own: 0.55,
    sheds: 'bow',
  },
  water: {
    colours: ['#063a5e', '#0f6f9e', '#2fa6cc', '#8fe0ee', '#ffffff'],
    grain(x, y) {
      const [u, v] = [x / 6 + 0.7 * noise(x / 5, y / 5, 2), y / 4.5 + 0.7 * noise(x / 5, y / 5, 9)];
      // Bright lines run where the noise passes 0.5. There the grain is 1; at 0.7 it is already
      // down to 0.33, as the fifth power keeps the lines thin.
      return 0.25 + 0.75 * (1 - Math.abs(2 * noise(u, v, 5) - 1)) ** 5;
    },
    own: 0.6,
    sheds: 'bubble',
  },
  ice: {
    colours: ['#3c7098', '#7fb6d6', '#b9e0f0', '#e4f6fc', '#ffffff'],
    grain: (x, y) => 0.35 + 0.75 * ridges(x / 11, y / 11, 4, 3) ** 2,
    own: 0.5,
    sheds: 'diamond',
  },
  snow: {
    colours: ['#5f80b4', '#9db8dc', '#d2e0f2', '#f1f6fd', '#ffffff'],
    grain: (x, y) => 0.2 + 0.65 * clouds(x / 7, y / 5, 2, 4) + (noise(x * 4, y * 4, 5) > 0.86 ? 0.3 : 0),
    own: 0.5,
    sheds: 'snowflake',
  },
  fire: {
    colours: ['#2a0604', '#a31a06', '#f2560e', '#ffb52a', '#fff6c0'],
    grain(x, y) {
      const bend = 3 * noise(x / 8, y / 10, 4);
      // Stretched far more downwards than across, which draws the ridges out into tongues. The
      // factor of 1.15 could pass 1, so it is capped.
      return Math.min(1, 1.15 * ridges(x / 9 + bend * 0.3, y / 26 + bend * 0.15, 4, 2));
    },
    own: 0.75,
    sheds: 'flame',
  },
  marble: {
    colours: ['#6e6a72', '#a9a6ac', '#dcd9da', '#f4f2f0', '#ffffff'],
    // Ridges are taken away from a light ground. The fourth power leaves thin veins: a full ridge
    // gives 0.05, half a one still 0.75.
    grain: (x, y) => 0.8 - 0.75 * ridges(x / 17 + clouds(x / 12, y / 12, 2, 3), y / 17, 4, 7) ** 4,
    own: 0.55,
    sheds: 'diamond',
  },
  grass: {
    colours: ['#12300f', '#2f6a22', '#5a9a34', '#9cc856', '#e2f29a'],
    grain: (x, y) => 0.9 * strands(x, y, 0.4, 2.4),
    own: 0.6,
    sheds: 'clover',
  },
  glitter: {
    colours: ['#5a1f66', '#a647a8', '#e487cf', '#ffd0ee', '#ffffff'],
    // Rounding down gives each small square one value, like a flake. The power makes middling ones
    // darker, 0.5 becoming 0.33.
    grain: (x, y) => noise(Math.floor(x * 2.4) * 7.3, Math.floor(y * 2.4) * 5.1) ** 1.6,
    own: 0.6,
    sheds: 'star',
  },
  galaxy: {
    colours: ['#080a26', '#2b1a66', '#7a3aa8', '#e08ad0', '#ffffff'],
    grain(x, y) {
      const star = noise(x * 2.2, y * 2.2, 11);
      // Stars are the rare peaks of the noise: 0.95 adds 0.45, anything up to 0.9 nothing.
      return 0.85 * clouds(x / 16, y / 16, 6, 5) ** 1.5 + (star > 0.9 ? (star - 0.9) * 9 : 0);
    },
    own: 0.85,
    sheds: 'star',
  },
  chocolate: {
    colours: ['#1f0e08', '#47230f', '#6e3b1c', '#a06a40', '#e6c29a'],
    grain(x, y) {
      const [u, v] = [Math.abs(((x / 8) % 1) - 0.5), Math.abs(((y / 6) % 1) - 0.5)];
      // Near the edges of a piece, 8 wide and 6 high, lies a dark groove.
      return Math.max(u, v) > 0.44 ? 0.05 : 0.5 + 0.25 * noise(x / 7, y / 7);
    },
    own: 0.5,
    sheds: 'strawberry',
  },
};
