import { smooth } from '../../art/kit/color.ts';
import type { Seen } from '../base/seen.ts';
import { ofHex } from './colours.ts';

/** Places are given in heights of the wearer's face, so that patterns have their true size. */
export interface Cloth {
  at(x: number, y: number): Seen;
}

const wave = (value: number) => Math.sin(value * Math.PI * 2);
/** How far a place is from the middle of the nearest of many lines. */
const toLine = (x: number, apart: number, shift = 0) => Math.abs(((((x / apart + shift) % 1) + 1) % 1) - 0.5) * apart;
const mixed = (a: Seen, b: Seen, share: number): Seen => [
  a[0] + (b[0] - a[0]) * share,
  a[1] + (b[1] - a[1]) * share,
  a[2] + (b[2] - a[2]) * share,
];

const tartan = { ground: ofHex('#9c2730'), dark: ofHex('#232b45'), line: ofHex('#dcc48c') };

const stripe = (at: number) => smooth(0.108, 0.092, toLine(at, 0.42));

/** What clothes are dyed in, by the ids of `dressUpOptions`. */
export const clothDyes: Record<number, string> = {
  31202: '#213a69',
  31203: '#694532',
  31204: '#0d6c4b',
  31207: '#821d38',
};

/** What they are sewn of anew. */
export const cloths: Record<number, Cloth> = {
  31201: {
    at(x, y) {
      const twill = 0.5 + 0.2 * Math.sign(wave((x + y) * 22));
      const ground = mixed(tartan.ground, tartan.dark, 0.5 * (stripe(x) + stripe(y)) * (0.8 + 0.4 * twill));
      return mixed(
        ground,
        tartan.line,
        0.6 * smooth(0.014, 0.006, Math.min(toLine(x, 0.42, 0.5), toLine(y, 0.42, 0.5))),
      );
    },
  },
};
