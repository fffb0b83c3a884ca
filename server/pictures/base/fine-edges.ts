import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { meanWithin, withSmallParts } from './foreground.ts';
import type { Mask, Photo } from './photo.ts';
import { followEdges, ramp, restOf, soften, times } from './planes.ts';
import { likeGround } from './seen-people.ts';

/** How far the edges of an outline are the foreground's, and what that sees on either side of them. */
interface Told {
  told: Mask;
  seenInside: Mask;
  seenOutside: Mask;
}

/** Tells where the foreground knows both sides of an outline's edge apart. */
export function toldEdgesOf(photo: Photo, people: Mask, foreground: Mask, faces: readonly Face[]): Told {
  const { width, height } = photo;
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const wide = Math.min(Math.max(width, height) / 25, faces.length ? Math.max(4, tall / 6) : Infinity);
  const near = soften(people, width, height, wide);
  const [inside, outside] = [ramp(near, 0.9, 0.99), ramp(near, 0.1, 0.01)];
  const seenInside = meanWithin(foreground, inside, photo, wide * 2);
  const seenOutside = meanWithin(foreground, outside, photo, wide * 2);
  // Over a hair's width it is half sure of hair; where it is so all over, it just doesn't know.
  const doubt = soften(times(ramp(foreground, 0.1, 0.25), ramp(foreground, 0.97, 0.9)), width, height, wide / 2);
  // Single locks end where it says so. An arm that it lacks all over has an edge all the same.
  const lost = soften(times(people, restOf(foreground)), width, height, wide / 2);
  const told = new Float32Array(people.length);
  for (let at = 0; at < told.length; at++)
    told[at] =
      (1 - (inside[at] as number)) *
      (1 - (outside[at] as number)) *
      smooth(0.4, 0.65, (seenInside[at] as number) - (seenOutside[at] as number)) *
      smooth(0.8, 0.5, doubt[at] as number) *
      smooth(0.75, 0.5, lost[at] as number);
  return { told, seenInside, seenOutside };
}

/**
 * An outline of people with the edges of the foreground, wherever that tells what lies on either side of the edge apart: so a shirt that
 * it takes for the wall stays, and so does who isn't in the foreground. Elsewhere the edges follow the photo's colours.
 */
export function withEdgesOf(photo: Photo, people: Mask, foreground: Mask, faces: readonly Face[]): Mask {
  const { told, seenInside, seenOutside } = toldEdgesOf(photo, people, foreground, faces);
  const coloured = followEdges(photo, people, 4, 1e-4);
  const mask = new Float32Array(people.length);
  for (let at = 0; at < mask.length; at++) {
    const [here, there, share] = [seenInside[at] as number, seenOutside[at] as number, told[at] as number];
    const cover = clamp(((foreground[at] as number) - there - 0.04) / Math.max(0.1, here - there - 0.08));
    mask[at] = cover * share + smooth(0.15, 0.85, coloured[at] as number) * (1 - share);
  }
  const ground = likeGround(photo.data, photo, foreground, people, 1);
  return withSmallParts(mask, foreground, ground, photo, faces);
}
