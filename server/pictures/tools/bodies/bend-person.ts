import { smooth } from '../../../art/kit/color.ts';
import type { Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { colourAt } from '../bend.ts';
import type { Body } from './body.ts';

/** For a place in the result: where its colour comes from. */
export type Way = (x: number, y: number) => readonly [x: number, y: number];

/**
 * Bends a person. What lies behind bends a little way along: so hair that flies about comes too, and nothing has to be made
 * up where the person gives way. Towards the photo's edges it fades out: they stay, to the byte.
 */
export function bendPerson({ photo, outline, tall }: Pick<Body, 'photo' | 'outline' | 'tall'>, way: Way): Photo {
  const { width: w, height: h } = photo;
  const near = soften(outline, w, h, tall * 0.45);
  // Whoever lays the picture into a larger one lets it fade in at its edges: what moves there would be seen twice.
  const rim = Math.min(14, 0.04 * Math.min(w, h));
  const data = photo.data.slice();
  const colour = [0, 0, 0];
  for (let y = 1; y < h - 1; y++)
    for (let x = 1; x < w - 1; x++) {
      const [u, v] = way(x, y);
      const [dx, dy] = [u - x, v - y];
      if (!dx && !dy) continue;
      // Fading out too quickly would smear what lies at the edge.
      const hold = Math.min(w, h) * 0.015 + 2.4 * Math.hypot(dx, dy);
      const edge = smooth(rim, rim + hold, Math.min(x, y, w - 1 - x, h - 1 - y));
      const share = edge * smooth(0, 0.45, near[y * w + x] as number);
      data.set(colourAt(photo, x + dx * share, y + dy * share, colour), (y * w + x) * 3);
    }
  return { ...photo, data };
}
