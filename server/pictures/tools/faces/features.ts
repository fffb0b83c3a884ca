import type { Mask, Photo } from '../../base/photo.ts';
import { seen } from '../../base/seen.ts';
import { joined } from '../joined.ts';

/** Eyes and mouths: what within reach isn't skin, and hangs together with the ring that the mesh has for it. */
export function featureAt(ring: Mask, reach: Mask, isSkin: Mask, width: number): Mask {
  const odd = reach.map((value, at) => (value > 0.5 && !isSkin[at] ? 1 : 0));
  return Float32Array.from(joined(odd, (at) => odd[at] === 1 && (ring[at] as number) > 0.5, width));
}

/** Where a photo differs little from what one would expect there: 1 or 0. */
export function asExpected({ data, width, height }: Photo, expected: Float32Array, most: number): Mask {
  const mask = new Float32Array(width * height);
  for (let at = 0; at < mask.length; at++) {
    const off = [0, 1, 2].map((part) => (data[at * 3 + part] as number) - (expected[at * 3 + part] as number));
    mask[at] = Math.hypot(...off) > most ? 0 : 1;
  }
  return mask;
}

/** Where a drawing has skin, in light or in shade: 1 or 0. Ink, hair, painted lips and teeth are something else. */
export function drawnSkin({ data, width, height }: Photo, skin: readonly [number, number, number]): Mask {
  const mask = new Float32Array(width * height);
  const [light, red, yellow] = seen(skin, 0);
  const colourful = Math.hypot(red, yellow);
  for (let at = 0; at < mask.length; at++) {
    const [l, r, y] = seen(data, at * 3);
    // Shade takes colour and light away alike.
    const off = Math.hypot(r / Math.max(0.05, l) - red / light, y / Math.max(0.05, l) - yellow / light);
    // Teeth are bright and have hardly any colour; in a grey picture, where nothing has, they are brighter than skin.
    const isTooth = l > light + (colourful < 0.02 ? 0.1 : -0.05) && Math.hypot(r, y) <= colourful * 0.5;
    mask[at] = l > light * 0.58 && off < 0.12 && !isTooth ? 1 : 0;
  }
  return mask;
}
