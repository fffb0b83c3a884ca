import { smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { polygon, rings } from './mesh.ts';
import { drawnMask, type Photo } from './photo.ts';
import { lightness, pieces, soften } from './planes.ts';

/** The lightest or the darkest that lies so far around each pixel, along rows or columns. */
function most(from: Float32Array, w: number, h: number, far: number, step: number, sign: number): Float32Array {
  const out = new Float32Array(from.length);
  const [count, lines, stride] = step === 1 ? [w, h, w] : [h, w, 1];
  for (let line = 0; line < lines; line++) {
    const start = line * stride;
    for (let k = 0; k < count; k++) {
      let found = Number.NEGATIVE_INFINITY;
      const last = Math.min(count - 1, k + far);
      for (let near = Math.max(0, k - far); near <= last; near++) {
        const value = sign * (from[start + near * step] as number);
        if (value > found) found = value;
      }
      out[start + k * step] = sign * found;
    }
  }
  return out;
}

/** How much lighter than itself skin is around something small and dark. */
function hollows(light: Float32Array, w: number, h: number, far: number): Float32Array {
  const wide = most(most(light, w, h, far, 1, 1), w, h, far, w, 1);
  const closed = most(most(wide, w, h, far, 1, -1), w, h, far, w, -1);
  return closed.map((value, at) => value - (light[at] as number));
}

/** Below the tip of a nose: nostrils are small and dark as well, and without them there is no nose. */
const nostrils = [48, 64, 98, 97, 2, 326, 327, 294, 278, 4];

/**
 * Freckles and pimples take the colour of the skin around them: whatever draws lines and few tones would make sores of them.
 * What is long, such as a wrinkle, a lock or the rim of glasses, stays, and so does stubble, which lies everywhere.
 */
export async function calmSkin(photo: Photo, faces: readonly Face[]): Promise<Photo> {
  const data = photo.data.slice();
  for (const face of faces) {
    const [left, top] = [Math.max(0, Math.floor(face.left)), Math.max(0, Math.floor(face.top))];
    const [w, h] = [
      Math.min(photo.width, Math.ceil(face.right)) - left,
      Math.min(photo.height, Math.ceil(face.bottom)) - top,
    ];
    const far = Math.round((face.right - face.left) / 30);
    if (w < 60 || h < 60 || far < 1) continue;
    const within = (content: string) =>
      drawnMask(`<g transform="translate(${-left} ${-top})">${content}</g>`, { width: w, height: h });
    const skin = await within(`<polygon points="${polygon(face, rings.oval)}"/>`);
    const features = await within(
      `<g stroke="#000" stroke-width="${(face.right - face.left) / 16}">${[
        ...rings.eyes,
        ...rings.brows,
        rings.lips,
        nostrils,
      ]
        .map((ring) => `<polygon points="${polygon(face, ring)}"/>`)
        .join('')}</g>`,
    );
    const light = new Float32Array(w * h);
    for (let y = 0, at = 0; y < h; y++)
      for (let x = 0; x < w; x++, at++) light[at] = lightness(photo.data, ((top + y) * photo.width + left + x) * 3);
    const deep = hollows(light, w, h, far);
    const dark = new Uint8Array(w * h);
    for (let at = 0; at < dark.length; at++)
      dark[at] = Number(
        (deep[at] as number) > 0.07 * (light[at] as number) + 2 &&
          (skin[at] as number) - (features[at] as number) > 0.5,
      );
    const crowd = soften(Float32Array.from(dark), w, h, far * 5);
    const spots = new Float32Array(w * h);
    for (const piece of pieces(dark, w)) {
      let [x0, x1, y0, y1] = [w, 0, h, 0];
      for (const at of piece) {
        const [x, y] = [at % w, Math.floor(at / w)];
        [x0, x1, y0, y1] = [Math.min(x0, x), Math.max(x1, x), Math.min(y0, y), Math.max(y1, y)];
      }
      if (Math.max(x1 - x0, y1 - y0) > far * 3.2) continue;
      for (const at of piece) spots[at] = smooth(0.5, 0.35, crowd[at] as number);
    }
    const share = soften(spots, w, h, Math.max(1, far / 3));
    for (let y = 0, at = 0; y < h; y++)
      for (let x = 0; x < w; x++, at++) {
        if ((share[at] as number) < 0.01) continue;
        // What is added has no colour: freckles are richer than skin.
        const more = Math.min(1, 1.6 * (share[at] as number)) * (deep[at] as number);
        const to = ((top + y) * photo.width + left + x) * 3;
        for (let part = to; part < to + 3; part++) data[part] = (data[part] as number) + more;
      }
  }
  return { ...photo, data };
}
