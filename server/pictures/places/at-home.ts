import type { Size } from '../../art/kit/picture.ts';
import { sureOf } from '../base/cut-off.ts';
import type { Face } from '../base/faces.ts';
import { type Mask, resizeMask } from '../base/photo.ts';
import { above, pieces } from '../base/planes.ts';
import { findPose } from '../base/pose.ts';
import { personIn } from '../base/seen-people.ts';
import { areaOf, type Thing, thingsIn } from '../base/things.ts';
import type { UserPhoto } from '../user-photo.ts';
import { begin, boxOf, closest, cutSides, eachMark, isOnFeet, laid, type People, sidesOf, topOf } from './frame.ts';
import { withOwnTable } from './own-table.ts';
import { stumpsOf } from './stumps.ts';

/** From a face down to the hips, in heights of the face. Below, legs may stand apart. */
const hips = 5.5;

/** Whether somebody ends within the photo and above the hips, such as behind a table. */
function endsInAir({ mask, photo: { width, height } }: People, { left, right, top, bottom }: Face): boolean {
  const tall = bottom - top;
  const from = Math.max(0, Math.round((left + right) / 2 - tall * 0.6));
  const to = Math.min(width, Math.round((left + right) / 2 + tall * 0.6));
  for (let row = Math.max(0, Math.round(bottom)); row < Math.min(height - 2, top + tall * hips); row++) {
    let seen = 0;
    for (let x = from; x < to; x++) seen += Number((mask[row * width + x] as number) > 0.5);
    if (seen < (to - from) * 0.12) return true;
  }
  return false;
}

/** Whether people whom the photo doesn't cut off below are seen down to their feet. */
async function hasFeet(people: People): Promise<boolean> {
  const { mask, faces, photo } = people;
  if (faces.length) return isOnFeet(people);
  const { width, height } = photo;
  let [left, right, top, bottom] = [width, 0, height, 0];
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < 0.5) continue;
    const [x, y] = [at % width, Math.floor(at / width)];
    left = Math.min(left, x);
    right = Math.max(right, x);
    top = Math.min(top, y);
    bottom = y;
  }
  const side = Math.max(right - left, bottom - top) * 1.15;
  const pose = await findPose(photo, { x: (left + right) / 2, y: (top + bottom) / 2, width: side, height: side });
  return Math.max(pose.leftAnkle.score, pose.rightAnkle.score) > 0.3;
}

/**
 * What an outline holds, and what touches it, where the foreground says otherwise: the largest pieces, in shares of the outline. A
 * red cape before a dark wall is somebody's all the same, if another net sees that.
 */
async function doubtsAbout({ mask, photo }: People, foreground: Mask): Promise<{ within: number; beside: number }> {
  const { width, height } = photo;
  const person = await personIn(photo, { x: width / 2, y: height / 2, width, height });
  let all = 1;
  const [within, beside] = [new Uint8Array(mask.length), new Uint8Array(mask.length)];
  for (let at = 0; at < mask.length; at++) {
    const [own, seen] = [mask[at] as number, foreground[at] as number];
    if (own > 0.5) all++;
    if (own > 0.6 && seen < 0.4 && (person[at] as number) < 0.7) within[at] = 1;
    if (own < 0.4 && seen > 0.6) beside[at] = 1;
  }
  const touches = (at: number) =>
    (mask[at - 3] ?? 0) > 0.5 ||
    (mask[at + 3] ?? 0) > 0.5 ||
    (mask[at - 3 * width] ?? 0) > 0.5 ||
    (mask[at + 3 * width] ?? 0) > 0.5;
  const largest = (found: number[][]) => found.reduce((most, { length }) => Math.max(most, length), 0) / all;
  return {
    within: largest(pieces(within, width)),
    beside: largest(pieces(beside, width).filter((piece) => piece.length > all * 0.01 && piece.some(touches))),
  };
}

/** How sure the foreground has to be of somebody's face and chest. It usually is a hundred to one. */
const leastSure = 1.3;

/**
 * Whether an outline is a mere guess, as in a long exposure among lights: the foreground lacks much of it, and the net for people half
 * sees somebody all over the photo. White clothes before a white wall and black ones by night are doubted by one of them only.
 */
async function isGuessed({ mask, photo, faces }: People, foreground: Mask): Promise<boolean> {
  // It knows whom a photo is of, or nobody can tell them from their neighbours.
  if (faces.length && faces.every((face) => sureOf(face, foreground, photo) < leastSure)) return true;
  let [all, doubted] = [0, 0];
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < 0.5) continue;
    all++;
    if ((foreground[at] as number) < 0.4) doubted++;
  }
  if (doubted < all * 0.35) return false;
  const { width, height } = photo;
  const person = await personIn(photo, { x: width / 2, y: height / 2, width, height });
  return person.reduce((sum, seen) => sum + Number(seen > 0.2 && seen < 0.8), 0) > all * 0.5;
}

/** Chairs, couches, beds and tables. */
const isFurniture = ({ kind }: Thing) => [56, 57, 59, 60].includes(kind);

/** Bottles, glasses, cups, cutlery, bowls and food: what stands on tables. */
const isOnTables = ({ kind }: Thing) => kind >= 39 && kind <= 55;

/** The last row that the foreground sees, too: below it, dark trousers on a dark sofa are torn. */
function lastSure({ photo: { width, height }, mask }: People, foreground: Mask): number {
  const deep = Math.round(height / 50);
  for (let end = height; end > height * 0.75; end -= deep) {
    let [all, seen] = [0, 0];
    for (let at = (end - deep) * width; at < end * width; at++) {
      const cover = mask[at] as number;
      all += cover;
      seen += cover * Number((foreground[at] as number) > 0.5);
    }
    if (seen > all * 0.8) return end;
  }
  return height;
}

/** How much is left below the lowest chin where an arm ends at something, in heights of its face: shoulders. */
const shoulders = 0.6;

/** The share of a photo above the highest arm that ends in the air. Nothing can be done about one beside a face. */
const aboveStumps = (user: UserPhoto, people: People): Promise<number> =>
  user.find('above-stumps-3', async () => {
    const { faces, photo } = people;
    const whole = await user.at();
    const [chin, least] = [0, shoulders].map((far) =>
      Math.max(...faces.map(({ top, bottom }) => bottom + (bottom - top) * far)),
    ) as [number, number];
    // Arms are found best as they were photographed.
    const seen = whole.width === photo.width ? { ...people, photo: whole } : people;
    const ends = (await stumpsOf(seen)).filter((y) => y > chin).map((y) => Math.max(least, y));
    return Math.min(photo.height, ...ends) / photo.height;
  });

/** The row where people end above what the photo's lower edge has left of a table, and above what nobody can tell from their seat. */
async function aboveTable(user: UserPhoto, people: People): Promise<number> {
  const { photo, mask, faces } = people;
  if (!cutSides(mask, photo).bottom) return photo.height;
  const scale = photo.width / (await user.at()).width;
  const least = Math.max(...faces.map(({ top, bottom }) => bottom + (bottom - top) * 0.9));
  const left = (await thingsIn(user))
    .filter((thing) => isOnTables(thing) && thing.bottom * scale > photo.height * 0.95 && thing.top * scale > least)
    .map(({ top }) => top * scale);
  const sure = lastSure(people, await foregroundOf(user, people));
  return Math.min(sure > least ? sure : photo.height, ...left);
}

/**
 * People without glasses and bottles at the photo's lower edge, and without arms that end behind something: they end above that, at
 * the shoulders or lower.
 */
export async function aboveLeftovers<T extends People>(user: UserPhoto, people: T): Promise<T> {
  const { photo, mask, faces } = people;
  if (!faces.length) return people;
  const height = Math.floor(Math.min(await aboveTable(user, people), photo.height * (await aboveStumps(user, people))));
  if (height === photo.height) return people;
  const above = (mark: Mask) => mark.subarray(0, height * photo.width);
  return {
    ...people,
    photo: { ...photo, data: photo.data.subarray(0, height * photo.width * 3), height },
    mask: above(mask),
    marks: await eachMark(people.marks, above),
  };
}

/** Whether much of an outline lies where a chair or a table is, and fills that: then it holds it. */
function holdsFurniture({ mask, photo: { width } }: People, things: readonly Thing[]): boolean {
  const all = mask.reduce((sum, cover) => sum + Number(cover > 0.5), 1);
  return things.filter(isFurniture).some((thing) => {
    let held = 0;
    for (let y = Math.ceil(thing.top); y < thing.bottom; y++)
      for (let x = Math.ceil(thing.left); x < thing.right; x++) held += Number((mask[y * width + x] as number) > 0.5);
    return held > all * 0.1 && held > areaOf(thing) * 0.4;
  });
}

/** Whether too much comes along in an outline that is nobody's, such as trails of light all around. */
export const isMixed = (user: UserPhoto, people: People): Promise<boolean> =>
  user.find('mixed-13', async () => {
    const foreground = await foregroundOf(user, people);
    return (await isGuessed(people, foreground)) || (await doubtsAbout(people, foreground)).within > 0.3;
  });

/** People may have been cut off below. */
const foregroundOf = async (user: UserPhoto, { photo: { width, height } }: People): Promise<Mask> => {
  const whole = await user.at();
  const all = Math.max(height, Math.round((whole.height * width) / whole.width));
  return (await resizeMask(await user.foreground(), whole, width, all)).subarray(0, width * height);
};

/** How far down a face begins where only head and shoulders are shown, in heights of the picture. */
const headroom = 0.26;

/** The last row where somebody is still about as wide as above: below it elbows end on a table, or cloth on a chair. */
function restingOn({ mask, photo: { width, height } }: People, { bottom }: Face): number {
  let [widest, end] = [0, height];
  for (let row = Math.round(bottom); row < height; row++) {
    let wide = 0;
    for (let at = row * width; at < (row + 1) * width; at++) if ((mask[at] as number) > 0.5) wide++;
    widest = Math.max(widest, wide);
    if (wide > widest * 0.88) end = row;
  }
  return end;
}

/**
 * Somebody's head and shoulders, without what a body leans on, holds or stands on. Nothing for groups, and where it would be
 * blurred.
 */
async function headAndShoulders(user: UserPhoto, people: People, size: Size): Promise<People | undefined> {
  const { faces, photo, mask } = people;
  const [face] = faces;
  if (!face || faces.length > 1 || (await isMixed(user, people))) return undefined;
  const [middle, tall] = [(face.left + face.right) / 2, face.bottom - face.top];
  // What they rest on ends below the picture.
  const least = (size.height * (1 - headroom)) / (restingOn(people, face) - face.top);
  const scale = Math.max(least, Math.min(size.height / 4.2, size.width / 2.6) / tall);
  if (scale > closest * Math.max(size.width / photo.width, size.height / photo.height)) return undefined;
  const cut = cutSides(mask, photo);
  const near = await laid(people, size, {
    scale,
    x: begin(size.width / 2 - middle * scale, size.width - photo.width * scale, cut.left, cut.right),
    y: begin(size.height * headroom - face.top * scale, size.height - photo.height * scale, cut.top, true),
  });
  const [first] = near.faces;
  const solid = pieces(above(near.mask, 0.5), size.width);
  const isAlone = solid.filter((piece) => piece.length > near.mask.length * 0.01).length === 1;
  return first && isAlone && !endsInAir(near, first) ? near : undefined;
}

/** Whether somebody is seen from the chin down to a row. */
function reaches({ mask, photo: { width } }: People, { left, right, top, bottom }: Face, row: number): boolean {
  const half = (bottom - top) * 0.65;
  const [from, to] = [Math.max(0, Math.round((left + right) / 2 - half)), Math.min(width, (left + right) / 2 + half)];
  for (let y = Math.round(bottom); y <= row; y++) {
    let seen = 0;
    for (let x = from; x < to; x++) seen += Number((mask[y * width + x] as number) > 0.5);
    if (seen < (to - from) * 0.35) return false;
  }
  return true;
}

/** Whether one of a group that the photo cuts off sits on something that doesn't come along: the others' legs go on farther down. */
const sitsInAir = (people: People): boolean =>
  people.faces.length > 1 &&
  people.faces.some((face) => {
    const thighs = Math.round(face.bottom + (face.bottom - face.top) * 4.2);
    return !reaches(people, face, Math.min(people.photo.height - 1, thighs));
  });

/** Whether a group leaves a hole in its middle, as around a table: anywhere else it would be torn apart. */
export function areApart(faces: readonly Face[]): boolean {
  const tall = Math.max(...faces.map(({ top, bottom }) => bottom - top));
  const row = faces.toSorted((a, b) => a.left - b.left);
  return row.some(({ left }, at) => at > 0 && left - (row[at - 1] as Face).right > 2.2 * tall);
}

/** How far below the lowest face a group may end, in heights of that. */
const ends = [0.9, 0.75, 0.6, 0.45];

/** How much of the height that a group could fill it fills at least. */
const low = 0.65;

/** From the first head to the last, with their hair. */
function headsOf(faces: readonly Face[]): { left: number; right: number } {
  const hair = 0.25 * Math.max(...faces.map(({ top, bottom }) => bottom - top));
  return {
    left: Math.min(...faces.map(({ left }) => left)) - hair,
    right: Math.max(...faces.map(({ right }) => right)) + hair,
  };
}

/** A group above the table that it sits at: the picture ends at everybody's chest. */
async function aboveTheTable(user: UserPhoto, people: People, size: Size): Promise<People | undefined> {
  const { faces, photo, mask } = people;
  if (faces.length < 2 || areApart(faces) || (await isMixed(user, people))) return undefined;
  const lowest = faces.reduce((low, face) => (face.bottom > low.bottom ? face : low));
  const tall = lowest.bottom - lowest.top;
  const rows = ends.map((far) => Math.min(photo.height - 1, Math.round(lowest.bottom + far * tall)));
  const end = rows.find((row) => faces.every((face) => reaches(people, face, row)));
  if (!end) return undefined;
  const cut = cutSides(mask.subarray(0, end * photo.width), { ...photo, height: end });
  const across = size.width / photo.width;
  const most = closest * Math.max(across, size.height / photo.height);
  // They fill the picture: an arm at its side matters less than faces.
  const tallest = (size.height * 0.9) / (end - topOf(people).crown);
  const all = sidesOf(people, size);
  // Low below much sky, they would be lost: then their heads are enough.
  const { left, right } = size.width / (all.right - all.left) > tallest * low ? all : headsOf(faces);
  const scale = Math.max(
    Math.min(most, tallest, size.width / (right - left)),
    cut.left && cut.right ? across : 0,
    cut.top ? size.height / end : 0,
  );
  const x = size.width / 2 - ((left + right) / 2) * scale;
  return laid(people, size, {
    scale,
    x: begin(x, size.width - photo.width * scale, cut.left, cut.right),
    y: size.height - end * scale,
  });
}

/** How much of somebody who turns away is surely above what they sit on, and how tall they have to be. */
const [upper, leastTall] = [0.55, 0.3];

/** Somebody alone from close by, down to the hips: what they sit or stand on lies below the picture. */
export async function fromTheHips(people: People, size: Size): Promise<People | undefined> {
  const { left, right, top, bottom } = boxOf(people);
  if (people.faces.length > 1 || bottom - top < people.photo.height * leastTall) return undefined;
  // Whose head the photo cuts off would have none in mid-air.
  if (cutSides(people.mask, people.photo).top) return undefined;
  const end = top + (bottom - top) * upper;
  const most = closest * Math.max(size.width / people.photo.width, size.height / people.photo.height);
  const scale = Math.min(most, (size.height * 0.76) / (end - top));
  const spot = { scale, x: size.width / 2 - ((left + right) / 2) * scale, y: size.height - end * scale };
  return laid(people, size, spot);
}

/** People from so close by that nothing is seen of what they sit on or at, as far as that can be done. */
export const withoutSeat = async (user: UserPhoto, people: People, size: Size): Promise<People | undefined> =>
  (await headAndShoulders(user, people, size)) ??
  (people.faces.length ? undefined : await fromTheHips(people, size)) ??
  (await aboveTheTable(user, people, size));

/** A portrait has no room for chairs and tables. */
const isCloseUp = ({ faces: [face, ...others], photo }: People): boolean =>
  face !== undefined && !others.length && face.bottom - face.top > photo.height / 3;

/** Whether people can't be taken out of their photo without harm: who sits behind a table, in a chair, or among lights. */
export const belongsThere = async (user: UserPhoto, people: People): Promise<boolean> =>
  user.find('belongs-20', async () => {
    const { faces, photo, mask } = people;
    if (faces.some((face) => endsInAir(people, face))) return true;
    const foreground = await foregroundOf(user, people);
    if (await isGuessed(people, foreground)) return true;
    if (isCloseUp(people)) return false;
    if (cutSides(mask, photo).bottom ? areApart(faces) || sitsInAir(people) : !(await hasFeet(people))) return true;
    const { within, beside } = await doubtsAbout(people, foreground);
    if (within > 0.3 || beside > 0.08 || holdsFurniture(people, await thingsIn(user))) return true;
    return (await withOwnTable(user, people)) !== undefined;
  });
