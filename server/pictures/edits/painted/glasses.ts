/*
 * Draws glasses as one SVG layer over the whole photo and blends it into a copy, with a soft
 * shadow below. Each face gives three axes in space, and the shapes are laid out along these in
 * widths of the face, so glasses turn and tilt with the head. `withGlasses` picks a shape for each
 * face, `drawn` turns it into paths by way of `headOf`, and sharp renders the lot at the size of
 * the photo.
 */
import sharp from 'sharp';
import type { Face, Point } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { lightness, soften } from '../../base/planes.ts';

/** One half of a pair of glasses, in widths of the face from the bridge of the nose: to the side, and down. */
interface Shape {
  /**
   * Measured for the half on the positive side; `drawn` mirrors it for the other one.
   */
  middle: readonly [number, number];
  half: readonly [number, number];
  /** 2 is round, more has corners. */
  corners: number;
  /** How much wider the upper edge is than the lower one. */
  flare: number;
  /** How far the outer upper corner rises, and the outer lower one sinks. */
  rise: number;
  sink: number;
  /**
   * Width of the line around a lens, in widths of the face like the other measures.
   */
  rim: number;
  frame: string;
  /** From above to below. */
  lens: readonly [string, string];
}

const shapes: readonly [Shape, Shape, Shape, Shape] = [
  {
    ...{ middle: [0.235, 0.035], half: [0.185, 0.142], corners: 3, flare: 0.12, rise: 0.025, sink: 0 },
    ...{ rim: 0.026, frame: '#17161a', lens: ['#0c0d10', '#33322f'] },
  },
  {
    ...{ middle: [0.225, 0.045], half: [0.165, 0.16], corners: 2.1, flare: 0, rise: 0, sink: 0 },
    ...{ rim: 0.012, frame: '#c79a4a', lens: ['#20170f', '#6b4a2c'] },
  },
  {
    ...{ middle: [0.23, 0.055], half: [0.19, 0.155], corners: 2.5, flare: 0.1, rise: 0, sink: 0.035 },
    ...{ rim: 0.012, frame: '#b9bcc2', lens: ['#14181a', '#4c5a50'] },
  },
  {
    ...{ middle: [0.24, 0.035], half: [0.195, 0.15], corners: 2.7, flare: 0.14, rise: 0.06, sink: 0 },
    ...{ rim: 0.028, frame: '#4a2a1a', lens: ['#21130d', '#6e4632'] },
  },
];

type Place = readonly [number, number];
type Vector = readonly [number, number, number];
const minus = (a: Vector, b: Vector): Vector => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
const dot = (a: Vector, b: Vector) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
const times = (a: Vector, by: number): Vector => [a[0] * by, a[1] * by, a[2] * by];
/**
 * A vector without length stays zero instead of becoming NaN.
 */
const unit = (a: Vector): Vector => times(a, 1 / (Math.hypot(...a) || 1));

/** Where something lies in the photo that is worn on a head, however it is held. */
function headOf({ points }: Face): { wide: number; at: (across: number, down: number, ahead: number) => Place } {
  const [left, right, brow, chin, bridge] = [234, 454, 10, 152, 168].map((at) => points[at] as Point) as [
    Point,
    Point,
    Point,
    Point,
    Point,
  ];
  // Depth counts here too, so a head turned aside does not get smaller glasses.
  const wide = Math.hypot(...minus(right, left));
  const x = unit(minus(right, left));
  const along = minus(chin, brow);
  // Takes out what runs along `x`, so that the two axes are at right angles even if brow and chin
  // are not quite square to the sides of the face.
  const y = unit(minus(along, times(x, dot(along, x))));
  // The cross product of `y` and `x`. For a level head seen from the front it is (0, 0, -1), so
  // steps ahead move nothing in the photo until the head turns or nods.
  const ahead: Vector = [x[2] * y[1] - x[1] * y[2], x[0] * y[2] - x[2] * y[0], x[1] * y[0] - x[0] * y[1]];
  return {
    wide,
    // Depth is dropped at the end: the places are pixels in the photo, without perspective.
    at: (u, v, out) => [
      bridge[0] + (x[0] * u + y[0] * v + ahead[0] * out) * wide,
      bridge[1] + (x[1] * u + y[1] * v + ahead[1] * out) * wide,
    ],
  };
}

const pathOf = (places: readonly Place[]) => `M${places.map(([x, y]) => `${x.toFixed(1)} ${y.toFixed(1)}`).join('L')}`;

function drawn(face: Face, shape: Shape, id: string, isDark: boolean): string {
  const { at, wide } = headOf(face);
  // Frames bend around a face.
  const on = (u: number, v: number) => at(u, v, 0.06 - 0.34 * u * u);
  const { middle, half, corners, flare, rise, sink, rim, frame, lens } = shape;
  const parts = [-1, 1].map((side) => {
    // 49 places for 48 steps, so the last one meets the first.
    const edge = Array.from({ length: 49 }, (_, step): Place => {
      const angle = (step / 48) * Math.PI * 2;
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
      // A superellipse. With 2 corners the exponent is 1 and the edge is round; with 3, the place
      // at 45 degrees moves out from 0.71 to 0.79 on both axes.
      const [u, v] = [Math.sign(cos) * Math.abs(cos) ** (2 / corners), Math.sign(sin) * Math.abs(sin) ** (2 / corners)];
      const outer = Math.max(0, u);
      // A negative `v` is the upper half, where `rise` lifts the edge. Below, the two minus signs
      // cancel out and `sink` lowers it. Both work only on the outer side, since `outer` is 0
      // towards the nose.
      const down = middle[1] + half[1] * v - (v < 0 ? rise * outer ** 2 : -sink * outer);
      return on(side * (middle[0] + half[0] * u * (1 - flare * v)), down);
    });
    const [top, bottom] = [on(side * middle[0], middle[1] - half[1]), on(side * middle[0], middle[1] + half[1])];
    // These shifts are not multiplied by `side`, so the reflection slants the same way on both
    // lenses, as from one light.
    const [lit, unlit] = [
      on(side * middle[0] - 0.2, middle[1] - half[1]),
      on(side * middle[0] + 0.1, middle[1] + half[1]),
    ];
    const hinge = on(side * (middle[0] + half[0] * 0.98), middle[1] - half[1] * 0.5 - rise * 0.8);
    const ear = at(side * 0.5, -0.02, -0.75);
    // An arm shows only if the ear lies further out in the photo than the hinge, by more than 3%
    // of the face's width. On the far side of a turned head it does not.
    const isSeen = (ear[0] - hinge[0]) * side > wide * 0.03;
    const stroke = (width: number) =>
      `fill="none" stroke-linecap="round" stroke-linejoin="round" stroke-width="${(width * wide).toFixed(1)}"`;
    // All faces share one SVG, so gradient names need both the face and the side, or a lens would
    // take the gradient of another.
    const name = `${id}${side > 0 ? 'r' : 'l'}`;
    const ends = ([x1, y1]: Place, [x2, y2]: Place) =>
      `gradientUnits="userSpaceOnUse" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}"`;
    const glass = isDark
      ? `<linearGradient id="${name}g" ${ends(top, bottom)}><stop offset="0" stop-color="${lens[0]}" stop-opacity=".97"/><stop offset="1" stop-color="${lens[1]}" stop-opacity=".82"/></linearGradient><path d="${pathOf(edge)}Z" fill="url(#${name}g)"/>`
      : '';
    // Later parts cover earlier ones: arm, glass, reflection, rim, then the light on it. That
    // light follows steps 26 to 39, about 195 to 293 degrees, where the edge is above the middle.
    return [
      // Behind an ear, or below hair, it is no more to be seen.
      isSeen
        ? `<linearGradient id="${name}a" ${ends(hinge, ear)}><stop offset=".45" stop-color="${frame}"/><stop offset=".8" stop-color="${frame}" stop-opacity="0"/></linearGradient><path d="${pathOf([hinge, ear])}" stroke="url(#${name}a)" ${stroke(Math.max(0.02, rim))}/>`
        : '',
      glass,
      `<linearGradient id="${name}s" ${ends(lit, unlit)}><stop offset=".05" stop-color="#dfe9f4" stop-opacity="${isDark ? 0.42 : 0.3}"/><stop offset=".42" stop-color="#dfe9f4" stop-opacity=".05"/><stop offset=".5" stop-color="#dfe9f4" stop-opacity="${isDark ? 0.14 : 0.1}"/><stop offset=".62" stop-color="#dfe9f4" stop-opacity="0"/></linearGradient><path d="${pathOf(edge)}Z" fill="url(#${name}s)"/>`,
      `<path d="${pathOf(edge)}Z" stroke="${frame}" ${stroke(rim)}/>`,
      // Light on the upper rim.
      `<path d="${pathOf(edge.slice(26, 40))}" stroke="#fff" stroke-opacity=".28" ${stroke(rim * 0.25)}/>`,
    ].join('');
  });
  const inner = middle[0] - half[0];
  const [from, over, to] = [on(-inner, -0.01), on(0, -0.045), on(inner, -0.01)];
  // A place turns into "x,y" when it is put into the text, which is what a path expects.
  const bridge = `<path d="M${from}Q${over} ${to}" fill="none" stroke="${frame}" stroke-width="${(Math.max(0.016, rim * 0.9) * wide).toFixed(1)}"/>`;
  return parts.join('') + bridge;
}

/** Puts glasses on faces, as those hold their heads. `colour` is that of the frame, if one was named. */
export async function withGlasses(
  photo: Photo,
  faces: readonly Face[],
  { turn, isDark, colour, isGrey }: { turn: number; isDark: boolean; colour?: string | undefined; isGrey: boolean },
): Promise<Photo> {
  const { width: w, height: h } = photo;
  // Neighbouring faces get different shapes, which repeat after four.
  const inner = faces.map((face, index) => {
    const shape = shapes[(turn + index) % 4] as Shape;
    return drawn(face, colour ? { ...shape, frame: colour } : shape, `f${index}`, isDark);
  });
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}">${inner.join('')}</svg>`;
  const layer = await sharp(Buffer.from(svg), { unlimited: true }).ensureAlpha().raw().toBuffer();
  const cover = Float32Array.from({ length: w * h }, (_, at) => (layer[at * 4 + 3] as number) / 255);
  // The tallest face sets blur and drop of the shadow for all of them. There has to be at least
  // one face, as the maximum of nothing is -Infinity.
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const shade = soften(cover, w, h, tall / 40);
  const below = Math.round(tall / 34);
  const data = photo.data.slice();
  for (let at = 0; at < cover.length; at++) {
    // Looks up by the drop of the shadow, which moves it down. In the first rows the index is
    // negative and there is no shadow.
    const thrown = shade[at - below * w] ?? 0;
    const own = cover[at] as number;
    if (own === 0 && thrown < 0.004) continue;
    // A shadow of 0.5 leaves 0.81 of the light.
    const dark = 1 - 0.38 * thrown;
    const grey = isGrey ? lightness(layer, at * 4) : 0;
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] =
        (photo.data[at * 3 + part] as number) * dark * (1 - own) +
        (isGrey ? grey : (layer[at * 4 + part] as number)) * own;
  }
  return { ...photo, data };
}
