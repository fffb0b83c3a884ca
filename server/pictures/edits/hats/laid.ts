/*
 * Fits a drawn hat into a photo: measures how the photo renders things, darkens the head under the
 * hat, then blends the hat in. `photo.data` and `mask` are changed in place, so order matters.
 * `lookOf` should measure the photo before it is altered, and `shadedBy` has to come before
 * `laid`, which adds the hat to the mask and would otherwise let the shade fall on the hat too.
 * Light is mixed in linear values, while grain is added to the finished bytes.
 */
import { byteOf, clamp, linearOfByte, smooth } from '../../../art/kit/color.ts';
import { noise } from '../../../art/kit/random.ts';
import type { Face } from '../../base/faces.ts';
import { crop, type Mask, type Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { levels, noiseOf, sharpSize } from '../../base/tone.ts';
import type { Layer } from './drawn.ts';
import { frontAt, type Head, skull, type Vector } from './head.ts';
import { hiddenBelow, type Shade } from './shade.ts';

/** How a photo shows what is in it. */
export interface Look {
  /** How far lines are spread, in pixels. */
  soft: number;
  /**
   * In steps of a byte, as it is added after the light has been turned back into bytes.
   */
  grain: number;
  /** The darkest that it has: in a haze nothing is darker. */
  black: number;
  isGrey: boolean;
}

/** How far a photo's lens, or its making, has spread what is on a face, in pixels. */
async function softnessOf(photo: Photo, { left, top, right, bottom }: Face): Promise<number> {
  // A face may reach past the photo, so the box is cut to it: from -12.4 to 200 becomes 0 to 200.
  const [x, y] = [Math.max(0, Math.floor(left)), Math.max(0, Math.floor(top))];
  const width = Math.floor(Math.min(photo.width, right) - x);
  const height = Math.floor(Math.min(photo.height, bottom) - y);
  // Too small to measure. This also keeps empty or negative sizes away from `crop`.
  if (width < 24 || height < 24) return 1;
  return clamp(0.7 / (await sharpSize(await crop(photo, { left: x, top: y, width, height }))), 0.8, 3);
}

export async function lookOf(photo: Photo, face: Face, isGrey: boolean): Promise<Look> {
  // The level that the darkest hundredth of the photo stays below, as a byte; it is rounded later
  // to serve as an index.
  const [dark] = levels(photo, [0.01]) as [number];
  return {
    soft: await softnessOf(photo, face),
    grain: clamp(noiseOf(photo) * 2.2, 2, 14),
    black: 0.8 * (linearOfByte[Math.round(dark)] as number),
    isGrey,
  };
}

/**
 * Spreads the colours and the cover alike, each as its own plane. That works because the colours
 * are already multiplied by the cover, so no dark fringe appears at the edge. The drawn layer
 * itself stays as it was.
 */
function softened(layer: Layer, radius: number): Layer {
  const { width: w, height: h, data } = layer;
  const soft = new Float32Array(data.length);
  for (let part = 0; part < 4; part++) {
    const plane = new Float32Array(w * h);
    for (let at = 0; at < plane.length; at++) plane[at] = data[at * 4 + part] as number;
    const spread = soften(plane, w, h, radius);
    for (let at = 0; at < plane.length; at++) soft[at * 4 + part] = spread[at] as number;
  }
  return { ...layer, data: soft };
}

/** A head down to the chin. */
const face: Vector = [skull.half[0], 12.6, skull.half[2]];

/** The hat's shade on the head below it, and not on `others`. */
export function shadedBy(photo: Photo, mask: Mask, others: Mask, head: Head, shade: Shade, strength: number): void {
  const { width: w, height: h, data } = photo;
  const { scale, x: cx, y: cy } = head;
  const reach = 26 * scale;
  const [x0, x1] = [Math.max(0, Math.round(cx - reach)), Math.min(w - 1, Math.round(cx + reach))];
  const [y0, y1] = [Math.max(0, Math.round(cy - reach)), Math.min(h - 1, Math.round(cy + reach))];
  // One buffer for all pixels; `frontAt` overwrites it each time, so its values are copied into
  // `place` before the next.
  const front = new Float32Array(4);
  for (let y = y0; y <= y1; y++)
    for (let x = x0; x <= x1; x++) {
      const at = y * w + x;
      // Full up to 9 cm beside the middle of the head and gone at 14, so that shoulders and people
      // close by stay light.
      const own = (mask[at] as number) * (1 - (others[at] as number)) * smooth(14, 9, Math.abs(x - cx) / scale);
      if (own < 0.02) continue;
      frontAt(head, x, y, face, front);
      const place: Vector = [front[0] as number, front[1] as number, front[2] as number];
      // Counted down from 7 cm above the head's origin. A place at -3 gives 10, for which
      // `hiddenBelow` mixes the third and fourth covers equally; past 7 the shade fades, until it
      // ends at 20.
      const below = Math.max(0, 7 - place[1]);
      const hidden = hiddenBelow(shade, place, below) * smooth(20, 7, below);
      if (hidden < 0.005) continue;
      const dark = strength * hidden * own;
      // Blue loses a little more than red, which keeps the shade warm: a `dark` of 0.5 leaves 0.53
      // of red, 0.5 of green and 0.47 of blue.
      for (let part = 0; part < 3; part++)
        data[at * 3 + part] = byteOf(
          (linearOfByte[data[at * 3 + part] as number] as number) * (1 - dark * (1 + 0.06 * (part - 1))),
        );
    }
}

/** Right below a hat's edge hardly any light comes in. */
function touched(photo: Photo, { left, top, width, height, data }: Layer, mask: Mask, scale: number): void {
  const cover = Float32Array.from({ length: width * height }, (_, at) => data[at * 4 + 3] as number);
  const near = soften(cover, width, height, Math.max(1, 0.55 * scale));
  for (let at = 0; at < near.length; at++) {
    // From a place in the layer to one in the photo. Nothing is clipped here, so the layer has to
    // lie within the photo.
    const to = (Math.floor(at / width) + top) * photo.width + (at % width) + left;
    // At most half of the light goes, and only where the mask has people. A spread cover of 0.4
    // leaves 1 - 0.5 * 0.6 = 0.7.
    const dark = 1 - 0.5 * clamp((near[at] as number) * 1.5) * (mask[to] as number);
    if (dark < 0.995 && (cover[at] as number) < 0.999)
      for (let part = 0; part < 3; part++) photo.data[to * 3 + part] = (photo.data[to * 3 + part] as number) * dark;
  }
}

/** Lays a hat onto a photo as its camera would have seen it; `mask` is where people are, and then has the hat as well. */
export function laid(
  photo: Photo,
  drawn: Layer,
  mask: Mask,
  scale: number,
  { soft, grain, black, isGrey }: Look,
): void {
  const layer = softened(drawn, soft);
  // Has to come before the loop below, which raises the mask and writes the hat; later it would
  // darken the hat's own soft edge.
  touched(photo, layer, mask, scale);
  const { width: w, data } = photo;
  for (let row = 0; row < layer.height; row++)
    for (let column = 0; column < layer.width; column++) {
      const from = (row * layer.width + column) * 4;
      const cover = Math.min(1, layer.data[from + 3] as number);
      if (cover < 0.003) continue;
      const to = (row + layer.top) * w + column + layer.left;
      // One value for all three parts, so the grain changes brightness and not hue.
      const jump = (noise(column * 0.9, row * 0.9, 9) + noise(column * 1.7, row * 1.7, 4) - 1) * grain;
      const [r, g, b] = [layer.data[from] as number, layer.data[from + 1] as number, layer.data[from + 2] as number];
      const grey = 0.25 * r + 0.65 * g + 0.1 * b;
      for (let part = 0; part < 3; part++) {
        const under = linearOfByte[data[to * 3 + part] as number] as number;
        const own = isGrey ? grey : (layer.data[from + part] as number);
        // `own` already contains the cover and is not multiplied by it again. With a cover of 0.5,
        // `under` 0.4, `black` 0.02 and `own` 0.1, the light is 0.2 + 0.01 + 0.098 = 0.308.
        data[to * 3 + part] = byteOf(under * (1 - cover) + black * cover + own * (1 - black)) + jump * cover;
      }
      // The larger value wins, so a thin edge of the hat never takes a person out of the mask.
      mask[to] = Math.max(mask[to] as number, cover);
    }
}
