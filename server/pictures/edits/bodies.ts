import type { Face } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { see, side as seenSide } from '../base/parts.ts';
import { splitPeople } from '../base/people.ts';
import { drawnMask, type Mask, type Photo, resizeMask } from '../base/photo.ts';
import { grow, mean, pieces } from '../base/planes.ts';
import { besideOf, neighbours, partedIn } from '../base/seams.ts';
import { thingsIn } from '../base/things.ts';
import type { View } from '../base/vision.ts';
import type { UserPhoto } from '../user-photo.ts';
import { onlyPart } from './on-people.ts';

/** What the net sees at once: the whole photo, then squares that lie over each other. */
function viewsOf({ width: w, height: h }: Photo): View[] {
  const side = Math.min(w, h) * 0.62;
  const along = (length: number) => {
    const count = Math.ceil((length / side) * 1.25);
    return Array.from({ length: count }, (_, at) => side / 2 + ((length - side) * at) / (count - 1));
  };
  const squares = along(w).flatMap((x) => along(h).map((y) => ({ x, y, width: side, height: side })));
  return [{ x: w / 2, y: h / 2, width: w, height: h }, ...squares];
}

/**
 * All people, also those who turn away or whom the photo's edge has cut. Now and then something else passes for somebody:
 * good enough to know what to spare.
 */
export function everybody(user: UserPhoto): Promise<Mask> {
  return user.find('everybody-7', async () => {
    const photo = await user.at();
    const { width: w, height: h } = photo;
    const [sum, views] = [new Float32Array(w * h), new Float32Array(w * h)];
    for (const view of viewsOf(photo)) {
      const { person } = await see(photo, view);
      const [wide, high] = [Math.round(view.width), Math.round(view.height)];
      const found = await resizeMask(person, { width: seenSide, height: seenSide }, wide, high);
      const [left, top] = [Math.floor(view.x - view.width / 2), Math.floor(view.y - view.height / 2)];
      for (let y = Math.max(0, -top); y < high && top + y < h; y++)
        for (let x = Math.max(0, -left); x < wide && left + x < w; x++) {
          const at = (top + y) * w + left + x;
          sum[at] = (sum[at] as number) + (found[y * wide + x] as number);
          views[at] = (views[at] as number) + 1;
        }
    }
    const people = await user.people();
    const seen = sum.map((value, at) => value / (views[at] as number));
    // Where no face is, a shadow below a cup may pass for somebody: whoever is there has a frame of their own.
    const frames = (await thingsIn(user)).filter(({ kind }) => kind === 0);
    const bodies = new Float32Array(w * h);
    for (const piece of pieces(new Uint8Array(seen.map((value) => (value > 0.5 ? 1 : 0))), w)) {
      const known = piece.filter(
        (at) =>
          (people?.[at] ?? 0) > 0.5 ||
          frames.some(({ left, right, top, bottom }) => {
            const [x, y] = [at % w, Math.floor(at / w)];
            return x > left && x < right && y > top && y < bottom;
          }),
      );
      if (piece.length >= seen.length * 0.003 && known.length >= piece.length * 0.3)
        for (const at of piece) bodies[at] = 1;
    }
    // What the net is less sure of is the soft edge of a body, or a dog.
    const near = grow(bodies, w, h, Math.max(w, h) / 100);
    return seen.map((value, at) => Math.max(people?.[at] ?? 0, value * (near[at] as number)));
  });
}

/** How much of a half neighbour a stroke has to cover, and the least share of a photo that one takes. */
const [mostlyCovered, leastHalf] = [0.6, 0.01];
/** How much of a stroke may have slipped over those who stay. */
const mostSlipped = 0.25;

/**
 * Half a neighbour whom a side of the photo cuts off, without a face, if a stroke was meant for them. Whom the photo is of is
 * known to the pixel, so all beside them goes.
 */
export async function cutOffBelow(
  user: UserPhoto,
  stroke: Mask,
): Promise<{ hole: Mask; kinds: Uint8Array } | undefined> {
  const [photo, all, people, faces] = [await user.at(), await everybody(user), await user.people(), await user.faces()];
  if (!people) return undefined;
  const { width: w, height: h } = photo;
  const far = Math.max(w, h);
  const near = grow(people, w, h, far / 150);
  const others = Uint8Array.from(all, (value, at) => Number(value > 0.5 && (near[at] as number) < 0.1));
  const found = new Float32Array(all.length);
  for (const piece of pieces(others, w)) {
    const isAtSide = piece.some((at) => at % w === 0 || at % w === w - 1);
    const covered = piece.filter((at) => (stroke[at] as number) > 0.5).length;
    if (isAtSide && piece.length > all.length * leastHalf && covered > piece.length * mostlyCovered)
      for (const at of piece) found[at] = 1;
  }
  const sum = (mask: Mask) => mask.reduce((total, value) => total + value, 0);
  const slipped = sum(stroke.map((value, at) => value * (people[at] as number)));
  const isFace = faces.some(
    ({ left, right, top, bottom }) => found[Math.round((top + bottom) / 2) * w + Math.round((left + right) / 2)],
  );
  if (isFace || !found.includes(1) || slipped > sum(stroke) * mostSlipped) return undefined;
  // Sleeves in the colours of the ground may be missing from what is seen of them.
  const around = grow(
    found.map((value, at) => Math.max(value, stroke[at] as number)),
    w,
    h,
    far / 40,
  );
  const hole = around.map((value, at) => value * (1 - (people[at] as number)));
  return { hole, kinds: Uint8Array.from(people, (value) => Number(value > 0.5)) };
}

/** The share of a photo below which nothing is a body. */
const leastBody = 0.002;

const areaOf = (face: Face, ring: readonly number[], photo: Photo) =>
  drawnMask(`<polygon points="${polygon(face, ring)}"/>`, photo);

/** How much of an area a stroke covers. */
const coveredIn = (area: Mask, stroke: Mask) =>
  area.reduce((sum, value, at) => sum + value * (stroke[at] as number), 0) /
  area.reduce((sum, value) => sum + value, 0.1);

/** Whether a stroke covers somebody's face: who does that wants all of them gone. */
async function isTakenOut(face: Face, stroke: Mask, people: Mask, photo: Photo): Promise<boolean> {
  if (coveredIn(await areaOf(face, rings.oval, photo), stroke) > 0.6) {
    const { left, right, top, bottom } = face;
    const [wide, high] = [right - left, bottom - top];
    const below = await drawnMask(
      `<rect x="${left}" y="${bottom + high / 3}" width="${wide}" height="${high}"/>`,
      photo,
    );
    const chest = below.map((value, at) => value * (people[at] as number));
    const isSeen = chest.reduce((sum, value) => sum + value, 0) > wide * high * 0.5;
    if (isSeen && coveredIn(chest, stroke) < 0.15) throw onlyPart(people);
    return true;
  }
  return false;
}

/**
 * Whom a stroke has cut out of those whose faces it leaves: people who turn away, and arms that reach into the picture. Around
 * them is mostly ground, while a badge has the rest of its wearer on all sides.
 */
function cutOut(people: Uint8Array, stroke: Mask, { width: w, height: h }: Photo): number[][] {
  const covered = people.map((on, at) => (on && (stroke[at] as number) > 0.5 ? 1 : 0));
  // Who paints over a bench doesn't mean the legs before it.
  const least = Math.max(covered.length * leastBody, stroke.reduce((sum, value) => sum + value, 0) * 0.35);
  return pieces(covered, w).filter((piece) => {
    if (piece.length < least) return false;
    const own = new Float32Array(covered.length);
    for (const at of piece) own[at] = 1;
    const around = grow(own, w, h, Math.sqrt(piece.length) / 7);
    let [rest, all] = [0, 1];
    for (const [at, near] of around.entries()) {
      if (own[at]) continue;
      all += near;
      if (people[at] && !covered[at]) rest += near;
    }
    return rest < all * 0.4;
  });
}

/**
 * What a hasty stroke has left of those whom it takes out (1), among the others (2): it hangs together with them, and ends
 * where the colours change. Faces, and what lies far from the stroke, belong to those who stay.
 */
function restOf(
  who: Uint8Array,
  stroke: Mask,
  { data, width: w, height: h }: Photo,
  staying: readonly Face[],
): number[] {
  const out = new Float32Array(who).map((one) => (one === 1 ? 1 : 0));
  if (!out.includes(1)) return [];
  const near = mean(out, w, h, Math.max(w, h) / 40);
  const least = out.reduce((sum, value) => sum + value, 0) / 7;
  const isSmall = new Uint8Array(who.length);
  for (const piece of pieces(
    who.map((one) => (one === 2 ? 1 : 0)),
    w,
  ))
    if (piece.length < least) for (const at of piece) isSmall[at] = 1;
  const inside = [...who.keys()].filter((at) => who[at] === 2);
  const beside = neighbours(inside, w, who.length);
  const bonds = new Int32Array(inside.length * 4);
  const cost = new Int32Array(inside.length);
  for (const [turn, at] of inside.entries()) {
    const [x, y] = [at % w, Math.floor(at / w)];
    const isFace = staying.some(({ left, right, top, bottom }) => x > left && x < right && y > top && y < bottom);
    // A hand that was left belongs to them as well, but not somebody's leg.
    const isTheirs = isFace || (!isSmall[at] && (near[at] as number) < 1e-4);
    cost[turn] = isTheirs ? 1e6 : Math.round(-4 * (stroke[at] as number));
    for (const [way, next] of besideOf(at, w, who.length).entries()) {
      if (!who[next]) continue;
      let off = 0;
      for (let part = 0; part < 3; part++)
        off += ((data[at * 3 + part] as number) - (data[next * 3 + part] as number)) ** 2;
      const bond = Math.round(2 + 100 * Math.exp(-off / 600));
      if (who[next] === 1) cost[turn] = (cost[turn] as number) - bond;
      else bonds[turn * 4 + way] = bond;
    }
  }
  const isRest = partedIn(beside, bonds, cost);
  return inside.filter((_, turn) => isRest[turn]);
}

/** Whether somebody's pixel belongs to their head. */
function isOfHead({ left, right, top, bottom }: Face, at: number, { width }: Photo): boolean {
  const [x, y] = [(at % width) - (left + right) / 2, Math.floor(at / width) - (top + bottom) / 2];
  return Math.hypot(x, y) < (bottom - top) * 1.1;
}

/**
 * 1 for those who were painted over, 2 for those who stay, in the size of `user.at()`. `others`: who is known to stand beside the
 * stroke.
 */
export async function toldApart(
  user: UserPhoto,
  stroke: Mask,
  others: Mask,
): Promise<{ who: Uint8Array; isAnyoneOut: boolean }> {
  const [photo, all, faces] = [await user.at(), await everybody(user), await user.faces()];
  const owners = faces.length ? await splitPeople(photo, all, faces) : new Int8Array(all.length).fill(-1);
  const isOut = await Promise.all(faces.map((face) => isTakenOut(face, stroke, all, photo)));
  // Who stands beside without a face may pass for a part of somebody else: only heads and what was painted over surely go.
  const who = new Uint8Array(all.length);
  for (const [at, owner] of owners.entries())
    if (owner >= 0 || (all[at] as number) > 0.4) {
      const isTheirs = isOut[owner] && ((stroke[at] as number) > 0.5 || isOfHead(faces[owner] as Face, at, photo));
      who[at] = isTheirs ? 1 : 2;
    }
  const gone = who.reduce((sum, one) => sum + (one === 1 ? 1 : 0), 0);
  const faceless = cutOut(
    who.map((one, at) => (one === 2 && (others[at] as number) < 0.5 ? 1 : 0)),
    stroke,
    photo,
  );
  for (const at of faceless.flat()) who[at] = 1;
  const staying = faces.filter((_, index) => !isOut[index]);
  for (const at of restOf(who, stroke, photo, staying)) who[at] = 1;
  const isAnyoneOut = gone > all.length * leastBody || faceless.length > 0;
  return { who, isAnyoneOut };
}
