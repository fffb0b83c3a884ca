import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { coloursOf } from '../colours.ts';

/**
 * Single curls before a plain wall, which no outline has: how much of each pixel around a head has the colour of the hair
 * and not that of the wall.
 */
export function looseHair(photo: Photo, hair: Mask, people: Mask, tall: number): Mask | undefined {
  const { width: w, height: h } = photo;
  const { light, red, yellow } = coloursOf(photo);
  const planes = [light, red, yellow];
  const wide = soften(people, w, h, tall / 30);
  const ground = wide.map((value) => (value < 0.02 ? 1 : 0));
  const cover = soften(ground, w, h, tall / 3);
  const walls = planes.map((plane) => {
    const calm = soften(
      plane.map((value, at) => value * (ground[at] as number)),
      w,
      h,
      tall / 3,
    );
    return calm.map((value, at) => value / Math.max(0.01, cover[at] as number));
  }) as [Mask, Mask, Mask];
  const [sums, near, close] = [[0, 0, 0], soften(hair, w, h, tall / 7), soften(people, w, h, tall / 7)];
  let [rough, all, sure] = [0, 1, 1];
  for (let at = 0; at < w * h; at += 5) {
    if (ground[at] && (near[at] as number) < 0.01 && (cover[at] as number) > 0.2) {
      rough += Math.abs((light[at] as number) - (walls[0][at] as number));
      all++;
    }
    if ((hair[at] as number) < 0.9) continue;
    sure++;
    for (const [part, plane] of planes.entries()) sums[part] = (sums[part] as number) + (plane[at] as number);
  }
  if (rough > all * 0.01) return undefined;
  const own = sums.map((sum) => sum / sure) as [number, number, number];
  return hair.map((_, at) => {
    if (!((near[at] as number) > 0.01) || (wide[at] as number) > 0.9 || (cover[at] as number) < 0.05) return 0;
    let [along, long] = [0, 1e-4];
    for (let part = 0; part < 3; part++) {
      const wall = (walls[part] as Mask)[at] as number;
      const way = (own[part] as number) - wall;
      along += way * (((planes[part] as Mask)[at] as number) - wall);
      long += way * way;
    }
    // Hair in the colour of the wall can't be told from it.
    if (long < 0.02) return 0;
    // Beside hands and sleeves it would be their shadows.
    const isBeside = smooth(0.75, 0.95, (near[at] as number) / Math.max(0.01, close[at] as number));
    return smooth(0.08, 0.5, clamp(along / long)) * smooth(0.01, 0.08, near[at] as number) * isBeside;
  });
}
