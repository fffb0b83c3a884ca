import { Tensor } from 'onnxruntime-node';
import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { sessionOf } from './nets.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { soften } from './planes.ts';
import { likeGround } from './seen-people.ts';

/** Pixels of the square that the net sees. */
const side = 1024;

/**
 * How much of each pixel belongs to what a photo is of, down to single hairs. The net knows no kinds: people, pets and cars are
 * as good to it as a table beside them, and who stands farther back may be none.
 */
export async function foregroundOf(photo: Photo): Promise<Mask> {
  const session = await sessionOf('foreground');
  const { data } = await resize(photo, side, side);
  const shown = new Float32Array(3 * side * side);
  for (let part = 0, to = 0; part < 3; part++)
    for (let at = part; at < data.length; at += 3) shown[to++] = ((data[at] as number) - 128) / 256;
  const answers = await session.run({ input: new Tensor('float32', shown, [1, 3, side, side]) });
  const seen = answers.output?.data as Float32Array;
  return resizeMask(
    seen.map((value) => clamp(value)),
    { width: side, height: side },
    photo.width,
    photo.height,
  );
}

/** The mean of a plane within an area, for all that is near each pixel. */
function meanWithin(plane: Mask, area: Mask, { width, height }: Photo, far: number): Mask {
  const held = soften(
    plane.map((value, at) => value * (area[at] as number)),
    width,
    height,
    far,
  );
  const all = soften(area, width, height, far);
  return held.map((value, at) => value / Math.max(1e-4, all[at] as number));
}

/**
 * An outline of people with the edges of the foreground, wherever that agrees about what lies on either side of the edge. So a
 * shirt that it takes for the wall stays, and so does who isn't in the foreground.
 */
export function withFineEdges(photo: Photo, people: Mask, foreground: Mask, faces: readonly Face[] = []): Mask {
  const { width, height } = photo;
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const wide = Math.min(Math.max(width, height) / 25, faces.length ? Math.max(4, tall / 6) : Infinity);
  const near = soften(people, width, height, wide);
  const inside = near.map((value) => smooth(0.9, 0.99, value));
  const outside = near.map((value) => smooth(0.1, 0.01, value));
  const seenInside = meanWithin(foreground, inside, photo, wide * 2);
  const seenOutside = meanWithin(foreground, outside, photo, wide * 2);
  const ground = likeGround(photo.data, photo, foreground, people, 1);
  return people.map((value, at) => {
    const agrees = smooth(0.75, 0.93, seenInside[at] as number) * smooth(0.35, 0.1, seenOutside[at] as number);
    const share = agrees * (1 - (inside[at] as number)) * (1 - (outside[at] as number));
    // More than the outline has may be locks, but not what shows between them.
    const isOwn = value + (1 - value) * smooth(0.97, 0.8, ground[at] as number);
    const fine = smooth(0.55 - 0.35 * value, 0.95, foreground[at] as number) * isOwn;
    return value * (1 - share) + fine * share;
  });
}
