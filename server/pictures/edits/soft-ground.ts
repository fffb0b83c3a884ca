import { smooth } from '../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { grow, lightness, soften } from '../base/planes.ts';

/** The mean of a plane around each pixel, of what is seen there of an area. */
function meanWithin(plane: Mask, area: Mask, { width: w, height: h }: Photo, radius: number): Mask {
  const seen = Float32Array.from(plane, (value, at) => value * (area[at] as number));
  const [own, all] = [soften(seen, w, h, radius), soften(area, w, h, radius)];
  return own.map((value, at) => value / Math.max(1e-3, all[at] as number));
}

/** The size in which the ground is looked at. */
const viewed = 640;
/** Blurs that are tried, in pixels of a photo 1024 long; the widest tells how much there is to be seen at all. */
const blurs = [3, 4, 6, 8, 12];
const widest = 32;
/** The share of what is to be seen that such a blur may take from a ground that is out of focus. */
const mostLost = 0.17;

/** Ground that a lens has spread so far, in pixels, and where around a hole it has. */
interface SoftGround {
  radius: number;
  where: Mask;
}

/** Whether the ground around a hole is out of focus. `ground`: 1 for what isn't somebody, `long`: how long the whole photo is. */
export async function softGround(
  photo: Photo,
  hole: Mask,
  ground: Mask,
  long = Math.max(photo.width, photo.height),
): Promise<SoftGround | undefined> {
  const scale = Math.min(1, viewed / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { width, height } = small;
  const [open, seen] = (await Promise.all([hole, ground].map((mask) => resizeMask(mask, photo, width, height)))) as [
    Mask,
    Mask,
  ];
  const found = softIn(small, open, seen, (long * scale) / 1024);
  const where = found && (await resizeMask(found.where, small, photo.width, photo.height));
  return where && { radius: found.radius / scale, where };
}

function softIn(photo: Photo, hole: Mask, ground: Mask, unit: number): SoftGround | undefined {
  const { data, width: w, height: h } = photo;
  const plane = Float32Array.from(ground, (_, at) => lightness(data, at * 3));
  const known = ground.map((value, at) => value * Number((hole[at] as number) < 0.01));
  const near = grow(hole, w, h, unit * 40).map((value, at) => value * (known[at] as number));
  const lostBy = (radius: number) => {
    const soft = meanWithin(plane, known, photo, radius * unit);
    return soft.map((value, at) => (near[at] as number) * Math.abs((plane[at] as number) - value));
  };
  const total = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);
  const all = lostBy(widest);
  const most = total(all) * mostLost;
  let found: { radius: number; lost: Mask } | undefined;
  for (const radius of blurs) {
    const lost = lostBy(radius);
    if (total(lost) > most) break;
    found = { radius: radius * unit, lost };
  }
  if (!found) return undefined;
  // Stones at somebody's feet are sharp before a hill that isn't.
  const [lost, seen] = [found.lost, all].map((mask) => {
    const [close, far] = [soften(mask, w, h, unit * 60), soften(mask, w, h, unit * 240)];
    return close.map((value, at) => value + 0.02 * (far[at] as number));
  }) as [Mask, Mask];
  const where = lost.map((value, at) => smooth(0.36, 0.24, value / Math.max(1e-6, seen[at] as number)));
  return { radius: found.radius, where };
}

/** Lets pieces of a ground that is out of focus run into each other along their `seams`, as all else there does. */
export function outOfFocus(photo: Photo, seams: Mask, ground: Mask, { radius, where }: SoftGround): Photo {
  const data = photo.data.slice();
  const { width, height } = photo;
  const near = soften(grow(seams, width, height, radius * 1.5), width, height, radius);
  const cover = near.map((value, at) => value * (ground[at] as number) * (where[at] as number));
  const all = soften(ground, photo.width, photo.height, radius);
  const plane = new Float32Array(seams.length);
  for (let part = 0; part < 3; part++) {
    for (let at = 0; at < seams.length; at++)
      plane[at] = (photo.data[at * 3 + part] as number) * (ground[at] as number);
    const soft = soften(plane, photo.width, photo.height, radius);
    for (let at = 0; at < seams.length; at++) {
      const share = cover[at] as number;
      if (!share) continue;
      const own = (soft[at] as number) / Math.max(1e-3, all[at] as number);
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - share) + own * share;
    }
  }
  return { ...photo, data };
}
