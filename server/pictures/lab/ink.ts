import { clamp, smooth } from '../../art/kit/color.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import type { Photo } from '../base/photo.ts';
import type { People } from '../places/frame.ts';
import { inFlatColours } from '../techniques/flat-colours.ts';
import { blurred, drawLines, lightOf } from '../techniques/lines.ts';
import { inOwnTone } from '../techniques/own-tone.ts';
import { slowly } from '../techniques/slowly.ts';
import { faceWidth } from '../techniques/study.ts';

const paper = [252, 247, 236] as const;
const black = [26, 28, 40] as const;
/** The wash of the place. In grey, a night would be fog. */
const indigo = [44, 62, 108] as const;

/** How much of its colours is left in the place, in skin and hair, and in clothes: all of them alike, or one shirt would shine. */
const tints = { place: 0.45, head: 0.85, cloth: 0.4 };

/** Brush and ink: a fine black brush draws, and a calm blue wash tells people from their place, which is paler than they are. */
export async function ink(people: People, finer: number): Promise<Photo> {
  const { study, photo, skin, hair, contour, inked } = await inFlatColours(people, finer);
  const { flow, mask, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const thick = clamp(faceWidth(study) * 0.0045, 0.9 * unit, 1.5 * unit);
  const lines = drawLines(lightOf(study.photo), flow, w, h, { thick, calm: 0.3, long: 10 * unit });
  const soft = blurred(light, w, h, 2.5 * unit);
  const pools = slowly(w, h, (x, y) => clouds(x / unit / 60, y / unit / 60, 7, 3) - 0.5);
  const ragged = slowly(w, h, (x, y) => {
    const margin = Math.min(x, w - 1 - x, y, h - 1 - y) / unit;
    return margin + 40 * (clouds(x / unit / 60, y / unit / 60, 6, 4) - 0.5);
  });
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    const v = y / unit;
    for (let x = 0; x < w; x++, at++) {
      const u = x / unit;
      const tooth = noise(u / 1.8, v / 1.8, 8) - 0.5;
      const person = mask[at] as number;
      const bare = skin[at] as number;
      const head = Math.min(1, bare + (hair[at] as number));
      const own = light[at] as number;
      // Few washes with lines in them would make faces old, and give them gaps between their teeth.
      const seen = (soft[at] as number) * (1 - head) + own * head;
      const pool = (1 - head) * (pools[at] as number);
      const wash = clamp(seen ** 0.85 + 0.1 * pool + 0.03 * tooth);
      const far = 0.22 + 0.78 * smooth(0.05, 1.08, wash);
      // Ink is black, and paper white: people whose light lies between them would stand in the mist.
      const near = clamp((wash - 0.14) * 1.3);
      const painted = smooth(14, 30, (ragged[at] as number) + 10 * tooth);
      const drawn = Math.max(
        (lines[at] as number) * Math.max(1 - 0.85 * bare, 0.85 * (inked[at] as number)),
        0.8 * (contour[at] as number),
      );
      const line = drawn * (0.8 + 0.3 * tooth) * (0.45 + 0.55 * person);
      const tint = tints.place * (1 - person) + (tints.cloth + (tints.head - tints.cloth) * head) * person;
      for (let part = 0; part < 3; part++) {
        const hue = (photo.data[at * 3 + part] as number) - own * 255;
        const [dark, blue, bright] = [black[part] as number, indigo[part] as number, paper[part] as number];
        const place = blue + (bright - blue) * far;
        const figure = dark + (bright - dark) * near;
        const washed = place + (figure - place) * person + tint * hue;
        const inked = washed + (dark - washed) * line;
        data[at * 3 + part] = (bright + (inked - bright) * painted) * (1 + 0.05 * tooth);
      }
    }
  }
  return inOwnTone({ data, width: w, height: h }, people.photo, people);
}
