import { smooth } from '../../art/kit/color.ts';
import type { Seen } from '../base/seen.ts';
import { ofHex } from './colours.ts';

/** Places are given in heights of the wearer's face, so that patterns have their true size. */
export interface Cloth {
  at(x: number, y: number): Seen;
  /** How deep its folds look. */
  contrast: number;
  /** How brightly they shine. */
  shine: number;
}

const lit = ([light, red, yellow]: Seen, by: number): Seen => [light + by, red, yellow];
const wave = (value: number) => Math.sin(value * Math.PI * 2);
/** How far a place is from the middle of the nearest of many lines. */
const toLine = (x: number, apart: number, shift = 0) => Math.abs(((((x / apart + shift) % 1) + 1) % 1) - 0.5) * apart;
/** The same number from 0 to 1 for the same two whole numbers. */
const chance = (x: number, y: number) => {
  const value = Math.sin(x * 127.1 + y * 311.7) * 43758.5453;
  return value - Math.floor(value);
};
const mixed = (a: Seen, b: Seen, share: number): Seen => [
  a[0] + (b[0] - a[0]) * share,
  a[1] + (b[1] - a[1]) * share,
  a[2] + (b[2] - a[2]) * share,
];

const tartan = { ground: ofHex('#a3202c'), dark: ofHex('#1c2440'), line: ofHex('#f0d68a') };
const suit = { ground: ofHex('#262a36'), line: ofHex('#c9cede') };
const summer = { ground: ofHex('#f6f1e4'), blue: ofHex('#4f9cc0'), coral: ofHex('#e8825e') };
const cream = ofHex('#e8dcc2');
const leather = ofHex('#3a2119');
const meadow = {
  ground: ofHex('#26433f'),
  middle: ofHex('#f3c64a'),
  petals: ['#f07a8c', '#f6efe2', '#f0a050'].map(ofHex),
};
const gold = ofHex('#d2a044');

/** Round spots, one in each square of a grid, shifted by chance. */
function spotAt(x: number, y: number, apart: number) {
  const [column, row] = [Math.floor(x / apart), Math.floor(y / apart)];
  const [dx, dy] = [0.3 + 0.4 * chance(column, row), 0.3 + 0.4 * chance(row, column + 7)];
  return { column, row, u: x / apart - column - dx, v: y / apart - row - dy };
}

/** By the ids of `dressUpOptions`; leather and sequins are only for costumes. */
export const cloths: Record<number, Cloth> = {
  31201: {
    at(x, y) {
      const stripe = (at: number) => smooth(0.105, 0.095, toLine(at, 0.42));
      const twill = 0.5 + 0.2 * Math.sign(wave((x + y) * 22));
      const ground = mixed(tartan.ground, tartan.dark, 0.5 * (stripe(x) + stripe(y)) * (0.8 + 0.4 * twill));
      return mixed(
        ground,
        tartan.line,
        0.75 * smooth(0.013, 0.007, Math.min(toLine(x, 0.42, 0.5), toLine(y, 0.42, 0.5))),
      );
    },
    contrast: 1,
    shine: 0,
  },
  31202: {
    at: (x) => mixed(suit.ground, suit.line, 0.55 * smooth(0.01, 0.005, toLine(x, 0.14))),
    contrast: 0.8,
    shine: 0.15,
  },
  31203: {
    at(x) {
      const blue = mixed(summer.ground, summer.blue, smooth(0.042, 0.036, toLine(x, 0.24)));
      return mixed(blue, summer.coral, smooth(0.014, 0.009, toLine(x, 0.24, 0.5)));
    },
    contrast: 1,
    shine: 0,
  },
  31204: {
    at(x, y) {
      // Cables: two strands that cross again and again, with plain stitches between them.
      const cable = toLine(x, 0.34);
      const strand = Math.abs(wave(y * 3.2)) * 0.055;
      const rope =
        cable < 0.085
          ? 0.1 * smooth(0.03, 0, Math.abs(cable - strand)) - 0.05
          : 0.035 * wave(x * 19) * Math.abs(wave(y * 12));
      return lit(cream, rope - 0.05 * smooth(0.012, 0, Math.abs(cable - 0.09)));
    },
    contrast: 1,
    shine: 0,
  },
  31205: { at: (x, y) => lit(leather, 0.012 * wave(x * 31 + 2 * wave(y * 23))), contrast: 1.5, shine: 1.4 },
  31207: {
    at(x, y) {
      const { column, row, u, v } = spotAt(x, y, 0.27);
      const far = Math.hypot(u, v);
      const petals = 0.24 * (0.62 + 0.38 * Math.abs(Math.cos(Math.atan2(v, u) * 2.5 + column)));
      const colour = meadow.petals[Math.floor(chance(column + 3, row) * 3)] as Seen;
      const flower = mixed(meadow.ground, colour, smooth(petals + 0.02, petals - 0.02, far));
      return mixed(flower, meadow.middle, smooth(0.08, 0.05, far));
    },
    contrast: 1,
    shine: 0,
  },
  31208: {
    at(x, y) {
      const row = Math.floor(y / 0.045);
      const column = Math.floor(x / 0.05 + (row % 2) * 0.5);
      const [u, v] = [(x / 0.05 + (row % 2) * 0.5 - column - 0.5) * 2, (y / 0.045 - row) * 1.2];
      const glint = chance(column, row) ** 3 * 0.34;
      return lit(gold, glint - 0.1 - 0.16 * smooth(0.8, 1.1, Math.hypot(u, v)));
    },
    contrast: 1.1,
    shine: 1.2,
  },
};
