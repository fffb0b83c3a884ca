import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import { slowly } from './slowly.ts';

/** How light the middle of a face is, from 0 to 1, in a picture so many times as large. `share` of it is darker. */
export function lightIn({ data, width, height }: Photo, face: Face, by = 1, share = 0.5): number {
  const [x, y, tall] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2, face.bottom - face.top];
  const found: number[] = [];
  for (let v = Math.max(0, Math.round((y - tall * 0.4) * by)); v < Math.min(height, (y + tall * 0.4) * by); v += 2)
    for (let u = Math.max(0, Math.round((x - tall * 0.3) * by)); u < Math.min(width, (x + tall * 0.3) * by); u += 2)
      found.push(lightness(data, (v * width + u) * 3) / 255);
  return found.sort((a, b) => a - b)[Math.floor(found.length * share)] ?? 0.5;
}

/** So much of a face may be a beard, which tells nothing of skin. */
const beard = 0.65;

/** How much a face of that light keeps to it: pale ones may well get fresher, and of those in deep shade nothing would be seen. */
const isBrown = (light: number) => smooth(0.76, 0.65, light) * smooth(0.15, 0.36, light);

/** Inks and paint make most faces darker. They get so much light back at most, and none if they are light: cheeks would be flat. */
const [mostLight, isLight] = [0.7, 0.64];

/** A picture in which nobody's skin is lighter than in `own`, or darker. What is drawn in large pixels, `cell` wide, keeps them whole. */
export function inOwnTone(picture: Photo, own: Photo, { faces, photo: { width }, marks }: People, cell = 1): Photo {
  const skin = marks?.skin;
  const by = picture.width / width;
  const bends = faces.map((face) => {
    const [now, wanted] = [lightIn(picture, face, by, beard), lightIn(own, face, 1, beard)].map((light) =>
      clamp(light, 0.05, 0.95),
    ) as [number, number];
    // White teeth and eyes stay white.
    const bend = Math.log(wanted) / Math.log(now);
    if (bend > 1) return 1 + isBrown(wanted) * (bend - 1);
    return clamp(Math.log(Math.min(wanted, isLight)) / Math.log(now), mostLight, 1);
  });
  if (!skin || !bends.some((bend) => Math.abs(bend - 1) > 0.02)) return picture;
  const { width: w, height: h } = picture;
  const near = slowly(w, h, (x, y) => {
    let [sum, all] = [0, 0];
    for (const [at, { left, right, top, bottom }] of faces.entries()) {
      const far = Math.hypot(x / by - (left + right) / 2, y / by - (top + bottom) / 2) / (bottom - top);
      const share = 1 / (far ** 6 + 0.01);
      sum += share * (bends[at] as number);
      all += share;
    }
    return sum / all;
  });
  const data = picture.data.slice();
  const rows = skin.length / width;
  for (let y = 0, at = 0; y < h; y++) {
    const row = Math.min(rows - 1, Math.floor(((Math.floor(y / cell) + 0.5) * cell) / by)) * width;
    for (let x = 0; x < w; x++, at++) {
      const bare = skin[row + Math.min(width - 1, Math.floor(((Math.floor(x / cell) + 0.5) * cell) / by))] as number;
      if (bare < 0.02) continue;
      // Shade only gets darker as much as the rest of a face, or arms would be black.
      const light = Math.max(0.42, lightness(picture.data, at * 3) / 255);
      const gain = light ** (bare * ((near[at] as number) - 1));
      for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (picture.data[part] as number) * gain;
    }
  }
  return { ...picture, data };
}

/** What is left on skin and hair of coloured light, strong inks would bring back: both get one tint, which their own colours tell. */
export async function inEvenTint(photo: Photo, { marks, faces }: People): Promise<Photo> {
  const lips = await insideRings(photo, faces, rings.lips);
  const data = photo.data.slice();
  for (const part of [marks?.skin, marks?.hair]) {
    if (!part) continue;
    const known: Seen[] = [];
    for (let at = 0; at < part.length; at += 7) if ((part[at] as number) > 0.9) known.push(seen(photo.data, at * 3));
    const middle = (of: 1 | 2) => known.map((colour) => colour[of]).sort((a, b) => a - b)[known.length >> 1] ?? 0;
    const [ownRed, ownYellow] = [middle(1), middle(2)];
    const off =
      known.reduce((sum, colour) => sum + Math.hypot(colour[1] - ownRed, colour[2] - ownYellow), 0) / known.length;
    // Hair that has one colour all over is dyed, and so is what is far richer in blue or green than its colours differ.
    const rich = Math.hypot(ownRed, ownYellow);
    const dyed = ownRed < 0 || ownYellow < 0 ? smooth(0.045, 0.065, rich) * smooth(0.5, 0.35, off / rich) : 0;
    const uneven = part === marks?.hair ? smooth(0.012, 0.02, off) * (1 - dyed) : 1;
    const [red, yellow] =
      part === marks?.hair
        ? [Math.max(0.014, ownRed), Math.max(0.04, ownYellow)]
        : [Math.max(0.034, ownRed), Math.max(0.034, ownYellow)];
    for (let at = 0; at < part.length; at++) {
      const much = 0.75 * uneven * (part[at] as number) * (1 - (lips[at] as number));
      if (much < 0.02) continue;
      const own = seen(photo.data, at * 3);
      // Shade has less of every colour, or a neck in it would be red.
      const less = Math.min(1, own[0] / 0.5);
      const [newRed, newYellow] = [own[1] + (less * red - own[1]) * much, own[2] + (less * yellow - own[2]) * much];
      data.set(shown([own[0], newRed, newYellow]), at * 3);
    }
  }
  return { ...photo, data };
}
