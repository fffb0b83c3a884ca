import { clamp } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { rings } from '../../base/mesh.ts';
import { see, side as seenSide } from '../../base/parts.ts';
import { drawnMask, type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { type Seen, seen } from '../../base/seen.ts';
import { type Colours, coloursOf, hazeOf, inHaze, ofHex, toPhoto } from '../colours.ts';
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

  line(places: readonly Place[], width: number): Promise<Mask> {
    const form = `fill="none" stroke="#000" stroke-linejoin="round" stroke-linecap="round"`;
    return drawnMask(`<polyline points="${listed(places)}" ${form} stroke-width="${this.unit * width}"/>`, this.photo);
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
  lay(mask: Mask, { colour, cover, shine = 0, shade = 0.5, ground = this.skin[0] }: Paint): void {
    const { light, red, yellow } = this.colours;
    const [bright, ...tint] = ofHex(colour);
    // On dark skin, or in dim light, it would glow.
    const dimmed = Math.min(bright * clamp(this.skin[0] / 0.66, 0.72, 1), ground + 0.02);
    // In rosy or yellow light, paint is rosier or yellower as well; black is still black.
    const lit = clamp(bright * 1.6);
    const [red0, yellow0] = tint.map(
      (part, at) => part + lit * clamp(((this.skin[at + 1] as number) - 0.055) * 0.6, -0.03, 0.03),
    );
    const [l, r, y] = inHaze([dimmed, red0 as number, yellow0 as number], this.#haze);
    for (let at = 0; at < mask.length; at++) {
      const share = clamp((mask[at] as number) * cover);
      if (share < 0.004) continue;
      const own = light[at] as number;
      // Of cracked lips, much shine would make metal.
      const glint = Math.min(0.09, shine * Math.max(0, (this.#bare[at] as number) - (this.#calm[at] as number)));
      const wanted = clamp(l + Math.min(0.12, own - ground) * (0.45 + shade) + glint, 0.04, 0.99);
      light[at] = own + (wanted - own) * share;
      // In deep shade and in dark photos a colour is paler as well as darker.
      const rich = Math.min(1, (1.3 * wanted) / bright);
      red[at] = (red[at] as number) + (r * rich - (red[at] as number)) * share;
      yellow[at] = (yellow[at] as number) + (y * rich - (yellow[at] as number)) * share;
    }
  }

  lighten(mask: Mask, by: number): void {
    const { light } = this.colours;
    for (let at = 0; at < mask.length; at++) light[at] = (light[at] as number) + (mask[at] as number) * by;
  }

  /** The photo with what was painted. */
  done(): Promise<Photo> {
    return putBack(this.whole, this.cut, toPhoto(this.colours, this.photo), true);
  }
}

const listed = (places: readonly Place[]) => places.map(([x, y]) => `${x.toFixed(1)},${y.toFixed(1)}`).join(' ');

export const between = (a: Place, b: Place, share: number): Place => [
  a[0] + (b[0] - a[0]) * share,
  a[1] + (b[1] - a[1]) * share,
];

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
