import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { FaceMarks } from './face-marks.ts';
import { lightOf } from './lines.ts';

/** A face's shade, its two middle tones and its lights, as shares of the face that are darker. */
const shares = [0.07, 0.32, 0.68, 0.94] as const;
/** Two planes next to each other differ at least so much, or a face in even light would have none. */
const leastStep = 0.025;

/** How much of the planes is left on a face that fills the picture: there they split lips and made a moustache of each shadow. */
const closeBy = 0.2;

/** From shade to lights. Hard light makes masks of faces, of dark ones most. */
const mostRange = 0.55;

/** How light each plane of a face is. */
function planesOf(wide: Mask, bare: Mask, w: number, { left, right, top, bottom }: Face): number[] {
  const found: number[] = [];
  const [tall, step] = [bottom - top, Math.max(1, Math.round((right - left) / 50))];
  for (let y = Math.max(0, Math.round(top + 0.08 * tall)); y < bottom - 0.05 * tall; y += step)
    for (let x = Math.max(0, Math.round(left)); x < Math.min(w, right); x += step)
      if ((bare[y * w + x] ?? 0) > 0.5) found.push(wide[y * w + x] as number);
  found.sort((a, b) => a - b);
  const levels = shares.map((share) => found[Math.floor(found.length * share)] ?? 0.5);
  const middle = ((levels[1] as number) + (levels[2] as number)) / 2;
  const least = leastStep * Math.max(0.35, middle);
  // Planes keep their distance from the middle outwards.
  const half = Math.max(least, (levels[2] as number) - (levels[1] as number)) / 2;
  const [low, high] = [middle - half, middle + half];
  return [
    Math.min(levels[0] as number, low - least),
    low,
    high,
    Math.min(0.97, Math.max(levels[3] as number, high + least)),
  ];
}

const fineness = 1000;

/** What becomes of each light of skin, from 0 to 1000. */
function formsOf(levels: readonly number[], much: number): Float32Array {
  // Shade gets lighter, lights stay.
  const [shade, , lit, lights] = levels as [number, number, number, number];
  const even = Math.min(1, mostRange / (lights - shade));
  return Float32Array.from({ length: fineness + 1 }, (_, at) => {
    const light = at / fineness;
    let plane = shade;
    for (let step = 1; step < levels.length - 1; step++) {
      const [low, high] = [levels[step - 1] as number, levels[step] as number];
      plane += (high - low) * smooth(low * 0.72 + high * 0.28, low * 0.28 + high * 0.72, light);
    }
    // What shines begins slowly: with an edge, it was a plaster on a forehead.
    plane += clamp(light - lit, 0, lights - lit);
    return lit + (light + much * (plane - light) - lit) * even;
  });
}

const isNearer = ({ left, right, top, bottom }: Face, x: number, y: number, far: number) =>
  Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) / (bottom - top) < far;

/**
 * Skin in a few planes of light, as a brush lays them: what lies between them on a photo is only texture. Each face has its own, since
 * of two people side by side one may be in the shade.
 */
export function inPlanes(
  { data, width: w, height: h }: Photo,
  skin: Mask,
  { features, lips }: FaceMarks,
  faces: readonly Face[],
  much: number,
): void {
  const unit = Math.sqrt(w * h) / 1000;
  const light = lightOf({ data, width: w, height: h });
  const plain = skin.map((cover, at) => cover * (1 - (features[at] as number)));
  for (const face of faces) {
    const [across, tall] = [face.right - face.left, face.bottom - face.top];
    const [cx, cy] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
    const reach = 1.3 * tall;
    const [left, top] = [Math.max(0, Math.floor(cx - reach)), Math.max(0, Math.floor(cy - reach))];
    const [bw, bh] = [Math.min(w, Math.ceil(cx + reach)) - left, Math.min(h, Math.ceil(cy + reach)) - top];
    if (bw < 8 || bh < 8) continue;
    const [sums, covers] = [new Float32Array(bw * bh), new Float32Array(bw * bh)];
    for (let y = 0, to = 0; y < bh; y++)
      for (let x = 0, at = (top + y) * w + left; x < bw; x++, at++, to++) {
        const cover = plain[at] as number;
        covers[to] = cover;
        sums[to] = cover * (light[at] as number);
      }
    const [near, all] = [soften(sums, bw, bh, across * 0.055), soften(covers, bw, bh, across * 0.055)];
    // Below brows and lids, the skin farther around tells how light it is.
    const [around, most] = [soften(sums, bw, bh, across * 0.25), soften(covers, bw, bh, across * 0.25)];
    for (let at = 0; at < near.length; at++) {
      all[at] = (all[at] as number) + 0.1 * (most[at] as number);
      near[at] = ((near[at] as number) + 0.1 * (around[at] as number)) / Math.max(1e-4, all[at] as number);
    }
    const own = {
      ...face,
      left: face.left - left,
      right: face.right - left,
      top: face.top - top,
      bottom: face.bottom - top,
    };
    // Eyes and mouths of small faces would be mere dots.
    const close = smooth(260, 400, across / unit);
    const clear = 0.12 * (1 - close) + 0.4 * smooth(270, 110, across / unit);
    const levels = planesOf(near, covers, bw, own);
    const flat = much * (1 - (1 - closeBy) * close);
    const forms = formsOf(levels, flat);
    const rivals = faces.filter((other) => other !== face);
    const bright = Math.max(0.6, levels[2] as number);
    // A broad beard is a good part of a face, and would be taken for its shade.
    const shade = Math.max(levels[0] as number, 0.66 * (levels[1] as number));
    for (let y = 0, from = 0; y < bh; y++) {
      const dy = top + y - cy;
      // Below a chin, it is a neck in the shade.
      const isFace = smooth(0.78, 0.62, dy / tall);
      for (let x = 0, at = (top + y) * w + left; x < bw; x++, at++, from++) {
        const bare = skin[at] as number;
        if (bare < 0.02 || (all[from] as number) < 0.01) continue;
        const dx = left + x - cx;
        const far = Math.sqrt(dx * dx + dy * dy) / tall;
        if (far > 1.3 || rivals.some((other) => isNearer(other, left + x, top + y, far))) continue;
        const cover = bare * smooth(1.3, 0.8, far) * smooth(0.01, 0.05, all[from] as number);
        const own = light[at] as number;
        const detail = own - (near[from] as number);
        const drawn = features[at] as number;
        const fine = Math.max(drawn, smooth(0.12, 0.3, Math.abs(detail) / bright));
        // What is nearly black gets no darker: an eye in the shade would be a hole.
        const clearer = clear * drawn * (detail > 0 ? 1 : (1 - (lips[at] as number)) * smooth(0.1, 0.3, own));
        const kept = (fine + (1 - fine) * (1 - 0.75 * flat)) * (1 + clearer);
        const wide = near[from] as number;
        const form = forms[Math.round(clamp(wide) * fineness)] as number;
        // A beard is darker than any shade, and no plane of skin.
        const beard = isFace * smooth(shade * 0.95, shade * 0.65, wide);
        const wanted = form + (wide - form) * beard + detail * kept;
        const gain = 1 + cover * (clamp(wanted, 0.01, 1) / Math.max(0.02, own) - 1);
        for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * gain;
      }
    }
  }
}
