import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { lightOn } from './skin.ts';

/** Skin just below both eyes. Where that is dark as well, they are behind sunglasses. */
const below = [
  [119, 120],
  [348, 349],
] as const;

/** An eye with its lids is at least so light beside the skin around it, or few tones make a black hole of it. */
const leastLight = 0.43;

/** Light that skin throws back, with a brightness of 1. */
const warm = [1.12, 0.97, 0.84] as const;

/** Deep-set eyes and those in the shade of a brow get some light. */
export async function withLitEyes(photo: Photo, faces: readonly Face[]): Promise<Photo> {
  const { width, height } = photo;
  const light = new Float32Array(width * height);
  for (let at = 0; at < light.length; at++) light[at] = lightness(photo.data, at * 3) / 255;
  const data = photo.data.slice();
  for (const face of faces) {
    const wide = face.right - face.left;
    const bright = lightOn(light, width, face);
    for (const [side, ring] of rings.eyes.entries()) {
      const around = (below[side] as readonly number[]).map((place) => {
        const [x, y] = face.points[place] as Point;
        return light[clamp(Math.round(y), 0, height - 1) * width + clamp(Math.round(x), 0, width - 1)] as number;
      });
      const skin = Math.min(bright, Math.max(...around));
      const spots = ring.map((place) => face.points[place] as Point);
      const far = wide / 7;
      const left = Math.max(0, Math.floor(Math.min(...spots.map(([x]) => x)) - far));
      const top = Math.max(0, Math.floor(Math.min(...spots.map(([, y]) => y)) - far));
      const w = Math.min(width, Math.ceil(Math.max(...spots.map(([x]) => x)) + far)) - left;
      const h = Math.min(height, Math.ceil(Math.max(...spots.map(([, y]) => y)) + far)) - top;
      if (w < 6 || h < 6) continue;
      const drawn = await drawnMask(
        `<polygon transform="translate(${-left} ${-top})" points="${polygon(face, ring)}" stroke="#000" stroke-width="${wide / 14}" stroke-linejoin="round"/>`,
        { width: w, height: h },
      );
      let [sum, all] = [0, 0];
      for (let at = 0; at < drawn.length; at++) {
        const cover = drawn[at] as number;
        sum += cover * (light[(top + Math.floor(at / w)) * width + left + (at % w)] as number);
        all += cover;
      }
      const seen = clamp(sum / Math.max(1, all), 0.02, 1);
      const share = smooth(0.4, 0.6, skin / bright);
      const wanted = seen + share * Math.max(0, leastLight * skin - seen);
      if (wanted < seen * 1.04) continue;
      const bend = Math.max(0.55, Math.log(wanted / skin) / Math.log(seen / skin));
      const near = soften(drawn, w, h, wide / 28);
      for (let at = 0; at < near.length; at++) {
        const from = (top + Math.floor(at / w)) * width + left + (at % w);
        const own = Math.max(0.04, light[from] as number);
        if (own >= skin) continue;
        // Lashes and pupils stay black. What little colour shade has is mostly noise, or the sky.
        const more = 255 * own * (near[at] as number) * smooth(0.03, 0.1, own) * ((own / skin) ** (bend - 1) - 1);
        for (let part = 0; part < 3; part++)
          data[from * 3 + part] = (photo.data[from * 3 + part] as number) + more * (warm[part] as number);
      }
    }
  }
  return { ...photo, data };
}
