import { type Color, smooth } from '../../art/kit/color.ts';
import type { Picture } from '../../art/kit/picture.ts';
import type { Mask } from '../base/photo.ts';

/** Lets a low sun shine into the lens, from a place in shares of the picture: a warm veil that hardly lies on whoever `mask` covers. */
export function shineInto(
  { width, height, data }: Picture,
  mask: Mask,
  [x, y]: readonly [number, number],
  strength = 1,
) {
  const tint: Color = [1.5, 0.82, 0.36];
  for (let at = 0; at < mask.length; at++) {
    const far = Math.hypot((at % width) - x * width, Math.floor(at / width) - y * height) / height;
    const near = 0.8 * Math.exp(-((far / 0.3) ** 2)) + 0.16 * Math.exp(-((far / 0.8) ** 2));
    const light = strength * near * (1 - 0.5 * (mask[at] as number));
    for (let part = 0; part < 3; part++)
      data[at * 4 + part] = (data[at * 4 + part] as number) + (tint[part] as number) * light;
  }
}

/** Light that got into the camera from one side, as in cheap ones. */
export function leakInto({ width, height, data }: Picture, side: number) {
  const tint: Color = [1.7, 0.42, 0.1];
  for (let at = 0; at < width * height; at++) {
    const across = (at % width) / width;
    const wave = 0.07 * Math.sin((Math.floor(at / width) / height) * 5);
    const share = smooth(0.42, -0.05, (side > 0 ? 1 - across : across) + wave) ** 1.6;
    for (let part = 0; part < 3; part++) {
      const to = at * 4 + part;
      data[to] = (data[to] as number) * (1 - 0.4 * share) + (tint[part] as number) * share;
    }
  }
}
