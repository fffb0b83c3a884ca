import { clamp, smooth } from '../../../art/kit/color.ts';
import { type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { lookAtPeople } from '../../base/voted.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
import { type Body, bodyIn, bodySize, isApart, isTouched } from './body.ts';
import { reformed } from './layer.ts';
import { partsIn } from './worn.ts';

/** What a figure becomes, as shares of what it is now: below 0 it gets slimmer. Heads stay as they are. */
export interface Figure {
  shoulders?: number;
  waist?: number;
  hips?: number;
  /** The upper arms. */
  arms?: number;
  /** How far the line between neck and shoulders rises, in heights of the face. */
  traps?: number;
  /** How much longer all is from the chest down. */
  legs?: number;
}

/** The main body of a photo, and those beside it who are as near. */
async function friendsOf(user: UserPhoto, main: Body): Promise<Body[]> {
  const faces = main.face.score ? await clearFaces(user, bodySize) : [];
  const near = [...faces.keys()].filter((at) => at && tallOf(faces[at] as Body['face']) > main.tall * 0.6);
  return [main, ...(await Promise.all(near.map((at) => bodyIn(user, at))))];
}

/** Whether somebody stands against the main body whom a side of the photo cuts off: what comes out between both can't be filled. */
async function isBesideHalf(user: UserPhoto, main: Body): Promise<boolean> {
  if (main.others || !main.face.score) return false;
  const { person, size } = await lookAtPeople(await user.at(), await user.faces());
  const all = await resizeMask(person, size, main.photo.width, main.photo.height);
  const others = all.map((cover, at) => Number(cover > 0.5 && (main.outline[at] as number) < 0.2));
  return isTouched({ ...main, others });
}

/** Whether so many touch that each of them stands between others: only all of them together can get another form. */
export const isCrowd = async (user: UserPhoto, main: Body): Promise<boolean> =>
  ((await friendsOf(user, main)).length > 2 && !(await isApart(user, main))) || isBesideHalf(user, main);

/** For each row of the result: where it comes from. All people of a photo get taller together. */
function rowsOf(bodies: readonly Body[], people: Mask, by: number): Float32Array {
  const [{ photo, tall, waist }] = bodies as [Body];
  const { width, height } = photo;
  const isThere = (value: number) => value > 0.4;
  const [head, feet] = [people.findIndex(isThere), people.findLastIndex(isThere)].map((at) =>
    Math.floor(at / width),
  ) as [number, number];
  const chest = Math.max(...bodies.map(({ face }) => face.bottom + tall * 0.5));
  const isCut = feet > height - 4;
  const end = isCut ? height - 1 : feet;
  const longer = (y: number) => by * smooth(chest, Math.max(waist, chest + tall * 0.5), y);
  let all = 0;
  for (let y = 0; y < end; y++) all += longer(y);
  // Who stands in the photo rises; whom it cuts off also goes on below it.
  const up = Math.min(all, Math.max(0, head - height * 0.02));
  const down = Math.min(all - up, isCut ? height : (height - feet) * 0.5);
  const share = all ? (up + down) / all : 0;
  const rows = new Float32Array(height);
  let from = up;
  for (let y = 0; y < height; y++) {
    rows[y] = from;
    from += from < end ? 1 / (1 + longer(from) * share) : 1;
  }
  return rows;
}

type Shift = (x: number, y: number) => readonly [x: number, y: number];

/** How free somebody's sides are of others, from 0 to 1: between two people a slimmer waist would be a dent. */
function freeSides({ photo: { width, height }, others, shoulders, hips, middle, half }: Body): [number, number] {
  if (!others) return [1, 1];
  return [-1, 1].map((side) => {
    let [touched, count] = [0, 1];
    for (let y = Math.round(clamp(shoulders, 0, height - 1)); y < Math.min(hips, height); y += 4) {
      count++;
      for (let off = half * 0.8; off < half * 1.8; off += half * 0.1) {
        const x = Math.round(clamp(middle(y) + side * off, 0, width - 1));
        if ((others[y * width + x] as number) < 0.5) continue;
        touched++;
        break;
      }
    }
    return smooth(0.4, 0.1, touched / count);
  }) as [number, number];
}

/** Half of what is seen of a waist, with the cloth around it. */
function halfWaist({ photo: { width }, outline, waist, half }: Body): number {
  const row = outline.subarray(Math.round(waist) * width, (Math.round(waist) + 1) * width);
  const isIn = (value: number) => value > 0.5;
  return clamp((row.findLastIndex(isIn) - row.findIndex(isIn)) / 2, half, half * 1.3);
}

/** How far off the place is that comes to another one, for a body of the same height. */
function shiftOf(body: Body, figure: Figure, amount: number): Shift {
  const { face, tall, shoulders, waist, hips, middle, half, pose } = body;
  const [broad, slim, low, thick, traps] = [figure.shoulders, figure.waist, figure.hips, figure.arms, figure.traps].map(
    (value = 0) => value * amount,
  ) as [number, number, number, number, number];
  const chin = face.bottom;
  const chest = shoulders + (waist - shoulders) * 0.35;
  const stops = [
    [chin, 0],
    [Math.max(shoulders, chin + tall * 0.2), broad],
    [chest, broad],
    [shoulders + (hips - shoulders) * 0.55, slim],
    [shoulders + (hips - shoulders) * 0.8, slim],
    [hips + tall * 0.2, low],
    [hips + tall * 1.8, 0],
  ] as const;
  const widerAt = (y: number) => {
    let value = 0;
    for (const [at, [to, next]] of stops.entries()) {
      const [from, own] = stops[at - 1] ?? stops[0];
      if (y > from && to > from) value = own + (next - own) * smooth(from, to, y);
    }
    return value;
  };
  const arms = (
    [
      [pose.leftShoulder, pose.leftElbow],
      [pose.rightShoulder, pose.rightElbow],
    ] as const
  ).filter(([shoulder, elbow]) => thick && Math.min(shoulder.score, elbow.score) > 0.25);
  const [left, right] = freeSides(body);
  const most = halfWaist(body) * 1.1;
  return (x, y) => {
    const off = x - middle(y);
    const all = widerAt(y);
    const wider = all < 0 ? all * (off < 0 ? left : right) : all;
    // An arm beside the trunk goes along as it is, and what is farther off stays.
    const far = smooth(most * 2, most * 1.2, Math.abs(off));
    let u = x - (Math.abs(off) < most * (1 + wider) ? off - off / (1 + wider) : Math.sign(off) * wider * most) * far;
    const beside = smooth(tall * 0.2, half * 0.6, Math.abs(off)) * smooth(half * 1.3, half * 0.7, Math.abs(off));
    let v = y + traps * tall * beside * smooth(chin - tall * 0.1, chin + tall * 0.2, y) * smooth(chest, shoulders, y);
    for (const [from, to] of arms) {
      const [dx, dy] = [to.x - from.x, to.y - from.y];
      const along = clamp(((u - from.x) * dx + (v - from.y) * dy) / (dx * dx + dy * dy || 1), 0, 1);
      const [ax, ay] = [u - from.x - dx * along, v - from.y - dy * along];
      const near = smooth(tall * 0.75, tall * 0.25, Math.hypot(ax, ay)) * smooth(1, 0.6, along);
      const less = 1 / (1 + thick * near) - 1;
      u += ax * less;
      v += ay * less;
    }
    return [u - x, v - y];
  };
}

/**
 * Gives people another figure, by so much of it. Friends get theirs together: where they touch, one form runs into the other.
 * `photo` is the photo, or what was made of it already.
 */
export async function withFigure(
  user: UserPhoto,
  main: Body,
  figureOf: (body: Body) => Figure | Promise<Figure>,
  amount: number,
  photo = main.photo,
): Promise<Photo> {
  const { width: w, height: h } = photo;
  const bodies = await friendsOf(user, main);
  const people = main.others ? main.outline.map((value, at) => value + (main.others?.[at] ?? 0)) : main.outline;
  const figures = await Promise.all(bodies.map(figureOf));
  const shifts = bodies.map((body, at) => shiftOf(body, figures[at] as Figure, amount));
  const reach = main.tall * 0.35;
  const shares = bodies.map(({ outline }) => soften(outline, w, h, reach));
  const all = soften(people, w, h, reach);
  // Long hair falls as it fell, whatever is below it.
  const { hair } = await partsIn(user, bodySize);
  const held = soften(hair, w, h, main.tall * 0.35).map((value) => smooth(0.6, 0, value));
  const rows = rowsOf(bodies, people, (figures[0]?.legs ?? 0) * amount);
  return reformed(photo, people, (x, y) => {
    const v = rows[y] as number;
    const at = Math.round(clamp(v, 0, h - 1)) * w + x;
    let [byX, byY] = [0, 0];
    for (const [one, shift] of shifts.entries()) {
      const share = (shares[one] as Mask)[at] as number;
      if (share < 1e-4) continue;
      const [left, up] = shift(x, v);
      const own = (share / (all[at] as number)) * (held[at] as number);
      byX += left * own;
      byY += up * own;
    }
    // Whom a side of the photo cuts off stays there.
    const room = byX < 0 ? x : w - 1 - x;
    return [x + byX * smooth(0, Math.abs(byX) * 3, room), v + byY];
  });
}
