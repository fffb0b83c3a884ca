import { noise } from '../../art/kit/random.ts';
import { layOver } from '../base/people.ts';
import type { Photo } from '../base/photo.ts';
import type { Box } from '../base/things.ts';
import { stainedGlass as lead } from '../techniques/glass.ts';
import { type Ink, ink } from '../techniques/inks.ts';
import { isFull, withMargin } from '../techniques/panel.ts';
import { headsOf, unitOf } from '../techniques/study.ts';
import { byHand, type Work } from './by-hand.ts';

/** Says which piece a place belongs to, and its colour. Places are in thousandths, from the middle of the faces. */
type Pattern = (x: number, y: number, r: number, inks: readonly Ink[]) => readonly [piece: number, Ink];

const pick = (inks: readonly Ink[], from: number, to: number, piece: number) =>
  inks[from + (piece % (to - from))] as Ink;
const part = (value: number, count: number) => ((Math.floor(value * count) % count) + count) % count;
const turnOf = (x: number, y: number) => Math.atan2(y, x) / (2 * Math.PI) + 0.5;

/** Bent rows of bricks fill what is left. */
function sky(x: number, y: number, inks: readonly Ink[]): readonly [number, Ink] {
  const far = Math.hypot(x, y);
  const row = Math.floor(far / 74);
  const count = Math.max(6, Math.round((row * 74 * 2 * Math.PI) / 120));
  const place = part(turnOf(x, y) + (row % 2) / count / 2 + 0.004 * Math.sin(far / 9), count);
  return [1000 + row * 200 + place, pick(inks, 4, 8, place * 3 + row * 5)];
}

/** Where rays meet between two heads, there would be a lump of lead: a round pane lies there, so large. */
const hub = 0.2;

const patterns: Pattern[] = [
  // A halo of rays in a red ring.
  (x, y, r, inks) => {
    const far = Math.hypot(x, y) / r;
    if (far < hub) return [99, inks[0] as Ink];
    if (far < 1) return [100 + part(turnOf(x, y), 18), pick(inks, 0, 3, part(turnOf(x, y), 18))];
    if (far < 1.12) return [200 + part(turnOf(x, y), 30), inks[3] as Ink];
    return sky(x, y, inks);
  },
  // A rose: petals around petals.
  (x, y, r, inks) => {
    const far = Math.hypot(x, y) / r;
    if (far < hub) return [99, inks[0] as Ink];
    for (const [ring, [reach, count]] of (
      [
        [0.82, 12],
        [1.3, 12],
        [1.86, 24],
      ] as const
    ).entries()) {
      const at = turnOf(x, y) * count + (ring % 2) / 2;
      const bow = reach * (0.88 + 0.14 * Math.sqrt(Math.max(0, 1 - (2 * (at - Math.floor(at)) - 1) ** 2)));
      if (far < bow)
        return [100 * (ring + 1) + part(at / count, count), pick(inks, ring, ring + 3, part(at / count, count))];
    }
    return sky(x, y, inks);
  },
  // Diamonds, as in old houses, with a sun.
  (x, y, r, inks) => {
    const far = Math.hypot(x, y) / r;
    if (far < hub) return [99, inks[0] as Ink];
    if (far < 0.9) return [100 + part(turnOf(x, y), 12), pick(inks, 0, 2, part(turnOf(x, y), 12))];
    const [u, v] = [Math.floor((x + y * 0.7) / 105), Math.floor((x - y * 0.7) / 105)];
    return [3000 + u * 61 + v, pick(inks, 3, 8, Math.abs(u * 3 + v * 5 + Math.floor(4 * noise(u, v))))];
  },
  // Hills, water and a sky with a sun.
  (x, y, r, inks) => {
    const ground = y - r * 1.1 - 60 * Math.sin(x / 190);
    if (ground > 0) {
      const row = Math.floor(ground / 90);
      return [
        4000 + row * 40 + Math.floor((x + 900 + row * 60) / 170),
        pick(inks, 6, 8, row + Math.floor((x + 900 + row * 60) / 170)),
      ];
    }
    const far = Math.hypot(x, y) / r;
    if (far < 0.95) return [100, inks[0] as Ink];
    const ring = Math.floor((far - 0.95) / 0.34);
    const count = 16 + ring * 4;
    return [
      200 + ring * 60 + part(turnOf(x, y) + ring * 0.02, count),
      pick(inks, 1, 6, ring + (part(turnOf(x, y) + ring * 0.02, count) % 2)),
    ];
  },
];

const palettes = [
  ['#ffc81f', '#f2762a', '#ffe27a', '#d8322e', '#1c5fc8', '#2f9fd9', '#1a44a4', '#58c5e6'],
  ['#ffd84a', '#f05a8a', '#b03ad0', '#5a3ae0', '#2a7ae0', '#18a8b8', '#2a4ac0', '#6ad0e8'],
  ['#ffd23a', '#ff9a2a', '#e8402a', '#1fa05a', '#8ad04a', '#128a78', '#2a7ad0', '#ffe88a'],
  ['#fff0a0', '#ffb84a', '#f5784a', '#d84a7a', '#7a4ac0', '#3a5ad0', '#1f9a6a', '#58c08a'],
].map((hexes) => hexes.map(ink));

/** How much of the width a window has whose frame cuts off those who fill their photo. */
const framed = 0.88;

/** Which pane of a border around the window a place belongs to, from 1, or 0 within it. Places are from 0 to 1. */
function borderAt(x: number, y: number, unitsWide: number, unitsHigh: number): number {
  const edge = (1 - framed) / 2;
  const [aside, above] = [Math.min(x, 1 - x), Math.min(y, 1 - y)];
  if (aside >= edge && above >= edge) return 0;
  const [isCorner, isSide] = [aside < edge && above < edge, aside < edge];
  if (isCorner) return 1 + Number(x > 0.5) + 2 * Number(y > 0.5);
  const [place, long] = isSide ? [y, unitsHigh] : [x, unitsWide];
  const count = Math.round((long * framed) / 150);
  const pane = Math.floor(((place - edge) / framed) * count);
  return 5 + pane * 4 + (isSide ? Number(x > 0.5) : 2 + Number(y > 0.5));
}

const inksOf = ({ turn, round }: Work) => palettes[(turn + round) % palettes.length] as readonly Ink[];

const plain = (work: Work): Promise<Photo> => {
  const coarse = work.coarse * ([1, 0.75, 1.3, 0.9][work.turn] as number);
  return lead(work.people, {
    finer: work.finer,
    coarse,
    panes: inksOf(work).slice(4),
    seed: 1 + work.turn + 4 * work.round,
  });
};

/** A window with a pattern around the middle of all faces. */
async function made(work: Work): Promise<Photo> {
  const { people, isAway, isPet, finer, coarse, turn } = work;
  if (!isAway) return plain(work);
  const fills = isFull(people.mask);
  const taken = fills ? await withMargin(people, framed) : people;
  const { photo, mask, faces } = taken;
  const [w, h, unit] = [photo.width, photo.height, unitOf(photo)];
  const heads = headsOf({ photo, mask, faces });
  const middle = (of: (head: Box) => number) => heads.reduce((sum, head) => sum + of(head), 0) / heads.length;
  const [cx, cy] = [
    middle(({ left, right }) => (left + right) / 2),
    middle(({ top, bottom }) => top * 0.6 + bottom * 0.4),
  ];
  const tall = middle(({ top, bottom }) => bottom - top) / unit;
  const spread = (Math.max(...heads.map(({ right }) => right)) - Math.min(...heads.map(({ left }) => left))) / unit;
  const r = Math.min(350, Math.max(230, tall * 1.15, spread * 0.75));

  const inks = inksOf(work);
  const draw = patterns[turn] as Pattern;
  const leaded = new Int32Array(w * finer * h * finer);
  const behind: Photo = { width: w, height: h, data: new Uint8ClampedArray(w * h * 3) };
  for (let y = 0, to = 0; y < h * finer; y++)
    for (let x = 0; x < w * finer; x++, to++) {
      const pane = fills ? borderAt(x / finer / w, y / finer / h, w / unit, h / unit) : 0;
      const [piece, colour] = pane
        ? [9000 + pane, pick(inks, 0, 4, pane < 5 ? 0 : 1 + (pane >> 2))]
        : draw((x / finer - cx) / unit, (y / finer - cy) / unit, r, inks);
      leaded[to] = piece;
      if (x % finer || y % finer) continue;
      const tone = 0.8 + 0.4 * noise(piece * 1.37, piece * 0.71, 4);
      const place = ((y / finer) * w + x / finer) * 3;
      for (let part = 0; part < 3; part++) behind.data[place + part] = (colour[part] as number) * tone;
    }
  return lead(
    { ...taken, photo: layOver(behind, photo, mask) },
    { taken, finer, coarse, seed: turn + 1, leaded, isPet },
  );
}

export const stainedGlass = byHand(plain, made, { most: 5, isInked: true });
