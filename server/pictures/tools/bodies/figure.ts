import { clamp, smooth } from '../../../art/kit/color.ts';
import { type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { grow, restOf, soften } from '../../base/planes.ts';
import { lookAtPeople } from '../../base/voted.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
import { type Body, bodyIn, bodySize } from './body.ts';
import { reformed } from './layer.ts';
import { rowsOf } from './rows.ts';
import { type Shift, stretched } from './sheet.ts';

/** What a figure becomes, as shares of what it is now: below 0 it gets slimmer. Heads stay as they are. */
export interface Figure {
  shoulders?: number;
  waist?: number;
  hips?: number;
  /** The upper arms. */
  arms?: number;
  /** How far the line between neck and shoulders rises, in heights of the face. */
  traps?: number;
}

/** The main body of a photo, and those beside it who are as near. */
async function friendsOf(user: UserPhoto, main: Body): Promise<Body[]> {
  const faces = main.face.score ? await clearFaces(user, bodySize) : [];
  const near = [...faces.keys()].filter((at) => at && tallOf(faces[at] as Body['face']) > main.tall * 0.6);
  return [main, ...(await Promise.all(near.map((at) => bodyIn(user, at))))];
}

const peopleWith = ({ outline, others }: Body): Mask =>
  others ? outline.map((value, at) => value + (others[at] as number)) : outline;

/** Half of what is seen of a waist, with the cloth around it. */
function halfWaist({ photo: { width }, outline, waist, half }: Body): number {
  const row = outline.subarray(Math.round(waist) * width, (Math.round(waist) + 1) * width);
  const isIn = (value: number) => value > 0.5;
  return clamp((row.findLastIndex(isIn) - row.findIndex(isIn)) / 2, half, half * 1.3);
}

/** By how much of itself each place of a body grows broader. */
function widthsOf(body: Body, figure: Figure, amount: number): (x: number, y: number) => number {
  const { face, tall, shoulders, waist, hips, middle, half } = body;
  const [broad, slim, low] = [figure.shoulders, figure.waist, figure.hips].map((value = 0) => value * amount) as [
    number,
    number,
    number,
  ];
  const stops = [
    [face.bottom, 0],
    [Math.max(shoulders, face.bottom + tall * 0.2), broad],
    [shoulders + (waist - shoulders) * 0.35, broad],
    [shoulders + (hips - shoulders) * 0.55, slim],
    [shoulders + (hips - shoulders) * 0.9, slim],
    [hips + tall * 0.2, low],
    [hips + tall * 1.8, 0],
  ] as const;
  const most = Math.max(halfWaist(body) * 1.1, half * 1.35);
  return (x, y) => {
    let wider = 0;
    for (const [at, [to, next]] of stops.entries()) {
      const [from, own] = stops[at - 1] ?? stops[0];
      if (y > from && to > from) wider = own + (next - own) * smooth(from, to, y);
    }
    // An arm beside the trunk goes along as it is.
    return wider * smooth(most * 1.2, most * 0.9, Math.abs(x - middle(y)));
  };
}

/** Thicker upper arms, and a higher line between neck and shoulders. */
function shiftOf({ face, tall, shoulders, middle, half, pose }: Body, figure: Figure, amount: number): Shift {
  const [thick, traps] = [(figure.arms ?? 0) * amount, (figure.traps ?? 0) * amount];
  const [chin, chest] = [face.bottom, shoulders + tall * 0.5];
  const arms = (
    [
      [pose.leftShoulder, pose.leftElbow],
      [pose.rightShoulder, pose.rightElbow],
    ] as const
  ).filter(([shoulder, elbow]) => thick && Math.min(shoulder.score, elbow.score) > 0.25);
  return (x, y) => {
    const off = Math.abs(x - middle(y));
    const beside = smooth(tall * 0.2, half * 0.6, off) * smooth(half * 1.3, half * 0.7, off);
    const up = traps * tall * beside * smooth(chin - tall * 0.1, chin + tall * 0.2, y) * smooth(chest, shoulders, y);
    let [u, v] = [x, y + up];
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
 * Gives people another figure, by so much of it. Friends get theirs together, and whoever touches them gives way.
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
  if (bodies.length > 5) throw new Refusal('Choose a photo with five people at most.');
  const wider = new Float32Array(w * h);
  const shifts: Shift[] = [];
  for (const body of bodies) {
    const figure = await figureOf(body);
    const widthAt = widthsOf(body, figure, amount);
    for (let at = 0; at < wider.length; at++) {
      const cover = body.outline[at] as number;
      if (cover > 0.1) wider[at] = (wider[at] as number) + cover * widthAt(at % w, Math.floor(at / w));
    }
    if (figure.arms || figure.traps) shifts.push(shiftOf(body, figure, amount));
  }
  const faces = main.face.score ? await clearFaces(user, bodySize) : [];
  /** A face before somebody's arm keeps its form. */
  const beside = (x: number, y: number) => {
    let share = 1;
    for (const { left, right, top, bottom } of faces) {
      const [u, v] = [(2 * x - left - right) / (right - left), (2 * y - top - bottom) / (bottom - top)];
      share *= smooth(0.9, 1.6, Math.hypot(u, v));
    }
    return share;
  };
  // In a row of friends each moves the next one: far along it, they would lean.
  const reach = main.tall * (bodies.length > 2 ? 1.8 : 3);
  // Beside them a push is soon lost, or door frames far off would bend.
  const loose = soften(peopleWith(main), w, h, main.tall * 0.3);
  const least = main.tall * 0.6;
  for (let at = 0; at < loose.length; at++) loose[at] = least + (reach - least) * Math.min(1, loose[at] as number);
  return stretched(photo, soften(wider, w, h, main.tall * 0.15), loose, (x, y) => {
    let [byX, byY] = [0, 0];
    for (const shift of shifts) {
      const [u, v] = shift(x, y);
      byX += u;
      byY += v;
    }
    if (!byX && !byY) return [0, 0];
    const share = beside(x, y);
    return [byX * share, byY * share];
  });
}

/**
 * Makes all people of a photo taller by so much from the chest down, as a layer over their place: whole rows that move would
 * bend blinds and shelves, or not fit the rest of the photo that this is a part of.
 */
export async function taller(user: UserPhoto, main: Body, by: number): Promise<Photo> {
  const { photo } = main;
  const { width: w, height: h } = photo;
  const rows = rowsOf(await friendsOf(user, main), peopleWith(main), by);
  // Half neighbours go along with what they hold.
  const { person, size } = await lookAtPeople(await user.at(), await user.faces());
  const seen = await resizeMask(person, size, w, h);
  const all = peopleWith(main).map((value, at) => Math.max(value, smooth(0.4, 0.8, seen[at] as number)));
  // What they hold between them, such as a phone, is nobody to any net.
  const near = Math.round(main.tall * 0.15);
  const closed = restOf(grow(restOf(grow(all, w, h, near)), w, h, near));
  const shoulders = Math.round(main.shoulders) * w;
  const people = all.map((value, at) => (at < shoulders ? value : Math.max(value, closed[at] as number)));
  return reformed(photo, people, (x, y) => {
    const side = smooth(0, w * 0.1, Math.min(x, w - 1 - x));
    return [x, y + ((rows[y] as number) - y) * side];
  });
}
