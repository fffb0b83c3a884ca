import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { splitPeople, withoutHaze, withoutSpecks } from '../base/people.ts';
import { pieces, soften } from '../base/planes.ts';
import { isSeen } from '../base/seen-people.ts';
import { type Thing, thingsIn } from '../base/things.ts';
import type { UserPhoto } from '../user-photo.ts';
import type { People } from './frame.ts';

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

/** Leaves out what comes along of people who pass by behind: the foreground doesn't have it, and it lies beside the bodies. */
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
  const gone = soften(strange, width, height, 1.5);
  const left = mask.map((cover, at) => cover * (1 - smooth(0.1, 0.6, gone[at] as number)));
  return { photo, mask: withoutHaze(withoutSpecks(left, photo, faces, 0), photo), faces };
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
  const far = new Float32Array(mask.length);
  for (const [at, owner] of owners.entries()) if (owner >= 0 && !isNear(faces[owner] as Face)) far[at] = 1;
  const gone = soften(far, photo.width, photo.height, Math.max(photo.width, photo.height) / 250);
  const left = mask.map((value, at) => value * (1 - (gone[at] as number)));
  const near = faces.filter(isNear);
  return { photo, mask: withoutHaze(withoutSpecks(left, photo, near, 0), photo), faces: near };
}
