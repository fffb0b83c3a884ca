import { clamp } from '../../art/kit/color.ts';
import type { Mask, Photo } from './photo.ts';
import { colourPlane, following } from './planes.ts';

/** How far around itself a pixel looks, in pixels. */
const near = 3;
/** Less noise than this counts as a change. */
const calm = 1e-5;
/** What is asked for begins so close to the answer that few rounds are enough. */
const rounds = 9;

/**
 * A mask that changes only where the photo's colours do, down to single hairs. It begins as `first`, and `held` tells how firmly each
 * pixel keeps that: it is the answer to a system of equations, one for each pixel, found by conjugate gradients.
 */
export function solved(photo: Photo, first: Mask, held: Mask): Mask {
  const { width, height } = photo;
  const size = first.length;
  const colours = [0, 1, 2].map((part) => colourPlane(photo, part)) as [Mask, Mask, Mask];
  const [r, g, b] = colours;
  const follow = following(colours, width, height, near, calm);
  /** How far each pixel is off from what the colours around it tell, and from what it keeps. */
  const offOf = (mask: Mask) => {
    const [red, green, blue, off] = follow(mask) as [Mask, Mask, Mask, Mask];
    for (let at = 0; at < size; at++)
      off[at] =
        (mask[at] as number) * (1 + (held[at] as number)) -
        (red[at] as number) * (r[at] as number) -
        (green[at] as number) * (g[at] as number) -
        (blue[at] as number) * (b[at] as number) -
        (off[at] as number);
    return off;
  };
  const found = first.slice();
  const rest = offOf(found);
  const step = new Float32Array(size);
  let before = 0;
  for (let at = 0; at < size; at++) {
    const keeps = held[at] as number;
    const left = keeps * (first[at] as number) - (rest[at] as number);
    rest[at] = left;
    step[at] = left / (1 + keeps);
    before += (left * left) / (1 + keeps);
  }
  for (let round = 0; round < rounds && before > size * 1e-9; round++) {
    const along = offOf(step);
    let steep = 0;
    for (let at = 0; at < size; at++) steep += (step[at] as number) * (along[at] as number);
    const far = before / steep;
    let after = 0;
    for (let at = 0; at < size; at++) {
      found[at] = (found[at] as number) + far * (step[at] as number);
      const left = (rest[at] as number) - far * (along[at] as number);
      rest[at] = left;
      after += (left * left) / (1 + (held[at] as number));
    }
    for (let at = 0; at < size; at++)
      step[at] = (rest[at] as number) / (1 + (held[at] as number)) + (after / before) * (step[at] as number);
    before = after;
  }
  return found.map((value) => clamp(value));
}
