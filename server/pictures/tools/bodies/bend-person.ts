import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Photo } from '../../base/photo.ts';
import { grow, soften } from '../../base/planes.ts';
import { colourAt } from '../bend.ts';
import type { Body } from './body.ts';
import { straightLines } from './straight-lines.ts';

/** For a place in the result: where its colour comes from. */
export type Way = (x: number, y: number) => readonly [x: number, y: number];

/** How far anything of a person moves. */
function farthest({ photo: { width, height }, outline }: Pick<Body, 'photo' | 'outline'>, way: Way): number {
  let most = 0;
  for (let y = 0; y < height; y += 8)
    for (let x = 0; x < width; x += 8) {
      if ((outline[y * width + x] as number) < 0.5) continue;
      const [u, v] = way(x, y);
      most = Math.max(most, Math.hypot(u - x, v - y));
    }
  return most;
}

/**
 * Bends a person. What lies around them gives way, less and less, so that nothing tears; other people stay. Towards the
 * photo's edges all fades out: they stay, to the byte.
 */
export function bendPerson(body: Pick<Body, 'photo' | 'outline' | 'others' | 'tall'>, way: Way): Photo {
  const { photo, outline, others, tall } = body;
  const { width: w, height: h } = photo;
  const most = farthest(body, way);
  const near = soften(grow(outline, w, h, Math.ceil(most * 1.5)), w, h, most * 1.5);
  const strange = others && soften(grow(others, w, h, Math.ceil(most)), w, h, most * 1.2);
  const { upright, level } = straightLines(photo, outline, tall * 1.2, most);
  // Whoever lays the picture into a larger one lets it fade in at its edges: what moves there would be seen twice.
  const rim = Math.min(14, 0.04 * Math.min(w, h));
  const data = photo.data.slice();
  const colour = [0, 0, 0];
  for (let y = 1; y < h - 1; y++)
    for (let x = 1; x < w - 1; x++) {
      const at = y * w + x;
      const share = (near[at] as number) * (strange ? 1 - (strange[at] as number) : 1);
      if (share < 0.002) continue;
      const [u, v] = way(x, y);
      // Fading out too quickly would smear what lies at the edge.
      const hold = Math.min(w, h) * 0.015 + 2.4 * Math.min(most, Math.hypot(u - x, v - y));
      const by = share * smooth(rim, rim + hold, Math.min(x, y, w - 1 - x, h - 1 - y));
      const [across, down] = [(u - x) * by * (1 - (upright[at] as number)), (v - y) * by * (1 - (level[at] as number))];
      if (Math.abs(across) + Math.abs(down) < 0.05) continue;
      colourAt(photo, clamp(x + across, 0, w - 1), clamp(y + down, 0, h - 1), colour);
      for (let part = 0; part < 3; part++) data[at * 3 + part] = colour[part] as number;
    }
  return { ...photo, data };
}
