import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';

/** The colours of what a mask covers, each mixed with what is near. */
function coloursNear({ data, width, height }: Photo, cover: Mask, far: number) {
  const all = soften(cover, width, height, far);
  return [0, 1, 2].map((part) => {
    const sums = cover.map((value, at) => value * (data[at * 3 + part] as number));
    return soften(sums, width, height, far).map((sum, at) => sum / Math.max(1e-6, all[at] as number));
  }) as [Float32Array, Float32Array, Float32Array];
}

const lightOf = (red: number, green: number, blue: number) => 0.3 * red + 0.59 * green + 0.11 * blue;

/**
 * Hair that can be drawn in few colours. Dark hair loses the pale light of windows and the sun on it, which would be patches of
 * stone; light from locks of another colour stays. Grey and blond hair, half in the light, would be a cap: it is lit evenly.
 */
export function mattHair(photo: Photo, hair: Mask, faces: readonly Face[]): Photo {
  const far = Math.max(...faces.map(({ left, right }) => right - left)) * 0.5;
  const data = photo.data.slice();
  // What is dark tells the colour of hair.
  const share = hair.map((value, at) => value * Math.exp(-lightness(data, at * 3) / 40));
  const [red, green, blue] = coloursNear(photo, share, far);
  const whole = coloursNear(photo, hair, far * 2);
  const near = coloursNear(photo, hair, far / 6);
  for (let at = 0; at < hair.length; at++) {
    const cover = hair[at] as number;
    if (cover < 0.05) continue;
    const all = lightOf(whole[0][at] as number, whole[1][at] as number, whole[2][at] as number);
    const isDark = smooth(115, 90, all);
    for (let part = 0; isDark < 1 && part < 3; part++) {
      const even = ((whole[part] as Mask)[at] as number) / Math.max(8, (near[part] as Mask)[at] as number);
      const own = data[at * 3 + part] as number;
      data[at * 3 + part] = own + own * (even ** 0.9 - 1) * cover * (1 - isDark);
    }
    const usual = Math.max(8, lightOf(red[at] as number, green[at] as number, blue[at] as number));
    const own = lightness(data, at * 3);
    if (own <= usual) continue;
    const pale = smooth(0.55, 0.75, (data[at * 3 + 2] as number) / Math.max(1, data[at * 3] as number));
    const much = cover * pale * isDark * smooth(110, 70, usual);
    const gain = (own / usual) ** 0.4;
    data[at * 3] = (data[at * 3] as number) * (1 - much) + (red[at] as number) * gain * much;
    data[at * 3 + 1] = (data[at * 3 + 1] as number) * (1 - much) + (green[at] as number) * gain * much;
    data[at * 3 + 2] = (data[at * 3 + 2] as number) * (1 - much) + (blue[at] as number) * gain * much;
  }
  return { ...photo, data };
}
