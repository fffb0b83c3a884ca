import type { Face } from '../../base/faces.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { pieces } from '../../base/planes.ts';
import { apart, type Seen, seen } from '../../base/seen.ts';
import { Refusal } from '../../refusal.ts';
import { garmentsOf } from '../../tools/bodies/garment-of.ts';
import { partsIn } from '../../tools/bodies/worn.ts';
import type { UserPhoto } from '../../user-photo.ts';

export type Worn = Awaited<ReturnType<typeof garmentsOf>>[number];

const middle = (values: number[]) => values.sort((a, b) => a - b)[values.length >> 1] ?? 0;

/** The usual colour of some pixels. */
function usualOf({ data }: Photo, places: readonly number[]): Seen {
  const some = places.filter((_, at) => at % Math.ceil(places.length / 400) === 0).map((at) => seen(data, at * 3));
  return [0, 1, 2].map((part) => middle(some.map((colour) => colour[part] as number))) as unknown as Seen;
}

/** How much of a piece's edge, but for where the photo ends, lies at a garment. */
function enclosed(piece: readonly number[], solid: Uint8Array, worn: Mask, w: number): number {
  let [at, all] = [0, 1];
  for (const place of piece)
    for (const step of [-1, 1, -w, w]) {
      if (solid[place + step] !== 0) continue;
      all++;
      if ((worn[place + step] as number) > 0.5) at++;
    }
  return at / all;
}

/**
 * Adds what would be a rag of the old clothes in new ones: a bright flower of a print, or the end of a sleeve. A plain shirt below
 * a jacket stays.
 */
function addRags(photo: Photo, { worn, tall }: Worn, cloth: Mask, rest: Mask): void {
  const { width: w } = photo;
  const solid = new Uint8Array(worn.length);
  const own: number[] = [];
  for (let at = 0; at < worn.length; at++) {
    if ((worn[at] as number) > 0.5) own.push(at);
    else if ((rest[at] as number) > 0.5) solid[at] = 1;
  }
  const usual = usualOf(photo, own);
  for (const piece of pieces(solid, w)) {
    if (piece.length < tall * tall * 0.004) continue;
    const around = enclosed(piece, solid, worn, w);
    const colour = usualOf(photo, piece);
    const known = piece.filter((at) => (cloth[at] as number) > 0.5).length / piece.length;
    const isPrint = known > 0.5 && around > 0.5 && Math.hypot(colour[1], colour[2]) > 0.08;
    const isAlike = around > 0.3 && piece.length < own.length * 0.12 && apart(colour, usual) < 0.12;
    if (isPrint || isAlike) for (const at of piece) worn[at] = Math.max(worn[at] as number, rest[at] as number);
  }
}

/** Whether most of what is seen of somebody's clothes below the chin is known. */
function isDressed({ left, right, top, bottom }: Face, { width: w, height: h }: Photo, worn: Mask, cloth: Mask) {
  const [tall, aside] = [bottom - top, (right - left) / 2];
  let [known, all] = [0, 0];
  for (let y = Math.floor(bottom + tall * 0.3); y < Math.min(h, bottom + tall * 1.6); y += 2)
    for (let x = Math.max(0, Math.floor(left - aside)); x < Math.min(w, right + aside); x += 2) {
      const [own, seen] = [worn[y * w + x] as number, cloth[y * w + x] as number];
      all += Math.max(own, seen);
      known += own;
    }
  return all * 4 < tall * tall * 0.15 || known > all * 0.4;
}

/** What everybody wears, without a rag left out. Who would be the only one of their friends in new clothes is refused. */
export async function wholeClothes(user: UserPhoto, longest: number): Promise<Worn[]> {
  const [photo, garments, parts] = [
    await user.at(longest),
    await garmentsOf(user, longest),
    await partsIn(user, longest),
  ];
  const people = await user.people(longest);
  if (!people) return garments;
  const all = new Float32Array(people.length);
  for (const { worn } of garments)
    for (let at = 0; at < all.length; at++) all[at] = Math.max(all[at] as number, worn[at] as number);
  const faces = await user.faces(longest);
  const tallest = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const near = faces.filter(({ top, bottom }) => bottom - top > tallest * 0.5);
  if (near.length > 1 && !near.every((face) => isDressed(face, photo, all, parts.clothes)))
    throw new Refusal('Choose a photo where people stand apart.');
  const [only] = garments;
  if (near.length === 1 && garments.length === 1 && only) {
    const rest = people.map((value, at) => value * (1 - Math.max(parts.hair[at] as number, parts.skin[at] as number)));
    addRags(photo, only, parts.clothes, rest);
  }
  return garments;
}
