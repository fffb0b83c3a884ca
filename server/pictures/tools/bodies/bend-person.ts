import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Photo } from '../../base/photo.ts';
import { grow, soften } from '../../base/planes.ts';
import { colourAt, shareAt } from '../bend.ts';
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
 * Bends a person. What lies around them stays, and so do other people. Only above the row `yields`, where somebody gets much
 * smaller, it gives way, less and less: the rim of the gap would show. Towards the photo's edges all fades out: they stay, to
 * the byte.
 */
export function bendPerson(body: Pick<Body, 'photo' | 'outline' | 'others' | 'tall'>, way: Way, yields = 0): Photo {
  const { photo, outline, others, tall } = body;
  const { width: w, height: h } = photo;
  const most = farthest(body, way);
  const near = soften(grow(outline, w, h, Math.ceil(most * 1.5)), w, h, most * 1.5);
  const strange = others && soften(grow(others, w, h, Math.ceil(most)), w, h, most * 1.2);
  const { upright, level } = straightLines(photo, outline, tall * 1.2, most);
  // Rims and single hairs move along, or the old outline would stay behind.
  const close = soften(grow(outline, w, h, 6), w, h, 3);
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
      const loose = smooth(yields, yields - tall * 0.3, y);
      const across = (u - x) * by * (1 - loose * (upright[at] as number));
      const down = (v - y) * by * (1 - loose * (level[at] as number));
      if (Math.abs(across) + Math.abs(down) < 0.05) continue;
      const [fromX, fromY] = [clamp(x + across, 0, w - 1), clamp(y + down, 0, h - 1)];
      const person = smooth(0.05, 0.6, Math.max(close[at] as number, shareAt(outline, w, fromX, fromY)));
      const cover = Math.max(loose, person);
      if (!cover) continue;
      colourAt(photo, fromX, fromY, colour);
      for (let part = 0; part < 3; part++)
        data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - cover) + (colour[part] as number) * cover;
    }
  return { ...photo, data };
}
