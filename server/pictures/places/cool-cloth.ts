import { smooth } from '../../art/kit/color.ts';
import { stretched } from '../../art/kit/scaled.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { seen } from '../base/seen.ts';
import type { People } from './frame.ts';

/** So many pixels a side are one: a garment's colour changes slowly. */
const step = 8;

/**
 * How cool a colour of cloth is, also in the shade: below 0 for warm ones, 0.035 where a flash was on white, from 0.05 on it is blue or
 * green by itself.
 */
const coolnessOf = (light: number, red: number, yellow: number) => (-0.8 * yellow - 0.6 * red) / light;

/**
 * How cool the clothes around each pixel are, all in all. Whatever a warm light does to pale cloth goes by this: by the colour of each
 * pixel, the lit sleeve of a blue pullover would be yellow.
 */
export function coolCloth({ photo: { data, width, height }, mask, faces }: People): Mask {
  const [w, h] = [Math.ceil(width / step), Math.ceil(height / step)];
  const [weight, cool] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < weight.length; at++) {
    const x = Math.min(width - 1, (at % w) * step + step / 2);
    const y = Math.min(height - 1, Math.floor(at / w) * step + step / 2);
    const from = y * width + x;
    if ((mask[from] as number) < 0.9) continue;
    const [light, red, yellow] = seen(data, from * 3);
    // Skin and hair are warm, and black has no colour.
    const share = smooth(0.3, 0.5, light) * smooth(0.045, 0.02, red + yellow) + 1e-4;
    weight[at] = share;
    cool[at] = share * coolnessOf(Math.max(0.2, light), red, yellow);
  }
  const tall = faces.length ? Math.max(...faces.map(({ top, bottom }) => bottom - top)) : height / 4;
  const reach = Math.max(2, (0.8 * tall) / step);
  const [all, sum] = [soften(weight, w, h, reach), soften(cool, w, h, reach)];
  return stretched(
    sum.map((value, at) => value / Math.max(1e-6, all[at] as number)),
    width,
    height,
    step,
  );
}
