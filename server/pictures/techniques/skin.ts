import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { readableFaces } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { lipsOf, skinOf } from '../tools/faces/face.ts';
import { blurred, lightOf } from './lines.ts';

/** The colour of each person's own skin, the same all over a face: few inks must not make everybody pale. */
export async function ownSkin(photo: Photo, skin: Mask, face: number): Promise<Photo> {
  const by = Math.max(1, face / 12);
  const small = await resize(photo, photo.width / by, photo.height / by);
  const { width: w, height: h, data } = small;
  const cover = await resizeMask(skin, photo, w, h);
  const around = soften(cover, w, h, 6);
  for (let part = 0; part < 3; part++) {
    const sums = soften(
      cover.map((value, at) => value * (data[at * 3 + part] as number)),
      w,
      h,
      6,
    );
    for (let at = 0; at < w * h; at++)
      data[at * 3 + part] = (sums[at] as number) / Math.max(0.003, around[at] as number);
  }
  return resize(small, photo.width, photo.height);
}

/** Lamps and screens make skin green or grey, and clay and paper then look ill. */
export function warm({ data, ...size }: Photo): Photo {
  const out = data.slice();
  for (let at = 0; at < data.length; at += 3) {
    const [red, green, blue] = [Math.max(1, data[at] as number), data[at + 1] as number, data[at + 2] as number];
    const rest = clamp(green / red, 0.67, 0.79);
    const gain = (0.3 * red + 0.59 * green + 0.11 * blue) / (red * (0.3 + 0.59 * rest + 0.11 * rest * 0.82));
    out[at] = red * gain;
    out[at + 1] = red * rest * gain;
    out[at + 2] = red * gain * clamp(blue / red, rest * 0.79, rest * 0.9);
  }
  return { ...size, data: out };
}

/** How dark such skin is, from 0 to 1. */
export const depthAt = ({ data }: Photo, at: number) => smooth(0.6, 0.26, lightness(data, at * 3) / 255);

/** One part of an ink for skin, made as deep as the person's own. */
export const deeper = (part: number, depth: number) => 255 * (part / 255) ** (1 + 1.7 * depth) * (1 - 0.42 * depth);

/** Where prints paint lips red: pale ones less, or they would look made up. */
export function paintedLips({ photo, faces }: People, drawn: People): Promise<Mask> {
  const shapes = faces.map((face, at) => {
    const [skin, lips] = [skinOf(photo, face), lipsOf(photo, face)];
    const red = 0.3 + 0.7 * smooth(0.96, 0.84, (lips[1] / lips[0]) * (skin[0] / skin[1]));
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
  const ovals = faces.map((one) => `<polygon points="${polygon(one, rings.oval)}"/>`).join('');
  const inside = await resizeMask(await drawnMask(ovals, photo), photo, width, height);
  const light = lightOf(await resize(await readableFaces(photo, faces, 0.25), width, height));
  return blurred(featuresOf(light, inside, width, height, face), width, height, face / 220);
}
