import { clamp } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import { see, side as seenSide } from '../../base/parts.ts';
import { drawnMask, type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { type Seen, seen } from '../../base/seen.ts';
import { brightest, type Colours, coloursOf, hazeOf, inHaze, ofHex, toPhoto } from '../colours.ts';
import { type Cut, cutOut, type Place, putBack } from './cut.ts';
import { skinOf } from './face.ts';

export interface Paint {
  colour: string;
  /** How much of it shows, from 0 to 1. */
  cover: number;
  /** How much of the skin's light and shadow it takes on. */
  shade?: number;
}

/** What makeup lies on, as it looks in white light. */
const usual = { skin: '#d9a98f', lips: '#bd7a70' };

/** What each of the eye's three cones sees of a colour, and back: light multiplies there. */
const conesOf = ([light, red, yellow]: Seen): Seen => [
  light + 0.3963377774 * red + 0.2158037573 * yellow,
  light - 0.1055613458 * red - 0.0638541728 * yellow,
  light - 0.0894841775 * red - 1.291485548 * yellow,
];
const seenBy = ([l, m, s]: Seen): Seen => [
  0.2104542553 * l + 0.793617785 * m - 0.0040720468 * s,
  1.9779984951 * l - 2.428592205 * m + 0.4505937099 * s,
  0.0259040371 * l + 0.7827717662 * m - 0.808675766 * s,
];

/** A face to put makeup on. All sizes are given in distances of the outer corners of the eyes. */
export class FaceCanvas {
  readonly photo: Photo;
  readonly colours: Colours;
  readonly unit: number;
  /** The mesh, in the canvas. */
  readonly points: readonly Place[];
  readonly #size: number;
  readonly #haze: Seen;
  /** How much light falls on the face: 1 in a well-lit photo. In the dark, as much colour as there would glow. */
  readonly lit: number;

  private constructor(
    readonly whole: Photo,
    readonly face: Face,
    private readonly cut: Cut,
    readonly skin: Seen,
  ) {
    this.photo = cut.photo;
    this.#size = cut.photo.width;
    this.colours = coloursOf(cut.photo);
    this.points = face.points.map((place) => cut.inside(place));
    const [a, b] = [this.points[33] as Place, this.points[263] as Place];
    this.unit = Math.hypot(a[0] - b[0], a[1] - b[1]);
    this.#haze = hazeOf(cut.photo);
    const near = brightest(cut.photo);
    this.lit = clamp((near * 2 + Math.max(near, usualLights(whole))) / 2.5, 0.5, 1);
  }

  static async of(photo: Photo, face: Face): Promise<FaceCanvas> {
    const { left, top, right, bottom } = face;
    const side = Math.max(bottom - top, right - left) * 1.25;
    const cut = await cutOut(photo, [(left + right) / 2, (top + bottom) / 2], side, 420, 900);
    return new FaceCanvas(photo, face, cut, seen(skinOf(photo, face), 0));
  }

  /** How many pixels of the photo one of the canvas is wide. */
  get scale(): number {
    return this.cut.side / this.#size;
  }

  /** The face as it would have been found in the canvas. */
  get faceInside(): Face {
    return { ...this.face, points: this.points as Point[] };
  }

  at(points: readonly number[]): Place[] {
    return points.map((point) => this.points[point] as Place);
  }

  blur(mask: Mask, by: number): Mask {
    return soften(mask, this.#size, this.#size, this.unit * by);
  }

  area(places: readonly Place[]): Promise<Mask> {
    return drawnMask(`<polygon points="${listed(places)}"/>`, this.photo);
  }

  lines(lines: readonly { points: readonly number[]; width: number }[]): Promise<Mask> {
    const form = `fill="none" stroke="#000" stroke-linejoin="round" stroke-linecap="round"`;
    const svg = lines.map(
      ({ points, width }) =>
        `<polyline points="${listed(this.at(points))}" ${form} stroke-width="${this.unit * width}"/>`,
    );
    return drawnMask(svg.join(''), this.photo);
  }

  /** Slanting spots, such as cheeks. */
  spots(spots: readonly { at: Place; rx: number; ry: number; turn?: number }[]): Promise<Mask> {
    const roll = (this.face.roll * 180) / Math.PI;
    const svg = spots.map(({ at: [x, y], rx, ry, turn = 0 }) => {
      const size = `rx="${rx * this.unit}" ry="${ry * this.unit}"`;
      return `<ellipse cx="${x}" cy="${y}" ${size} transform="rotate(${roll + turn} ${x} ${y})"/>`;
    });
    return drawnMask(svg.join(''), this.photo);
  }

  /** Where the face is, with a soft edge. */
  oval = async (): Promise<Mask> => this.blur(await this.area(this.at(rings.oval)), 0.04);

  /** Where hair is, also before the face; beards are none. */
  async hair(): Promise<Mask> {
    const size = this.#size;
    const { kinds } = await see(this.photo, { x: size / 2, y: size / 2, width: size, height: size });
    return resizeMask(kinds[0], { width: seenSide, height: seenSide }, size, size);
  }

  /** Paint that covers, as on a drawing or an iris: it takes on the skin's light and shadow, and lets its grain through. */
  lay(mask: Mask, { colour, cover, shade = 0.5 }: Paint): void {
    const { light, red, yellow } = this.colours;
    const [bright, ...tint] = ofHex(colour);
    // On dark skin, or in dim light, it would glow.
    const dim = clamp(this.skin[0] / 0.7, 0.7, 1) * this.lit;
    const ground = this.skin[0];
    const dimmed = Math.min(bright * dim, ground + 0.02);
    // In rosy or yellow light, paint is rosier or yellower as well; black is still black.
    const lit = clamp(bright * 1.6);
    const [red0, yellow0] = tint.map(
      // In dim light skin has less of all colours, which is no colour of the light.
      (part, at) =>
        part +
        lit * clamp((((this.skin[at + 1] as number) * 0.75) / clamp(ground, 0.35, 0.75) - 0.055) * 0.6, -0.07, 0.035),
    );
    const [hazy, r, y] = inHaze([dimmed, red0 as number, yellow0 as number], this.#haze);
    const l = Math.min(hazy, Math.max(dimmed, ground * 0.95));
    // The darker a paint is, the less light and shade differ on it.
    const depth = (0.45 + shade) * clamp((1.1 * l) / ground, 0.55, 1);
    for (let at = 0; at < mask.length; at++) {
      const share = clamp((mask[at] as number) * cover);
      if (share < 0.004) continue;
      const own = light[at] as number;
      const wanted = clamp(l + Math.min(0.12, own - ground) * depth, 0.04, 0.99);
      light[at] = own + (wanted - own) * share;
      // In deep shade and in dark photos a colour is paler as well as darker.
      const rich = Math.min(1, (1.15 * wanted) / bright) * dim;
      red[at] = (red[at] as number) + (r * rich - (red[at] as number)) * share;
      yellow[at] = (yellow[at] as number) + (y * rich - (yellow[at] as number)) * share;
    }
  }

  /**
   * As makeup does it: each pixel changes by what paint throws back beside the usual colour of what it covers, and so keeps its own
   * light, shade and grain.
   */
  tint(mask: Mask, { colour, cover }: Paint, on: keyof typeof usual): void {
    const { light, red, yellow } = this.colours;
    const [paint, bare] = [ofHex(colour), ofHex(usual[on])].map(conesOf) as [Seen, Seen];
    const times = paint.map((part, at) => Math.log(part / (bare[at] as number)));
    // In red or yellow light lips are colourful already: with paint they would be neon lights.
    const [bright, ...hue] = ofHex(colour);
    const most = on === 'lips' ? (0.88 * Math.hypot(...hue)) / bright : 1;
    for (let at = 0; at < mask.length; at++) {
      const share = clamp((mask[at] as number) * cover, 0, 1.5);
      if (share < 0.004) continue;
      const own: Seen = [light[at] as number, red[at] as number, yellow[at] as number];
      const made = seenBy(conesOf(own).map((part, place) => part * Math.exp((times[place] as number) * share)) as Seen);
      // No lipstick is much lighter than lips, or it is a highlighter pen.
      const dimmer = on === 'lips' ? Math.min(1, (1.08 * own[0]) / Math.max(1e-3, made[0])) : 1;
      const [l, r, y] = made.map((part) => part * dimmer) as Seen;
      const richest = Math.max(most, (1.25 * Math.hypot(own[1], own[2])) / Math.max(0.05, own[0]));
      const pale = Math.min(1, (richest * l) / Math.max(1e-3, Math.hypot(r, y))) ** share;
      light[at] = Math.min(0.99, l);
      red[at] = r * pale;
      // Paler, but as warm as the light: lilac lips belong to another photo.
      yellow[at] = Math.max(y * pale, Math.min(y, (0.85 * own[2] * l) / Math.max(0.05, own[0])));
    }
  }

  /** The photo with what was painted. */
  done(): Promise<Photo> {
    return putBack(this.whole, this.cut, toPhoto(this.colours, this.photo), true);
  }
}

/** How light the lights of a whole photo are, by some of its pixels. */
function usualLights({ data }: Photo): number {
  const step = Math.max(1, Math.floor(data.length / 3 / 3000)) * 3;
  const lights: number[] = [];
  for (let at = 0; at < data.length; at += step) lights.push(seen(data, at)[0]);
  return lights.sort((a, b) => a - b)[Math.floor(lights.length * 0.96)] ?? 1;
}

const listed = (places: readonly Place[]) => places.map(([x, y]) => `${x.toFixed(1)},${y.toFixed(1)}`).join(' ');

export const middleOf = (places: readonly Place[]): Place => [
  places.reduce((sum, [x]) => sum + x, 0) / places.length,
  places.reduce((sum, [, y]) => sum + y, 0) / places.length,
];

/** How much of an area a mask covers. */
export function shareOf(mask: Mask, area: Mask): number {
  let [both, all] = [0, 1e-6];
  for (let at = 0; at < area.length; at++) {
    both += (area[at] as number) * (mask[at] as number);
    all += area[at] as number;
  }
  return both / all;
}
