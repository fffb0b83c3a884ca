import { clamp, smooth } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { grow, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { inFlatColours } from './flat-colours.ts';
import { between, type Ink, ink, screen } from './inks.ts';
import { drawLines, lightOf } from './lines.ts';
import { inOwnTone } from './own-tone.ts';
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
 * A picture in strong flat colours, its shade in dots, as printed on a poster. The room behind people gets the three inks, so that they
 * stand out from it, and so does black cloth.
 */
export async function pop(
  people: People,
  inks: PopInks,
  { finer, coarse = 1, isToned = false }: PopManner = {},
): Promise<Photo> {
  const { study, photo, skin, hair, features, inked } = await inFlatColours(people, finer);
  const { faces, mask, flow, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const thick = clamp(faceWidth(study) * 0.007, 1 * unit, 2.2 * unit) * coarse;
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
  // Told over some distance: of one black coat, each fold would have another ink.
  const cloths = skin.map((bare, at) => Math.max(0, (mask[at] as number) - bare - (hair[at] as number)));
  const far = 70 * unit;
  const [sums, covers] = [cloths.map((cover, at) => cover * (light[at] as number)), cloths].map((plane) =>
    soften(plane, w, h, far),
  ) as [Mask, Mask];
  const isBlack = sums.map((sum, at) => smooth(0.24, 0.16, sum / Math.max(1e-3, covers[at] as number)));
  const richness = richnessOf(photo);
  // On small faces dots would be a rash.
  const onSkin = 0.09 * smooth(110, 190, faceWidth(study) / unit);
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    for (let x = 0; x < w; x++, at++) {
      const own = light[at] as number;
      const bare = skin[at] as number;
      const locks = hair[at] as number;
      const cloth = 1 - bare - locks;
      const isInked = isToned
        ? 1
        : Math.max(
            faces.length ? 1 - (mask[at] as number) : 0,
            cloth * (isBlack[at] as number) * smooth(0.75, 0.5, richness[at] as number),
          );
      // Dots fill the step from one ink to the next; eyes and mouths stay clear of them.
      const size = 0.74 * smooth(0.78, 0.2, own) ** 0.8;
      const dot = smooth(size + soft, size - soft, screen(x, y, gap, 0.71, 0.71)) * (1 - (features[at] as number));
      const tone = clamp(own ** 0.75 + (isToned ? 1 - 0.7 * bare : 1) * (0.1 - 0.26 * dot) * smooth(0.05, 0.3, own));
      const printed =
        tone < 0.45
          ? between(black, shade, smooth(0.08, 0.4, tone))
          : between(between(shade, bright, smooth(0.45, 0.68, tone)), [255, 255, 255], 0.85 * smooth(0.8, 0.98, tone));
      const gain = 1.06 - dot * (0.22 * cloth + 0.1 * locks + onSkin * bare);
      const rich = 1.15 + 0.5 * cloth;
      const line = (lines[at] as number) * Math.max(1 - 0.9 * bare, 0.8 * (inked[at] as number));
      for (let part = 0; part < 3; part++) {
        const strong = (255 * own + ((photo.data[at * 3 + part] as number) - 255 * own) * rich) * gain;
        const colour = clamp(strong, 0, 255) + ((printed[part] as number) - clamp(strong, 0, 255)) * isInked;
        data[at * 3 + part] = colour + ((black[part] as number) - colour) * line;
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
