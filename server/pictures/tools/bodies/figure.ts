import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { clearFaces, tallOf } from '../faces/face.ts';
import { type Body, bodyIn, bodySize } from './body.ts';
import { rowsOf } from './rows.ts';
import { type Head, moved, type Shift, stretched } from './sheet.ts';

/** What a figure becomes, as shares of what it is now: below 0 it gets slimmer. Heads keep their form. */
export interface Figure {
  shoulders?: number;
  waist?: number;
  hips?: number;
  /** The upper arms. */
  arms?: number;
  /** How far the line between neck and shoulders rises, in heights of the face. */
  traps?: number;
  /** Below a smaller head a body looks larger, also where it fills the photo. */
  head?: number;
}

/** Faces are placed anew each time that they are asked for. */
const isOf = (face: Face, body: Body) => Math.abs(face.left - body.face.left) + Math.abs(face.top - body.face.top) < 1;

/** The main body of a photo, and those beside it who are as near. */
async function friendsOf(user: UserPhoto, main: Body): Promise<Body[]> {
  const faces = main.face.score ? await clearFaces(user, bodySize) : [];
  const isNear = (face: Face) => !isOf(face, main) && tallOf(face) > main.tall * 0.6;
  const near = [...faces.keys()].filter((at) => isNear(faces[at] as Face));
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
  const { face, tall, shoulders, hips, middle, half, pose } = body;
  // From the side, a chest as broad as shoulders is a hunchback.
  const front = smooth(0.8, 1.4, Math.abs(pose.leftShoulder.x - pose.rightShoulder.x) / tall);
  const broad = (figure.shoulders ?? 0) * amount * (0.55 + 0.45 * front);
  const [slim, low] = [(figure.waist ?? 0) * amount, (figure.hips ?? 0) * amount];
  const trunk = hips - shoulders;
  // Long ways from one to the next: arms beside a trunk go along, and must not look like rubber.
  const stops = [
    [face.bottom, 0],
    [Math.max(shoulders, face.bottom + tall * 0.2), broad],
    [shoulders + trunk * 0.12, broad],
    [shoulders + trunk * 0.72, slim],
    [shoulders + trunk * 0.82, slim],
    [hips + tall, low],
    [hips + tall * 2.5, 0],
  ] as const;
  const most = Math.max(halfWaist(body) * 1.1, half * 1.35);
  return (x, y) => {
    let wider = 0;
    for (const [at, [to, next]] of stops.entries()) {
      const [from, own] = stops[at - 1] ?? stops[0];
      if (y > from && to > from) wider = own + (next - own) * smooth(from, to, y);
    }
    // An upper arm grows with its shoulder; beside a slimmer trunk it goes along as it is.
    const end = wider > 0 ? half * 2 : most;
    return wider * smooth(end * 1.2, end * 0.9, Math.abs(x - middle(y)));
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
  const heads: Head[] = [];
  // A group leaves room to grow broader, and each smaller head bends what is behind it.
  const smaller = bodies.length > 2 ? 0.3 : 1;
  for (const body of bodies) {
    const figure = await figureOf(body);
    const widthAt = widthsOf(body, figure, amount);
    heads.push(headOf(body.face, 1 + (figure.head ?? 0) * amount * smaller));
    for (let at = 0; at < wider.length; at++) {
      const cover = body.outline[at] as number;
      if (cover > 0.1) wider[at] = (wider[at] as number) + cover * widthAt(at % w, Math.floor(at / w));
    }
    if (figure.arms || figure.traps) shifts.push(shiftOf(body, figure, amount));
  }
  // In a row of friends each moves the next one: far along it, they would lean.
  const reach = main.tall * (bodies.length > 2 ? 1.8 : bodies.length > 1 ? 4 : 10);
  // Beside them a push is soon lost, or door frames far off would bend.
  const loose = soften(peopleWith(main), w, h, main.tall * 0.3);
  const least = main.tall * 0.6;
  for (let at = 0; at < loose.length; at++) loose[at] = least + (reach - least) * Math.min(1, loose[at] as number);
  const all = main.face.score ? await user.faces(bodySize) : [main.face];
  const isOther = (face: Face) => !bodies.some((body) => isOf(face, body));
  heads.push(...all.filter(isOther).map((face) => headOf(face, 1)));
  const shift: Shift = (x, y) => {
    let [byX, byY] = [0, 0];
    for (const one of shifts) {
      const [u, v] = one(x, y);
      byX += u;
      byY += v;
    }
    return [byX, byY];
  };
  return stretched(photo, soften(wider, w, h, main.tall * 0.15), loose, shift, heads);
}

/** A head with its hair, above the chin. */
function headOf({ left, right, top, bottom }: Face, size: number): Head {
  const tall = bottom - top;
  const [wide, high] = [Math.max(tall * 0.68, (right - left) * 0.75), tall * 0.72];
  // A crown that the photo cuts off stays there.
  return { x: (left + right) / 2, y: bottom - high * 0.9, wide, high, size: top > tall * 0.25 ? size : 1 };
}

/**
 * Makes all people of a photo taller by so much from the chest down. Whole rows move: as a layer over their place, people were
 * torn where somebody else touches them or stands behind.
 */
export async function taller(user: UserPhoto, main: Body, by: number): Promise<Photo> {
  const rows = rowsOf(await friendsOf(user, main), peopleWith(main), by);
  const { width } = main.photo;
  return moved(main.photo, (x, y) => {
    // This may be a part of a photo, which has to fit the rest.
    const share = smooth(0, width * 0.2, Math.min(x, width - 1 - x));
    return [0, ((rows[y] as number) - y) * share];
  });
}
