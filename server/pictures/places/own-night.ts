import { scale, smooth } from '../../art/kit/color.ts';
import { onFilm } from '../../art/kit/finish.ts';
import type { Picture } from '../../art/kit/picture.ts';
import type { Mask } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { People } from './frame.ts';

/** What is as dark as black hair, and how much of what is beside heads has to be. */
const [black, most] = [30, 0.85];

/** How far a night reaches beyond people, in heights of their faces: before a dark place, and before a bright one. */
const [far, close] = [0.3, 0.08];

/** Whether people were cut out of a night as dark as their hair: nobody can tell where that ends. */
export function isInNight({ photo, mask, faces }: People): boolean {
  const { width, height, data } = photo;
  let [dark, all] = [0, 0];
  for (const { left, right, top, bottom } of faces) {
    const [cx, cy, reach] = [(left + right) / 2, (top + bottom) / 2, (bottom - top) * 1.1];
    for (let y = Math.max(0, Math.round(cy - reach)); y < Math.min(height, bottom); y += 3)
      for (let x = Math.max(0, Math.round(cx - reach)); x < Math.min(width, cx + reach); x += 3) {
        if ((mask[y * width + x] as number) > 0.05) continue;
        all++;
        if (lightness(data, (y * width + x) * 3) < black) dark++;
      }
  }
  return dark > all * most;
}

/**
 * A place that lies in the dark around people: their hair ends in it as softly as it did in the night. Before what is bright only black
 * hair needs that, or it would be a line drawn around them.
 */
export function withOwnNight(place: Picture, { mask, faces, photo: { data, width, height } }: People): Picture {
  const tall = faces.reduce((sum, { top, bottom }) => sum + bottom - top, 0) / faces.length;
  const [all, dark, lights] = [0, 0, 0].map(() => new Float32Array(mask.length)) as [Mask, Mask, Mask];
  for (let at = 0; at < mask.length; at++) {
    lights[at] = onFilm(place.data[at * 4 + 1] as number);
    if ((mask[at] as number) < 0.5) continue;
    all[at] = 1;
    dark[at] = smooth(2 * black, black, lightness(data, at * 3));
  }
  const [near, around] = [soften(all, width, height, tall * far), soften(lights, width, height, tall * far)];
  const hair = soften(dark, width, height, tall * close);
  return place.map((colour, x, y) => {
    const at = y * width + x;
    const wide = smooth(0.02, 0.45, near[at] as number) * smooth(0.22, 0.08, around[at] as number);
    return scale(colour, 1 - 0.97 * Math.max(wide, smooth(0.05, 0.45, hair[at] as number)));
  });
}
