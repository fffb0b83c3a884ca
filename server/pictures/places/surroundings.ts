import type { Picture } from '../../art/kit/picture.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';

/** So many pieces a side are enough for light that is soft when it reaches somebody. */
export const pieces = 96;

/** As little light as tells no colour. */
const black = 1e-3;

/** The colours of the light that a place throws on people from all its sides, each with a brightness of 1, as if each piece of it were a large soft lamp. */
export function surroundingsOf({ data, width, height }: Picture): Float32Array {
  const planes = [0, 1, 2].map((part) => {
    const plane = Float32Array.from({ length: pieces * pieces }, (_, at) => {
      const [x, y] = [((at % pieces) + 0.5) / pieces, (Math.floor(at / pieces) + 0.5) / pieces];
      // A sun is small: it doesn't outshine all of the sky.
      return Math.min(2, data[(Math.floor(y * height) * width + Math.floor(x * width)) * 4 + part] as number);
    });
    return soften(plane, pieces, pieces, pieces / 8);
  }) as [Mask, Mask, Mask];
  const found = new Float32Array(pieces * pieces * 3);
  for (let at = 0; at < pieces * pieces; at++) {
    // A black sky has no colour, and takes none away either.
    const [red, green, blue] = planes.map((plane) => black + Math.sqrt(Math.max(0, plane[at] as number))) as [
      number,
      number,
      number,
    ];
    // In a green light people look ill.
    const calm = Math.min(green, Math.max(red, blue));
    const bright = (red + 2 * calm) / 3;
    found.set([red / bright, calm / bright, blue / bright], at * 3);
  }
  return found;
}
