import { smooth } from '../../art/kit/color.ts';
import { shrunk, stretched } from '../../art/kit/scaled.ts';
import { mixedOf, type Side } from './clean-cut.ts';
import type { Face } from './faces.ts';
import { likely, oddsOf } from './odds.ts';
import type { Closely } from './openings.ts';
import type { Mask, Photo } from './photo.ts';
import { colourPlane, middleOf, soften, times } from './planes.ts';

/** One in so many pixels is enough to know the colours around a place. */
const apart = 4;

/** So sure of anything a net is at the most. */
const surest = 0.003;

/** What of an outline is surely hair, and what is surely none of it, with their colours, as seen from some places. */
function sidesOf(
  photo: Photo,
  outline: Mask,
  { person, hair }: Closely,
  foreground: Mask,
  far: number,
  places: Mask,
): [Side, Side] {
  const { width, height } = photo;
  const [w, h] = [Math.ceil(width / apart), Math.ceil(height / apart)];
  const small = (plane: Mask) => shrunk(plane, width, height, apart);
  const [cover, hairs, seen, front] = [outline, hair, person, foreground].map(small) as [Mask, Mask, Mask, Mask];
  const colours = [0, 1, 2].map((part) => small(colourPlane(photo, part)).map((value) => value * 255));
  const [inside, outside] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < inside.length; at++) {
    inside[at] =
      (cover[at] as number) *
      smooth(0.5, 0.9, hairs[at] as number) *
      smooth(0.9, 0.98, seen[at] as number) *
      smooth(0.85, 0.97, front[at] as number);
    outside[at] = smooth(0.05, 0, cover[at] as number);
  }
  const spread = (plane: Mask) => stretched(soften(plane, w, h, far / apart), width, height, apart, places);
  const sideOf = (weight: Mask): Side => ({
    weight: spread(weight),
    colours: colours.map((colour) => spread(times(colour, weight))) as [Mask, Mask, Mask],
  });
  return [sideOf(inside), sideOf(outside)];
}

/**
 * An outline without what shows of the place between locks and beside them: what the nets doubt there, and what has the colours of the
 * place rather than those of the hair. Where they are sure, it is light on hair.
 */
export function withOpenHair(
  photo: Photo,
  outline: Mask,
  near: Closely,
  foreground: Mask,
  faces: readonly Face[],
): Mask {
  const { width, height } = photo;
  const tall = middleOf(faces.map(({ top, bottom }) => bottom - top));
  const doubts = new Float32Array(outline.length);
  for (let at = 0; at < doubts.length; at++)
    // Of a gap between locks the net knows at least that no clothes are there.
    if (outline[at] as number)
      doubts[at] =
        smooth(0.15, 0.35, near.hair[at] as number) *
        smooth(0.975, 0.9, Math.min(near.person[at] as number, foreground[at] as number));
  const [own, wall] = sidesOf(photo, outline, near, foreground, Math.max(2 * apart, tall / 3), doubts);
  const [shares, sure, opened] = [0, 0, 0].map(() => new Float32Array(outline.length)) as [Mask, Mask, Mask];
  for (let at = 0; at < outline.length; at++) {
    const [doubt, here, there] = [doubts[at] as number, own.weight[at] as number, wall.weight[at] as number];
    if (!doubt || here < 0.002 || there < 0.001) continue;
    // What is darker than hair may as well be the shade between locks.
    let brighter = 0;
    for (const part of [0, 1, 2] as const)
      brighter = Math.max(
        brighter,
        (wall.colours[part][at] as number) / there - (own.colours[part][at] as number) / here,
      );
    const { share, aside } = mixedOf(photo.data, at, own, wall);
    const told = doubt * smooth(0.001, 0.008, there) * smooth(25, 60, brighter) * smooth(0.5, 0.25, aside);
    const odds = 1.25 * (oddsOf(near.person[at] as number, surest) + oddsOf(foreground[at] as number, surest)) - 5.5;
    shares[at] = share;
    sure[at] = told;
    opened[at] = told * likely(12 * (0.5 - share) - odds);
  }
  // Beside what shows of the place, pixels are as much hair as they have of its colour.
  const beside = soften(opened, width, height, Math.max(1, tall / 70));
  const open = outline.slice();
  for (let at = 0; at < open.length; at++) {
    if (!(sure[at] as number)) continue;
    const mixed =
      (sure[at] as number) * smooth(0.9, 0.1, shares[at] as number) * smooth(0.05, 0.25, beside[at] as number);
    open[at] = (open[at] as number) * (1 - Math.max(opened[at] as number, mixed));
  }
  return open;
}
