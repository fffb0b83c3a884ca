import { splitPeople } from '../../base/people.ts';
import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { flood, grow, pieces } from '../../base/planes.ts';
import { nearest, type Seen, seen, typical } from '../../base/seen.ts';
import { partsIn } from '../../tools/bodies/worn.ts';
import type { UserPhoto } from '../../user-photo.ts';

/** The size in which surfaces are looked at. */
const viewed = 320;
/** How much of a stroke has to lie on something, and how much of that it has to cover, to be meant for all of it. */
const leastOf = { wall: [0.6, 0.3], clothes: [0.4, 0.3], hair: [0.3, 0.15] } as const;
/** How much two neighbours on a wall may differ, and how far its colour may stray from what was painted over. */
const [calm, astray] = [0.04, 0.05];
/** A sky has several colours, from deep to pale. */
const tones = 5;
/** The share of a photo from which on another piece belongs to the same wall. */
const leastPiece = 0.04;

const total = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);
const shared = (mask: Mask, other: Mask) => mask.reduce((sum, value, at) => sum + value * (other[at] as number), 0);

/** The wall or the sky that goes on around a stroke: pixel by pixel, as long as its colour hardly changes. */
function goingOn(photo: Photo, stroke: Mask, people: Mask): Mask {
  const { data, width: w, height: h } = photo;
  const colours = Array.from({ length: w * h }, (_, at) => seen(data, at * 3));
  const isOpen = (at: number) => (people[at] as number) < 0.3;
  const found = Float32Array.from(stroke, (value, at) => Number(value > 0.5 && isOpen(at)));
  const places = [...found.keys()].filter((at) => found[at]);
  const usual = typical(
    places.map((at) => colours[at] as Seen),
    tones,
  );
  if (!usual.length) return found;
  // Behind somebody a wall comes to light again on their other side.
  const isAlike = Uint8Array.from(colours, (colour, at) => {
    const like = usual[nearest(colour, usual)] as Seen;
    const off = Math.hypot(colour[0] - like[0], colour[1] - like[1], colour[2] - like[2]);
    return Number(isOpen(at) && !found[at] && off < calm * 0.6);
  });
  for (const piece of pieces(isAlike, w))
    if (piece.length > w * h * leastPiece)
      for (const at of piece) {
        found[at] = 1;
        places.push(at);
      }
  flood(places, found, w, (at, beside) => {
    if (!isOpen(beside)) return false;
    const [own, other] = [colours[at] as Seen, colours[beside] as Seen];
    const like = usual[nearest(other, usual)] as Seen;
    const step = Math.hypot(own[0] - other[0], own[1] - other[1], own[2] - other[2]);
    return step <= calm && Math.hypot(other[1] - like[1], other[2] - like[2]) <= astray;
  });
  return found;
}

/**
 * A hasty stroke over a shirt, over hair or a wall is meant for all of it: half a shirt in another colour is a stain. What is only
 * touched, or covered by a small part, keeps its stroke.
 */
export async function overAllOfIt(user: UserPhoto, longest: number, painted: Mask, people?: Mask): Promise<Mask> {
  const photo = await user.at(longest);
  const scale = Math.min(1, viewed / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { width: w, height: h } = small;
  const few = (mask: Mask) => resizeMask(mask, photo, w, h);
  const stroke = await few(painted);
  const bodies = people ? await few(people) : new Float32Array(w * h);
  const widened = async (all: Mask) => {
    const wide = await resizeMask(grow(all, w, h, 2), small, photo.width, photo.height);
    return painted.map((value, at) => Math.max(value, wide[at] as number));
  };
  if (people) {
    const { clothes, hair } = await partsIn(user, longest);
    const faces = await user.faces(longest);
    const owners = faces.length > 1 ? await splitPeople(photo, people, faces) : undefined;
    for (const [part, [onIt, enough]] of [
      [clothes, leastOf.clothes],
      [hair, leastOf.hair],
    ] as const) {
      // A finger slips over a friend's sleeve as well.
      const [counts, all] = [faces.map(() => 0), faces.map(() => 0)];
      for (const [at, owner] of owners?.entries() ?? []) {
        if (owner < 0 || (part[at] as number) < 0.5) continue;
        all[owner] = (all[owner] as number) + 1;
        if ((painted[at] as number) > 0.5) counts[owner] = (counts[owner] as number) + 1;
      }
      const most = Math.max(...counts);
      const isMeant = (count: number, whole: number) =>
        count === most || (count > most * 0.4 && count > whole * enough);
      const meant = new Set([...counts.keys()].filter((at) => isMeant(counts[at] as number, all[at] as number)));
      const own = await few(owners ? part.map((value, at) => (meant.has(owners[at] as number) ? value : 0)) : part);
      const covered = shared(stroke, own);
      if (covered > total(stroke) * onIt && covered > total(own) * enough) return widened(own);
    }
  }
  const open = stroke.map((value, at) => value * (1 - (bodies[at] as number)));
  const [onIt, enough] = leastOf.wall;
  if (total(open) < total(stroke) * onIt) return painted;
  const surface = goingOn(small, stroke, bodies);
  if (total(open) < total(surface) * enough) return painted;
  // Up to the last pixel beside people, or the old colour shines around them.
  const near = grow(surface, w, h, 8);
  return widened(
    surface.map((value, at) => Math.max(value, (near[at] as number) * Number((bodies[at] as number) > 0.02))),
  );
}
