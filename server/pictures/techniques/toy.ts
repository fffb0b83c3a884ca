import { layOver } from '../base/people.ts';
import { type Photo, resize, resizeMask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { comic } from './comic.ts';
import { unitOf } from './study.ts';

/** How far light reaches in from the edge and shade out from it, in thousandths of the picture, and how strong both are. */
const [rim, shadow] = [
  { wide: 7, strong: 0.3 },
  { wide: 16, aside: 7, down: 9, strong: 0.28 },
];
const sun = [255, 244, 222] as const;

/** People drawn softly, as on a toy's box, before toys: with the sun on their edges, and a shadow behind them. */
export async function amongToys(people: People, ground: Photo, finer = 1): Promise<Photo> {
  const drawn = await comic(people, { finer, isSoft: true });
  const { width: w, height: h, data } = drawn;
  const unit = unitOf(people.photo) * finer;
  const mask = people.photo.width === w ? people.mask : await resizeMask(people.mask, people.photo, w, h);
  const behind = ground.width === w ? { ...ground, data: ground.data.slice() } : await resize(ground, w, h);
  const [inner, outer] = [soften(mask, w, h, rim.wide * unit), soften(mask, w, h, shadow.wide * unit)];
  const [aside, down] = [Math.round(shadow.aside * unit), Math.round(shadow.down * unit)];
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) {
      const lit = (mask[at] as number) * rim.strong * Math.min(1, 2 * (1 - (inner[at] as number)));
      const cast = outer[Math.max(0, y - down) * w + Math.max(0, x - aside)] as number;
      for (let part = 0; part < 3; part++) {
        const place = at * 3 + part;
        data[place] = (data[place] as number) + ((sun[part] as number) - (data[place] as number)) * lit;
        behind.data[place] = (behind.data[place] as number) * (1 - shadow.strong * cast);
      }
    }
  return layOver(behind, drawn, mask);
}
