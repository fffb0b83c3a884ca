import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { skinOf, turned } from '../tools/faces/face.ts';

/**
 * The colour of each person's own skin, the same all over a face: few inks must not make everybody pale. Beards and dark glasses
 * are left out.
 */
export async function ownSkin(photo: Photo, skin: Mask, face: number): Promise<Photo> {
  const by = Math.max(1, face / 12);
  const small = await resize(photo, photo.width / by, photo.height / by);
  const { width: w, height: h, data } = small;
  const all = await resizeMask(skin, photo, w, h);
  const light = all.map((value, at) => value * lightness(data, at * 3));
  const [near, bright] = [soften(all, w, h, 6), soften(light, w, h, 6)];
  const cover = all.map((value, at) => {
    const usual = (bright[at] as number) / Math.max(0.003, near[at] as number);
    return value * (0.02 + smooth(0.5, 0.75, lightness(data, at * 3) / Math.max(1, usual)));
  });
  const around = soften(cover, w, h, 6);
  for (let part = 0; part < 3; part++) {
    const sums = soften(
      cover.map((value, at) => value * (data[at * 3 + part] as number)),
      w,
      h,
      6,
    );
    for (let at = 0; at < w * h; at++)
      data[at * 3 + part] = (sums[at] as number) / Math.max(1e-4, around[at] as number);
  }
  return resize(small, photo.width, photo.height);
}

/** From one ear below the chin to the other. */
const jaw = [234, 93, 132, 58, 172, 136, 150, 149, 176, 148, 152, 377, 400, 378, 379, 365, 397, 288, 361, 323, 454];

/** Faces with all above them, but without necks. Seen from the side, nose and lips lie outside of any such shape. */
export const aboveChins = ({ faces, photo }: People): Promise<Mask> =>
  drawnMask(
    faces
      .filter((face) => turned(face) < 1)
      .map((face) => {
        const [[x, y], [u, v]] = [face.points[152] as Point, face.points[10] as Point];
        const upper = [454, 234].map((side) => {
          const [across, down] = face.points[side] as Point;
          return `${across + (u - x) * 1.2},${down + (v - y) * 1.2}`;
        });
        return `<polygon points="${polygon(face, jaw)} ${upper.join(' ')}"/>`;
      })
      .join(''),
    photo,
  );

/**
 * People with dark faces are drawn in lighter tones from head to foot, or hardly anything of them would be seen in few colours. They stay
 * darker than others; `least` is as light as black would become.
 */
export function lifted(photo: Photo, { mask, faces }: People, least: number): Photo {
  const darkest = clamp(Math.min(...faces.map((face) => lightness(skinOf(photo, face), 0) / 255), 0.68), 0.1, 0.9);
  const power = clamp(Math.log(least + (1 - least / 0.68) * darkest) / Math.log(darkest), 0.5, 1);
  if (power === 1) return photo;
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const cover = mask[at] as number;
    if (cover === 0) continue;
    const gain = 1 + cover * ((Math.max(8, lightness(photo.data, at * 3)) / 255) ** (power - 1) - 1);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (photo.data[part] as number) * gain;
  }
  return { ...photo, data };
}

/** How light a face is where light falls on it. */
export function lightOn(light: Float32Array, width: number, { left, right, top, bottom }: Face): number {
  const found: number[] = [];
  const [wide, tall] = [right - left, bottom - top];
  for (let y = Math.round(top + 0.3 * tall); y < top + 0.9 * tall; y += 2)
    for (let x = Math.round(left + 0.2 * wide); x < left + 0.8 * wide; x += 2) {
      const value = light[y * width + x];
      if (value !== undefined) found.push(value);
    }
  return Math.max(0.1, found.sort((a, b) => a - b)[Math.floor(found.length * 0.8)] ?? 0.6);
}
