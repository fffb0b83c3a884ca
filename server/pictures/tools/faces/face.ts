import { clamp } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { crop, resize } from '../../base/photo.ts';
import { lightness, soften } from '../../base/planes.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { cutOut } from './cut.ts';

/** Those that can be seen well enough to be changed, the largest first, in pixels of `photo.at(longest)`. */
export async function clearFaces(photo: UserPhoto, longest: number): Promise<[Face, ...Face[]]> {
  const [whole, faces] = [await photo.at(longest), await photo.faces(longest)];
  // The mesh is never sure of drawn faces.
  const isClear = await Promise.all(faces.map(async (face) => face.score > 0.7 || (await isDrawn(whole, face))));
  const [first, ...others] = faces.filter((_, at) => isClear[at]);
  if (!first) throw new Refusal('Choose a close photo that shows the face from the front.');
  return [first, ...others];
}

export const faceIn = async (photo: UserPhoto, longest: number): Promise<Face> => (await clearFaces(photo, longest))[0];

export const tallOf = ({ top, bottom }: Face) => bottom - top;

/** The share of a photo that has to differ before anybody sees that its face has changed. */
export const leastOf = ({ width, height }: Photo, face: Face) => (0.008 * tallOf(face) ** 2) / (width * height);

/** Whether a face is drawn: calm areas between hard lines. Photos have the same grain all over. */
export async function isDrawn(photo: Photo, face: Face): Promise<boolean> {
  const { left, top, right, bottom } = face;
  const cut = await cutOut(photo, [(left + right) / 2, (top + bottom) / 2], tallOf(face) * 0.8);
  const size = 160;
  const { data } = await resize(cut.photo, size, size);
  const light = new Float32Array(size * size).map((_, at) => lightness(data, at * 3));
  const soft = soften(light, size, size, 2);
  const grain = light.map((value, at) => Math.abs(value - (soft[at] as number))).sort();
  const [usual, some, lines] = [0.5, 0.8, 0.97].map((share) => grain[Math.floor(grain.length * share)] as number) as [
    number,
    number,
    number,
  ];
  // Smooth skin beside black hair is as calm, but hair has everything between.
  return lines > 18 * usual && lines > 5 * some;
}

/** Pixels of a face across. With fewer, it is a blur. */
export const narrowest = 90;
/**
 * What the finest lines of a face that small still have of its light and shade, at the least: with the hair around it, and without.
 * A blurred one has hardly any. Pale skin in dark hair has so much light and shade that its lines seem faint.
 */
const leastClear = { whole: 0.13, inside: 0.16 };

/** Whether a face still has fine lines when it is only `least` pixels wide. Soft light has little contrast, but is no blur. */
export async function isClear(photo: Photo, { left, right, top, bottom }: Face, least = narrowest): Promise<boolean> {
  const [x, y] = [Math.max(0, Math.floor(left)), Math.max(0, Math.floor(top))];
  const width = Math.floor(Math.min(photo.width, right) - x);
  const height = Math.floor(Math.min(photo.height, bottom) - y);
  if (width < least) return false;
  const near = await crop(photo, { left: x, top: y, width, height });
  const face = await resize(near, least, (height * least) / width);
  const blurred = await resize(await resize(face, face.width / 2, face.height / 2), face.width, face.height);
  const linesIn = (reach: number) => {
    const [lights, lines]: [number[], number[]] = [[], []];
    for (let at = 0; at < face.data.length; at++) {
      const pixel = Math.floor(at / 3);
      const across = (2 * (pixel % face.width)) / face.width - 1;
      const down = (2 * Math.floor(pixel / face.width)) / face.height - 1;
      if (Math.hypot(across / 0.75, down / 0.85) > reach) continue;
      const value = face.data[at] as number;
      if (at % 3 === 1) lights.push(value);
      lines.push(Math.abs(value - (blurred.data[at] as number)));
    }
    const at = (values: number[], share: number) => values[Math.floor(values.length * share)] as number;
    lights.sort((a, b) => a - b);
    lines.sort((a, b) => a - b);
    return at(lines, 0.97) / Math.max(1, at(lights, 0.95) - at(lights, 0.05));
  };
  return linesIn(2) > leastClear.whole || linesIn(1) > leastClear.inside;
}

const far = (a: Point, b: Point) => Math.max(1e-3, Math.hypot(a[0] - b[0], a[1] - b[1]));

/** How far a head is turned aside: 0 from the front, 1 half from the side; above 1.6 an eye or half the mouth is hidden. */
export function turned({ points }: Face): number {
  const [left, middle, right] = [78, 13, 308].map((at) => points[at] as Point) as [Point, Point, Point];
  return Math.abs(Math.log(far(left, middle) / far(middle, right))) / 0.7;
}

/** Above this a head is seen in profile: half of the face is only guessed. */
export const mostTurned = 2.2;

/** Whether a head is tilted so far that the mesh, which took it for a straighter one, lies beside eyes and mouth. */
export function isAskew({ points, roll }: Face): boolean {
  const [[x, y], [u, v]] = [points[33], points[263]] as [Point, Point];
  return Math.abs(Math.atan2(v - y, u - x) - roll) > 0.2;
}

type Rgb = [red: number, green: number, blue: number];

/** What a face has at some points of its mesh, from dark to light. */
export function coloursAt({ data, width, height }: Photo, { points }: Face, places: readonly number[]): Rgb[] {
  const found = places.map((point): Rgb => {
    const [x, y] = points[point] as Point;
    const at = (clamp(Math.round(y), 0, height - 1) * width + clamp(Math.round(x), 0, width - 1)) * 3;
    return [data[at] as number, data[at + 1] as number, data[at + 2] as number];
  });
  return found.sort((a, b) => lightness(a, 0) - lightness(b, 0));
}

/** The colour of a face's skin, from where lips, hair and shadows are least likely. */
export const skinOf = (photo: Photo, face: Face) =>
  coloursAt(photo, face, [50, 280, 205, 425, 101, 330, 151])[4] as Rgb;
