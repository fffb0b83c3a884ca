import { clamp, smooth } from '../../../art/kit/color.ts';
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
  /** How much brighter than the paint shining places are. */
  shine?: number;
  /** How much of the skin's light and shadow it takes on. */
  shade?: number;
  /** How light usually is what it covers, if that isn't skin: no paint is much lighter. */
  ground?: number;
}

/** How light lips are in good light. */
const usualLips = 0.6;

/** A face to put makeup on. All sizes are given in distances of the outer corners of the eyes. */
export class FaceCanvas {
  readonly photo: Photo;
  readonly colours: Colours;
  readonly unit: number;
  /** The mesh, in the canvas. */
  readonly points: readonly Place[];
  readonly #size: number;
  readonly #calm: Float32Array;
  readonly #bare: Float32Array;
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
    this.#bare = this.colours.light.slice();
    this.#calm = this.blur(this.#bare, 0.05);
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

  /** Paint takes on the skin's own light and shadow, and lets its grain through. */
  lay(mask: Mask, { colour, cover, shine = 0, shade = 0.5, ground: lips }: Paint): void {
    const { light, red, yellow } = this.colours;
    const [bright, ...tint] = ofHex(colour);
    // On dark skin, or in dim light, it would glow.
    const dim = clamp(this.skin[0] / 0.7, 0.7, 1);
    const ground = lips ?? this.skin[0];
    // Lips tell how much light falls on them: each paint is so much darker or lighter than they are, and never black.
    const dimmed = lips
      ? lips * clamp(bright / usualLips, 0.74 + 0.12 * smooth(0.55, 0.35, lips), 1.08)
      : Math.min(bright * dim * this.lit, ground + 0.02);
    // In rosy or yellow light, paint is rosier or yellower as well; black is still black.
    const lit = clamp(bright * 1.6);
    const [red0, yellow0] = tint.map(
      // In dim light skin has less of all colours, which is no colour of the light.
      (part, at) =>
        part +
        lit *
          clamp(
            (((this.skin[at + 1] as number) * 0.75) / clamp(this.skin[0], 0.35, 0.75) - 0.055) * 0.6,
            -0.07,
            lips && !at ? 0.012 : 0.035,
          ),
    );
    const [hazy, r, y] = inHaze([dimmed, red0 as number, yellow0 as number], this.#haze);
    const l = Math.min(hazy, Math.max(dimmed, ground * 0.95));
    // The darker a paint is, the less light and shade differ on it.
    const depth = (0.45 + shade) * clamp((1.1 * l) / ground, 0.55, 1);
    // All colours of a faded photo are pale: lips would be neon lights.
    const faded =
      (1 - 1.5 * clamp(this.#haze[0] - 0.2, 0, 0.12)) *
      (lips ? 0.85 * Math.sqrt(this.lit * dim) + 0.15 * this.lit * dim : this.lit * dim);
    // Nor does a warm powder take yellow from skin in dim light.
    const warm = lips ? 0 : smooth(0.03, 0.05, tint[1] as number);
    for (let at = 0; at < mask.length; at++) {
      const share = clamp((mask[at] as number) * cover);
      if (share < 0.004) continue;
      const own = light[at] as number;
      // Of cracked lips, much shine would make metal.
      const glint = Math.min(0.09, shine * Math.max(0, (this.#bare[at] as number) - (this.#calm[at] as number)));
      const wanted = clamp(l + Math.min(lips ? 0.25 : 0.12, own - ground) * depth + glint, 0.04, 0.99);
      light[at] = own + (wanted - own) * share;
      // In deep shade and in dark photos a colour is paler as well as darker. What shines on lips is the light itself.
      const gloss = lips ? 0.45 * smooth(0.05, 0.25, own - ground) : 0;
      const rich = Math.min(1, (1.15 * wanted) / bright) * faded * (1 - gloss);
      red[at] = (red[at] as number) + (r * rich - (red[at] as number)) * share;
      const golden = (yellow[at] as number) * warm * clamp(wanted / Math.max(0.05, own));
      yellow[at] = (yellow[at] as number) + (Math.max(y * rich, golden) - (yellow[at] as number)) * share;
    }
  }

  /** Metal and powders that shine throw back more light than skin does, but at most so much. What is bright already hardly changes. */
  gild(mask: Mask, colour: string, cover: number, most = 1): void {
    const { light, red, yellow } = this.colours;
    const [l, r, y] = ofHex(colour).map((part) => part * this.lit) as Seen;
    // What shines white has the tint of what it lies on, or it would be blue in warm light.
    const tinted = 0.15 + 0.85 * smooth(0.03, 0.08, Math.hypot(r, y));
    for (let at = 0; at < mask.length; at++) {
      const share = clamp((mask[at] as number) * cover);
      if (share < 0.004) continue;
      const own = light[at] as number;
      const fine = (this.#bare[at] as number) - (this.#calm[at] as number);
      const now = own + clamp(l + 0.5 * fine - own, 0, most) * share;
      light[at] = now;
      // Gold in the shade is bronze: as yellow as in the light, it would be green.
      const rich = clamp(now / l);
      red[at] = (red[at] as number) + (r + 0.06 * (1 - rich) - (red[at] as number)) * share * tinted;
      // In warm light gold is yellower than skin, too.
      const golden = Math.max(y * rich ** 1.5, Math.min(0.14, 1.35 * this.skin[2] * clamp(now / this.skin[0], 0, 1.1)));
      yellow[at] = (yellow[at] as number) + (golden - (yellow[at] as number)) * share * tinted;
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
