import { findFaces } from '../../base/faces.ts';
import type { Parts } from '../../base/parts.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { inMirror, pieces, soften } from '../../base/planes.ts';
import { amongThem, type Seen, seen } from '../../base/seen.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { hairEnds } from './hair-ends.ts';
import { partsOf } from './parts.ts';
import { ofBytes, partsIn, toBytes } from './worn.ts';

/** The size at which clothes are looked at. */
const viewed = 1024;

/** What people wear, as a photo's mirror image shows it. */
export const clothesInMirror = (user: UserPhoto): Promise<Mask | undefined> =>
  user.share('mirrored', () => lookInMirror(user));

async function lookInMirror(user: UserPhoto): Promise<Mask | undefined> {
  const [{ data, width, height }, people] = [await user.at(), await user.people()];
  if (!people) return undefined;
  const photo = { width, height, data: inMirror(data, width, 3) };
  const { clothes, hats, held } = await partsOf(photo, inMirror(people, width), await findFaces(photo));
  return inMirror(
    clothes.map((value, at) => value - (hats[at] as number) - (held[at] as number)),
    width,
  );
}

/** Smaller pieces, in shares of the photo, are only a matter of edges. */
const smallest = 0.0004;

interface Clothed {
  clothes: Mask;
  none: Mask;
}

/**
 * What people wear in a photo and in its mirror image. Where nets only guess, both differ: a piece in the colours of the cloth all
 * around it is a part of that, one in other colours is none. All else is `doubtful`.
 */
export function agreedOn(photo: Photo, clothes: Mask, mirrored: Mask): Clothed {
  const { data, width: w, height: h } = photo;
  const isCloth = (mask: Mask, at: number) => (mask[at] as number) > 0.5;
  const [agreed, none] = [clothes.slice(), new Float32Array(w * h)];
  const isOff = soften(
    clothes.map((_, at) => Number(isCloth(clothes, at) !== isCloth(mirrored, at))),
    w,
    h,
    w / 250,
  );
  const sure: Seen[] = [];
  for (let at = 0; at < w * h; at += 37)
    if (isCloth(clothes, at) && isCloth(mirrored, at)) sure.push(seen(data, at * 3));
  if (!sure.length) return { clothes, none };
  const isAlike = amongThem(sure);
  const reach = Math.ceil(w / 120);
  for (const piece of pieces(new Uint8Array(isOff.map((value) => Number(value > 0.4))), w)) {
    if (piece.length < w * h * smallest) continue;
    const own = new Set(piece);
    const alike = piece.filter((at) => isAlike(seen(data, at * 3))).length / piece.length;
    let [rim, closed] = [1, 0];
    for (const at of piece)
      for (const step of [reach, -reach, reach * w, -reach * w]) {
        const beside = at + step;
        if (!(beside in clothes) || own.has(beside) || Math.abs((beside % w) - (at % w)) > reach) continue;
        rim++;
        closed += Number(isCloth(clothes, beside) && isCloth(mirrored, beside));
      }
    const isPart = alike > 0.6 && closed > rim * 0.5;
    for (const at of piece) {
      const both = [clothes[at] as number, mirrored[at] as number];
      agreed[at] = isPart ? Math.max(...both) : Math.min(...both);
      if (!isPart) none[at] = 1 - (agreed[at] as number);
    }
  }
  return { clothes: agreed, none };
}

type Looked = Parts & Clothed;

/** Unpacked once for all who ask: change copies only. */
const known = new WeakMap<UserPhoto, Promise<Looked>>();

/** What people in a photo consist of, after a second look at their clothes. */
export function clothedIn(user: UserPhoto): Promise<Looked> {
  const found = known.get(user) ?? lookedAt(user);
  known.set(user, found);
  return found;
}

async function lookedAt(user: UserPhoto): Promise<Looked> {
  const found = await user.find('clothed-4', async () => {
    const [photo, { clothes: worn, hair }] = [await user.at(), await partsIn(user, viewed)];
    const mirrored = await clothesInMirror(user);
    const { clothes, none } = agreedOn(photo, worn, mirrored ?? worn);
    const ends = await hairEnds(photo, await user.faces(), hair);
    for (const [at, share] of ends.entries()) {
      none[at] = Math.max(none[at] as number, share * (clothes[at] as number));
      clothes[at] = (clothes[at] as number) * (1 - share);
    }
    return { clothes: toBytes(clothes), none: toBytes(none) };
  });
  return { ...(await partsIn(user, viewed)), clothes: ofBytes(found.clothes), none: ofBytes(found.none) };
}
