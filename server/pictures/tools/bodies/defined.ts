import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { lightness, soften } from '../../base/planes.ts';
import type { Body } from './body.ts';

/**
 * Brings out the form that the photo has of a neck, and of a body below its clothes: they sit more tightly then. Shade on both sides
 * makes it slim and firm.
 */
export function defined(
  { outline, face, tall, hips }: Body,
  photo: Photo,
  bare: Mask,
  strength: number,
  aside: number,
): Photo {
  const { width: w, height: h } = photo;
  // Narrow legs and white shoes would be in the shade all over.
  const trunk = new Float32Array(h).map(
    (_, y) => smooth(face.bottom - tall * 0.05, face.bottom + tall * 0.15, y) * smooth(hips + tall * 0.8, hips, y),
  );
  const own = outline.map((value, at) => (value > 0.02 ? value * (trunk[Math.floor(at / w)] as number) : 0));
  const light = own.map((value, at) => (value ? value * lightness(photo.data, at * 3) : 0));
  const [fine, broad] = [tall / 16, tall / 3].map((radius) => {
    const cover = soften(own, w, h, radius);
    return soften(light, w, h, radius).map((value, at) => value / Math.max(0.02, cover[at] as number));
  }) as [Mask, Mask];
  const inner = soften(outline, w, h, tall * 0.3);
  const data = photo.data.slice();
  for (let at = 0; at < own.length; at++) {
    const cover = (own[at] as number) * (1 - (bare[at] as number));
    if (cover < 0.02) continue;
    const deeper = ((fine[at] as number) - (broad[at] as number)) / Math.max(40, broad[at] as number);
    const side = aside * smooth(0.98, 0.5, inner[at] as number);
    const times = (1 + cover * strength * clamp(deeper, -0.3, 0.07)) * (1 - cover * side);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * times;
  }
  return { ...photo, data };
}
