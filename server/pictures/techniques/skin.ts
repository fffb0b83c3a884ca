import { clamp } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import type { Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { skinOf } from '../tools/faces/face.ts';

/**
 * People with dark faces are drawn in lighter tones from head to foot, or hardly anything of them would be seen in few colours. They stay
 * darker than others; `least` is as light as black would become.
 */
export function lifted(photo: Photo, { mask, faces, marks }: People, least: number): Photo {
  const darkest = clamp(Math.min(...faces.map((face) => lightness(skinOf(photo, face), 0) / 255), 0.68), 0.1, 0.9);
  const power = clamp(Math.log(least + (1 - least / 0.68) * darkest) / Math.log(darkest), 0.5, 1);
  if (power === 1) return photo;
  const ofFace = darkest ** (power - 1);
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    // Black hair would be grey.
    const cover = (mask[at] as number) * (1 - 0.7 * (marks?.hair?.[at] ?? 0));
    if (cover === 0) continue;
    const more = (Math.max(8, lightness(photo.data, at * 3)) / 255) ** (power - 1);
    // Beards and eyes only get as much as the face around them, or they would be lost in it.
    const bare = marks?.skin?.[at] ?? 0;
    const gain = 1 + cover * (more + (Math.min(more, ofFace) - more) * bare - 1);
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
