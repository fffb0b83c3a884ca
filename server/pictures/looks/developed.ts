import { smooth } from '../../art/kit/color.ts';
import { isColourless } from '../base/colourless.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { balanced, freshen, mixPhotos, wellLit } from '../base/tone.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';

/**
 * More contrast between what lies side by side: folds and leaves stand out. What lies in the dark gets some light. Black and white
 * stay what they are, and so do most of faces: more contrast would make them dark and old.
 */
function clearer(photo: Photo, strength: number, faces: Mask): Photo {
  const { width: w, height: h } = photo;
  const light = new Float32Array(w * h);
  for (let at = 0; at < light.length; at++) light[at] = lightness(photo.data, at * 3);
  const around = soften(light, w, h, Math.max(w, h) / 45);
  const data = photo.data.slice();
  for (let at = 0; at < light.length; at++) {
    const own = light[at] as number;
    const off = own - (around[at] as number);
    // Beside a bright sky, more would be a glow around heads.
    const by = (strength * (1 - 0.85 * (faces[at] as number)) * off) / (1 + Math.abs(off) / 45);
    const lift = 1 + 0.3 * smooth(85, 25, around[at] as number) * smooth(170, 90, own);
    const times = lift + (by * smooth(0, 40, own) * smooth(255, 215, own)) / Math.max(30, own);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * times;
  }
  return { ...photo, data };
}

/** What a photo lab does: light on people in the dark, no yellow lamps on skin, deep shadows, clear lights, fresh colours. */
export async function developed(photo: Photo, people: Mask | undefined, faces: readonly Face[]): Promise<Photo> {
  const hasPeople = people && faces.length;
  const lit = hasPeople ? mixPhotos(photo, wellLit(photo, people, faces), 0.8) : photo;
  const natural = hasPeople && !isColourless(photo) ? balanced(lit, people, faces) : lit;
  const { width, height } = photo;
  const wide = Math.max(2, ...faces.map(({ left, right }) => (right - left) / 12));
  const calm = soften(await insideRings(photo, faces, rings.oval), width, height, wide);
  return freshen(clearer(natural, 0.26, calm), 0.35, 1.06);
}
