import { smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, pieces, soften } from '../base/planes.ts';
import { lightOn } from './skin.ts';

/** How much the light differs from hair to hair, as a share of it. A neck in the shade is smooth. */
const [leastHairy, hairy] = [0.07, 0.12];

/** Most of the place between a lower lip and a chin is covered by a beard, or there is none. */
const mostBare = 0.2;

interface View {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** From the lips to well below the chin, where a long beard ends. */
function viewBelow({ left, right, top, bottom, points }: Face, { width, height }: Photo): View {
  const [wide, tall] = [right - left, bottom - top];
  const from = {
    left: Math.max(0, Math.floor(left - wide * 0.3)),
    top: Math.max(0, Math.floor(points[13]?.[1] ?? top)),
  };
  return {
    ...from,
    width: Math.min(width, Math.ceil(right + wide * 0.3)) - from.left,
    height: Math.min(height, Math.ceil(bottom + tall * 0.9)) - from.top,
  };
}

/** Where beards are that reach well below a chin, from 0 to 1: the net takes them for skin. */
export function longBeards(photo: Photo, skin: Mask, faces: readonly Face[]): Mask | undefined {
  let found: Mask | undefined;
  const light = new Float32Array(photo.width * photo.height);
  if (faces.length) for (let at = 0; at < light.length; at++) light[at] = lightness(photo.data, at * 3) / 255;
  for (const face of faces) {
    const wide = face.right - face.left;
    const { left, top, width: w, height: h } = viewBelow(face, photo);
    if (wide < 60 || w < 8 || h < 8) continue;
    const own = new Float32Array(w * h);
    const bare = new Float32Array(w * h);
    for (let y = 0, at = 0; y < h; y++)
      for (let x = 0, from = (top + y) * photo.width + left; x < w; x++, at++, from++) {
        own[at] = light[from] as number;
        bare[at] = skin[from] as number;
      }
    const near = soften(own, w, h, wide / 40);
    const around = soften(own, w, h, wide / 14);
    const rough = soften(
      own.map((value, at) => Math.abs(value - (near[at] as number)) * (bare[at] as number)),
      w,
      h,
      wide / 14,
    );
    const bright = lightOn(light, photo.width, face);
    const beard = rough.map(
      (much, at) =>
        (bare[at] as number) *
        smooth(leastHairy, hairy, much / Math.max(0.03, around[at] as number)) *
        smooth(0.75, 0.6, (around[at] as number) / bright),
    );
    const [lip, chin] = [face.points[17] as Point, face.points[152] as Point];
    const isOnChin = (at: number) =>
      Math.hypot(left + (at % w) - (lip[0] + chin[0]) / 2, top + Math.floor(at / w) - (lip[1] + chin[1]) / 2) <
      wide / 9;
    const [column, row] = [Math.round(chin[0] - left), Math.round(chin[1] + 0.12 * (face.bottom - face.top) - top)];
    const below = row * w + column;
    const all = own.reduce((sum, _, at) => sum + Number(isOnChin(at)), 0);
    for (const piece of pieces(new Uint8Array(beard.map((value) => Number(value > 0.3))), w)) {
      if (piece.filter(isOnChin).length < all * (1 - mostBare)) continue;
      if (!piece.includes(below)) continue;
      found ??= new Float32Array(light.length);
      // On cheeks it begins slowly, or there would be an edge from ear to ear.
      for (const at of piece) {
        const y = top + Math.floor(at / w);
        found[y * photo.width + left + (at % w)] = (beard[at] as number) * smooth(top, chin[1], y);
      }
    }
  }
  return found;
}
