import { clamp } from '../../art/kit/color.ts';
import type { People } from './frame.ts';

/** How far out in a photo something is that lies `far` out in a band of `wide` pixels with `room` more. */
function stretchedBack(far: number, wide: number, room: number): number {
  if (far <= 0) return far;
  const share = Math.min(1, far / (wide + room));
  // Begins as in the photo and ends at its edge.
  return (wide + room) * share - room * share * share;
}

/** Where a side of a photo lies in a picture, how far out it should be, and from where on it is stretched for that. */
export interface Side {
  edge: number;
  wanted: number;
  from: number;
}

/** People whose photo ends within the picture, with shoulders and arms that go on farther out. */
export function reachingOut(people: People, sides: readonly Side[]): People {
  const { photo, mask, faces } = people;
  const { width, height, data } = photo;
  const columns = Float32Array.from({ length: width }, (_, x) => {
    for (const { edge, wanted, from } of sides) {
      const out = Math.sign(edge - from);
      const far = (x - from) * out;
      if (far > 0)
        return clamp(from + out * stretchedBack(far, Math.abs(edge - from), Math.abs(wanted - edge)), 0, width - 1.001);
    }
    return Math.min(x, width - 1.001);
  });
  const wide = { width, height, data: new Uint8ClampedArray(data.length) };
  const cover = new Float32Array(mask.length);
  for (let to = 0; to < mask.length; to++) {
    const column = columns[to % width] as number;
    const at = to - (to % width) + Math.floor(column);
    const across = column % 1;
    cover[to] = (mask[at] as number) * (1 - across) + (mask[at + 1] as number) * across;
    for (let part = at * 3; part < at * 3 + 3; part++)
      wide.data[to * 3 + part - at * 3] = (data[part] as number) * (1 - across) + (data[part + 3] as number) * across;
  }
  return { photo: wide, mask: cover, faces };
}
