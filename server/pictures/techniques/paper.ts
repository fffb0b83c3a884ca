import { clamp, smooth } from '../../art/kit/color.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import { shrunk, stretched } from '../../art/kit/scaled.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { Ink } from './inks.ts';
import { slowly } from './slowly.ts';

/** A page on which sheets of paper are laid, one over the other. */
export interface Collage extends Photo {
  unit: number;
  /** Fibres of paper, the same for all sheets. */
  grain: Float32Array;
}

export function collage(width: number, height: number, ground: Ink): Collage {
  const unit = Math.sqrt(width * height) / 1000;
  const grain = new Float32Array(width * height);
  const uneven = slowly(width, height, (x, y) => clouds(x / unit / 70, y / unit / 70, 3, 3));
  for (let y = 0, at = 0; y < height; y++)
    for (let x = 0; x < width; x++, at++)
      grain[at] = 0.92 + 0.09 * noise(x / unit / 1.7, y / unit / 4.6) + 0.08 * (uneven[at] as number);
  const data = new Uint8ClampedArray(width * height * 3);
  for (let at = 0; at < grain.length; at++)
    for (let part = 0; part < 3; part++) data[at * 3 + part] = (ground[part] as number) * (grain[at] as number);
  return { width, height, unit, data, grain };
}

/** Lays a sheet on the page: a shadow on what lies below, fibres, and a bright edge where it was cut. */
export function lay(page: Collage, shape: Mask, sheet: Ink | Uint8ClampedArray, lift: number): void {
  // A sheet may change its colour from place to place.
  const varies = sheet.length > 3;
  const { width: w, height: h, data, grain, unit } = page;
  const high = lift * unit;
  // Shadows have no detail: a small copy knows them as well.
  const by = Math.max(1, Math.floor(high / 2));
  const small = shrunk(shape, w, h, by);
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const [near, far] = [0.7, 2.2].map((share) => soften(small, sw, sh, (high * share) / by)) as [Mask, Mask];
  const [low, right] = [Math.round((high * 0.9) / by), Math.round((high * 0.5) / by)];
  for (let y = 0, at = 0; y < sh; y++)
    for (let x = 0; x < sw; x++, at++)
      small[at] =
        0.36 * (near[Math.max(0, y - low) * sw + Math.max(0, x - right)] as number) +
        0.3 * (far[Math.max(0, y - 2 * low) * sw + Math.max(0, x - 2 * right)] as number);
  const shadow = stretched(small, w, h, by);
  const step = Math.max(1, Math.round(1.3 * unit));
  for (let y = 0, at = 0; y < h; y++) {
    for (let x = 0; x < w; x++, at++) {
      const cover = shape[at] as number;
      const shade = shadow[at] as number;
      if (cover < 0.01 && shade < 0.003) continue;
      const dark = 1 - shade * (1 - cover);
      const above = shape[Math.max(0, y - step) * w + Math.max(0, x - step)] as number;
      const edge = clamp(cover - above) * 46;
      const tone = grain[at] as number;
      for (let part = 0; part < 3; part++) {
        const under = (data[at * 3 + part] as number) * dark;
        data[at * 3 + part] = under + ((sheet[varies ? at * 3 + part : part] as number) * tone + edge - under) * cover;
      }
    }
  }
}

/** An outline as scissors would cut it: without fine teeth and wisps. */
export function cut(mask: Mask, w: number, h: number, radius: number, level = 0.5): Mask {
  const sharpness = 0.9 / Math.max(2, radius);
  return soften(mask, w, h, radius).map((value) => smooth(level - sharpness, level + sharpness, value));
}
