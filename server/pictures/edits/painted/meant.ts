import { createHash } from 'node:crypto';
import { clamp, smooth } from '../../../art/kit/color.ts';
import { type Mask, resize, resizeMask } from '../../base/photo.ts';
import { grow, soften } from '../../base/planes.ts';
import { nearest, seen, typical } from '../../base/seen.ts';
import { facelessOf } from '../../base/subject.ts';
import { partsIn } from '../../tools/bodies/worn.ts';
import type { UserPhoto } from '../../user-photo.ts';

/** Colours are told apart in this size. */
const viewed = 320;
/** Hair, skin and clothes, then the colours of all that is no person. */
const kindCount = 8;
const isOfPeople = (kind: number) => kind < 3;
const skin = 1;

/** All of a part was painted over, and nothing of it lies beside the stroke. */
const isAllOf = (within: number, beside: number, all: number) => within > all * 0.15 && within > beside * 3;

const total = (counts: Iterable<number>) => [...counts].reduce((sum, count) => sum + count, 1e-6);

/** Which kinds a stroke was meant for, by how much of each lies within it and right around it. */
function chosen(within: Float32Array, beside: Float32Array, isWhole: boolean, isPlain: boolean): boolean[] {
  const [all, rest] = [total(within), total(beside)];
  const onPeople = total(within.subarray(0, 3)) / all;
  // Who paints over a neck wants a scarf there, and not a collar in its colour. A mere colour is for the skin itself.
  // A pair of hands before the hair doesn't change what all of it was painted over for.
  const worn = Array.from(within, (count, kind) => {
    return kind !== skin && isOfPeople(kind) && isAllOf(count, beside[kind] as number, all);
  });
  const isForWorn = worn.some(Boolean);
  if (!isWhole && (within[skin] as number) > all * 0.33)
    return isForWorn ? worn : worn.map((_, kind) => kind === skin && isPlain && (within[skin] as number) > all * 0.5);
  const sureness = Array.from(within, (count, kind) => {
    const share = count / all;
    // Nobody wants a blue face or flowers on a neck, whatever the words were meant for.
    if (kind === skin) return 0;
    if (isWhole) return 1;
    // A collar below the hair goes on beside the stroke.
    if (isForWorn && !worn[kind] && count < (beside[kind] as number) * 3) return 0;
    if (isOfPeople(kind) ? onPeople < 0.25 : onPeople > 0.5) return 0;
    return Math.min(1.5, (share + 0.01) / ((beside[kind] as number) / rest + 0.03)) * smooth(0.005, 0.04, share);
  });
  const least = Math.max(...sureness) * 0.55;
  return sureness.map((value) => value > least);
}

/** People, also those whose faces can't be seen. */
export async function peopleIn(user: UserPhoto, longest: number): Promise<Mask | undefined> {
  const [people, photo, large] = [await user.people(longest), await user.at(), await user.at(longest)];
  const faceless = people ? undefined : await facelessOf(user);
  return faceless ? resizeMask(faceless, photo, large.width, large.height) : people;
}

/** What a stroke was meant for, and whose colour changes with it: all else isn't only hair, or only clothes. */
export interface Meant {
  mask: Mask;
  part?: 'hair' | 'clothes' | undefined;
}

async function find(user: UserPhoto, longest: number, painted: Mask, isPlain: boolean): Promise<Meant> {
  const photo = await user.at(longest);
  const scale = Math.min(1, viewed / Math.max(photo.width, photo.height));
  const small = await resize(photo, photo.width * scale, photo.height * scale);
  const { width: w, height: h } = small;
  const stroke = await resizeMask(painted, photo, w, h);
  const people = await peopleIn(user, longest);
  const found = people && (await partsIn(user, longest));
  // Hats and what is held are painted as clothes are.
  const clothes =
    found && people.map((one, at) => clamp(one - (found.hair[at] as number) - (found.skin[at] as number)));
  const parts = found && clothes ? [found.hair, found.skin, clothes] : [];
  const few = await Promise.all(parts.map((part) => resizeMask(part, photo, w, h)));

  const colours = Array.from({ length: w * h }, (_, at) => seen(small.data, at * 3));
  const partAt = (at: number) => few.findIndex((part) => (part[at] as number) > 0.4);
  const ground = typical(
    colours.filter((_, at) => (stroke[at] as number) > 0.5 && partAt(at) < 0),
    kindCount - 3,
  );
  const [within, beside] = [new Float32Array(kindCount), new Float32Array(kindCount)];
  const around = grow(stroke, w, h, Math.max(w, h) / 14);
  const kinds = Uint8Array.from(colours, (colour, at) => {
    const part = partAt(at);
    const kind = part >= 0 ? part : 3 + (ground.length ? nearest(colour, ground) : 0);
    within[kind] = (within[kind] as number) + (stroke[at] as number);
    beside[kind] = (beside[kind] as number) + Math.max(0, (around[at] as number) - (stroke[at] as number));
    return kind;
  });
  const isMeant = chosen(within, beside, total(within) > w * h * 0.9, isPlain);

  // The ground goes by its colours, without specks and holes; people by their outlines, which know each hair.
  const open = new Float32Array(kinds).map((kind) => (isOfPeople(kind) || isMeant[kind] ? 1 : 0));
  const calm = soften(open, w, h, w / 110).map((value) => smooth(0.3, 0.65, value));
  const wide = await resizeMask(calm, small, photo.width, photo.height);
  const hasGround = isMeant.some((value, kind) => value && !isOfPeople(kind));
  const [isHair, isSkin, isCloth] = isMeant;
  const part = hasGround || isSkin || isHair === isCloth ? undefined : isHair ? 'hair' : 'clothes';
  const mask = wide.map((value, at) => {
    let worn = 0;
    for (let kind = 0; kind < parts.length; kind++) if (isMeant[kind]) worn += (parts[kind] as Mask)[at] as number;
    const rest = hasGround ? value * (1 - (people?.[at] ?? 0)) : 0;
    return Math.min(1, worn + rest) * (painted[at] as number);
  });
  return { mask, part };
}

/** Works something out about a stroke, once for all pictures made from it. */
export function findOnce<T>(user: UserPhoto, name: string, stroke: Mask, work: () => Promise<T>): Promise<T> {
  const own = createHash('sha1').update(new Uint8Array(stroke.buffer)).digest('hex');
  return user.find(`${name}-${own}`, work);
}

/**
 * What a stroke was meant for. A hasty finger slips over the wall behind the hair, and over the forehead below it: so what
 * there is more of right around the stroke than within it is left out. `isPlain`: nothing but a colour is wanted, which may lie on
 * skin as well.
 */
export async function meantBy(user: UserPhoto, longest: number, painted: Mask, isPlain = false): Promise<Meant> {
  const { mask, part } = await findOnce(user, isPlain ? 'meant-plainly-4' : 'meant-5', painted, async () => {
    const found = await find(user, longest, painted, isPlain);
    return { part: found.part, mask: new Uint8Array(found.mask.map((value) => value * 255)) };
  });
  return { part, mask: new Float32Array(mask).map((value) => value / 255) };
}
