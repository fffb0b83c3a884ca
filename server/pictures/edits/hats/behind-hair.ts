import { filling } from '../../base/fill.ts';
import { layOver } from '../../base/people.ts';
import { type Area, crop, laidInto, type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { grow, partOf } from '../../base/planes.ts';
import { outOfFocus, softGround } from '../soft-ground.ts';

/** Pixels of the longer side at which pieces of the ground are put together; in a group nobody waits for finer ones. */
const [fine, quick] = [320, 230];

/** What lies behind somebody goes on where a hole is that their hair has left. `hole` is of the area alone. */
export async function withoutHair(
  photo: Photo,
  people: Mask,
  hole: Mask,
  area: Area,
  { unit, isGroup }: { unit: number; isGroup: boolean },
): Promise<Photo> {
  const near = await crop(photo, area);
  const scale = Math.min(1, (isGroup ? quick : fine) / Math.max(area.width, area.height));
  const small = scale < 1 ? await resize(near, area.width * scale, area.height * scale) : near;
  const { width: w, height: h } = small;
  const [taken, open] = (await Promise.all(
    [partOf(people, photo.width, area), hole].map((mask) => resizeMask(mask, area, w, h)),
  )) as [Mask, Mask];
  // Hair leaves some of its colour on what is right beside it.
  const beside = grow(taken, w, h, 0.8 * unit * scale);
  const kinds = Uint8Array.from(beside, (value, at) => Number(value > 0.02 && (open[at] as number) < 0.02));
  const ground = Float32Array.from(kinds, (kind) => Number(kind === 0));
  const soft = await softGround(small, open, ground, Math.max(photo.width, photo.height) * scale);
  const { photo: pieced, seams } = await filling(small, open, kinds, [], soft?.where);
  const made = soft ? outOfFocus(pieced, await seams(), ground, soft) : pieced;
  return laidInto(photo, layOver(near, await resize(made, area.width, area.height), hole), area);
}
