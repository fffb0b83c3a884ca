import { clamp, smooth } from '../../art/kit/color.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import type { Photo } from '../base/photo.ts';
import { colourPlane } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { blurred, drawLines, lightOf } from './lines.ts';
import { clearFeatures, softFaces } from './skin.ts';
import { faceWidth, studyOf } from './study.ts';

interface WashManner {
  finer?: number;
  coarse?: number;
  /** How much of the pencil below shows. */
  pencil?: number;
}

const paper = [253, 250, 243] as const;

/** Thin washes on rough paper: colour gathers at their edges and in the paper's hollows, and the sheet stays white around. */
export async function watercolor(people: People, { finer, coarse = 1, pencil = 0.5 }: WashManner = {}): Promise<Photo> {
  const study = await studyOf(people, { finer, range: 23, rounds: 4 });
  const { photo, flow, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const features = await clearFeatures(people, photo, faceWidth(study));
  const soft = (await softFaces(people, photo)).share;
  const lines = drawLines(light, flow, w, h, {
    thick: clamp(faceWidth(study) * 0.004, 0.8 * unit, 1.3 * unit),
    calm: 0.25,
    long: 8 * unit,
  });
  const planes = [0, 1, 2].map((part) => colourPlane(photo, part)) as [Float32Array, Float32Array, Float32Array];
  const wide = planes.map((plane) => blurred(plane, w, h, 3.2 * unit)) as typeof planes;
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    const v = y / unit;
    for (let x = 0; x < w; x++, at++) {
      const u = x / unit;
      // A wet brush doesn't keep to the line.
      const sway = 5 * coarse * unit;
      const [dx, dy] = [(noise(u / 17, v / 17, 2) - 0.5) * sway, (noise(u / 17, v / 17, 9) - 0.5) * sway];
      const from = clamp(Math.round(y + dy), 0, h - 1) * w + clamp(Math.round(x + dx), 0, w - 1);
      const tooth = noise(u / 1.7, v / 1.7, 8) * 0.6 + noise(u / 3.6, v / 3.6, 4) * 0.4;
      const pool = clouds(u / 95, v / 95, 5, 4);
      const own = light[from] as number;
      // Where one wash ends, its colour has run to the edge.
      const rim = Math.abs(
        own -
          ((wide[0][from] as number) * 0.299 + (wide[1][from] as number) * 0.587 + (wide[2][from] as number) * 0.114),
      );
      // Few washes over each other: tones come in steps, whose edges wander.
      const level = (own + 0.07 * (clouds(u / 30, v / 30, 7, 3) - 0.5)) * 5;
      const step = (Math.floor(level) + smooth(0.42, 0.58, level - Math.floor(level))) / 5;
      const clear = 1 - 0.8 * (soft[at] as number);
      const gain = (0.1 + own + 0.6 * clear * (step - own)) / (0.1 + own);
      const amount = 0.58 + 0.95 * (pool - 0.36) + 5 * clamp(rim, 0, 0.16) + 0.42 * (0.5 - tooth);
      const margin = Math.min(x, w - 1 - x, y, h - 1 - y) / unit;
      const painted = smooth(14, 30, margin + 34 * (clouds(u / 50, v / 50, 6, 4) - 0.5) + 8 * (tooth - 0.5));
      const edge = painted * (1 - painted) * 1.2;
      const line =
        (1 - pencil * clear * (lines[at] as number) * (0.5 + 0.6 * tooth)) *
        (1 - 0.62 * clear * (features[at] as number));
      const sheet = 0.955 + 0.07 * tooth;
      for (let part = 0; part < 3; part++) {
        // Lights stay paper; deep tones never become black.
        const value = own + (((planes[part] as Float32Array)[from] as number) - own) * 1.3;
        const through = clamp(0.13 + 0.95 * value * gain, 0.05, 1);
        const ink = Math.exp(Math.log(through) * Math.max(0.15, amount + edge) * painted);
        data[at * 3 + part] = (paper[part] as number) * ink * line * sheet;
      }
    }
  }
  return { data, width: w, height: h };
}
