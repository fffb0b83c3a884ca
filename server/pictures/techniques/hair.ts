import { clamp, smooth } from '../../art/kit/color.ts';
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
 * stone; light from locks of another colour stays. Grey and blond hair, half in the light, would be a cap: it is lit a little more evenly.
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
      data[at * 3 + part] = own + own * (even ** 0.35 - 1) * cover * (1 - isDark);
    }
    const isBlack = cover * smooth(60, 35, all);
    if (isBlack > 0) {
      const own = lightness(data, at * 3);
      // Only strands in the light are seen of it. They are all that keeps it from being a hole.
      const around = lightOf(near[0][at] as number, near[1][at] as number, near[2][at] as number);
      const strand = (4 + 0.6 * clamp(own - around, 0, 30)) * smooth(90, 40, own) - 0.35 * Math.max(0, own - 60);
      const gain = 1 + (isBlack * strand) / Math.max(6, own);
      for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * gain;
    }
    // Nobody's own hair is blue, green or purple, but its shade takes that from a wall or the sky, and strong inks make it worse.
    const isOwn = cover * smooth(0.85, 1, (whole[0][at] as number) / Math.max(8, whole[2][at] as number));
    const dim = isOwn * smooth(130, 90, lightness(data, at * 3));
    if (dim > 0) {
      const before = lightness(data, at * 3);
      const r = data[at * 3] as number;
      const g = Math.min(data[at * 3 + 1] as number, 0.97 * r);
      const b = Math.min(data[at * 3 + 2] as number, 0.97 * g);
      const gain = before / Math.max(1, lightOf(r, g, b));
      data[at * 3] = r + dim * (r * gain - r);
      data[at * 3 + 1] = (data[at * 3 + 1] as number) * (1 - dim) + g * gain * dim;
      data[at * 3 + 2] = (data[at * 3 + 2] as number) * (1 - dim) + b * gain * dim;
    }
    const usual = Math.max(8, lightOf(red[at] as number, green[at] as number, blue[at] as number));
    const own = lightness(data, at * 3);
    if (own <= usual) continue;
    const pale = smooth(0.55, 0.75, (data[at * 3 + 2] as number) / Math.max(1, data[at * 3] as number));
    const much = cover * pale * isDark * smooth(110, 70, usual) * (1 - isBlack);
    const gain = Math.min(2.5, (own / usual) ** 0.62);
    data[at * 3] = (data[at * 3] as number) * (1 - much) + (red[at] as number) * gain * much;
    data[at * 3 + 1] = (data[at * 3 + 1] as number) * (1 - much) + (green[at] as number) * gain * much;
    data[at * 3 + 2] = (data[at * 3 + 2] as number) * (1 - much) + (blue[at] as number) * gain * much;
  }
  return { ...photo, data };
}
