import { clamp, smooth } from '../../art/kit/color.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import { layOver } from '../base/people.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften, sorted } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { between, flat, ink } from './inks.ts';
import { likenessOf } from './likeness.ts';
import { blurred, drawLines, lightOf } from './lines.ts';
import { lifted } from './skin.ts';
import { slowly } from './slowly.ts';
import { faceWidth } from './study.ts';

export interface Chalk {
  paper: string;
  coal: string;
  /** For the lights, on paper that isn't white. */
  white?: string;
}

interface CharcoalManner {
  finer?: number;
  coarse?: number;
  /** All that isn't a person is paper, and people end in loose strokes. */
  isAlone?: boolean;
}

/** Coal soon hides what is dark. */
const leastLight = 0.36;

/** How much of the sheet is drawn on: its edges stay free, where strokes end. No head fades into the paper. */
const drawnOn = (x: number, y: number, sway: number, person: number) =>
  Math.max(
    person * smooth(0.96, 0.84, Math.abs(2 * x - 1)) * smooth(0.8, 0.6, y),
    smooth(
      1,
      0.86,
      ((Math.abs(x - 0.5) / 0.47) ** 6 + (Math.abs(y - 0.5) / 0.47) ** 6) ** (1 / 6) + 0.16 * (sway - 0.5),
    ),
  );

/** What becomes black, and what stays paper: on a dark photo, all of it would be grey. */
function rangeOf(light: Mask, people: Mask): readonly [black: number, white: number] {
  const found: number[] = [];
  for (let at = 0; at < light.length; at += 31) if ((people[at] as number) > 0.9) found.push(light[at] as number);
  const all = sorted(found.length ? found : Array.from(light));
  const [black = 0, white = 1] = [0.03, 0.93].map((share) => all[Math.floor(share * all.length)]);
  return [Math.min(0.22, black), Math.max(0.58, white)];
}

/** Charcoal on rough paper: rubbed into soft tones on faces, in strokes elsewhere, firm along the edges. */
export async function charcoal(
  people: People,
  { paper, coal, white }: Chalk,
  { finer, coarse = 1, isAlone }: CharcoalManner = {},
): Promise<Photo> {
  const alone = isAlone ? layOver(flat(people.photo, [150, 150, 150]), people.photo, people.mask) : people.photo;
  const lit = { ...people, photo: lifted(alone, people, leastLight) };
  const { study, photo, skin, contour } = await likenessOf(lit, { finer, range: 14, rounds: 2, planes: 0.4 });
  const { mask, flow, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const [darkest, brightest] = rangeOf(light, mask);
  for (let at = 0; at < light.length; at++)
    light[at] = clamp(((light[at] as number) - darkest) / (brightest - darkest));
  const thick = clamp(faceWidth(study) * 0.006, 1 * unit, 2 * unit) * coarse;
  const lines = drawLines(lightOf(study.photo), flow, w, h, { thick, calm: 0.2, long: 9 * unit });
  const wide = blurred(light, w, h, 7 * unit);
  const near = isAlone ? soften(mask, w, h, 34 * unit) : mask;
  const [sheet, black, chalk] = [ink(paper), ink(coal), ink(white ?? paper)];
  const [cos, sin] = [Math.cos(0.86), Math.sin(0.86)];
  const sways = slowly(w, h, (x, y) => clouds(x / unit / coarse / 70, y / unit / coarse / 70, 3, 3));
  const bends = slowly(w, h, (x, y) => 3 * noise(x / unit / coarse / 60, y / unit / coarse / 60, 5));
  const data = new Uint8ClampedArray(w * h * 3);
  for (let y = 0, at = 0; y < h; y++) {
    const v = y / unit / coarse;
    for (let x = 0; x < w; x++, at++) {
      const u = x / unit / coarse;
      const bare = skin[at] as number;
      const person = mask[at] as number;
      // Within black hair and coats, what little light there is counts more, or they would be holes.
      const own = light[at] as number;
      const tone = clamp(own + (own - (wide[at] as number)) * (0.35 + 1.1 * smooth(0.4, 0.1, own)) * (1 - 0.8 * bare));
      const dark = smooth(0.96, -0.04, tone) ** 1.1;
      const tooth = 0.5 + (noise(x / unit / 1.25, y / unit / 1.25, 8) - 0.5) * (1 - 0.65 * bare);
      const stroke = noise((u * cos + v * sin) / 2.6 + (bends[at] as number), (v * cos - u * sin) / 75, 1);
      const rough = 1 - 0.9 * bare;
      let cover = dark * (1 + rough * 0.9 * (stroke - 0.5) * (1 - 0.5 * dark));
      const line = Math.max((lines[at] as number) * (1 - 0.8 * bare), 0.8 * (contour[at] as number));
      cover = Math.max(cover, line * (0.62 + 0.4 * stroke));
      const sway = sways[at] as number;
      let shown: number;
      if (isAlone) {
        const low = smooth(1.02, 0.72, y / h + 0.16 * (sway - 0.5) + 0.1 * (stroke - 0.5));
        shown = smooth(0.12, 0.75, (near[at] as number) + 0.4 * (sway - 0.5)) * (0.06 + 0.94 * low);
      } else shown = drawnOn(x / w, y / h, sway + 0.5 * (stroke - 0.5), person);
      const held = clamp(cover * shown) * (0.8 + 0.36 * tooth);
      let colour = between(sheet, black, clamp(held));
      if (white) {
        const lights = smooth(0.62, 0.95, tone) * shown * person;
        colour = between(colour, chalk, clamp(0.8 * lights * (0.7 + 0.5 * tooth)));
      }
      const fibre = 0.965 + 0.05 * tooth;
      data[at * 3] = colour[0] * fibre;
      data[at * 3 + 1] = colour[1] * fibre;
      data[at * 3 + 2] = colour[2] * fibre;
    }
  }
  return { data, width: w, height: h };
}
