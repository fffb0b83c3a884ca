import { clamp, smooth } from '../../../art/kit/color.ts';
import { solved } from '../../base/matte.ts';
import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';

/** The edge of hair is worked out in at most so many pixels. */
const most = 140_000;

/** Hair that ends where the colours of a photo change. `clear` tells where it has another colour than what is beside it. */
export async function withTrueEdge(photo: Photo, cover: Mask, clear: Mask, tall: number): Promise<Mask> {
  const scale = Math.min(1, Math.sqrt(most / cover.length));
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const isLarge = scale < 1;
  const [small, first, told] = isLarge
    ? await Promise.all([resize(photo, w, h), resizeMask(cover, photo, w, h), resizeMask(clear, photo, w, h)])
    : [photo, cover, clear];
  const held = soften(first, w, h, (tall * scale) / 16);
  for (let at = 0; at < held.length; at++) {
    const near = held[at] as number;
    const sure = Math.max(smooth(0.9, 0.99, near), smooth(0.08, 0.01, near));
    held[at] = 0.003 + 10 * sure + 0.8 * (1 - (told[at] as number));
  }
  const edge = solved(small, first, held);
  if (!isLarge) return edge;
  // Single hairs that are too fine for the copy stay as they were found. Masks know nothing below 0.
  for (let at = 0; at < edge.length; at++) edge[at] = 0.5 + ((edge[at] as number) - (first[at] as number)) / 2;
  const change = await resizeMask(edge, small, photo.width, photo.height);
  return change.map((value, at) => clamp((cover[at] as number) + 2 * value - 1));
}
