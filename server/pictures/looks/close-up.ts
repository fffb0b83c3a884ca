import { smooth } from '../../art/kit/color.ts';
import { layOver } from '../base/people.ts';
import { type Photo, resize } from '../base/photo.ts';
import { colourPlane, soften } from '../base/planes.ts';
import { animalsOf, facelessOf } from '../base/subject.ts';
import type { People } from '../places/frame.ts';
import type { UserPhoto } from '../user-photo.ts';
import { inCircle } from './in-circle.ts';

/** What is around people goes on beyond the photo's edges, out of focus. */
function groundAround({ photo, mask }: People, people: People): Photo {
  const { width, height } = photo;
  // Right beside people there is something of them in each pixel: a black hat would go on as a smear.
  const beside = soften(people.mask, width, height, width / 80);
  const open = mask.map((cover, at) => cover * smooth(0.06, 0, beside[at] as number) + 1e-6);
  /** The farther away something is, the less it counts, and the softer it is. */
  const spread = (plane: Float32Array) => {
    const all = new Float32Array(plane.length);
    for (const [far, share] of [
      [30, 1],
      [10, 0.02],
      [3, 0.0004],
    ] as const) {
      const soft = soften(plane, width, height, width / far);
      for (let at = 0; at < all.length; at++) all[at] = (all[at] as number) + share * (soft[at] as number);
    }
    return all;
  };
  const ground = { width, height, data: new Uint8ClampedArray(photo.data.length) };
  const count = spread(open);
  for (let part = 0; part < 3; part++) {
    const colour = spread(colourPlane(photo, part).map((value, at) => value * (open[at] as number)));
    for (let at = 0; at < count.length; at++)
      ground.data[at * 3 + part] = (255 * (colour[at] as number)) / (count[at] as number);
  }
  return ground;
}

/** A square picture of a photo as it is, for a circle, which holds all whom the photo is of. */
export async function closeUp(user: UserPhoto, side: number, closer = 1, hidden = 1): Promise<Photo> {
  const [photo, all] = [await user.at(), await user.faces()];
  const mask = (await user.people()) ?? (await facelessOf(user)) ?? (await animalsOf(user));
  if (!mask) return resize(photo, side, side, 'cover');
  const tallest = Math.max(...all.map(({ top, bottom }) => bottom - top));
  const people = { photo, mask, faces: all.filter(({ top, bottom }) => bottom - top > tallest * 0.5) };
  const { width, height } = photo;
  const soft = Math.min(width, height) * 0.16;
  const shown = mask.map((cover, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    return Math.max(cover, smooth(0, soft, Math.min(x, y, width - 1 - x, height - 1 - y)));
  });
  const [own, whole] = [
    await inCircle(people, side, hidden, closer),
    await inCircle(people, side, hidden, closer, shown),
  ];
  return layOver(groundAround(whole, own), whole.photo, whole.mask);
}
