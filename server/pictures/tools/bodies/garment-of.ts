import { type Face, placedFace } from '../../base/faces.ts';
import { type Area, crop, type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { areaOf, partOf, pieces, soften } from '../../base/planes.ts';
import { thingsIn } from '../../base/things.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
import { type Body, bodyIn, facelessIn, isCutOff } from './body.ts';
import { withCloseCloth } from './close-cloth.ts';
import { type Cut, cutOf, placedCut } from './cut.ts';
import { upperGarment } from './garment.ts';
import { belowHem } from './hem.ts';
import { clothedIn } from './in-mirror.ts';
import { isLikeSkin } from './like-skin.ts';
import { withMissedCloth } from './missed-cloth.ts';
import { onePiece } from './one-piece.ts';
import { partsOf } from './parts.ts';
import { isOnlyPart } from './same-pattern.ts';
import { withoutFringe, withSpots } from './spots.ts';
import { coloursAbove, withoutHoles, withoutStrays, withoutThingsBelow, withSurrounded } from './strays.ts';
import { wholeCloth } from './whole-cloth.ts';
import { sortedOut, withCalmSeams, withOwnArms } from './whose-cloth.ts';
import { ofBytes, toBytes } from './worn.ts';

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

/** In a group, each is only a small part of the photo. */
const areaAround = (outline: Mask, photo: Photo, tall: number): Area =>
  areaOf(outline, photo, tall) ?? { left: 0, top: 0, width: photo.width, height: photo.height };

/** A mask with a part of it that was made anew. */
function laidIn(mask: Mask, part: Mask, { width: w }: Photo, { left, top, width, height }: Area): Mask {
  const whole = mask.slice();
  for (let y = 0; y < height; y++) whole.set(part.subarray(y * width, (y + 1) * width), (top + y) * w + left);
  return whole;
}

async function clothesIn(user: UserPhoto, { face, photo, outline }: Body, longest: number): Promise<Mask> {
  const [small, large] = [await user.at(), await user.at(longest)];
  const parts = await clothedIn(user);
  const people = await resizeMask(outline, photo, small.width, small.height);
  const { top, bottom } = placedFace(face, small.width / photo.width);
  const area = areaAround(people, small, bottom - top);
  const [own, hair, skin, cloth] = [people, parts.hair, parts.skin, parts.clothes].map((mask) =>
    partOf(mask, small.width, area),
  ) as [Mask, Mask, Mask, Mask];
  const near = { top: top - area.top, bottom: bottom - area.top };
  const found = withCloseCloth(await crop(small, area), own, { hair, skin, clothes: cloth }, near);
  return resizeMask(laidIn(parts.clothes, found, small, area), small, large.width, large.height);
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

/** The same with what is only needed until it is sure. */
interface Found extends Worn {
  /** All that is seen of its wearer. */
  outline: Mask;
  /** The row above which all cloth is a part of it. */
  waist: number;
}

/** Takes the trousers of all out of everybody's garments. Who stands before others keeps what is worn on the own trunk. */
async function withoutTrousers(user: UserPhoto, garments: readonly Worn[], bodies: readonly Body[]): Promise<void> {
  const photo = await user.at();
  const { clothes } = await clothedIn(user);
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

/** A body with what only the mirror image shows of its clothes, and without what it shows as none. */
async function seenTwice(user: UserPhoto, body: Body): Promise<Body> {
  const { outline, others, photo, tall } = body;
  const [small, { clothes, none }] = [await user.at(), await clothedIn(user)];
  const [worn, off] = await Promise.all(
    [clothes, none].map((mask) => resizeMask(mask, small, photo.width, photo.height)),
  );
  const near = soften(outline, photo.width, photo.height, tall / 3);
  return {
    ...body,
    outline: outline.map((value, at) => {
      const isOwn = (near[at] as number) > 0.3 && (others?.[at] ?? 0) <= 0.3;
      return Math.max(value, isOwn ? (worn?.[at] as number) : 0) * (1 - (off?.[at] as number));
    }),
  };
}

async function wornBy(user: UserPhoto, wearer: Body, isFaceless = false): Promise<Found> {
  const photo = await user.at();
  const body = await seenTwice(user, wearer);
  const clothes = isFaceless ? await clothesOf(user, body, viewed) : await clothesIn(user, body, viewed);
  const { piece, over } = await onePiece(photo, await upperGarment(photo, clothes, body), body);
  const outline = await resizeMask(body.outline, body.photo, photo.width, photo.height);
  const toSmall = photo.width / body.photo.width;
  const tall = body.tall * toSmall;
  const { hair, skin } = await clothedIn(user);
  const people = (await user.people()) ?? outline;
  const others = people.map((value, at) => {
    const own = outline[at] as number;
    return Math.max(value - own, own - (clothes[at] as number), hair[at] as number, skin[at] as number);
  });
  const area = areaAround(outline, photo, tall);
  const near = await crop(photo, area);
  const [ownPiece, cloth, own, all, rest] = [piece, clothes, outline, people, others].map((mask) =>
    partOf(mask, photo.width, area),
  ) as [Mask, Mask, Mask, Mask, Mask];
  const found = withMissedCloth(near, withSpots(near, ownPiece, cloth, own, tall), all, rest, tall);
  const whole = laidIn(new Float32Array(piece.length), found, photo, area);
  const worn = withoutFringe(whole, photo, [body.face.bottom * toSmall, body.hips * toSmall], tall);
  if (over) for (let at = 0; at < worn.length; at++) worn[at] = Math.min(worn[at] as number, 1 - (over[at] as number));
  const cut = placedCut(cutOf(body), toSmall);
  const isSuit = isKneeIn(worn, photo, body);
  const waist = isCutOff(body) ? photo.height : body.waist * toSmall;
  return { worn, tall, cut, isSuit, outline, waist, ...(over && { over }) };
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

const sumOf = (masks: readonly Mask[], size: number): Mask => {
  const sum = new Float32Array(size);
  for (const mask of masks)
    for (let at = 0; at < size; at++) sum[at] = Math.min(1, (sum[at] as number) + (mask[at] ?? 0));
  return sum;
};

/** Garments as far as the cloth of their wearers goes. */
async function settled(user: UserPhoto, garments: readonly Found[]): Promise<Found[]> {
  const things = await thingsIn(user);
  if (things.some(({ kind }) => kind >= 14 && kind <= 23) && !things.some(({ kind }) => kind === 0))
    throw new Refusal('Choose a photo with a person in it.');
  const [photo, { hair, clothes, none }] = [await user.at(viewed), await clothedIn(user)];
  const sum = (masks: readonly Mask[]) => sumOf(masks, clothes.length);
  const before = sum(garments.map(({ worn }) => worn));
  const wearers = sum(garments.map(({ outline }) => outline));
  const own = clothes.map((value, at) => Math.min(value, wearers[at] as number));
  const tall = Math.min(...garments.map((garment) => garment.tall));
  const cloth = withoutStrays(photo, await wholeCloth(photo, before, own, tall), clothes, tall);
  const whole = withoutHoles(cloth, hair, photo, tall);
  for (let at = 0; at < whole.length; at++) whole[at] = Math.min(whole[at] as number, 1 - (none[at] as number));
  const near = garments.map(({ worn }) =>
    garments.length > 1 ? soften(worn, photo.width, photo.height, tall / 2) : worn,
  );
  const settledOn = garments.map((garment, index) => {
    const waist = Math.floor(garment.waist) * photo.width;
    const worn = garment.worn.map((value, at) => {
      const [had, has] = [before[at] as number, whole[at] as number];
      if (has <= had) return had && (at >= waist || none[at]) ? (value * has) / had : value;
      const isNearest = near.every(
        (other, place) => place === index || (other[at] as number) < (near[index]?.[at] ?? 0),
      );
      return value + (isNearest || garments.length === 1 ? has - had : 0);
    });
    return { ...garment, worn };
  });
  const taken = sum(settledOn.map(({ worn }) => worn));
  const rest = own.map((value, at) => Math.max(0, value - (taken[at] as number)));
  for (const { worn, waist } of settledOn) withSurrounded(worn, rest, photo.width, waist);
  const [only] = settledOn;
  if (only && settledOn.length === 1) {
    const { skin } = await clothedIn(user);
    const others = only.outline.map((value, at) => Math.max(0, value - (hair[at] as number) - (skin[at] as number)));
    if (isOnlyPart(photo, only.worn, others, only.tall))
      throw new Refusal('Choose a photo that shows the clothes clearly.');
  }
  return settledOn;
}

const sizeOf = (mask: Mask) => mask.reduce((sum, value) => sum + value, 0);

/** Those garments that can be told from bare skin: else hands would be dyed with them. */
async function sureOf(user: UserPhoto, garments: readonly Found[]): Promise<Found[]> {
  const [photo, { skin }] = [await user.at(viewed), await clothedIn(user)];
  return garments.filter(({ worn }) => !isLikeSkin(photo, worn, skin));
}

const withoutFindings = ({ worn, tall, cut, isSuit }: Worn) => ({
  ...{ tall, cut, worn: toBytes(worn) },
  ...(isSuit && { isSuit }),
});

/** How many of a group are dressed, and how small their faces may be beside the largest one: who is smaller only passes by. */
const [mostDressed, smallest] = [8, 0.5];

/** What is seen of those whom others hide is too little for a garment of its own: it goes with the largest. */
function withoutRemains(garments: readonly Found[]): Found[] {
  const sizes = garments.map(({ worn }) => sizeOf(worn));
  const largest = garments[sizes.indexOf(Math.max(...sizes))] as Found;
  return garments.filter((garment, index) => {
    const { worn, tall } = garment;
    if (garment === largest || (sizes[index] as number) > tall * tall * 0.4) return true;
    for (let at = 0; at < worn.length; at++)
      largest.worn[at] = Math.min(1, (largest.worn[at] as number) + (worn[at] as number));
    return false;
  });
}

async function withoutThings(user: UserPhoto, garments: readonly Found[]): Promise<Found[]> {
  const photo = await user.at(viewed);
  const own = coloursAbove(photo, garments);
  return garments.map((garment) => {
    // Among the many colours of a group, those of one dress are few.
    const colours = garments.length > 1 && own.length ? [...own, ...coloursAbove(photo, [garment])] : own;
    return { ...garment, worn: withoutThingsBelow(photo, garment, colours) };
  });
}

/** A small piece above somebody's chin that hangs together with nothing they wear belongs to someone behind them. */
function withoutPiecesBehind({ worn, cut, tall }: Found, { width }: Photo): void {
  const chin = (cut.neck[1] - tall * 0.45) * width;
  const all = pieces(new Uint8Array(worn.map((value) => Number(value > 0.1))), width);
  const most = Math.max(0, ...all.map((piece) => piece.length));
  for (const piece of all)
    if (piece.length < most * 0.2 && piece.every((at) => at < chin)) for (const at of piece) worn[at] = 0;
}

/** What somebody alone wears, even with the face turned away. */
async function garmentIn(user: UserPhoto): Promise<Found> {
  const faceless = (await hasClearFace(user)) ? undefined : await facelessIn(user);
  const body = faceless ?? (await bodyIn(user));
  const garment = await wornBy(user, body, faceless !== undefined);
  if (!faceless) await withoutTrousers(user, [garment], [body]);
  const [found] = await sureOf(user, await settled(user, await withoutThings(user, [garment])));
  if (!found) throw new Refusal('Choose a photo that shows the clothes clearly.');
  if (!faceless) withoutPiecesBehind(found, await user.at(viewed));
  return found;
}

/** Those in a group who get other clothes. */
async function wearersIn(user: UserPhoto): Promise<Face[]> {
  const faces = (await hasClearFace(user)) ? await facesIn(user) : [];
  return faces.filter((face) => tallOf(face) > tallOf(faces[0] as Face) * smallest);
}

const wornInGroup = (user: UserPhoto, whose: number): Promise<Found> =>
  user.share(`worn-by-${whose}`, async () => wornBy(user, await bodyIn(user, whose)));

/** Finds out what one in a group wears, while other processes are at the others. */
export async function helpWithGarments(user: UserPhoto, whose: number): Promise<void> {
  const { length } = await wearersIn(user);
  if (whose < length && length <= mostDressed) await wornInGroup(user, whose);
}

/**
 * What all in a group wear. Where everybody gets the same cloth, it doesn't matter whose sleeve lies before whom. Where some keep
 * their old clothes it does.
 */
async function garmentsIn(user: UserPhoto): Promise<Found[]> {
  const near = await wearersIn(user);
  if (near.length < 2) return [await garmentIn(user)];
  if (near.length > mostDressed) throw new Refusal('Choose a photo with five people at most.');
  const bodies = await Promise.all([...near.keys()].map((whose) => bodyIn(user, whose)));
  const garments: Found[] = [];
  for (const whose of bodies.keys()) garments.push(await wornInGroup(user, whose));
  const [photo, { hair, skin, clothes }] = [await user.at(viewed), await clothedIn(user)];
  const people = (await user.people(viewed)) as Mask;
  const over = sumOf(
    garments.map((garment) => garment.over ?? new Float32Array()),
    people.length,
  );
  const rest = people.map((value, at) =>
    Math.max(0, value - (hair[at] as number) - (skin[at] as number) - (over[at] as number)),
  );
  const sorted = await sortedOut(photo, garments, rest, clothes);
  await withOwnArms(photo, sorted);
  await withoutTrousers(user, sorted, bodies);
  const whole = withoutRemains(await settled(user, await withoutThings(user, sorted)));
  withCalmSeams(whole, photo);
  const sure = await sureOf(user, whole);
  // One in a new jacket among friends in their old clothes looks like a mistake.
  if (sure.length < whole.length / 2) throw new Refusal('Choose a photo that shows the clothes clearly.');
  return sure;
}

/** The same for everybody in a group. */
export async function garmentsOf(user: UserPhoto, longest: number): Promise<Worn[]> {
  const [small, { width, height }] = [await user.at(), await user.at(longest)];
  const found = await user.find('garments-z19', async () => (await garmentsIn(user)).map(withoutFindings));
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
