import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { splitPeople } from '../base/people.ts';
import type { Mask } from '../base/photo.ts';
import { lightness, pieces, soften } from '../base/planes.ts';
import { isSeen } from '../base/seen-people.ts';
import { withoutHaze, withoutSpecks } from '../base/specks.ts';
import { type Thing, thingsIn } from '../base/things.ts';
import type { UserPhoto } from '../user-photo.ts';
import type { People } from './frame.ts';
import { markHalfHeads } from './half-heads.ts';

/** Whether somebody else is in the photo, without a face. */
function hasPassersBy(things: readonly Thing[], faces: readonly Face[]): boolean {
  const people = things.filter(({ kind }) => kind === 0);
  const isOf = (thing: Thing, { left, right, top, bottom }: Face) =>
    thing.left < (left + right) / 2 &&
    thing.right > (left + right) / 2 &&
    thing.top < (top + bottom) / 2 &&
    thing.bottom > (top + bottom) / 2;
  return people.some((one) => !faces.some((face) => isOf(one, face)));
}

/**
 * Leaves out what comes along of people who pass by behind: the foreground doesn't have it, and it lies beside the bodies, or it is half
 * a head.
 */
export async function withoutPassersBy(user: UserPhoto, people: People): Promise<People> {
  const { photo, mask, faces } = people;
  if (!hasPassersBy(await thingsIn(user), faces)) return people;
  const { width, height } = photo;
  const foreground = await user.foreground();
  const doubted = new Uint8Array(mask.length);
  for (let at = 0; at < mask.length; at++)
    doubted[at] = Number((mask[at] as number) > 0.3 && (foreground[at] as number) < 0.4);
  const noses = faces.map(
    ({ left, right, top, bottom }) => Math.round((top + bottom) / 2) * width + Math.round((left + right) / 2),
  );
  const strange = new Float32Array(mask.length);
  for (const piece of pieces(doubted, width)) {
    const own = piece.filter((at) =>
      faces.some(({ left, right, top, bottom }) => {
        const aside = Math.abs((at % width) - (left + right) / 2);
        return Math.floor(at / width) > top && aside < (bottom - top) * 1.1;
      }),
    );
    if (own.length < piece.length / 2 && !noses.some((nose) => piece.includes(nose)))
      for (const at of piece) strange[at] = 1;
  }
  await markHalfHeads(people, strange);
  const gone = soften(strange, width, height, 1.5);
  const left = mask.map((cover, at) => cover * (1 - smooth(0.1, 0.6, gone[at] as number)));
  return { photo, mask: withoutHaze(withoutSpecks(left, photo, faces, 0), photo), faces };
}

/** What is darker shows nothing of a sleeve. */
const darkest = 30;

/** How far from the middle of a face hair may be black like the night, in heights of the face: not far where the foreground sees hair. */
function hairOf({ left, right, top, bottom }: Face, foreground: Mask, width: number): number {
  const far = (bottom - top) * 0.6;
  let seen = 0;
  for (let step = 0; step < 9; step++) {
    const turn = (Math.PI * (step + 2)) / 12;
    const x = Math.round((left + right) / 2 + Math.cos(turn) * far);
    seen += foreground[Math.round((top + bottom) / 2 - Math.sin(turn) * far) * width + x] ?? 0;
  }
  return seen > 4.5 ? 0.55 : 0.85;
}

/** Whether the photo is as dark where a piece of an outline ends. A black hat before the sky is no night. */
function isInTheDark(piece: readonly number[], { photo: { data, width }, mask }: People): boolean {
  let [black, all] = [0, 0];
  for (const at of piece)
    for (const step of [-4, 4, -4 * width, 4 * width]) {
      if ((mask[at + step] ?? 1) > 0.1) continue;
      all++;
      if (lightness(data, (at + step) * 3) < darkest * 1.5) black++;
    }
  return black >= all / 2;
}

/**
 * Leaves the night behind that lies above somebody's shoulder, with a dark sleeve in it or not: elsewhere it would be a black lump. The
 * foreground doesn't have it, it is below nobody's face, and no hair: that is near a head, and known as `locks`.
 */
export function withoutBlackLumps(people: People, foreground: Mask, locks: Mask): People {
  const { photo, mask, faces } = people;
  const { data, width, height } = photo;
  const [dark, night, far] = [0, 0, 0].map(() => new Uint8Array(mask.length)) as [Uint8Array, Uint8Array, Uint8Array];
  const hair = faces.map((face) => hairOf(face, foreground, width));
  // Between friends the night begins above a shoulder's slope. Of somebody alone it may be a collar.
  const falling = faces.length > 1 ? 2 : Number.POSITIVE_INFINITY;
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < 0.3 || (foreground[at] as number) > 0.1 || lightness(data, at * 3) > darkest) continue;
    const [u, v] = [at % width, Math.floor(at / width)];
    let [isHair, isBody, isNeck, next] = [false, false, false, Number.POSITIVE_INFINITY];
    for (let index = 0; index < faces.length; index++) {
      const { left, right, top, bottom } = faces[index] as Face;
      const [tall, aside] = [bottom - top, Math.abs(u - (left + right) / 2)];
      const away = Math.hypot(aside, v - (top + bottom) / 2) / tall;
      if (away < (hair[index] as number) && (away < 0.5 || (locks[at] as number) > 0.2)) isHair = true;
      if (v > bottom && aside < Math.min(tall * 1.5, tall * 0.6 + (v - bottom) * falling)) isBody = true;
      if (v > bottom - tall * 0.2 && v < bottom + tall && aside < tall * 0.55) isNeck = true;
      next = Math.min(next, away);
    }
    dark[at] = Number(!isHair && !isNeck);
    night[at] = Number(!isHair && !isBody);
    far[at] = Number(next > 0.62);
  }
  const least = Math.min(...faces.map(({ top, bottom }) => bottom - top)) ** 2 / 40;
  // In a selfie from above, shoulders are as high as the mouth.
  const isShoulder = (piece: readonly number[]) =>
    faces.length === 1 && faces.every(({ top, bottom }) => piece.every((at) => at / width > top * 0.4 + bottom * 0.6));
  const lumps = pieces(night, width).filter(
    (piece) =>
      piece.length > least &&
      piece.filter((at) => far[at]).length > piece.length / 2 &&
      !isShoulder(piece) &&
      isInTheDark(piece, people),
  );
  if (!lumps.length) return people;
  const strange = new Float32Array(mask.length);
  for (const lump of lumps) for (const at of lump) strange[at] = 1;
  // The rest of a lump may lie below somebody behind.
  for (const piece of pieces(dark, width))
    if (piece.filter((at) => strange[at]).length > piece.length / 2) for (const at of piece) strange[at] = 1;
  const gone = soften(strange, width, height, 1.5);
  const left = mask.map((cover, at) => cover * (1 - smooth(0.1, 0.6, gone[at] as number)));
  return { ...people, mask: withoutHaze(withoutSpecks(left, photo, faces, 0), photo) };
}

/** Whoever only came into a photo by chance, far behind or at its edge, stays behind. */
export async function withoutBystanders({ photo, mask, faces: all }: People): Promise<People> {
  // Now and then a wall passes for a face, though for nobody's body.
  const faces = all.filter((face) => isSeen(mask, photo, face));
  const tallOf = ({ top, bottom }: Face) => bottom - top;
  const tallest = Math.max(...faces.map(tallOf));
  const isNear = (face: Face) => {
    const isAtEdge = Math.min(face.left, photo.width - face.right) < tallOf(face);
    return tallOf(face) > tallest * (isAtEdge ? 0.7 : 0.5);
  };
  if (faces.every(isNear)) return { photo, mask, faces };
  const owners = await splitPeople(photo, mask, faces);
  const near = faces.filter(isNear);
  /** Below their faces are their own bodies, whatever colours those share with somebody behind. */
  const isBody = (x: number, y: number) =>
    near.some((face) => y > face.bottom && Math.abs(x - (face.left + face.right) / 2) < tallOf(face) * 1.8);
  const far = new Float32Array(mask.length);
  for (const [at, owner] of owners.entries())
    if (owner >= 0 && !isNear(faces[owner] as Face) && !isBody(at % photo.width, Math.floor(at / photo.width)))
      far[at] = 1;
  const gone = soften(far, photo.width, photo.height, Math.max(photo.width, photo.height) / 250);
  const left = mask.map((value, at) => value * (1 - (gone[at] as number)));
  return { photo, mask: withoutHaze(withoutSpecks(left, photo, near, 0), photo), faces: near };
}
