import { type Color, clamp, smooth } from '../../art/kit/color.ts';
import { Picture } from '../../art/kit/picture.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import { cutSides, type People } from '../places/frame.ts';
import type { Layer } from '../places/set-before.ts';
import { viewed } from '../places/views.ts';

/** Where heads begin in a tall picture, and how far a group may go up for that, in heights of the picture. */
const [wanted, most] = [0.36, 0.2];
/** Less isn't worth a rise. */
const least = 0.06;

/** How far below its wanted height a group begins that the photo cuts off below, in pixels. */
export function roomAbove({ photo: { height, width }, mask, faces }: People): number {
  if (!faces.length || !cutSides(mask, { width, height }).bottom) return 0;
  const crown = Math.min(...faces.map(({ top, bottom }) => top - 0.5 * (bottom - top)));
  const room = Math.round(clamp(crown - wanted * height, 0, most * height));
  return room < least * height ? 0 : room;
}

/** A wall of large stones below a coping, in the light that lies on the ground. From 0 to about 1, at a place in thousandths. */
function stoneAt(x: number, y: number): number {
  const coping = 46;
  const tall = y < coping ? coping : 74;
  const row = y < coping ? 0 : 1 + Math.floor((y - coping) / tall);
  const [down, across] = [y < coping ? y : (y - coping) % tall, x + row * 97];
  const wide = row ? 178 : 260;
  const joint = Math.min(down, tall - down, across % wide, wide - (across % wide));
  const stone =
    0.82 + 0.3 * noise(row * 7.3, Math.floor(across / wide) * 3.1, 5) + 0.16 * (clouds(x / 30, y / 30, 4, 3) - 0.5);
  const shadow = row === 1 ? 0.6 + 0.4 * smooth(0, 22, down) : 1;
  return stone * shadow * (row ? 0.78 : 1.12) * (0.55 + 0.45 * smooth(0, 5, joint));
}

/** What people can stand behind: a wall of a colour, or a rise of the ground that a view shows. */
export type Rise = { stone: Color } | { view: string };

/** Hides where the photo of people ends who were lifted so far. */
export const rise = (of: Rise, by: number): Layer => ({
  isEverywhere: true,
  draw: async (size, _people, isMirrored = false) => {
    const { width, height } = size;
    const stone = 'stone' in of ? of.stone : undefined;
    const ground = 'view' in of ? (await viewed({ ...of, isSharp: true }, size, isMirrored)).data : undefined;
    const picture = new Picture(width, height);
    const unit = Math.sqrt(width * height) / 1000;
    const edge = height - by - (stone ? 0.012 : 0.035) * height;
    for (let x = 0; x < width; x++) {
      const sway = stone ? 0 : clouds(x / unit / 260, 3, 7, 2) - 0.5 + 0.12 * (noise(x / unit / 9, 1, 4) - 0.5);
      const top = edge + sway * 0.05 * height;
      for (let y = Math.max(0, Math.floor(top)); y < height; y++) {
        const deep = (y - top) / (height - top);
        const at = (y * width + x) * 4;
        const from = (Math.round((0.66 + 0.33 * deep) * (height - 1)) * width + x) * 4;
        const shade = 1 + 0.3 * smooth(0.06, 0, deep) - 0.25 * deep;
        const tone = stone ? stoneAt(x / unit, Math.max(0, y - top) / unit) : 1;
        for (let part = 0; part < 3; part++)
          picture.data[at + part] = ((stone?.[part] ?? ground?.[from + part]) as number) * shade * tone;
        picture.data[at + 3] = smooth(0, 1.5 * unit, y - top);
      }
    }
    return picture;
  },
});
