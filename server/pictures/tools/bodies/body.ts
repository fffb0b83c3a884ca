import { clamp } from '../../../art/kit/color.ts';
import type { Face, Point } from '../../base/faces.ts';
import { splitPeople } from '../../base/people.ts';
import { type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { findPose, type Pose } from '../../base/pose.ts';
import { facelessOf } from '../../base/subject.ts';
import { type Thing, thingsIn } from '../../base/things.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
import { partsIn } from './worn.ts';

/** The longer side of what the app sends of a body. */
export const bodySize = 1280;

/** A body more or less upright: where its parts are, from top to bottom, in pixels of `photo.at(bodySize)`. */
export interface Body {
  photo: Photo;
  face: Face;
  pose: Pose;
  /** How tall the face is: the measure for all else. */
  tall: number;
  outline: Mask;
  /** Whoever else is there. */
  others?: Mask | undefined;
  head: number;
  shoulders: number;
  waist: number;
  hips: number;
  /** Where the person ends, or the photo. */
  feet: number;
  /** The middle of the trunk in a row. */
  middle(y: number): number;
  /** Half of the trunk's width. */
  half: number;
}

/** Whose each pixel is, told once for all bodies in a photo. */
const owned = new WeakMap<Photo, Promise<Int8Array>>();

async function outlineOf(
  user: UserPhoto,
  photo: Photo,
  faces: Face[],
  whose: number,
): Promise<Pick<Body, 'outline' | 'others'>> {
  const people = (await user.people(bodySize)) as Mask;
  if (faces.length < 2) return { outline: people };
  const found = owned.get(photo) ?? splitPeople(photo, people, faces);
  owned.set(photo, found);
  const owners = await found;
  const own = soften(
    new Float32Array(owners).map((owner) => (owner === whose || owner < 0 ? 1 : 0)),
    photo.width,
    photo.height,
    2,
  );
  const outline = people.map((value, at) => value * (own[at] as number));
  return { outline, others: people.map((value, at) => value - (outline[at] as number)) };
}

const middleOf = (a: Pose['nose'], b: Pose['nose']) =>
  Math.min(a.score, b.score) > 0.25 ? { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 } : undefined;

/** The joints of a drawn body may be anywhere: shoulders lie level below the chin. */
function shouldersOf({ leftShoulder: a, rightShoulder: b }: Pose, { left, right, bottom }: Face, tall: number) {
  const isLevel = Math.abs(a.y - b.y) < tall * 0.6 && Math.min(a.y, b.y) > bottom - tall * 0.1;
  const isBelow = Math.abs(a.x + b.x - left - right) / 2 < tall;
  return isLevel && isBelow ? middleOf(a, b) : undefined;
}

/** The joints of whom a face belongs to: among several people, others may stand more in the middle. */
export async function poseOf(user: UserPhoto, photo: Photo, { left, right, top, bottom }: Face): Promise<Pose> {
  const [pose, tall, x] = [await user.pose(bodySize), bottom - top, (left + right) / 2];
  const isOwn = Math.hypot(pose.nose.x - x, pose.nose.y - (top + bottom) / 2) < tall * 0.5;
  return isOwn ? pose : findPose(photo, { x, y: bottom + tall, width: tall * 6, height: tall * 6 });
}

/** From where to where the outline reaches in a row. */
function widthAt(outline: Mask, { width, height }: Photo, y: number) {
  const row = Math.min(height - 1, Math.round(y)) * width;
  const isIn = (value: number) => value > 0.5;
  const line = outline.subarray(row, row + width);
  return { left: Math.max(0, line.findIndex(isIn)), right: line.findLastIndex(isIn) };
}

/** The body that belongs to the largest face, or to another one. */
export async function bodyIn(user: UserPhoto, whose = 0): Promise<Body> {
  const photo = await user.at(bodySize);
  const faces = await clearFaces(user, bodySize);
  const face = faces[whose] ?? faces[0];
  return bodyOf(photo, face, await outlineOf(user, photo, faces, whose), await poseOf(user, photo, face));
}

/** The body of somebody alone who turns away or is too far off: its joints say where the head is. */
export async function facelessIn(user: UserPhoto): Promise<Body | undefined> {
  const [photo, pose] = [await user.at(bodySize), await user.pose(bodySize)];
  const [shoulders, hips] = [middleOf(pose.leftShoulder, pose.rightShoulder), middleOf(pose.leftHip, pose.rightHip)];
  const tall = shoulders && hips ? (hips.y - shoulders.y) / 2.4 : 0;
  const found = tall > 20 ? await facelessOf(user) : undefined;
  if (!shoulders || !found) return undefined;
  const x = (shoulders.x * (await user.at()).width) / photo.width;
  const isOther = ({ kind, left, right }: Thing) => kind === 0 && (left > x || right < x);
  if ((await thingsIn(user)).some(isOther)) return undefined;
  const bottom = shoulders.y - tall * 0.45;
  const { x: middle } = pose.nose;
  const [left, right] = [middle - tall * 0.4, middle + tall * 0.4];
  // No mesh lies on it: that would take whatever is there for skin.
  const points = Array.from({ length: 468 }, (): Point => [middle, bottom - tall / 2, 0]);
  const face: Face = { score: 0, points, roll: 0, left, right, top: bottom - tall, bottom };
  return bodyOf(photo, face, { outline: await resizeMask(found, await user.at(), photo.width, photo.height) }, pose);
}

function bodyOf(photo: Photo, face: Face, { outline, others }: Pick<Body, 'outline' | 'others'>, pose: Pose): Body {
  const { width, height } = photo;
  const tall = face.bottom - face.top;
  const [upper, lower] = [shouldersOf(pose, face, tall), middleOf(pose.leftHip, pose.rightHip)];
  const shoulders = upper?.y ?? face.bottom + tall * 0.45;
  const hips = lower && lower.y > shoulders + tall ? lower.y : shoulders + tall * 2.4;
  const { left, right } = widthAt(outline, photo, shoulders + tall * 0.4);
  const top = upper?.x ?? (left + right) / 2;
  const low = lower && Math.abs(lower.x - top) < tall * 1.5 ? lower.x : top;
  let [head, feet] = [height, 0];
  for (let at = 0; at < outline.length; at++)
    if ((outline[at] as number) > 0.4) {
      const y = Math.floor(at / width);
      head = Math.min(head, y);
      feet = y;
    }
  const trunk = Math.min(hips, feet);
  return {
    ...{ photo, face, pose, tall, outline, others, head, shoulders, hips: trunk, feet },
    waist: shoulders + (trunk - shoulders) * 0.6,
    middle: (y) => top + (low - top) * clamp((y - shoulders) / (hips - shoulders)),
    half: Math.max(
      upper ? Math.abs(pose.leftShoulder.x - pose.rightShoulder.x) / 2 : (right - left) * 0.4,
      tall * 0.75,
    ),
  };
}

/** Whether the photo ends above somebody's legs. */
export const isCutOff = ({ feet, hips, tall }: Body) => feet < hips + tall * 0.4;

/** How much of somebody is seen below the shoulders, in heights of the face: a waist lies at 1.4, the hips at 2.4. */
export const lengthOf = ({ feet, shoulders, tall }: Body) => (feet - shoulders) / tall;

/** How much of somebody is seen below the chin, in squares as tall as the face; hair hides the rest. */
function shownOf({ photo: { width }, outline, face, tall }: Body, hair: Mask): number {
  let sum = 0;
  for (let at = Math.round(face.bottom) * width; at < outline.length; at++)
    sum += (outline[at] as number) * (1 - (hair[at] as number));
  return sum / tall ** 2;
}

/** With less of it, a photo is of a face. */
const leastShown = 0.8;

/** With less below the shoulders, all of it would only be seen as another head. */
const leastLength = 1.3;

/** Of whom most is seen, among those who are near: the largest face may belong to somebody at the lower edge. */
async function mostSeen(user: UserPhoto): Promise<Body | undefined> {
  const [faces, { hair }] = [await clearFaces(user, bodySize), await partsIn(user, bodySize)];
  const near = [...faces.keys()].filter((at) => tallOf(faces[at] as Face) > tallOf(faces[0]) * 0.6);
  let first: Body | undefined;
  for (const whose of near.slice(0, 3)) {
    const body = await bodyIn(user, whose);
    if (shownOf(body, hair) <= leastShown) continue;
    if (lengthOf(body) >= leastLength) return body;
    first ??= body;
  }
  return first;
}

/** The same for tools that need more of a person than the head, and no face. */
export async function trunkIn(user: UserPhoto): Promise<Body> {
  const hasFace = (await user.faces()).some(({ score }) => score > 0.7);
  const faceless = hasFace ? undefined : await facelessIn(user);
  const isShown = faceless && shownOf(faceless, (await partsIn(user, bodySize)).hair) > leastShown;
  const body = isShown ? faceless : await mostSeen(user).catch(() => undefined);
  if (body) return body;
  const isAnybody = (await thingsIn(user)).some(({ kind }) => kind === 0);
  throw new Refusal(isAnybody ? 'Choose a photo that shows more of the body.' : 'Choose a photo with a person in it.');
}
