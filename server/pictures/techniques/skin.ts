import { smooth } from '../../art/kit/color.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';

/** How dark each person's skin is, from 0 to 1, the same all over a face: few inks must not make everybody pale. */
export function depthOf(light: Float32Array, skin: Mask, w: number, h: number, face: number): Float32Array {
  const own = skin.map((value, at) => value * (light[at] as number));
  const [sum, cover] = [soften(own, w, h, face / 2), soften(skin, w, h, face / 2)];
  return sum.map((value, at) => smooth(0.6, 0.26, value / Math.max(0.02, cover[at] as number)));
}

/** One part of an ink for skin, made as deep as the person's own. */
export const deeper = (part: number, depth: number) => 255 * (part / 255) ** (1 + 1.7 * depth) * (1 - 0.42 * depth);

/** What is dark in a face, from 0 to 1: pupils, lashes, brows, nostrils. Lines alone would leave them hollow. */
export function featuresOf(light: Float32Array, skin: Mask, w: number, h: number, face: number): Float32Array {
  const around = soften(light, w, h, face / 7);
  return light.map((value, at) => smooth(0.6, 0.48, value / (around[at] as number)) * (skin[at] as number));
}
