import { clamp, smooth } from '../../art/kit/color.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import { layOver } from '../base/people.ts';
import type { Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { readableFaces } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { skinOf } from '../tools/faces/face.ts';
import { between, flat, ink } from './inks.ts';
import { blurred, drawLines, lightOf } from './lines.ts';
import { faceWidth, studyOf } from './study.ts';

export interface Chalk {
  paper: string;
  coal: string;
  /** For the lights, on paper that isn't white. */
  white?: string;
}

interface CharcoalManner {
  finer?: number;
  coarse?: number;
  /** People stay, what is around them fades into the paper. */
  isVignette?: boolean;
}

/**
 * Coal soon hides what is dark: people with dark faces are drawn in lighter tones from head to foot, or nothing of them would be
 * seen. They stay darker than others.
 */
function lifted(photo: Photo, { mask, faces }: People): Photo {
  const darkest = clamp(Math.min(...faces.map((face) => lightness(skinOf(photo, face), 0) / 255), 0.68), 0.1, 0.9);
  const power = clamp(Math.log(0.36 + 0.47 * darkest) / Math.log(darkest), 0.5, 1);
  if (power === 1) return photo;
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const cover = mask[at] as number;
    if (cover === 0) continue;
    const gain = 1 + cover * ((Math.max(8, lightness(photo.data, at * 3)) / 255) ** (power - 1) - 1);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (photo.data[part] as number) * gain;
  }
  return { ...photo, data };
}

/** Strokes of charcoal on rough paper: denser where it is darker, rubbed in the soft shades, firm along the edges. */
export async function charcoal(
  people: People,
  { paper, coal, white }: Chalk,
  { finer, coarse = 1, isVignette }: CharcoalManner = {},
): Promise<Photo> {
  const alone = isVignette ? layOver(flat(people.photo, [236, 236, 236]), people.photo, people.mask) : people.photo;
  const lit = { ...people, photo: await readableFaces(lifted(alone, people), people.faces, 0.35) };
  const study = await studyOf(lit, { finer, range: 11, rounds: 2 });
  const { photo, mask, flow, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const thick = clamp(faceWidth(study) * 0.006, 1 * unit, 2 * unit) * coarse;
  const lines = drawLines(light, flow, w, h, { thick, calm: 0.12, long: 9 * unit });
  const form = blurred(light, w, h, 1.6 * unit);
  const near = isVignette ? soften(mask, w, h, 34 * unit) : mask;
  const [sheet, black, chalk] = [ink(paper), ink(coal), ink(white ?? paper)];
  const [c1, s1, c2, s2] = [Math.cos(0.86), Math.sin(0.86), Math.cos(2.1), Math.sin(2.1)];
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    const v = y / unit / coarse;
    for (let x = 0; x < w; x++, at++) {
      const u = x / unit / coarse;
      const tone = form[at] as number;
      const dark = smooth(0.74, 0.05, tone);
      const tooth = noise(x / unit / 1.25, y / unit / 1.25, 8);
      // Two directions of strokes; the second only where it is dark.
      const one = noise((u * c1 + v * s1) / 2.5 + noise(u / 60, v / 60, 5) * 3, (v * c1 - u * s1) / 75, 1);
      const two = noise((u * c2 + v * s2) / 2.8, (v * c2 - u * s2) / 60, 2);
      let cover = smooth(1.02 - dark * 1.05, 1.3 - dark * 1.05, one) * (0.35 + 0.65 * dark);
      cover = Math.max(cover, smooth(1.25 - dark * 1.1, 1.5 - dark * 1.1, two) * dark);
      // Rubbed with a finger: a soft tone below the strokes.
      cover = Math.max(cover, dark * 0.62) + smooth(0.16, 0.06, tone) * 0.5;
      cover = Math.max(cover, (lines[at] as number) * (0.72 + 0.4 * one));
      let shown = 1;
      if (isVignette) {
        const edge = clouds(u / 70, v / 70, 3, 3);
        const low = smooth(1.02, 0.72, y / h + 0.16 * (edge - 0.5) + 0.1 * (one - 0.5));
        shown = smooth(0.12, 0.75, (near[at] as number) + 0.4 * (edge - 0.5)) * (0.06 + 0.94 * low);
      }
      const smudge = 0.06 * smooth(0.45, 0.8, clouds(u / 210, v / 210, 6, 5));
      const held = clamp(clamp(cover) * shown + smudge) * (0.55 + 0.75 * tooth);
      let colour = between(sheet, black, clamp(held * 1.02));
      if (white) {
        const lights = smooth(0.66, 0.95, tone) * shown * (mask[at] as number);
        const strokes = smooth(0.25, 0.6, one) * (0.35 + 0.85 * tooth);
        colour = between(colour, chalk, clamp(lights * strokes * 0.95));
      }
      const fibre = 0.965 + 0.05 * tooth;
      data[at * 3] = colour[0] * fibre;
      data[at * 3 + 1] = colour[1] * fibre;
      data[at * 3 + 2] = colour[2] * fibre;
    }
  }
  return { data, width: w, height: h };
}
