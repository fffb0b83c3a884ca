import { clamp, smooth } from '../../art/kit/color.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import type { Photo } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { inFlatColours } from './flat-colours.ts';
import { blurred, drawLines, lightOf } from './lines.ts';
import { inOwnTone } from './own-tone.ts';
import { slowly } from './slowly.ts';
import { faceWidth } from './study.ts';

interface WashManner {
  finer?: number;
  coarse?: number;
  /** How much of the pencil below shows. */
  pencil?: number;
  /** Tape lay along the edges of the sheet, and all between it is painted. */
  isTaped?: boolean;
}

const paper = [253, 250, 243] as const;

/** The darkest that washes become: a blue that light still passes through. Black would be a hole in the paper. */
const deepest = [0.1, 0.115, 0.17] as const;

/** For each light from 0 to 1000, the logarithm of how much of it comes through a wash. */
const depths = deepest.map((least) =>
  Float32Array.from({ length: 1001 }, (_, light) => Math.log(Math.min(1, least + ((1.04 - least) * light) / 1000))),
);

/**
 * Thin washes on rough paper: colour gathers at their edges and in the paper's hollows, and the sheet stays white around. Skin is one
 * clear wash, whose colour hardly changes: else it would be dirty.
 */
export async function watercolor(
  people: People,
  { finer, coarse = 1, pencil = 0.5, isTaped = false }: WashManner = {},
): Promise<Photo> {
  const { study, photo, skin, hair, contour, inked } = await inFlatColours(people, finer);
  const { flow, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const lines = drawLines(lightOf(study.photo), flow, w, h, {
    thick: clamp(faceWidth(study) * 0.004, 0.8 * unit, 1.3 * unit),
    calm: 0.35,
    long: 8 * unit,
  });
  const wide = blurred(light, w, h, 3.2 * unit);
  const clouded = (size: number, seed: number) =>
    slowly(w, h, (x, y) => clouds(x / unit / size, y / unit / size, seed, 4));
  const swaying = (seed: number) =>
    slowly(w, h, (x, y) => 5 * coarse * unit * (noise(x / unit / 17, y / unit / 17, seed) - 0.5));
  const [pools, ragged, across, down] = [clouded(95, 5), clouded(50, 6), swaying(2), swaying(9)];
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    const v = y / unit;
    for (let x = 0; x < w; x++, at++) {
      const u = x / unit;
      const loose = 1 - 0.9 * (skin[at] as number);
      // A wet brush doesn't keep to the line.
      const column = Math.round(x + loose * (across[at] as number));
      const row = Math.round(y + loose * (down[at] as number));
      const from = clamp(row, 0, h - 1) * w + clamp(column, 0, w - 1);
      const tooth = noise(u / 1.7, v / 1.7, 8) * 0.6 + noise(u / 3.6, v / 3.6, 4) * 0.4;
      const pool = pools[at] as number;
      const own = light[from] as number;
      // Where one wash ends, its colour has run to the edge.
      const rim = clamp(Math.abs(own - (wide[from] as number)), 0, 0.12);
      // Black hair and beards are one full brush: thin, they would be a grey smear that the paper shines through.
      const full = (hair[from] as number) * smooth(0.3, 0.12, own);
      const wet = loose * (1 - 0.7 * full);
      const amount =
        0.94 + 0.3 * full + wet * (0.7 * (pool - 0.45) + 1.6 * rim) + 0.3 * (0.3 + 0.7 * wet) * (0.5 - tooth);
      const margin = Math.min(x, w - 1 - x, y, h - 1 - y) / unit;
      const painted = isTaped
        ? smooth(44, 46, margin + 3 * (tooth - 0.5))
        : smooth(14, 30, margin + 34 * ((ragged[at] as number) - 0.5) + 8 * (tooth - 0.5));
      // White cloth would run into the margin.
      const frame = smooth(1.6, 0.6, Math.abs(margin - 45));
      const edge = painted * (1 - painted) * 1.2;
      const drawn = Math.max(
        Math.max(loose, 0.9 * (inked[at] as number)) * (lines[at] as number),
        contour[at] as number,
      );
      const line = pencil * (isTaped ? Math.max(drawn * painted, frame) : drawn) * (0.4 + 0.5 * tooth);
      const sheet = 0.965 + 0.055 * tooth;
      for (let part = 0; part < 3; part++) {
        const value = own + ((photo.data[from * 3 + part] as number) / 255 - own) * 1.22;
        const swallowed = (depths[part] as Float32Array)[Math.round(clamp(value) * 1000)] as number;
        const ink = Math.exp(swallowed * (amount + edge) * painted);
        data[at * 3 + part] = (paper[part] as number) * ink * (1 - line) * sheet;
      }
    }
  }
  return inOwnTone({ data, width: w, height: h }, people.photo, people);
}
