import { clamp, smooth } from '../../art/kit/color.ts';
import type { Picture } from '../../art/kit/picture.ts';
import { stretched } from '../../art/kit/scaled.ts';
import type { People } from './frame.ts';
import type { Light } from './light.ts';

/** Shade is soft: so many pixels a side are one. */
const step = 8;
/** How much of the light is missing on the far side of a head, and at the lower edge of a picture. */
const [aside, below] = [0.45, 0.36];
/** How far a body reaches to both sides, and how far down light goes, in heights of a face. */
const [half, deep] = [1.1, 2.6];

/**
 * Whom a flash lit from the front, with the form that a lamp beside them gives: each has a side in the shade, and less light reaches
 * clothes than faces.
 */
export function modelled(lit: Picture, { faces }: People, { from: [side], around }: Light, share: number): Picture {
  if (!faces.length || share === 0) return lit;
  const { width, height } = lit;
  const [w, h] = [Math.ceil(width / step), Math.ceil(height / step)];
  const way = side < 0 ? -1 : 1;
  const heads = faces.map(({ left, right, top, bottom }) => ({
    x: (left + right) / 2 / step,
    y: (top * 0.55 + bottom * 0.45) / step,
    chin: bottom / step,
    tall: (bottom - top) / step,
  }));
  const shade = new Float32Array(w * h);
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) {
      let [all, dark] = [1e-9, 0];
      for (const head of heads) {
        const [u, v] = [(x - head.x) / head.tall, (y - head.y) / head.tall];
        // Whoever is nearest counts, and bodies are below their heads.
        const near = 1 / (0.02 + u * u + (v > 0 ? 0.15 : 1) * v * v) ** 3;
        const wide = 0.42 + (half - 0.42) * smooth(0.5, 1.2, v);
        const across = clamp((-way * u) / wide, -1, 1);
        const turned = smooth(-0.35, 1, across);
        const low = smooth(0, 1, (y - head.chin) / head.tall / deep);
        all += near;
        dark += near * (1 - (1 - aside * turned) * (1 - below * low));
      }
      shade[at] = dark / all;
    }
  const soft = stretched(shade, width, height, step);
  const air = (around[0] + 2 * around[1]) / 3;
  const { data } = lit;
  for (let at = 0; at < soft.length; at++) {
    const to = at * 4;
    if (data[to + 3] === 0) continue;
    const dark = share * (soft[at] as number);
    // What light is left there comes from the place.
    for (let part = 0; part < 3; part++)
      data[to + part] = (data[to + part] as number) * (1 - dark * (1 - 0.25 * ((around[part] as number) / air - 0.4)));
  }
  return lit;
}
