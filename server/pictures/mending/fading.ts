import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Photo } from '../base/photo.ts';
import { lightness, mean, soften } from '../base/planes.ts';
import { levels, mixPhotos } from '../base/tone.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';

/** The light of a photo. Stains have another colour than the rest; there it is brought back to that around them. */
export function withoutStains({ data, width: w, height: h }: Photo): Float32Array {
  const light = new Float32Array(w * h);
  const colour = new Float32Array(w * h);
  for (let at = 0; at < w * h; at++) {
    light[at] = lightness(data, at * 3);
    colour[at] = ((data[at * 3] as number) - (data[at * 3 + 2] as number)) / ((light[at] as number) + 30);
  }
  const tint = mean(colour, w, h, 5);
  const usual = tint.filter((_, at) => at % 97 === 0).sort();
  const middle = usual[usual.length >> 1] as number;
  const stain = soften(
    tint.map((value) => smooth(0.05, 0.11, value - middle)),
    w,
    h,
    3,
  );
  const r = Math.max(w, h) / 12;
  const clean = stain.map((value) => 1 - value);
  const near = (plane: Float32Array) => soften(plane, w, h, r);
  const [inside, outside] = [near(stain), near(clean)];
  const here = near(light.map((value, at) => value * (stain[at] as number)));
  const around = near(light.map((value, at) => value * (clean[at] as number)));
  return light.map((value, at) => {
    const [cover, own, rest] = [stain[at] as number, inside[at] as number, outside[at] as number];
    if (cover < 0.02 || own < 0.01 || rest < 0.01) return value;
    const gain = clamp((around[at] as number) / rest / ((here[at] as number) / own), 1, 1.5);
    return value * (1 + (gain - 1) * cover);
  });
}

/** Stretches each colour to nearly the whole of black to white; faces, or else the whole, get a middling light. */
export async function stretched(
  photo: Photo,
  ends: readonly (readonly [number, number])[],
  faces: readonly Face[],
): Promise<Photo> {
  const face = await insideRings(photo, faces, rings.oval);
  const counted: number[] = [];
  for (let at = 0; at < face.length; at += 7)
    if (!faces.length || (face[at] as number) > 0.5) counted.push(lightness(photo.data, at * 3));
  const middle = counted.sort((a, b) => a - b)[counted.length >> 1] ?? 128;
  const [low, high] = ends[1] as readonly [number, number];
  const bend = clamp(Math.log(0.5) / Math.log(clamp((middle - low) / (high - low), 0.05, 0.95)), 0.72, 1.2);
  // One row of 256 answers for each colour.
  const tables = ends.map(([dark, bright]) =>
    Float32Array.from(
      { length: 256 },
      (_, value) => 12 + 230 * clamp((value - dark) / (bright - dark), 0, 1.06) ** bend,
    ),
  );
  const data = new Uint8ClampedArray(photo.data.length);
  for (let at = 0; at < data.length; at++) data[at] = tables[at % 3]?.[photo.data[at] as number] as number;
  return { ...photo, data };
}

/**
 * Gives a faded colour photo its light and colours back. How much it has faded its shadows tell. Without any damage they may
 * be pale because their photographer wanted it, or because of haze: then lights have to be missing, too. A bright end may
 * really be a little blue or red.
 */
export async function unfaded(photo: Photo, faces: readonly Face[], isDamaged: boolean): Promise<Photo> {
  const [black, common] = levels(photo, [0.01, 0.992]) as [number, number];
  const share = smooth(28, 52, black) * (isDamaged ? 1 : smooth(165, 145, common - black));
  if (!share) return photo;
  const ends = [0, 1, 2].map((part) => {
    const [dark, bright] = levels(photo, [0.008, 0.992], part) as [number, number];
    return [dark, common + (bright - common) * 0.9] as const;
  });
  return mixPhotos(photo, await stretched(photo, ends, faces), share);
}
