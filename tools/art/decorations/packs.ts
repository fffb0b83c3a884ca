/*
 * Builds the table that maps a code to a pack: a canvas size with named pieces placed on it by
 * rectangles. framed lays a full-size frame beneath the other pieces, while loose uses a square of
 * 1000 units and no frame. The table holds Draw functions rather than finished pictures, so a
 * piece takes shape only when its function is called with a size.
 */
import type { Draw } from '../covers/compose.ts';
import {
  airMail,
  booth,
  boothCells,
  comic,
  filmStrip,
  firstSnow,
  garden,
  instant,
  instantSize,
  lamps,
  magazine,
  square,
  tall,
  tinted,
  wide,
} from './frames.ts';
import { bubble, bunch, cake, confetti, doodles, glints, hearts, present, stardust, wow } from './sets.ts';
import { stickerDraws } from './stickers.ts';

/**
 * Counted in the units of the pack's own width and height.
 */
type Rect = [left: number, top: number, width: number, height: number];

export interface Piece {
  rect: Rect;
  /** A piece without a picture of its own shows the user's photo. */
  draw?: Draw;
  isFrame?: true;
  /** Fingers can't move it. */
  isLocked?: true;
}

/** Pieces lie above each other in their order. Without a frame, they keep to their corners on photos of any shape. */
export interface Pack {
  width: number;
  height: number;
  /**
   * Names keep the order they are written in, which is also the stacking order; a name that is a
   * whole number would jump to the front.
   */
  pieces: Record<string, Piece>;
}

/**
 * The frame is spread in first, so extra pieces lie above it. An extra piece called frame would
 * replace it but keep its lowest place.
 */
const framed = (size: { width: number; height: number }, draw: Draw, pieces: Record<string, Piece> = {}): Pack => ({
  ...size,
  pieces: { frame: { draw, rect: [0, 0, size.width, size.height], isFrame: true }, ...pieces },
});
const loose = (pieces: Record<string, Piece>): Pack => ({ width: 1000, height: 1000, pieces });

const tints = [
  ['#ff2f7d', '#ff8a3d'],
  ['#7a3dff', '#2fb4ff'],
  ['#ffb52e', '#3dd6a0'],
] as const;
/**
 * Each cell gives a copy without a picture, which takes the photo, and then a tint on the same
 * rectangle, so the colour lies over the photo. The first cell gives copy-1 and tint-1.
 */
const copies = Object.fromEntries(
  boothCells.flatMap(([left, top], at) => {
    const rect: Rect = [left, top, 528, 596];
    // From a fourth cell on, the first pair of colours is used again.
    const [from, to] = tints[at] ?? tints[0];
    return [
      [`copy-${at + 1}`, { rect, isLocked: true }],
      [`tint-${at + 1}`, { rect, isLocked: true, draw: tinted(from, to) }],
    ] as [string, Piece][];
  }),
);

/** The editor's packs by code; 10000 and 10001 are what a new picture starts with, wide and tall. */
export const packs: Record<string, Pack> = {
  '10000': loose({
    stars: { draw: stardust, rect: [730, 24, 246, 246] },
    more: { draw: stardust, rect: [24, 770, 206, 206] },
  }),
  '10001': loose({
    glints: { draw: glints, rect: [716, 24, 260, 260] },
    more: { draw: glints, rect: [20, 770, 210, 210] },
  }),
  '20001': framed(tall, garden),
  '20002': framed(tall, lamps, {
    moon: { draw: stickerDraws.moon as Draw, rect: [1330, 560, 380, 380] },
    star: { draw: stickerDraws.star as Draw, rect: [90, 1960, 330, 330] },
  }),
  '20003': framed(instantSize, instant),
  '20004': framed(tall, booth, copies),
  '20005': framed(tall, magazine),
  '20006': framed(wide, filmStrip),
  '20007': framed(wide, airMail),
  '20008': framed(square, comic, {
    wow: { draw: wow, rect: [1130, 60, 620, 620] },
    bubble: { draw: bubble, rect: [90, 1290, 420, 420] },
  }),
  '20009': framed(square, firstSnow),
  '20010': loose({
    left: { draw: confetti(1), rect: [0, 0, 460, 460], isLocked: true },
    right: { draw: confetti(-1), rect: [540, 0, 460, 460], isLocked: true },
    balloons: { draw: bunch, rect: [700, 30, 290, 290] },
    cake: { draw: cake, rect: [20, 760, 220, 220] },
    gift: { draw: present, rect: [770, 770, 210, 210] },
  }),
  '20011': loose({
    left: { draw: hearts(1), rect: [10, 640, 350, 350] },
    right: { draw: hearts(-1), rect: [690, 20, 300, 300] },
  }),
  '20012': loose({
    crown: { draw: doodles.crown, rect: [385, 20, 230, 230] },
    rays: { draw: doodles.rays, rect: [40, 60, 190, 190] },
    heart: { draw: doodles.heart, rect: [770, 90, 180, 180] },
    star: { draw: doodles.star, rect: [50, 780, 170, 170] },
    scribble: { draw: doodles.scribble, rect: [720, 770, 240, 240] },
  }),
};
