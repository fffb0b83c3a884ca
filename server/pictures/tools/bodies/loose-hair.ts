import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { apart, type Seen } from '../../base/seen.ts';
import { coloursOf } from '../colours.ts';
import { joined } from '../joined.ts';

/** Where hair ends before what is behind it. */
export interface HairEdge {
  /** Single curls before a plain wall, which no outline has: how much of each pixel is hair. */
  loose?: Mask;
  /** Where the wall shows between locks. */
  gaps: Mask;
}

/** What lies behind somebody, as it would go on behind their hair, and how sure that is. */
function wallBehind(planes: readonly Mask[], ground: Mask, w: number, h: number, reach: number) {
  const cover = soften(ground, w, h, reach);
  const walls = planes.map((plane) => {
    const calm = soften(
      plane.map((value, at) => value * (ground[at] as number)),
      w,
      h,
      reach,
    );
    return calm.map((value, at) => value / Math.max(0.01, cover[at] as number));
  }) as [Mask, Mask, Mask];
  return { walls, cover };
}

/** Adds hair before a plain wall that an outline has left out, such as half of a ponytail. */
export function withTails(photo: Photo, hair: Mask, people: Mask, tall: number): Mask {
  const { width: w, height: h } = photo;
  const { light, red, yellow } = coloursOf(photo);
  const colourAt = (at: number): Seen => [light[at] as number, red[at] as number, yellow[at] as number];
  const places = [...hair.keys()];
  const usual = (from: readonly number[]): Seen => {
    const lights = from.map((at) => [light[at] as number, at] as const).sort((a, b) => a[0] - b[0]);
    return colourAt(lights[Math.floor(lights.length / 2)]?.[1] ?? 0);
  };
  const ground = places.filter((at) => at % 7 === 0 && (people[at] as number) < 0.02);
  const locks = places.filter((at) => at % 7 === 0 && (hair[at] as number) > 0.9);
  const [wall, own] = [usual(ground), usual(locks)];
  const plain = ground.filter((at) => apart(colourAt(at), wall) < 0.1).length;
  if (apart(own, wall) < 0.25 || plain < ground.length * 0.75) return hair;
  const isLock = (at: number) => (people[at] as number) < 0.98 && apart(colourAt(at), wall) > 0.14;
  const found = hair.map((value, at) => (value > 0.5 || isLock(at) ? 1 : 0));
  const isJoined = joined(found, (at) => (hair[at] as number) > 0.9, w);
  const tails = hair.map((value, at) => (isJoined[at] && value <= 0.5 && isLock(at) ? 1 : 0));
  // What is larger is a thing behind the head.
  if (tails.reduce((sum, value) => sum + value, 0) > tall * tall * 0.5) return hair;
  const soft = soften(tails, w, h, 1);
  return hair.map((value, at) => Math.max(value, soft[at] as number));
}

export function hairEdge(photo: Photo, hair: Mask, people: Mask, tall: number): HairEdge {
  const { width: w, height: h } = photo;
  const { light, red, yellow } = coloursOf(photo);
  const planes = [light, red, yellow];
  const wide = soften(people, w, h, tall / 30);
  const ground = wide.map((value) => (value < 0.02 ? 1 : 0));
  const { walls, cover } = wallBehind(planes, ground, w, h, tall / 3);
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
  const own = sums.map((sum) => sum / sure) as [number, number, number];
  // Light on hair may be as light as a wall or as blue, but not both.
  const gaps = hair.map((value, at) => {
    if (value < 0.02 || (cover[at] as number) < 0.01) return 0;
    const [x, y] = [(walls[1][at] as number) - own[1], (walls[2][at] as number) - own[2]];
    const lighter = ((light[at] as number) - own[0]) / ((walls[0][at] as number) - own[0] || 1);
    const long = x * x + y * y;
    if (long < 0.0025) return 0;
    const along = x * ((red[at] as number) - own[1]) + y * ((yellow[at] as number) - own[2]);
    return smooth(0.45, 0.85, along / long) * smooth(0.35, 0.7, lighter) * smooth(0.01, 0.06, cover[at] as number);
  });
  if (rough > all * 0.01) return { gaps };
  const loose = hair.map((_, at) => {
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
  return { gaps, loose };
}
