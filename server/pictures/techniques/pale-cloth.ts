import { clamp, smooth } from '../../art/kit/color.ts';
import { shrunk, stretched } from '../../art/kit/scaled.ts';
import type { Face } from '../base/faces.ts';
import type { Parts } from '../base/parts.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { seen } from '../base/seen.ts';
import type { People } from '../places/frame.ts';

/** How red and how light cloth is beside its wearer's face: up to the first it surely is cloth, or skin in the shade. */
const redness = [0.58, 0.68] as const;
const shade = [0.8, 0.92] as const;
/** Brighter skin has lost its colour to a flash. */
const burnt = [0.74, 0.82] as const;
/** A face with less red tells nothing. */
const leastRed = 0.025;

/** Cream trousers and skirts, which the net takes for bare legs in warm light: they are as light as the face above them, and far less red. */
export function withPaleCloth(parts: Parts, { photo: { data, width: w, height: h }, faces }: People): Parts {
  const [red, light] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < red.length; at++) {
    if ((parts.skin[at] as number) < 0.02) continue;
    const colour = seen(data, at * 3);
    light[at] = colour[0];
    red[at] = colour[1];
  }
  const usual = (plane: Mask, { left, right, top, bottom }: Face) => {
    const found: number[] = [];
    for (let y = Math.max(0, Math.round(top)); y < Math.min(h, bottom); y += 2)
      for (let x = Math.max(0, Math.round(left)); x < Math.min(w, right); x += 2)
        if ((parts.skin[y * w + x] as number) > 0.9) found.push(plane[y * w + x] as number);
    return found.sort((a, b) => a - b)[found.length >> 1] ?? 0;
  };
  const [skin, clothes] = [parts.skin.slice(), parts.clothes.slice()];
  const wearers = faces
    .map((face) => ({
      middle: (face.left + face.right) / 2,
      waist: face.bottom + 1.1 * (face.bottom - face.top),
      red: usual(red, face),
      light: usual(light, face),
    }))
    .filter((face) => face.red > leastRed && face.waist < h);
  if (!wearers.length) return parts;
  // Told over some distance: a shine on a knee is no cloth.
  const by = 4;
  const far = Math.max(...faces.map(({ left, right }) => right - left)) * 0.12;
  const around = (plane: Mask) => soften(shrunk(plane, w, h, by), Math.ceil(w / by), Math.ceil(h / by), far / by);
  const all = around(parts.skin);
  const mean = (plane: Mask) => {
    const sums = around(plane.map((value, at) => value * (parts.skin[at] as number)));
    const means = sums.map((sum, at) => sum / Math.max(1e-4, all[at] as number));
    return stretched(means, w, h, by);
  };
  const [reds, lights] = [mean(red), mean(light)];
  for (let x = 0; x < w; x++) {
    const wearer = wearers.reduce((best, one) => (Math.abs(one.middle - x) < Math.abs(best.middle - x) ? one : best));
    for (let at = Math.ceil(wearer.waist) * w + x; at < skin.length; at += w) {
      const own = lights[at] as number;
      const isCloth =
        smooth(redness[1], redness[0], (reds[at] as number) / wearer.red) *
        smooth(...shade, own / wearer.light) *
        smooth(burnt[1], burnt[0], own);
      const moved = (skin[at] as number) * clamp(isCloth);
      skin[at] = (skin[at] as number) - moved;
      clothes[at] = (clothes[at] as number) + moved;
    }
  }
  return { ...parts, skin, clothes };
}
