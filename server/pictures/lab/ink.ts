import { clamp, smooth } from '../../art/kit/color.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import type { Photo } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { likenessOf } from '../techniques/likeness.ts';
import { blurred, drawLines, lightOf } from '../techniques/lines.ts';
import { faceWidth } from '../techniques/study.ts';

const paper = [250, 245, 232] as const;
/** Washes of black ink are a little blue. */
const black = [22, 24, 34] as const;

/** Brush and ink: few grey washes whose edges wander, and broad lines. A breath of the colours stays. */
export async function ink(people: People, finer: number): Promise<Photo> {
  const { study, photo, skin } = await likenessOf(people, { finer, range: 22, rounds: 4 });
  const { flow, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const thick = clamp(faceWidth(study) * 0.007, 1.2 * unit, 2.4 * unit);
  const lines = drawLines(lightOf(study.photo), flow, w, h, { thick, calm: 0.3, long: 9 * unit, fill: 0.1 });
  const soft = blurred(light, w, h, 2 * unit);
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    const v = y / unit;
    for (let x = 0; x < w; x++, at++) {
      const u = x / unit;
      const tooth = noise(u / 1.8, v / 1.8, 8) - 0.5;
      const bare = skin[at] as number;
      // Few washes with lines in them would make faces old, and give them gaps between their teeth.
      const seen = (soft[at] as number) * (1 - bare) + (light[at] as number) * bare;
      const grey = seen + 0.08 * (1 - bare) * (clouds(u / 40, v / 40, 7, 3) - 0.5) + 0.03 * tooth;
      const tone =
        0.16 + 0.24 * smooth(0.12, 0.17, grey) + 0.28 * smooth(0.32, 0.38, grey) + 0.32 * smooth(0.56, 0.64, grey);
      const wash = tone + (clamp(grey * 1.1, 0, 1) ** (1 - 0.3 * bare) - tone) * (0.3 + 0.55 * bare);
      const line = (lines[at] as number) * (0.94 + 0.3 * tooth) * (1 - 0.85 * bare);
      const sheet = wash * (1 - line) + 0.05 * tooth;
      const own = (light[at] as number) * 255;
      for (let part = 0; part < 3; part++) {
        const tint = 0.22 * ((photo.data[at * 3 + part] as number) - own);
        const [dark, bright] = [black[part] as number, paper[part] as number];
        data[at * 3 + part] = dark + (bright - dark) * sheet + tint * sheet;
      }
    }
  }
  return { data, width: w, height: h };
}
