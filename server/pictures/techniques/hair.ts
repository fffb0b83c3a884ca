import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';

/**
 * Dark hair without the pale light of windows and the sun on it: in few colours that would be patches of stone. Light from locks of
 * another colour stays, and so does grey hair.
 */
export function mattHair(photo: Photo, hair: Mask, faces: readonly Face[]): Photo {
  const { width: w, height: h } = photo;
  const far = Math.max(...faces.map(({ left, right }) => right - left)) * 0.5;
  const data = photo.data.slice();
  // What is dark tells the colour of hair.
  const share = hair.map((value, at) => value * Math.exp(-lightness(data, at * 3) / 40));
  const all = soften(share, w, h, far);
  const [red, green, blue] = [0, 1, 2].map((part) => {
    const sums = share.map((value, at) => value * (data[at * 3 + part] as number));
    return soften(sums, w, h, far).map((sum, at) => sum / Math.max(1e-6, all[at] as number));
  }) as [Float32Array, Float32Array, Float32Array];
  for (let at = 0; at < hair.length; at++) {
    if ((hair[at] as number) < 0.05) continue;
    const usual = Math.max(8, 0.3 * (red[at] as number) + 0.59 * (green[at] as number) + 0.11 * (blue[at] as number));
    const own = lightness(data, at * 3);
    if (own <= usual) continue;
    const pale = smooth(0.55, 0.75, (data[at * 3 + 2] as number) / Math.max(1, data[at * 3] as number));
    const much = (hair[at] as number) * pale * smooth(110, 70, usual);
    const gain = (own / usual) ** 0.4;
    data[at * 3] = (data[at * 3] as number) * (1 - much) + (red[at] as number) * gain * much;
    data[at * 3 + 1] = (data[at * 3 + 1] as number) * (1 - much) + (green[at] as number) * gain * much;
    data[at * 3 + 2] = (data[at * 3 + 2] as number) * (1 - much) + (blue[at] as number) * gain * much;
  }
  return { ...photo, data };
}
