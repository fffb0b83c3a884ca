import { clamp, smooth } from '../../art/kit/color.ts';
import type { Photo } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { screen } from './inks.ts';
import { likenessOf } from './likeness.ts';
import { blurred, drawLines, lightOf } from './lines.ts';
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
}

/** Before grounds in strong colours, dark faces would be holes. */
const leastLight = 0.16;

/** Ink, few tones and dots in the shade, as printed in a comic. */
export async function comic(people: People, { finer, rich = 1.5, pen = 1, isBold }: ComicManner = {}): Promise<Photo> {
  const manner = { finer, range: isBold ? 34 : 18, rounds: 3, smallFace: isBold ? 60 : 150, planes: 0.65 };
  const lit = { ...people, photo: lifted(people.photo, people, leastLight) };
  const { study, photo, skin, hair, inked } = await likenessOf(lit, manner);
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
  const around = blurred(light, w, h, 6 * unit);
  const flat = isBold ? 0.92 : 0.62;
  const gap = 6.5 * unit;
  const data = new Uint8ClampedArray(w * h * 3);
  const soft = 0.05 / unit;
  for (let y = 0, at = 0; y < h; y++) {
    for (let x = 0; x < w; x++, at++) {
      const own = light[at] as number;
      const locks = hair[at] as number;
      // Without its strands and lights, long hair would be a hood.
      const grey = clamp(own + 0.9 * locks * (own - (around[at] as number)));
      // On skin, few tones and lines would be wrinkles and stains.
      const calm = 1 - 0.7 * (skin[at] as number);
      // A wood in full colours, with a line around each leaf, would be louder than people before it.
      const far = isBold || !faces.length ? 0 : 1 - (mask[at] as number);
      const even = flat * calm * (1 - 0.7 * locks) * (1 - 0.4 * far);
      // Three flat tones; between them dots.
      const tone =
        0.2 + 0.26 * smooth(0.12, 0.25, grey) + 0.3 * smooth(0.4, 0.44, grey) + 0.22 * smooth(0.7, 0.74, grey);
      const shade = smooth(0.62, 0.3, grey) * 0.5;
      const dot = smooth(shade + soft, shade - soft, screen(x, y, gap, 0.71, 0.71));
      const wanted = (even * tone + (1 - even) * grey) * (1 - 0.28 * dot * calm);
      const gain = wanted / Math.max(0.04, own);
      // On cheeks a line is a scar; in beards it is hair.
      const drawn = Math.max(
        1 - (skin[at] as number) * (0.7 + 0.3 * smooth(0.2, 0.34, own)),
        0.85 * (inked[at] as number),
      );
      const ink = 1 - (lines[at] as number) * drawn * (1 - 0.6 * far);
      const strong = 1 + (rich - 1) * calm * (1 - 0.5 * locks) * (1 - 1.4 * far);
      for (let part = at * 3; part < at * 3 + 3; part++)
        data[part] = (255 * own + ((photo.data[part] as number) - 255 * own) * strong) * gain * ink + 10 * (1 - ink);
    }
  }
  return inOwnTone({ data, width: w, height: h }, people.photo, people);
}
