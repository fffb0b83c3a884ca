import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { grow, lightness, middleOf, pieces } from '../base/planes.ts';
import { levels } from '../base/tone.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import { foldsOf } from './folds.ts';
import { type Line, withoutLines } from './lines.ts';
import { longScratches } from './long-scratches.ts';
import { above, dustIn, isScratch, unrest, withoutStripes } from './spots.ts';

export interface Damage {
  /** What has to be painted anew. */
  holes: Mask;
  /** The photo without the light of its folds. */
  unfolded: Photo;
  /** How many pixels the torn edge takes. */
  torn: number;
  /** How many long scratches there are; stars, snow and confetti have none. */
  scratches: number;
  /** Whether there are only a few that go through much of the photo, and no flakes. */
  isSparse: boolean;
}

/** Around the lower end of the nose. */
const nostrils = [48, 4, 278, 327, 2, 98];

const apartBy = (a: readonly number[], b: readonly number[]) =>
  Math.hypot(...a.map((value, part) => value - (b[part] as number)));

/**
 * The colour of bare paper, if it shows. It is the same in all flakes, nothing in the photo is brighter, and they lie all
 * over it. Stars, buttons, badges and lamps fail at one of these.
 */
function paperIn(
  { data, width: w, height: h }: Photo,
  light: Float32Array,
  spots: readonly number[][],
  brightest: number,
  isWorn: boolean,
): number[] | undefined {
  const flakes = spots
    .map((piece) => {
      // Their edges are mixed with the photo.
      const inner = [...piece].sort((a, b) => (light[b] as number) - (light[a] as number));
      const own = inner.slice(0, Math.ceil(piece.length * 0.4));
      const colour = [0, 1, 2].map(
        (part) => own.reduce((sum, at) => sum + (data[at * 3 + part] as number), 0) / own.length,
      );
      const [first = 0] = piece;
      return { colour, corner: (first % w > w / 2 ? 1 : 0) + (first > (w * h) / 2 ? 2 : 0) };
    })
    .filter(({ colour }) => lightness(colour, 0) > brightest - 3);
  const alike = flakes.map(({ colour }) => flakes.filter((other) => apartBy(colour, other.colour) < 8));
  const most = alike.reduce((best, one) => (one.length > best.length ? one : best), []);
  const isEverywhere = [0, 1, 2, 3].every(
    (corner) => most.filter((flake) => flake.corner === corner).length > (isWorn ? 0 : 1),
  );
  if (most.length < (isWorn ? 6 : 10) || !isEverywhere) return undefined;
  return [0, 1, 2].map((part) => middleOf(most.map(({ colour }) => colour[part] as number)));
}

/** More specks of paper than this are a pattern, or snow. */
const mostDust = 150;

/** Where long scratches are, fine ones and dust that are nearly as light as the paper are damage too. */
function fineIn(
  { width: w, height: h }: Photo,
  light: Float32Array,
  thin: Float32Array,
  feature: Mask,
  { lines, paper }: { lines: readonly Line[]; paper: readonly number[] },
): Mask {
  const longest = Math.max(w, h);
  const bare = lightness(paper, 0);
  const isFine = Uint8Array.from(thin, (over, at) => {
    const ground = (light[at] as number) - over;
    return over > 17 && over > (bare - ground) * 0.5 && (feature[at] as number) < 0.5 ? 1 : 0;
  });
  const wide = Math.ceil(longest / 200);
  for (const { first, places, across, along } of lines)
    for (const [k, place] of places.entries())
      for (let step = -wide; step <= wide; step++) isFine[(place + step) * across + (first + k) * along] = 0;
  // The white lines of a checked shirt are darker than paper.
  const isPaper = (piece: readonly number[]) => {
    const own = piece.map((at) => light[at] as number).sort((one, other) => other - one);
    return (own[Math.floor(own.length / 10)] as number) > bare - 18;
  };
  const found = pieces(isFine, w).filter(isPaper);
  const scratches = found.filter((piece) => isScratch(piece, w, longest, true));
  const dust = found.filter((piece) => piece.length > 1 && piece.length < (longest / 160) ** 2);
  const fine = new Float32Array(w * h);
  for (const at of withoutStripes(scratches, w, longest).flat()) fine[at] = 1;
  if (dust.length < mostDust) for (const at of dust.flat()) fine[at] = 1;
  return fine;
}

/**
 * Scratches, flakes and torn edges: there the bare paper shows, always in one colour. Skin, hair and cloth have lights
 * as bright and as small, but softer at their edges, and none of them lie beside the people. `isWorn`: the photo has faded, and
 * has no colours, so that fewer flakes are proof enough.
 */
export async function damageOf(
  photo: Photo,
  faces: readonly Face[],
  people?: Mask,
  isWorn = false,
): Promise<Damage | undefined> {
  const { width: w, height: h, data } = photo;
  const longest = Math.max(w, h);
  const light = new Float32Array(w * h);
  for (let at = 0; at < light.length; at++) light[at] = lightness(data, at * 3);
  const [thin, wide] = [above(light, w, h, Math.ceil(longest / 75)), above(light, w, h, Math.round(longest / 38))];
  const feature = await insideRings(photo, faces, rings.mouth, nostrils, ...rings.eyes);

  const [brightest] = levels(photo, [0.998]) as [number];
  const isBright = new Uint8Array(w * h);
  for (let at = 0; at < isBright.length; at++) {
    const isAbove = (thin[at] as number) > 16 || (wide[at] as number) > 26;
    isBright[at] = (light[at] as number) > brightest * 0.87 && isAbove ? 1 : 0;
  }
  const step = Math.max(2, Math.round(longest / 260));
  /** Bare paper ends at once, lights on skin fade away. */
  const isSteep = (piece: number[]) => {
    const edge = piece.filter((at) => [-1, 1, -w, w].some((beside) => !isBright[at + beside]));
    const fall = (at: number) =>
      (light[at] as number) - Math.min(...[-1, 1, -w, w].map((beside) => light[at + beside * step] ?? 255));
    return middleOf(edge.map(fall)) > 20;
  };
  // The whites of eyes and teeth are no damage.
  const isFeature = (piece: number[]) =>
    piece.filter((at) => (feature[at] as number) > 0.5).length > piece.length * 0.6;
  const spots = pieces(isBright, w).filter((piece) => piece.length > 1 && !isFeature(piece));
  const colourOf = (piece: number[]) =>
    [0, 1, 2].map((part) => middleOf(piece.map((at) => data[at * 3 + part] as number)));
  const steep = new Set(spots.filter(isSteep));
  // Flakes lie on skin, sky and walls as well. The lights of a scene lie among leaves, bricks and patterns.
  const flakes = [...steep].filter(({ length }) => length > w * h * 1.2e-5 && length < w * h * 1.2e-3);
  const calmest = flakes.map((piece) => unrest(piece, light, isBright, w, step + 1)).sort((one, other) => one - other);
  const isAnywhere = (calmest[Math.floor(calmest.length * 0.3)] ?? 255) < 19;
  const paper = isAnywhere ? paperIn(photo, light, flakes, brightest, isWorn) : undefined;
  const crossing = longScratches(photo);
  // Light clothes have the colour of paper too, but aren't that small.
  const largest = w * h * 0.004;
  const unfolded = { ...photo, data: data.slice() };
  if (!paper) {
    if (!crossing) return undefined;
    const spots = new Float32Array(w * h);
    for (const piece of steep)
      if (piece.length < largest && apartBy(colourOf(piece), crossing.paper) < 14)
        for (const at of piece) spots[at] = 1;
    const fine = fineIn(photo, light, thin, feature, crossing);
    withoutLines(unfolded, crossing.lines, crossing.paper, spots);
    // The edge of a spot is mixed with what lies around it.
    const wider = grow(spots, w, h, longest / 160);
    return {
      holes: grow(fine, w, h, 1.9).map((value, at) => Math.max(value, wider[at] as number)),
      unfolded,
      torn: 0,
      scratches: crossing.lines.length,
      isSparse: true,
    };
  }
  const [red, green, blue] = paper as [number, number, number];
  const off = (colour: ArrayLike<number>, at = 0) =>
    Math.sqrt(
      (red - (colour[at] as number)) ** 2 +
        (green - (colour[at + 1] as number)) ** 2 +
        (blue - (colour[at + 2] as number)) ** 2,
    );
  const isPaper = (colour: ArrayLike<number>, at = 0) => off(colour, at) < 42;
  const bare = [...steep].filter((piece) => isPaper(colourOf(piece)));
  const found = new Float32Array(w * h);
  const mark = (piece: number[]) => {
    if (piece.length < largest) for (const at of piece) found[at] = 1;
  };
  for (const piece of bare) mark(piece);
  // Beside light skin only the exact colour tells, and dust is too small for any.
  const isSame = isBright.map((on, at) => (on && off(data, at * 3) < 20 ? 1 : 0));
  for (const piece of pieces(isSame, w))
    if (piece.length > 1 && (piece.length < largest / 10 || isSteep(piece)) && !isFeature(piece)) mark(piece);
  // On people only what is nearly as bright as paper counts: noses and folds shine too.
  const standsOut = (level: number) =>
    isBright.map((_, at) =>
      (thin[at] as number) > level && (feature[at] as number) < 0.5 && (!people?.[at] || off(data, at * 3) < 75)
        ? 1
        : 0,
    );
  for (const piece of pieces(standsOut(17), w)) if (piece.length < (longest / 110) ** 2) mark(piece);

  const scratches = withoutStripes(
    pieces(standsOut(24), w).filter((piece) => isScratch(piece, w, longest)),
    w,
    longest,
  );
  for (const at of scratches.flat()) found[at] = 1;
  // Scratches and cracks go on more faintly.
  const isLine = isBright.map((_, at) =>
    found[at] || ((thin[at] as number) > (people?.[at] ? 24 : 8) && (feature[at] as number) < 0.5) ? 1 : 0,
  );
  for (const piece of pieces(isLine, w))
    if (piece.filter((at) => found[at]).length > piece.length * 0.3) for (const at of piece) found[at] = 1;
  // In a fold, paper is worn and a little darker.
  const worn = [0, 1, 2].map((part) => middleOf(bare.map((piece) => colourOf(piece)[part] as number)));
  const changed = withoutLines(unfolded, [...(crossing?.lines ?? []), ...foldsOf(thin, w, h)], worn, found);
  for (let at = 0; at < changed.length; at++)
    if (changed[at] && lightness(unfolded.data, at * 3) < brightest * 0.8) found[at] = 0;
  const around = grow(feature, w, h, longest / 100);
  const dark = light.map((value) => -value);
  for (const at of [...dustIn(light, around, w, h, step), ...dustIn(dark, around, w, h, step)]) found[at] = 1;
  return {
    holes: grow(found, w, h, 1.9),
    unfolded,
    torn: tornEdge(photo, isPaper),
    scratches: scratches.length,
    isSparse: false,
  };
}

/** A torn edge shows paper all along the border. How far in does it reach? */
function tornEdge(
  { data, width: w, height: h }: Photo,
  isPaper: (colour: ArrayLike<number>, at: number) => boolean,
): number {
  const longest = Math.max(w, h);
  const ring = (far: number) => {
    const places: number[] = [];
    for (let x = far; x < w - far; x++) places.push(far * w + x, (h - 1 - far) * w + x);
    for (let y = far; y < h - far; y++) places.push(y * w + far, y * w + w - 1 - far);
    return places.filter((at) => isPaper(data, at * 3)).length / places.length;
  };
  let torn = 0;
  if (ring(1) > 0.6) while (torn < longest * 0.09 && ring(torn + 1) > 0.12) torn++;
  return torn && torn + Math.round(longest / 70);
}
