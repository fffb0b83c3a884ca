import { clamp, smooth } from '../../art/kit/color.ts';
import type { Photo } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { inFlatColours } from './flat-colours.ts';
import { screen } from './inks.ts';
import { drawLines, lightOf } from './lines.ts';
import { inOwnTone } from './own-tone.ts';
import { lifted } from './skin.ts';
import { faceWidth } from './study.ts';

export interface ComicManner {
  finer?: number;
  /** How much richer colours become. */
  rich?: number;
  /** 1 is usual; broader pens leave out more. */
  pen?: number;
  /** For whole streets and rooms, which else would still be a photo: flatter colours, more lines. */
  isBold?: boolean;
  /** Without dots, in calmer colours, with brown lines. */
  isSoft?: boolean;
}

const [black, brown] = [
  [10, 10, 10],
  [74, 44, 34],
] as const;

/** Before grounds in strong colours, dark faces would be holes. */
const leastLight = 0.16;

/** Flat colours, ink where forms end, and dots in the shade, as printed in a comic. */
export async function comic(
  people: People,
  { finer, isBold, isSoft, rich = isSoft ? 1.12 : 1.35, pen = 1 }: ComicManner = {},
): Promise<Photo> {
  const lit = { ...people, photo: lifted(people.photo, people, leastLight) };
  const { study, photo, skin, hair, inked } = await inFlatColours(lit, finer);
  const { faces, mask, flow, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const thick = clamp(faceWidth(study) * 0.006, 0.9 * unit, 2 * unit) * pen;
  const lines = drawLines(lightOf(study.photo), flow, w, h, {
    thick,
    calm: isBold ? 0.12 : 0.35,
    long: 7 * unit,
    fill: 0.07,
    isOpen: true,
  });
  const gap = 6.5 * unit;
  const soft = 0.05 / unit;
  const [colour, most, dotted] = isSoft ? [brown, 0.85, 0] : [black, 1, 0.25];
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    for (let x = 0; x < w; x++, at++) {
      const own = light[at] as number;
      const bare = skin[at] as number;
      // A wood in full colours, with a line around each leaf, would be louder than people before it.
      const far = isBold || !faces.length ? 0 : 1 - (mask[at] as number);
      const shade = 0.5 * smooth(0.62, 0.3, own);
      const dot = smooth(shade + soft, shade - soft, screen(x, y, gap, 0.71, 0.71));
      const gain = 1 - dotted * dot * (1 - bare) * (1 - (hair[at] as number));
      // On cheeks a line is a scar; in beards it is hair.
      const drawn = Math.max(1 - bare * (0.7 + 0.3 * smooth(0.2, 0.34, own)), 0.85 * (inked[at] as number));
      const ink = 1 - most * (lines[at] as number) * drawn * (1 - 0.6 * far);
      // Blond hair in full colours would be orange.
      const strong = 1 + (rich - 1) * (1 - 0.7 * Math.min(1, bare + (hair[at] as number))) * (1 - 1.4 * far);
      for (let part = 0; part < 3; part++) {
        const full = 255 * own + ((photo.data[at * 3 + part] as number) - 255 * own) * strong;
        data[at * 3 + part] = full * gain * ink + (colour[part] as number) * (1 - ink);
      }
    }
  }
  return inOwnTone({ data, width: w, height: h }, people.photo, people);
}
