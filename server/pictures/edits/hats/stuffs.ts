import { type Color, clamp, mix, scale, smooth } from '../../../art/kit/color.ts';
import { clouds, noise } from '../../../art/kit/random.ts';

/** A spot of some cloth: its colour, how its surface leans around and along, and how much light reaches it. */
export interface Spot {
  colour: Color;
  leanAround: number;
  leanAlong: number;
  open: number;
}
/** `x`, `y`, `z` in centimetres on the hat; `u` around and `v` along its sheet, from 0 to 1. */
export type Stuff = (x: number, y: number, z: number, u: number, v: number) => Spot;

/** Short matted hairs in all directions. */
export const felt =
  (colour: Color): Stuff =>
  (x, y, z) => {
    const fine = noise(x * 9 + z * 4, y * 9 - z * 7, 3) - 0.5;
    const hairs = noise(x * 22 + z * 11, y * 7 + z * 19, 5) - 0.5;
    const wide = clouds(x * 0.5 + z * 0.3, y * 0.5 - z * 0.4, 2, 3) - 0.5;
    return {
      colour: scale(colour, 1 + 0.24 * fine + 0.24 * hairs + 0.4 * wide),
      leanAround: 0.24 * fine + 0.3 * wide,
      leanAlong: 0.24 * hairs + 0.3 * wide,
      open: 1,
    };
  };

/** A ribbon with fine ribs across. */
export const ribbon =
  (colour: Color): Stuff =>
  (x, y, z, u, v) => {
    const rib = Math.sin(u * 1900) * 0.5;
    const worn = clouds(x * 0.6 + z * 0.5, y * 1.5, 6, 3) - 0.5;
    return {
      colour: scale(colour, 1 + 0.1 * rib + 0.35 * worn),
      leanAround: 0.12 * rib + 0.3 * worn,
      leanAlong: 0,
      open: smooth(0, 0.06, v) * smooth(1, 0.94, v) * 0.4 + 0.6,
    };
  };

/** Ribs of stitches that lie like letters V upon each other. */
export const knit =
  (colour: Color, ribs: number, rows: number): Stuff =>
  (x, y, z, u, v) => {
    // No two rows are pulled alike.
    const across = u * ribs + 0.5 * (noise(u * 24, v * rows * 0.25, 2) - 0.5);
    const rib = across - Math.floor(across);
    const swell = Math.sin(Math.PI * rib);
    const side = Math.abs(rib - 0.5) * 2;
    const along = v * rows - side * 0.7 + 0.7 * (noise(u * 60, v * 7, 3) - 0.5);
    const stitch = along - Math.floor(along);
    const thread = Math.sin(Math.PI * stitch);
    const own = noise(Math.floor(across) * 3.7 + 0.5, Math.floor(along) * 5.3 + 0.5, 1) - 0.5;
    const fluff = noise(x * 12 + z * 9, y * 16 - z * 3, 7) - 0.5;
    const hairs = noise(x * 31 + z * 17, y * 23 - z * 13, 8) - 0.5;
    const deep = clamp(swell * 1.7) * (0.7 + 0.3 * clamp(thread * 1.8));
    return {
      colour: mix(scale(colour, 0.55), scale(colour, 1 + 0.22 * own + 0.3 * fluff + 0.3 * hairs), deep),
      leanAround: 0.7 * Math.cos(Math.PI * rib) + 0.35 * hairs,
      leanAlong: 0.3 * Math.cos(Math.PI * stitch) + 0.35 * fluff,
      open: 0.3 + 0.7 * deep,
    };
  };

/** Long soft hairs, as of a fur trim. */
export const fur =
  (colour: Color): Stuff =>
  (x, y, z) => {
    const tufts = clouds(x * 1.3 + z * 0.7, y * 1.3 - z * 0.6, 1, 3) - 0.5;
    const hairs = noise(x * 11 + z * 8 + tufts * 6, y * 5 - z * 6, 2) - 0.5;
    const fine = noise(x * 25 - z * 17, y * 13 + z * 21, 4) - 0.5;
    return {
      colour: scale(colour, 1 + 0.1 * fine),
      leanAround: 0.45 * tufts + 0.3 * hairs,
      leanAlong: 0.45 * tufts + 0.3 * hairs + 0.2 * fine,
      // Light comes through it.
      open: clamp(1 + 0.5 * tufts + 0.24 * hairs, 0.65, 1.15),
    };
  };

/** Short soft hairs that shine where they are seen from the side. */
export const plush =
  (colour: Color): Stuff =>
  (x, y, z) => {
    const wide = clouds(x * 0.9 + z * 0.5, y * 0.9 - z * 0.6, 3, 3) - 0.5;
    const fine = noise(x * 15 + z * 9, y * 15 - z * 11, 2) - 0.5;
    return {
      colour: scale(colour, 1 + 0.3 * wide + 0.3 * fine),
      leanAround: 0.4 * wide + 0.25 * fine,
      leanAlong: 0.4 * wide - 0.25 * fine,
      open: 1,
    };
  };

/** Braids of straw, sewn together in rings. */
export const straw =
  (colour: Color, rows: number): Stuff =>
  (x, y, z, u, v) => {
    const row = v * rows;
    const across = row - Math.floor(row);
    const long = u * 150 + Math.floor(row) * 0.37;
    const blade = long + (across < 0.5 ? across : 1 - across) * 1.6;
    const place = blade - Math.floor(blade);
    const own = noise(Math.floor(blade) * 2.3 + 0.5, Math.floor(row) * 3.1 + 0.5, 2) - 0.5;
    const age = clouds(x * 0.3, y * 0.3 + z * 0.3, 7, 2) - 0.5;
    const gap = smooth(0, 0.14, across) * smooth(1, 0.86, across);
    const thread = smooth(0, 0.2, place) * smooth(1, 0.8, place);
    return {
      colour: scale(colour, 1 + 0.3 * own + 0.3 * age),
      leanAround: 0.4 * (place - 0.5),
      leanAlong: 0.55 * (across - 0.5),
      open: (0.5 + 0.5 * gap) * (0.72 + 0.28 * thread),
    };
  };

function woven(x: number, y: number, z: number) {
  const weave = Math.sin(x * 42 + z * 30) * Math.sin(y * 42) * 0.5;
  const wide = clouds(x * 0.7 + z * 0.4, y * 0.7, 2, 3) - 0.5;
  return { light: 1 + 0.07 * weave + 0.2 * wide, leanAround: 0.1 * weave + 0.3 * wide, leanAlong: 0.3 * wide };
}

/** Woven cotton in panels, with a seam between two. */
export const cotton =
  (colour: Color, panels: number): Stuff =>
  (x, y, z, u, v) => {
    const panel = u * panels + 0.5;
    const seam = Math.abs(panel - Math.round(panel)) / panels;
    const stitches = Math.abs(seam - 0.0085) < 0.0012 ? 0.75 + 0.25 * Math.sin(v * 260) : 1;
    const { light, ...lean } = woven(x, y, z);
    return { colour: scale(colour, light * stitches), ...lean, open: 0.45 + 0.55 * smooth(0.0012, 0.004, seam) };
  };

/** Cotton over a stiff sheet, sewn on in rows along its edge. */
export const stitched =
  (colour: Color): Stuff =>
  (x, y, z, u, v) => {
    const row = v * 6.5;
    const far = Math.abs(row - Math.round(row));
    const isRow = far < 0.06 && v > 0.2 && v < 0.96;
    const { light, ...lean } = woven(x, y, z);
    return {
      colour: scale(colour, light * (isRow ? 0.78 + 0.22 * Math.sin(u * 900) : 1)),
      ...lean,
      leanAlong: lean.leanAlong + 0.5 * smooth(0.95, 1, v),
      open: (0.4 + 0.6 * smooth(0, 0.16, v)) * (1 - 0.18 * smooth(0.2, 0, far)),
    };
  };

/** Printed card with dots. */
export const dotted =
  (colour: Color, dots: Color): Stuff =>
  (_x, _y, _z, u, v) => {
    const row = v * 9;
    const count = Math.max(3, Math.round(17 * (1 - (Math.floor(row) + 0.5) / 9)));
    const [a, b] = [u * count + (Math.floor(row) % 2) * 0.5, row];
    const far = Math.hypot(a - Math.floor(a) - 0.5, b - Math.floor(b) - 0.5);
    return { colour: mix(dots, colour, smooth(0.24, 0.28, far)), leanAround: 0, leanAlong: 0, open: 1 };
  };

/** Polished metal shows a room: a light ceiling, windows and dark corners. */
export const metal =
  (colour: Color): Stuff =>
  (x, y, z, u) => {
    const room = clouds(u * 13 + 2, y * 0.35, 3, 2) + 0.25 * Math.sin(u * 44);
    const hammered = noise(x * 1.6 + z, y * 1.6, 5) - 0.5;
    const light = 0.3 + 1.5 * smooth(0.42, 0.8, room + 0.25 * hammered);
    return { colour: scale(colour, light), leanAround: 0.5 * hammered, leanAlong: 0.4 * hammered, open: 1 };
  };
