import { clamp, smooth } from '../../art/kit/color.ts';
import { noise } from '../../art/kit/random.ts';
import type { Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { inFlatColours } from './flat-colours.ts';
import { between, ink } from './inks.ts';
import { drawLines, lightOf } from './lines.ts';
import { inOwnTone } from './own-tone.ts';
import { lifted } from './skin.ts';
import { faceWidth } from './study.ts';

interface WoodManner {
  finer?: number;
  coarse?: number;
  /** A line goes around people: they are laid on a ground of the look's own. */
  isAway?: boolean;
  /** The one colour of a room or a street behind people: in all of its colours it would still be a photo. */
  room?: string;
}

/** Nothing is darker than the key block's ink, or lighter than the paper. */
const [key, sheet] = [ink('#141a30'), ink('#fdf3de')];
/** Inks darken all they print: dark faces would be lost in a night's blue. */
const leastLight = 0.12;
/** Blocks for each colour, from dark to light. */
const blocks = 5;

/** A picture as from carved blocks: few flat tones with clear edges, and long fine lines. Faces and skin fade from tone to tone. */
export async function woodcut(
  people: People,
  { finer, coarse = 1, isAway, room = '#4b7a90' }: WoodManner = {},
): Promise<Photo> {
  const lit = { ...people, photo: lifted(people.photo, people, leastLight) };
  const { study, photo, skin, hair, inked } = await inFlatColours(lit, finer);
  const { faces, mask, flow, unit } = study;
  const { width: w, height: h } = photo;
  const light = lightOf(photo);
  const thick = clamp(faceWidth(study) * 0.005, 0.9 * unit, 1.5 * unit) * coarse;
  const lines = drawLines(lightOf(study.photo), flow, w, h, {
    thick,
    calm: 0.3,
    long: 10 * unit,
    isOpen: true,
  });
  const inside = isAway ? soften(mask, w, h, 4.5 * thick) : undefined;
  const wall = ink(room);
  const data = new Uint8ClampedArray(w * h * 3);
  for (let at = 0; at < w * h; at++) {
    const bare = skin[at] as number;
    const grey = light[at] as number;
    const level = grey ** 0.8 * blocks;
    const step = Math.floor(level) + smooth(0.4, 0.6, level - Math.floor(level));
    // Paper shines through ink: dark hair takes more of it, or it would be grey.
    const gain = 1 - 0.45 * (hair[at] as number) * smooth(0.4, 0.2, grey);
    const line = Math.max(
      (lines[at] as number) * (1 - bare * (0.85 - 0.6 * (inked[at] as number))),
      inside ? 0.92 * smooth(0.84, 0.74, inside[at] as number) : 0,
    );
    const behind = faces.length ? 1 - (mask[at] as number) : 0;
    const tone = (step / blocks) ** 0.8;
    const far = between(between(key, wall, smooth(0, 0.5, tone)), sheet, smooth(0.5, 1, tone));
    for (let part = 0; part < 3; part++) {
      const own = clamp((grey + ((photo.data[at * 3 + part] as number) / 255 - grey) * 1.35) * gain);
      const full = own + 0.35 * own * (1 - own) * (0.3 + own);
      const dark = key[part] as number;
      const colour = dark + ((sheet[part] as number) - dark) * full;
      data[at * 3 + part] = dark + (colour + ((far[part] as number) - colour) * behind - dark) * (1 - line);
    }
  }
  return inOwnTone({ data, width: w, height: h }, people.photo, people);
}

/** Ink sinks into paper unevenly and shows the grain of the block. */
export function printed({ data, width: w, height: h }: Photo): Photo {
  const unit = Math.sqrt(w * h) / 1000;
  const paper = ink('#f4ead2');
  const out = new Uint8ClampedArray(data.length);
  for (let y = 0, at = 0; y < h; y++) {
    const row = y / unit;
    for (let x = 0; x < w; x++, at++) {
      const column = x / unit;
      const grain = noise(column / 160 + 0.7 * noise(column / 100, row / 70), row / 2.8, 3);
      // On black hair, all of it would be dust.
      const worn = 0.04 + (0.12 * lightness(data, at * 3)) / 255;
      const bare = 0.03 * grain + worn * smooth(0.76, 0.92, noise(column / 1.7, row / 1.7, 8));
      for (let part = 0; part < 3; part++)
        out[at * 3 + part] =
          (data[at * 3 + part] as number) * (1 - bare) * (0.98 + 0.035 * grain) + (paper[part] as number) * bare;
    }
  }
  return { data: out, width: w, height: h };
}
