import { smooth } from '../../../art/kit/color.ts';
import { type Face, placedFace } from '../../base/faces.ts';
import { splitPeople } from '../../base/people.ts';
import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { apart, seen } from '../../base/seen.ts';
import { thingsIn } from '../../base/things.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
import { type Body, bodyIn, facelessIn } from './body.ts';
import { isClearCloth } from './clear-cloth.ts';
import { withCloseCloth } from './close-cloth.ts';
import { type Cut, cutOf, placedCut } from './cut.ts';
import { upperGarment } from './garment.ts';
import { belowHem } from './hem.ts';
import { withMissedCloth } from './missed-cloth.ts';
import { onePiece } from './one-piece.ts';
import { partsOf } from './parts.ts';
import { withoutFringe, withSpots } from './spots.ts';
import { withoutHoles, withoutStrays } from './strays.ts';
import { wholeCloth } from './whole-cloth.ts';
import { sortedOut, withOwnArms } from './whose-cloth.ts';
import { ofBytes, partsIn, toBytes } from './worn.ts';

/** The size at which parts are found. */
const viewed = 1024;

/** Whether a pixel lies between shoulders and hips. */
const trunkOf = ({ photo, shoulders, hips, middle, half }: Body, { width }: Photo) => {
  const scale = photo.width / width;
  return (at: number): number => {
    const y = Math.floor(at / width) * scale;
    return Number(y > shoulders && y < hips && Math.abs((at % width) * scale - middle(y)) < half);
  };
};

/** What somebody without a face wears. */
async function clothesOf(user: UserPhoto, body: Body, longest: number): Promise<Mask> {
  const { face, outline, photo } = body;
  const [small, large] = [await user.at(), await user.at(longest)];
  const near = placedFace(face, small.width / photo.width);
  const people = await resizeMask(outline, photo, small.width, small.height);
  const { clothes, skin } = await partsOf(small, people, [near]);
  const isTrunk = trunkOf(body, small);
  const [bare, all] = [skin, people].map((mask) => mask.reduce((sum, value, at) => sum + value * isTrunk(at), 0));
  // Without a face the net has nothing to compare skin with, and takes some of a print for it.
  if ((bare as number) > (all as number) * 0.2) throw new Refusal('Choose a photo that shows the clothes clearly.');
  // Of somebody who bends down, much is worn above the chin.
  const neck = Math.floor(near.bottom) * small.width;
  const wide = clothes.subarray(neck, neck + small.width).reduce((sum, value) => sum + value, 0);
  if (wide > (near.bottom - near.top) * 1.5) throw new Refusal('Choose a photo that shows the clothes clearly.');
  const worn = clothes.fill(0, 0, neck);
  return resizeMask(worn, small, large.width, large.height);
}

async function clothesIn(user: UserPhoto, { face, photo, outline }: Body, longest: number): Promise<Mask> {
  const [small, large] = [await user.at(), await user.at(longest)];
  const parts = await partsIn(user, viewed);
  const people = await resizeMask(outline, photo, small.width, small.height);
  const clothes = withCloseCloth(small, people, parts, placedFace(face, small.width / photo.width));
  return resizeMask(clothes, small, large.width, large.height);
}

/**
 * How much of a garment's edge lies at what others wear, and how much at clothes in the same colours: there nobody can tell where
 * it ends.
 */
async function touching(photo: Photo, worn: Mask, clothes: Mask, { others, photo: { width: w, height: h } }: Body) {
  if (!others) return { near: 0, unclear: 0 };
  const [small, own, all] = await Promise.all([
    resize(photo, w, h),
    resizeMask(worn, photo, w, h),
    resizeMask(clothes, photo, w, h),
  ]);
  const reach = Math.max(3, Math.round(w / 200));
  const isStrange = (at: number) => (others[at] ?? 0) > 0.5 && (all[at] as number) > 0.5 && (own[at] as number) < 0.5;
  let [near, unclear, edge] = [0, 0, 1];
  for (let at = w; at < own.length - w; at++) {
    if ((own[at] as number) <= 0.5) continue;
    const way = [1, -1, w, -w].find((step) => (own[at + step] as number) <= 0.5);
    if (!way) continue;
    edge++;
    const [inside, outside] = [at - way * reach, at + way * (reach + 1)];
    if (!isStrange(outside) || !(inside in own)) continue;
    near++;
    unclear += smooth(0.07, 0.02, apart(seen(small.data, inside * 3), seen(small.data, outside * 3)));
  }
  return { near: near / edge, unclear: unclear / edge };
}

/**
 * Whether a garment goes on below somebody else's chin, where only they can wear anything: all the way down, if they stand side by
 * side.
 */
async function isShared(user: UserPhoto, worn: Mask, whose: number, longest: number): Promise<boolean> {
  const [{ width, height }, faces] = [await user.at(longest), await clearFaces(user, longest)];
  return faces.some(({ left, right, bottom, top }, index) => {
    if (index === whose) return false;
    const tall = bottom - top;
    const isBeside = Math.abs(top - (faces[whose]?.top ?? top)) < tall * 0.8;
    const end = bottom + tall * (isBeside ? 3.5 : 1.4);
    let [covered, all] = [0, 1];
    for (let y = Math.floor(bottom + tall * 0.4); y < Math.min(height, end); y += 2)
      for (let x = Math.max(0, Math.floor(left)); x < Math.min(width, right); x += 2) {
        covered += worn[y * width + x] as number;
        all++;
      }
    return covered > all * 0.2;
  });
}

/** Whether somebody squats with a knee before the trunk, in trousers that can't be told from what is worn above them. */
function isKneeIn(worn: Mask, { width, height }: Photo, { photo, pose, shoulders, hips, tall }: Body): boolean {
  const scale = width / photo.width;
  return [pose.leftKnee, pose.rightKnee].some(({ x, y, score }) => {
    if (score < 0.4 || y < shoulders || y > hips - tall * 0.4) return false;
    const [column, row] = [Math.round(x * scale), Math.round(y * scale)];
    return column >= 0 && column < width && row < height && (worn[row * width + column] as number) > 0.5;
  });
}

interface Worn {
  worn: Mask;
  tall: number;
  cut: Cut;
  /** Whether trousers in the same colour are among it: they can be dyed with the rest, but no pattern falls over both. */
  isSuit?: boolean;
  /** What hangs before it and looks much like it, such as a scarf. */
  over?: Mask;
}

/** Takes the trousers of all out of everybody's garments. Who stands before others keeps what is worn on the own trunk. */
async function withoutTrousers(user: UserPhoto, garments: readonly Worn[], bodies: readonly Body[]): Promise<void> {
  const photo = await user.at();
  const { clothes } = await partsIn(user, viewed);
  for (const body of bodies) {
    const under = await belowHem(photo, clothes, body);
    if (!under) continue;
    for (const [index, { worn }] of garments.entries()) {
      const other = bodies[index] as Body;
      const [toBody, half] = [other.photo.width / photo.width, other === body ? 0 : other.half * 1.15];
      for (let at = 0; at < worn.length; at++) {
        if (!under[at] || !worn[at]) continue;
        const [x, y] = [(at % photo.width) * toBody, Math.floor(at / photo.width) * toBody];
        if (Math.abs(x - other.middle(y)) >= half) worn[at] = (worn[at] as number) * (1 - (under[at] as number));
      }
    }
  }
}

async function wornBy(user: UserPhoto, body: Body, whose?: number, isGroup = false): Promise<Worn> {
  const photo = await user.at();
  const clothes = whose === undefined ? await clothesOf(user, body, viewed) : await clothesIn(user, body, viewed);
  const { piece, over } = await onePiece(photo, await upperGarment(photo, clothes, body), body, isGroup);
  const outline = await resizeMask(body.outline, body.photo, photo.width, photo.height);
  const toSmall = photo.width / body.photo.width;
  const tall = body.tall * toSmall;
  const known = withSpots(photo, piece, clothes, outline, tall);
  const { hair, skin } = await partsIn(user, viewed);
  const people = (await user.people()) ?? outline;
  const others = people.map((value, at) => {
    const own = outline[at] as number;
    return Math.max(value - own, own - (clothes[at] as number), hair[at] as number, skin[at] as number);
  });
  const whole = withMissedCloth(photo, known, people, others, tall);
  const worn = withoutFringe(whole, photo, [body.face.bottom * toSmall, body.hips * toSmall], tall);
  if (over) for (let at = 0; at < worn.length; at++) worn[at] = Math.min(worn[at] as number, 1 - (over[at] as number));
  const cut = placedCut(cutOf(body), toSmall);
  const garment = { worn, tall, cut, isSuit: isKneeIn(worn, photo, body), ...(over && { over }) };
  if (isGroup) return garment;
  if (whose !== undefined) await withoutTrousers(user, [garment], [body]);
  const { near, unclear } = await touching(photo, worn, clothes, body);
  // The more of its edge lies at what others wear, the surer it has to be.
  if (unclear > 0.045 || unclear * near > 0.007 || (whose !== undefined && (await isShared(user, worn, whose, viewed))))
    throw new Refusal('Choose a photo where people stand apart.');
  return garment;
}

/** Whoever wants other clothes isn't asked for another face. */
const facesIn = (user: UserPhoto) =>
  clearFaces(user, viewed).catch((error: unknown) => {
    throw error instanceof Refusal ? new Refusal('Choose a photo that shows the clothes clearly.') : error;
  });

const hasClearFace = (user: UserPhoto) =>
  clearFaces(user, viewed).then(
    () => true,
    () => false,
  );

/** Those of a group whose clothes can be seen, first of whom most is seen and who touches others least. */
async function clearestOf(user: UserPhoto): Promise<number[]> {
  const [photo, faces, { clothes }] = [await user.at(), await facesIn(user), await partsIn(user, viewed)];
  const near = faces.filter((face) => tallOf(face) >= tallOf(faces[0]) * 0.6);
  if (near.length < 2) return [0];
  const owner = await splitPeople(photo, (await user.people()) as Mask, faces);
  const { width } = photo;
  const [sizes, edges, touched] = [0, 1, 1].map((from) => faces.map(() => from)) as [number[], number[], number[]];
  for (let at = width; at < owner.length; at++) {
    const own = owner[at] as number;
    if (own < 0 || (clothes[at] as number) < 0.5) continue;
    sizes[own] = (sizes[own] as number) + 1;
    for (const beside of [at - 1, at - width]) {
      const other = owner[beside] as number;
      if (other === own) continue;
      edges[own] = (edges[own] as number) + 1;
      if (other < 0 || (clothes[beside] as number) < 0.5) continue;
      for (const one of [own, other]) touched[one] = (touched[one] as number) + 1;
    }
  }
  const clear = sizes.map((size, at) => size * (1 - Math.min(1, (touched[at] as number) / (edges[at] as number))) ** 2);
  return [...near.keys()].sort((a, b) => (clear[b] as number) - (clear[a] as number));
}

/** Garments as far as their cloth goes; nobody can dress those of whom the photo hides where it ends. */
async function settled(user: UserPhoto, garments: readonly Worn[]): Promise<Worn[]> {
  const things = await thingsIn(user);
  if (things.some(({ kind }) => kind >= 14 && kind <= 23) && !things.some(({ kind }) => kind === 0))
    throw new Refusal('Choose a photo with a person in it.');
  const [photo, { hair, skin, clothes }] = [await user.at(viewed), await partsIn(user, viewed)];
  const sum = (masks: readonly Mask[]) =>
    clothes.map((_, at) => masks.reduce((all, mask) => Math.min(1, all + (mask[at] as number)), 0));
  const before = sum(garments.map(({ worn }) => worn));
  const tall = Math.min(...garments.map((garment) => garment.tall));
  const cloth = withoutStrays(photo, await wholeCloth(photo, before, clothes, tall), clothes, tall);
  const whole = withoutHoles(cloth, hair, photo, tall);
  const people = (await user.people(viewed)) ?? whole;
  if (!(await isClearCloth(photo, whole, { people, skin, clothes }, tall)))
    throw new Refusal('Choose a photo that shows the clothes clearly.');
  const near = garments.map(({ worn }) =>
    garments.length > 1 ? soften(worn, photo.width, photo.height, tall / 2) : worn,
  );
  return garments.map((garment, index) => {
    const worn = garment.worn.map((value, at) => {
      const [had, has] = [before[at] as number, whole[at] as number];
      if (has <= had) return had ? (value * has) / had : 0;
      const isNearest = near.every(
        (other, place) => place === index || (other[at] as number) < (near[index]?.[at] ?? 0),
      );
      return value + (isNearest || garments.length === 1 ? has - had : 0);
    });
    return { ...garment, worn };
  });
}

/** Of a group, whose clothes are tried. */
const mostTried = 4;

/**
 * The garment on somebody's trunk, without what is worn over it or held before it, and how tall the face is. In a group it is the
 * one of which most is seen, and that touches least of what others wear.
 */
export async function garmentOf(user: UserPhoto, longest: number): Promise<Worn> {
  const [small, { width, height }] = [await user.at(), await user.at(longest)];
  const { worn, tall, cut, ...more } = await user.find('garment-35', async () => {
    const [{ over: _, ...found }] = (await settled(user, [await garmentIn(user)])) as [Worn];
    return { ...found, worn: toBytes(found.worn) };
  });
  const scale = width / small.width;
  return {
    ...more,
    worn: await resizeMask(ofBytes(worn), small, width, height),
    tall: tall * scale,
    cut: placedCut(cut, scale),
  };
}

/**
 * How many of a group are dressed, and how small their faces may be beside the largest one: who is smaller only passes by. Below the
 * last size somebody may also be a stranger, whose clothes needn't be told.
 */
const [mostDressed, smallest, surelyFriends] = [5, 0.5, 0.65];

/** What is seen of those whom others hide is too little for a garment of its own: it goes with the largest. */
function withoutRemains(garments: readonly Worn[]): Worn[] {
  const sizes = garments.map(({ worn }) => worn.reduce((sum, value) => sum + value, 0));
  const largest = garments[sizes.indexOf(Math.max(...sizes))] as Worn;
  return garments.filter((garment, index) => {
    const { worn, tall } = garment;
    if (garment === largest || (sizes[index] as number) > tall * tall * 0.4) return true;
    for (let at = 0; at < worn.length; at++)
      largest.worn[at] = Math.min(1, (largest.worn[at] as number) + (worn[at] as number));
    return false;
  });
}

/** What all in a group wear. Where everybody gets the same cloth, it doesn't matter whose sleeve lies before whom. */
async function garmentsIn(user: UserPhoto): Promise<Worn[]> {
  const faces = (await hasClearFace(user)) ? await facesIn(user) : [];
  const near = faces.filter((face) => tallOf(face) > tallOf(faces[0] as Face) * smallest);
  if (near.length < 2) return [await garmentOf(user, viewed)];
  if (near.length > mostDressed) throw new Refusal('Choose a photo with five people at most.');
  const bodies: Body[] = [];
  const dressedOnes = new Set<number>();
  const dress = async (isGroup: boolean) => {
    const found: Worn[] = [];
    for (const whose of near.keys())
      try {
        const body = await bodyIn(user, whose);
        found.push(await wornBy(user, body, whose, isGroup));
        if (!isGroup) continue;
        bodies.push(body);
        dressedOnes.add(whose);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
      }
    return found;
  };
  const all = await dress(true);
  const large = near.filter((face) => tallOf(face) > tallOf(faces[0] as Face) * surelyFriends);
  if (all.length === near.length || (all.length > 1 && large.every((_, whose) => dressedOnes.has(whose)))) {
    const [{ hair, skin, clothes }, people] = [await partsIn(user, viewed), (await user.people(viewed)) as Mask];
    const rest = people.map((value, at) => Math.max(0, value - (hair[at] as number) - (skin[at] as number)));
    for (const { over } of all)
      if (over)
        for (let at = 0; at < rest.length; at++) rest[at] = Math.max(0, (rest[at] as number) - (over[at] as number));
    const sorted = await sortedOut(await user.at(viewed), all, rest, clothes);
    await withOwnArms(await user.at(viewed), sorted);
    await withoutTrousers(user, sorted, bodies);
    return withoutRemains(await settled(user, sorted));
  }
  // Somebody left out would lose a sleeve to whoever stands beside them: then it has to be clear who wears what.
  const clear = await dress(false);
  // One in a new jacket among friends in their old clothes looks like a mistake.
  if (clear.length && clear.length < near.length / 2) throw new Refusal('Choose a photo where people stand apart.');
  return clear.length ? settled(user, clear) : [await garmentOf(user, viewed)];
}

/** The same for everybody in a group. */
export async function garmentsOf(user: UserPhoto, longest: number): Promise<Worn[]> {
  const [small, { width, height }] = [await user.at(), await user.at(longest)];
  const found = await user.find('garments-38', async () =>
    (await garmentsIn(user)).map(({ worn, over: _, ...garment }) => ({ ...garment, worn: toBytes(worn) })),
  );
  const scale = width / small.width;
  return Promise.all(
    found.map(async ({ worn, tall, cut, ...more }) => ({
      ...more,
      worn: await resizeMask(ofBytes(worn), small, width, height),
      tall: tall * scale,
      cut: placedCut(cut, scale),
    })),
  );
}

async function garmentIn(user: UserPhoto): Promise<Worn> {
  const faceless = (await hasClearFace(user)) ? undefined : await facelessIn(user);
  if (faceless) return wornBy(user, faceless);
  let refusal: unknown;
  for (const whose of (await clearestOf(user)).slice(0, mostTried))
    try {
      return await wornBy(user, await bodyIn(user, whose), whose);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      refusal ??= error;
    }
  throw refusal;
}
