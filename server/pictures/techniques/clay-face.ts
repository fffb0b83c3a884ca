import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { blurred } from './lines.ts';
import { featuresOf } from './skin.ts';
import { faceWidth, type Study } from './study.ts';

/** What is pressed onto a face of clay. */
interface Pressed {
  /** Pupils, lashes, brows, nostrils. */
  dark: Mask;
  /** The whites of eyes, and teeth. */
  white: Mask;
  lips: Mask;
}

/** Eyes lie in the shade of brows and glasses: how light a place is among all of its eye, -1 outside of eyes. */
function lightInEyes({ photo, faces }: Study, light: Float32Array, eyes: Mask): Float32Array {
  const { width: w, height: h } = photo;
  const found = new Float32Array(w * h).fill(-1);
  for (const { points } of faces) {
    for (const ring of rings.eyes) {
      const [xs, ys] = [ring.map((at) => points[at]?.[0] as number), ring.map((at) => points[at]?.[1] as number)];
      const places: number[] = [];
      for (let y = Math.max(0, Math.floor(Math.min(...ys))); y <= Math.min(h - 1, Math.max(...ys)); y++)
        for (let x = Math.max(0, Math.floor(Math.min(...xs))); x <= Math.min(w - 1, Math.max(...xs)); x++)
          if ((eyes[y * w + x] as number) > 0.1) places.push(y * w + x);
      const lights = places.map((at) => light[at] as number).sort((a, b) => a - b);
      const low = lights[Math.floor(lights.length * 0.12)] ?? 0;
      const high = Math.max(low + 0.09, lights[Math.floor(lights.length * 0.9)] ?? 1);
      for (const at of places) found[at] = clamp(((light[at] as number) - low) / (high - low));
    }
  }
  return found;
}

/** Only eyes, brows and the mouth are pressed on in another clay; other lines stay folds. */
export async function pressedOn(study: Study, skin: Mask, light: Float32Array): Promise<Pressed> {
  const { photo, faces, unit } = study;
  const { width: w, height: h } = photo;
  const face = faceWidth(study);
  const shapes = (ringsOf: readonly (readonly number[])[], wider = 0) => {
    const shape = (one: Face, ring: readonly number[]) =>
      `<polygon points="${polygon(one, ring)}" stroke="#fff" stroke-linejoin="round" stroke-width="${(one.right - one.left) * wider}"/>`;
    return drawnMask(faces.flatMap((one) => ringsOf.map((ring) => shape(one, ring))).join(''), photo);
  };
  const [lips, mouth, eyes, near, oval] = (await Promise.all([
    shapes([rings.lips]),
    shapes([rings.mouth]),
    shapes(rings.eyes),
    shapes([...rings.eyes, ...rings.brows, rings.mouth], 0.09),
    shapes([rings.oval]),
  ])) as [Mask, Mask, Mask, Mask, Mask];
  const inEye = lightInEyes(study, light, eyes);
  const around = soften(light, w, h, face / 7);
  const features = featuresOf(light, skin, w, h, face).map((value, at) => {
    const eye = inEye[at] as number;
    if (eye >= 0) return smooth(0.5, 0.3, eye);
    // Frames of glasses and beards are darker than any wrinkle.
    const deep = smooth(0.4, 0.28, (light[at] as number) / Math.max(0.01, around[at] as number));
    return value * Math.max(near[at] as number, deep * (oval[at] as number));
  });
  const dark = blurred(features, w, h, clamp(face / 130, 0.8 * unit, 2.4 * unit));
  const white = mouth.map((value, at) =>
    Math.max(
      value * smooth(0.46, 0.6, light[at] as number),
      (eyes[at] as number) * smooth(0.45, 0.75, inEye[at] as number),
    ),
  );
  return {
    dark: dark.map((value) => smooth(0.3, 0.6, value)),
    white: blurred(white, w, h, 0.9 * unit),
    lips: lips.map((value, at) => clamp(value - (mouth[at] as number))),
  };
}
