import { Tensor } from 'onnxruntime-node';
import { smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { sessionOf } from './nets.ts';
import { likely, oddsOf } from './odds.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { pieces, ramp, soften, times } from './planes.ts';
import { likeGround } from './seen-people.ts';

/** Pixels of the square that the net sees. */
const side = 1024;

/** So sure of anything the net is at the most. */
const surest = 0.003;

/** How sure the net is of each pixel of its square, as it sees the photo or its mirror image. */
export async function frontOdds(photo: Photo, isMirrored: boolean): Promise<Mask> {
  const session = await sessionOf('foreground');
  const { data } = await resize(photo, side, side);
  const shown = new Float32Array(3 * side * side);
  for (let part = 0, to = 0; part < 3; part++)
    for (let row = 0; row < side; row++)
      for (let x = 0; x < side; x++)
        shown[to++] = ((data[(row * side + (isMirrored ? side - 1 - x : x)) * 3 + part] as number) - 128) / 256;
  const answers = await session.run({ input: new Tensor('float32', shown, [1, 3, side, side]) });
  const seen = answers.output?.data as Float32Array;
  const odds = new Float32Array(seen.length);
  for (let row = 0, at = 0; row < side; row++)
    for (let x = 0; x < side; x++, at++)
      odds[at] = oddsOf(seen[isMirrored ? row * side + side - 1 - x : at] as number, surest);
  return odds;
}

/**
 * How much of each pixel belongs to what a photo is of, down to single hairs. The net knows no kinds: people, pets and cars are
 * as good to it as a table beside them, and who stands farther back may be none. Of what it isn't sure it often says the contrary of
 * the mirror image, so it sees both.
 */
export async function foregroundOf(
  photo: Photo,
  look = (isMirrored: boolean) => frontOdds(photo, isMirrored),
): Promise<Mask> {
  const [own, mirrored] = [await look(false), await look(true)];
  const both = new Float32Array(own.length);
  for (let at = 0; at < both.length; at++) both[at] = likely(((own[at] as number) + (mirrored[at] as number)) / 2);
  return resizeMask(both, { width: side, height: side }, photo.width, photo.height);
}

/** The mean of a plane within an area, for all that is near each pixel. */
export function meanWithin(plane: Mask, area: Mask, { width, height }: Photo, far: number): Mask {
  const held = soften(times(plane, area), width, height, far);
  const all = soften(area, width, height, far);
  for (let at = 0; at < held.length; at++) held[at] = (held[at] as number) / Math.max(1e-4, all[at] as number);
  return held;
}

/**
 * Adds what hangs together with people and is only a small part of them: a pointing hand, a shoe, or the brim of a hat. Beside a
 * head, all that is less sure is more often the light behind hair, and what has the colours of the ground is a gap.
 */
export function withSmallParts(
  people: Mask,
  foreground: Mask,
  ground: Mask,
  { width, height }: Photo,
  faces: readonly Face[],
): Mask {
  let all = 0;
  const missed = new Uint8Array(people.length);
  for (let at = 0; at < people.length; at++) {
    if ((people[at] as number) > 0.5) all++;
    else if ((foreground[at] as number) > 0.5) missed[at] = 1;
  }
  const parts = new Float32Array(people.length);
  let isAny = false;
  for (const piece of pieces(missed, width)) {
    if (piece.length < all * 0.001 || piece.length > all * 0.08) continue;
    // A sofa goes on beyond the photo.
    if (piece.some((at) => at % width === 0 || at % width === width - 1)) continue;
    let [like, seen, beside, x, y] = [0, 0, 0, 0, 0];
    for (const at of piece) {
      like += ground[at] as number;
      seen += foreground[at] as number;
      x += (at % width) / piece.length;
      y += Math.floor(at / width) / piece.length;
      if (Math.max(people[at - 1] ?? 0, people[at + 1] ?? 0, people[at - width] ?? 0, people[at + width] ?? 0) > 0.5)
        beside++;
    }
    const isAtHead = faces.some(
      ({ left, right, top, bottom }) =>
        Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) < (bottom - top) * (y < bottom ? 3 : 1.5),
    );
    const isAbove = faces.some(
      ({ left, right, top, bottom }) =>
        Math.abs(x - (left + right) / 2) < (bottom - top) * 0.6 && y < top + (bottom - top) * 0.2,
    );
    const isHat = isAbove && seen > piece.length * 0.9 && like < piece.length * 0.15;
    if (!beside || (isAtHead && !isHat) || like > piece.length * 0.7 || seen < piece.length * 0.8) continue;
    isAny = true;
    for (const at of piece) parts[at] = 1;
  }
  if (!isAny) return people;
  // As far as the soft edges of both reach, or a seam would stay between them.
  const near = soften(parts, width, height, Math.max(width, height) / 150);
  return people.map((value, at) =>
    Math.max(value, smooth(0.2, 0.6, foreground[at] as number) * smooth(0.01, 0.12, near[at] as number)),
  );
}

/** Closes the holes that white cloth before a white sky leaves in the foreground. Through a real gap, it sees no trace of anybody. */
function withoutHoles(fine: Mask, people: Mask, foreground: Mask, { width, height }: Photo): Mask {
  const lost = new Uint8Array(people.length);
  for (let at = 0; at < people.length; at++)
    lost[at] = Number((people[at] as number) > 0.8 && (fine[at] as number) < 0.7);
  const holes = new Float32Array(people.length);
  let isAny = false;
  for (const piece of pieces(lost, width)) {
    if (piece.length < people.length * 0.0003) continue;
    let [seen, open] = [0, 0];
    for (const at of piece) {
      seen += foreground[at] as number;
      if (
        Math.min(people[at - 3] ?? 1, people[at + 3] ?? 1, people[at - 3 * width] ?? 1, people[at + 3 * width] ?? 1) <
        0.5
      )
        open++;
    }
    if (seen < piece.length * 0.12 || open > piece.length * 0.05) continue;
    isAny = true;
    for (const at of piece) holes[at] = 1;
  }
  if (!isAny) return fine;
  const near = soften(holes, width, height, Math.max(width, height) / 150);
  return fine.map((value, at) => Math.max(value, (people[at] as number) * smooth(0.02, 0.3, near[at] as number)));
}

/**
 * An outline of pets and things with the edges of the foreground, wherever that agrees about what lies on either side of the edge. So what
 * it takes for the wall stays.
 */
export function withFineEdges(photo: Photo, people: Mask, foreground: Mask): Mask {
  const { width, height } = photo;
  const wide = Math.max(width, height) / 25;
  const near = soften(people, width, height, wide);
  const [inside, outside] = [ramp(near, 0.9, 0.99), ramp(near, 0.1, 0.01)];
  const seenInside = meanWithin(foreground, inside, photo, wide * 2);
  const seenOutside = meanWithin(foreground, outside, photo, wide * 2);
  const ground = likeGround(photo.data, photo, foreground, people, 1);
  // Over a hair's width it is half sure of hair; where it is so all over, of a sleeve or an arm, it just doesn't know.
  const doubt = soften(times(ramp(foreground, 0.1, 0.25), ramp(foreground, 0.97, 0.9)), width, height, wide / 3);
  const fine = people.map((value, at) => {
    const agrees =
      smooth(0.75, 0.93, seenInside[at] as number) *
      smooth(0.35, 0.1, seenOutside[at] as number) *
      smooth(0.8, 0.5, doubt[at] as number);
    const share = agrees * (1 - (inside[at] as number)) * (1 - (outside[at] as number));
    // What is unsure may be locks, but not what shows between them.
    const sure = value * smooth(0.6, 0.9, foreground[at] as number);
    const isOwn = sure + (1 - sure) * smooth(0.97, 0.8, ground[at] as number);
    const seen = value * (1 - share) + smooth(0.55 - 0.35 * value, 0.95, foreground[at] as number) * isOwn * share;
    // What has no colour of the ground is none.
    return Math.max(seen, smooth(0.8, 0.98, value) * smooth(0.3, 0.1, ground[at] as number));
  });
  return withSmallParts(withoutHoles(fine, people, foreground, photo), foreground, ground, photo, []);
}
