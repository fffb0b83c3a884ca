import { clamp, smooth } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { between, type Ink, ink, screen } from './inks.ts';
import { likenessOf } from './likeness.ts';
import { blurred, drawLines, lightOf } from './lines.ts';
import { inOwnTone } from './own-tone.ts';
import { slowly } from './slowly.ts';
import { faceWidth } from './study.ts';

/** Inks from dark to light, for all that has no colour of its own. */
export interface PopInks {
  line: string;
  shade: string;
  light: string;
}

interface PopManner {
  finer?: number;
  /** 1 is usual. */
  coarse?: number;
  /** Everything is printed in the three inks, skin too. */
  isToned?: boolean;
}

/** How much colour there is in each pixel. */
export function richnessOf({ data, width, height }: Photo): Float32Array {
  const out = new Float32Array(width * height);
  for (let at = 0; at < out.length; at++) {
    const r = data[at * 3] as number;
    const g = data[at * 3 + 1] as number;
    const b = data[at * 3 + 2] as number;
    const most = Math.max(r, g, b);
    out[at] = (most - Math.min(r, g, b)) / Math.max(60, most);
  }
  return out;
}

/**
 * How much colour somebody's hair has, the same all over a head: what lies in the shade would be blue beside brown locks. Blond and
 * white hair counts as coloured, or it would be dyed.
 */
function richHair({ data, width: w, height: h }: Photo, hair: Mask, far: number): Float32Array {
  const [colour, light, weight] = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < hair.length; at++) {
    const cover = hair[at] as number;
    if (cover < 0.1) continue;
    const most = Math.max(data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number);
    const least = Math.min(data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number);
    const share = cover * (most + 10);
    colour[at] = share * (most - least);
    light[at] = share * most;
    weight[at] = share;
  }
  const [sums, lights, all] = [colour, light, weight].map((plane) => soften(plane, w, h, far)) as [Mask, Mask, Mask];
  return sums.map((sum, at) => {
    const bright = (lights[at] as number) / Math.max(1, all[at] as number);
    return sum / Math.max(1, all[at] as number) / Math.max(60, bright) + smooth(90, 135, bright);
  });
}

/** Around whom there is hardly any hair, from 0 to 1: cropped and thin hair in dots would be spots on a head. */
function hardlyHairy({ photo: { width: w, height: h }, faces }: People, hair: Mask): Float32Array {
  const heads = faces.map(({ left, right, top, bottom }) => {
    const [wide, tall] = [right - left, bottom - top];
    const step = Math.max(1, Math.round(wide / 40));
    let grown = 0;
    for (let y = Math.max(0, Math.round(top - tall * 0.6)); y < Math.min(h, bottom); y += step)
      for (let x = Math.max(0, Math.round(left - wide * 0.4)); x < Math.min(w, right + wide * 0.4); x += step)
        grown += hair[y * w + x] as number;
    return {
      x: (left + right) / 2,
      y: (top + bottom) / 2,
      thin: smooth(0.5, 0.35, (grown * step * step) / wide / tall),
    };
  });
  if (!heads.some(({ thin }) => thin)) return new Float32Array(w * h);
  return slowly(w, h, (x, y) => {
    let [nearest, thin] = [Number.POSITIVE_INFINITY, 0];
    for (const head of heads) {
      const far = (head.x - x) ** 2 + (head.y - y) ** 2;
      if (far < nearest) [nearest, thin] = [far, head.thin];
    }
    return thin;
  });
}

/** How light clothes are, told over so long a distance that a pale shirt with deep folds is one piece. */
function lightCloth({ photo, mask }: People, light: Mask, skin: Mask, hair: Mask, far: number): Mask {
  const { width: w, height: h } = photo;
  const cloth = mask.map((cover, at) => Math.max(0, cover - (skin[at] as number) - (hair[at] as number)));
  const all = soften(cloth, w, h, far);
  const sums = soften(
    cloth.map((cover, at) => cover * (light[at] as number)),
    w,
    h,
    far,
  );
  return sums.map((sum, at) => (cloth[at] as number) * smooth(0.46, 0.58, sum / Math.max(1e-3, all[at] as number)));
}

/**
 * A picture in strong colours, its shade in dots, as printed on a poster. Skin keeps its own colour, or a tone without
 * steps. The room behind people gets the three inks, so that they stand out from it.
 */
export async function pop(
  people: People,
  inks: PopInks,
  { finer, coarse = 1, isToned = false }: PopManner = {},
): Promise<Photo> {
  const { study, photo, skin, hair } = await likenessOf(people, { finer, range: 20, rounds: 3, planes: 0.6 });
  const { faces, mask, flow, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const thick = clamp(faceWidth(study) * 0.006, 1 * unit, 2 * unit) * coarse;
  const lines = drawLines(lightOf(study.photo), flow, w, h, {
    thick,
    calm: 0.35,
    long: 8 * unit,
    fill: 0.06,
    isOpen: true,
  });
  const [black, shade, bright] = [inks.line, inks.shade, inks.light].map(ink) as [Ink, Ink, Ink];
  const gap = 8.5 * unit * coarse;
  const soft = 0.09 / (unit * coarse);
  const [richness, locks] = [richnessOf(photo), richHair(photo, hair, 2 * faceWidth(study))];
  const cropped = hardlyHairy(study, hair);
  // Told over some distance: a lock or a fold that shines would have another ink than the next.
  const rich = blurred(
    richness.map(
      (value, at) => value + ((locks[at] as number) + (cropped[at] as number) - value) * (hair[at] as number),
    ),
    w,
    h,
    22 * unit,
  );
  const white = lightCloth(study, light, skin, hair, 110 * unit);
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    for (let x = 0; x < w; x++, at++) {
      const bare = skin[at] as number;
      // Black hair and coats are a dark ink with dots of the next one. Pale cloth keeps its tone, or it would be a hole.
      const pale = smooth(0.5, 0.72, light[at] as number);
      const grey = (light[at] as number) ** (0.6 + Math.max(0.25 * bare, 0.6 * pale * (1 - bare)));
      const isRoom = faces.length ? 1 - (mask[at] as number) : 0;
      // Inks would be stains on a light shirt, and make a wig of black hair.
      const much = (1 - 0.5 * (hair[at] as number)) * (1 - (white[at] as number));
      const isPlain = (1 - bare) * smooth(0.34, 0.18, rich[at] as number) * much;
      const isGrey = isToned ? 1 : Math.max(isRoom, isPlain);
      // Dots fill the step from one ink to the next; on skin they are hardly seen.
      const size = 0.74 * smooth(0.72, 0.2, grey) ** 0.8;
      const dot = size < 0.05 ? 0 : smooth(size + soft, size - soft, screen(x, y, gap, 0.71, 0.71));
      const smoothed = Math.max(0.9 * bare, 0.8 * (cropped[at] as number) * (hair[at] as number));
      const tone = clamp(grey + (1 - smoothed) * (0.12 - 0.3 * dot) * smooth(0.05, 0.3, grey));
      const printed =
        tone < 0.45
          ? between(black, shade, smooth(0.08, 0.4, tone))
          : between(between(shade, bright, smooth(0.45, 0.68, tone)), [255, 255, 255], 0.85 * smooth(0.8, 0.98, tone));
      const gain = tone / Math.max(0.03, light[at] as number);
      // Strong colours make grey hair as orange as a face.
      const dull = (hair[at] as number) * smooth(0.36, 0.2, richness[at] as number);
      const more = 1.1 + 0.7 * (1 - bare) - 0.9 * dull;
      const own = 255 * (light[at] as number);
      const line = (lines[at] as number) * (1 - 0.85 * bare);
      for (let part = 0; part < 3; part++) {
        const value = photo.data[at * 3 + part] as number;
        const strong = clamp(((own + (value - own) * more) * gain) / 255) * 255;
        const inked = strong + ((printed[part] as number) - strong) * isGrey;
        data[at * 3 + part] = inked + ((black[part] as number) - inked) * line;
      }
    }
  }
  const drawn = { data, width: w, height: h };
  return isToned ? drawn : inOwnTone(drawn, people.photo, people);
}

/** Cuts people out with a white edge, as a sticker, and returns where it covers. */
export function edged({ data, width: w, height: h }: Photo, mask: Mask): Mask {
  const unit = Math.sqrt(w * h) / 1000;
  for (let at = 0; at < mask.length; at++) {
    const cover = smooth(0.35, 0.65, mask[at] as number);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * cover + 255 * (1 - cover);
  }
  return grow(mask, w, h, 8 * unit);
}
