import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { type Face, type Point, placedFace } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { readableFaces } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { lipsOf, skinOf, turned } from '../tools/faces/face.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import type { Ink } from './inks.ts';
import { blurred, lightOf } from './lines.ts';

/**
 * The colour of each person's own skin, the same all over a face: few inks must not make everybody pale. Beards and dark glasses
 * are left out.
 */
export async function ownSkin(photo: Photo, skin: Mask, face: number): Promise<Photo> {
  const by = Math.max(1, face / 12);
  const small = await resize(photo, photo.width / by, photo.height / by);
  const { width: w, height: h, data } = small;
  const all = await resizeMask(skin, photo, w, h);
  const light = all.map((value, at) => value * lightness(data, at * 3));
  const [near, bright] = [soften(all, w, h, 6), soften(light, w, h, 6)];
  const cover = all.map((value, at) => {
    const usual = (bright[at] as number) / Math.max(0.003, near[at] as number);
    return value * (0.02 + smooth(0.5, 0.75, lightness(data, at * 3) / Math.max(1, usual)));
  });
  const around = soften(cover, w, h, 6);
  for (let part = 0; part < 3; part++) {
    const sums = soften(
      cover.map((value, at) => value * (data[at * 3 + part] as number)),
      w,
      h,
      6,
    );
    for (let at = 0; at < w * h; at++)
      data[at * 3 + part] = (sums[at] as number) / Math.max(1e-4, around[at] as number);
  }
  return resize(small, photo.width, photo.height);
}

/** Where glasses and beards are. */
function isHidden(face: Face | undefined, x: number, y: number): boolean {
  if (!face || x < face.left || x > face.right) return false;
  const down = (y - face.top) / (face.bottom - face.top);
  return (down > 0.2 && down < 0.45) || (down > 0.62 && down < 1.05);
}

/** How light skin is when nothing shines on it, from 0 to 1 for each face, and whose skin each pixel is. */
interface SkinLight {
  lights: number[];
  whose: Uint8Array;
}

/** The darker half tells how light skin is, also that of hands and necks: in a studio or in the sun all skin shines. */
export function skinLight({ data, width }: Photo, skin: Mask, faces: readonly Face[]): SkinLight {
  const middles = faces.map(({ left, right, top, bottom }) => [(left + right) / 2, (top + bottom) / 2, bottom - top]);
  const whose = new Uint8Array(skin.length);
  // Those without a face have skin too.
  const seen = Array.from({ length: Math.max(1, faces.length) }, (): number[] => []);
  for (let at = 0; at < skin.length; at++) {
    if ((skin[at] as number) < 0.5) continue;
    const [column, row] = [at % width, Math.floor(at / width)];
    let nearest = Number.POSITIVE_INFINITY;
    for (let index = 0; index < middles.length; index++) {
      const [x = 0, y = 0, tall = 1] = middles[index] as number[];
      const far = Math.hypot(column - x, row - y) / tall;
      if (far >= nearest) continue;
      nearest = far;
      whose[at] = index;
    }
    const owner = whose[at] as number;
    if (at % 3 === 0 && !isHidden(faces[owner], column, row)) seen[owner]?.push(lightness(data, at * 3) / 255);
  }
  const lights = seen.map((one) => {
    one.sort((a, b) => a - b);
    const [low = 1, middle = 1] = [0.25, 0.5].map((share) => one[Math.floor(one.length * share)]);
    return (low + middle) / 2;
  });
  return { lights, whose };
}

/** How dark the ink for each person's skin has to be, from 0 to 1, the same all over them. */
export function skinDepth(photo: Photo, skin: Mask, faces: readonly Face[]): Float32Array {
  const { lights, whose } = skinLight(photo, skin, faces);
  const depths = lights.map((light) => smooth(0.56, 0.2, light));
  return new Float32Array(skin.length).map((_, at) => depths[whose[at] as number] ?? 0);
}

/** Brown is no mere shade of a pale ink, which would be olive. */
const warmth = [0.1, -0.13, 0] as const;
/** A part (0 to 2) of an ink for skin, made as deep as the person's own. */
export const deeper = (ink: Ink, part: 0 | 1 | 2, depth: number) =>
  255 * (ink[part] / 255) ** (1 + 1.7 * depth) * (1 - 0.42 * depth) * (1 + warmth[part] * depth);

/** From one ear below the chin to the other. */
const jaw = [234, 93, 132, 58, 172, 136, 150, 149, 176, 148, 152, 377, 400, 378, 379, 365, 397, 288, 361, 323, 454];

/** Faces with all above them, but without necks. Seen from the side, nose and lips lie outside of any such shape. */
export const aboveChins = ({ faces, photo }: People): Promise<Mask> =>
  drawnMask(
    faces
      .filter((face) => turned(face) < 1)
      .map((face) => {
        const [[x, y], [u, v]] = [face.points[152] as Point, face.points[10] as Point];
        const upper = [454, 234].map((side) => {
          const [across, down] = face.points[side] as Point;
          return `${across + (u - x) * 1.2},${down + (v - y) * 1.2}`;
        });
        return `<polygon points="${polygon(face, jaw)} ${upper.join(' ')}"/>`;
      })
      .join(''),
    photo,
  );

/** Where prints paint lips red: all of it with lipstick only, else a breath, which is 0.2. */
export function paintedLips({ photo, faces }: People, drawn: People): Promise<Mask> {
  const shapes = faces.map((face, at) => {
    const [skin, lips] = [skinOf(photo, face), lipsOf(photo, face)];
    const red = 0.2 + 0.8 * smooth(0.62, 0.48, (lips[1] / lips[0]) * (skin[0] / skin[1]));
    return `<polygon fill-opacity="${red}" points="${polygon(drawn.faces[at] as Face, rings.lips)}"/>`;
  });
  return drawnMask(shapes.join(''), drawn.photo);
}

/** What is dark in a face, from 0 to 1: pupils, lashes, brows, nostrils. Lines alone would leave them hollow. */
export function featuresOf(light: Float32Array, skin: Mask, w: number, h: number, face: number): Float32Array {
  const around = soften(light, w, h, face / 7);
  return light.map(
    (value, at) => smooth(0.6, 0.48, value / Math.max(0.01, around[at] as number)) * (skin[at] as number),
  );
}

/** The same, from the photo itself: where colours flow together, eyes and mouths would be gone. */
export async function clearFeatures(
  { photo, faces }: People,
  { width, height }: Size,
  face: number,
): Promise<Float32Array> {
  if (!faces.length) return new Float32Array(width * height);
  const inside = await resizeMask(await insideRings(photo, faces, rings.oval), photo, width, height);
  const light = lightOf(await resize(await readableFaces(photo, faces, 0.25), width, height));
  return blurred(featuresOf(light, inside, width, height, face), width, height, face / 220);
}

/** How light a face is where light falls on it. */
function lightOn(light: Float32Array, width: number, { left, right, top, bottom }: Face): number {
  const found: number[] = [];
  const [wide, tall] = [right - left, bottom - top];
  for (let y = Math.round(top + 0.3 * tall); y < top + 0.9 * tall; y += 2)
    for (let x = Math.round(left + 0.2 * wide); x < left + 0.8 * wide; x += 2) {
      const value = light[y * width + x];
      if (value !== undefined) found.push(value);
    }
  return Math.max(0.1, found.sort((a, b) => a - b)[Math.floor(found.length * 0.8)] ?? 0.6);
}

export interface SoftFaces {
  /** Where they are, from 0 to 1. */
  share: Mask;
  /** Their own light and shade: 1 is where light falls on a face. */
  tone: Float32Array;
}

/**
 * Small faces, and those with curls across them (`veils`): few tones and hard lines make them old, or half of them is gone. They
 * keep their own soft tones, in the inks of the look.
 */
export async function softFaces(
  { photo, faces }: People,
  { width: w, height: h }: Size,
  veils?: Mask,
): Promise<SoftFaces> {
  const by = w / photo.width;
  const unit = Math.sqrt(w * h) / 1000;
  const tone = lightOf(by === 1 ? photo : await resize(photo, w, h));
  const share = new Float32Array(w * h);
  for (const face of faces.map((one) => placedFace(one, by))) {
    const wide = face.right - face.left;
    const inside = await drawnMask(`<polygon points="${polygon(face, rings.oval)}"/>`, { width: w, height: h });
    const veiled = veils?.reduce((sum, value, at) => sum + value * (inside[at] as number), 0) ?? 0;
    const soft = Math.max(smooth(170, 100, wide / unit), smooth(0.08, 0.16, veiled / wide / (face.bottom - face.top)));
    if (soft === 0) continue;
    const light = lightOn(tone, w, face);
    const own = soften(inside, w, h, wide / 24);
    for (let at = 0; at < own.length; at++) {
      const near = soft * (own[at] as number);
      if (near <= (share[at] as number)) continue;
      share[at] = near;
      tone[at] = Math.min(1.1, (1.1 * (tone[at] as number)) / light) ** 0.9;
    }
  }
  return { share, tone };
}
