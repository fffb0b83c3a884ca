import { clamp, smooth } from '../../art/kit/color.ts';
import { stretched } from '../../art/kit/scaled.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { soften } from './planes.ts';

/** One in so many pixels is enough to know the colours around a place. */
const apart = 4;

/** The mean colour around each pixel of what a mask holds. */
function coloursIn({ data, width, height }: Photo, weight: Mask, far: number): [Mask, Mask, Mask] {
  const all = soften(weight, width, height, far);
  return [0, 1, 2].map((part) => {
    const own = weight.map((value, at) => value * (data[at * 3 + part] as number));
    return soften(own, width, height, far).map((sum, at) => sum / Math.max(1e-3, all[at] as number));
  }) as [Mask, Mask, Mask];
}

/**
 * How much of each pixel of hair is a green or blue wall behind it: hair only has such a colour if it has it all over. Warm walls can't
 * be told from light on hair.
 */
export async function wallInHair(photo: Photo, outline: Mask, hair: Mask): Promise<Mask> {
  const { data, width, height } = photo;
  const [w, h] = [Math.ceil(width / apart), Math.ceil(height / apart)];
  const small = await resize(photo, w, h);
  const [cover, hairs] = [await resizeMask(outline, photo, w, h), await resizeMask(hair, photo, w, h)];
  const near = Math.max(w, h) / 18;
  const outside = cover.map((value) => Number(value < 0.05));
  const [red, green, blue] = coloursIn(small, outside, near);
  const within = cover.map((value, at) => value * (hairs[at] as number));
  const own = coloursIn(small, within, near * 2.5);
  const beside = soften(outside, w, h, near);
  // The share of a wall is so much of each colour, less what hair as light as this has of it.
  const [ofRed, ofGreen, ofBlue, usual, sure] = [0, 0, 0, 0, 0].map(() => new Float32Array(w * h)) as [
    Mask,
    Mask,
    Mask,
    Mask,
    Mask,
  ];
  let isAny = false;
  for (let at = 0; at < sure.length; at++) {
    const grey = ((red[at] as number) + (green[at] as number) + (blue[at] as number)) / 3;
    const [r, g, b] = [(red[at] as number) - grey, (green[at] as number) - grey, (blue[at] as number) - grey];
    const strong = r * r + g * g + b * b;
    if (strong < 400) continue;
    const [x, y, z] = [own[0][at] as number, own[1][at] as number, own[2][at] as number];
    ofRed[at] = r / strong;
    ofGreen[at] = g / strong;
    ofBlue[at] = b / strong;
    usual[at] = Math.max(0, x * r + y * g + z * b) / strong / Math.max(1, x + y + z);
    const colour = Math.sqrt(strong);
    sure[at] =
      smooth(20, 45, colour) *
      smooth(0, 0.6, (Math.max(g, b) - r) / colour) *
      smooth(0.005, 0.05, beside[at] as number);
    if (sure[at] && (within[at] as number) > 0.1) isAny = true;
  }
  const wall = new Float32Array(outline.length);
  if (!isAny) return wall;
  const [byRed, byGreen, byBlue, less, share] = [ofRed, ofGreen, ofBlue, usual, sure].map((plane) =>
    stretched(plane, width, height, apart),
  ) as [Mask, Mask, Mask, Mask, Mask];
  for (let at = 0; at < wall.length; at++) {
    if (!(share[at] as number) || (outline[at] as number) < 0.05 || (hair[at] as number) < 0.1) continue;
    const [r, g, b] = [data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number];
    const seen =
      r * (byRed[at] as number) +
      g * (byGreen[at] as number) +
      b * (byBlue[at] as number) -
      (r + g + b) * (less[at] as number);
    wall[at] = clamp(seen) * (share[at] as number) * smooth(0.1, 0.5, hair[at] as number);
  }
  // Between locks the wall is seen as it is. Where most has only some of its colour, that is its light on hair.
  const far = Math.max(width, height) / 80;
  const all = soften(wall, width, height, far);
  const strong = soften(
    wall.map((value) => value ** 2),
    width,
    height,
    far,
  );
  return wall.map(
    (value, at) => value * smooth(0.42, 0.54, (strong[at] as number) / Math.max(1e-3, all[at] as number)),
  );
}
