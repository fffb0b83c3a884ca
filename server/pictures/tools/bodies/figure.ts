import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Pose } from '../../base/pose.ts';
import type { Way } from './bend-person.ts';
import type { Body } from './body.ts';

/** What changes in a body, as shares of what it is now: below 0 it gets slimmer or smaller. */
export interface Figure {
  /** A smaller head makes all of a body broader, also where the photo has no room for that. */
  head?: number;
  /** From the cheeks to the chin. */
  jaw?: number;
  neck?: number;
  /** How far the line from the neck to the shoulders rises, in heights of the face. */
  traps?: number;
  /** How far shoulders rise that are held up and back, in heights of the face: they get square. */
  square?: number;
  shoulders?: number;
  chest?: number;
  waist?: number;
  hips?: number;
  legs?: number;
  /** How much longer it gets. */
  taller?: number;
  /** Whether the head stays where it is: before lines, they or single hairs would break beside it. */
  still?: boolean;
}

interface Place {
  x: number;
  y: number;
}
const between = (a: Place, b: Place, share: number): Place => ({
  x: a.x + (b.x - a.x) * share,
  y: a.y + (b.y - a.y) * share,
});

type Stop = readonly [at: number, value: number];

/** For each row from the first stop to the last one its value, in one curve through all. */
function curveThrough(stops: readonly Stop[]): Float32Array {
  const [first, last] = [stops[0], stops.at(-1)] as [Stop, Stop];
  const rows = new Float32Array(Math.ceil(last[0] - first[0]) + 1).fill(last[1]);
  const steep = stops.map((_, at) => {
    const [before, after] = [stops[at - 1], stops[at + 1]];
    return before && after ? (after[1] - before[1]) / (after[0] - before[0]) : 0;
  });
  for (let next = 1; next < stops.length; next++) {
    const [[from, a], [to, b]] = [stops[next - 1], stops[next]] as [Stop, Stop];
    const long = to - from;
    const [start, end] = [(steep[next - 1] as number) * long, (steep[next] as number) * long];
    for (let row = Math.ceil(from - first[0]); row < Math.min(rows.length, to - first[0]); row++) {
      const t = (row + first[0] - from) / long;
      rows[row] = a + t * (start + t * (3 * (b - a) - 2 * start - end + t * (2 * (a - b) + start + end)));
    }
  }
  return rows;
}

/**
 * Makes a body taller: the head rises as it is, as far as there is room above it. Where there is little, legs get longer for
 * what the trunk loses.
 */
function lengthened({ face, tall, head, hips, feet }: Body, by: number, isStill?: boolean): Way {
  const chin = face.bottom + tall * 0.1;
  // What comes near the photo's edge moves less: a head there would be pressed flat.
  const room = isStill ? 0 : Math.max(0, head - tall * 0.15) / 2.2;
  const raised = Math.min(by * Math.max(feet - chin, tall * 1.8), room);
  const hasLegs = feet - hips > tall * 1.5;
  const waist = hasLegs ? hips : feet;
  const risen = hasLegs ? Math.min(by * (feet - chin), raised + (hips - chin) * by * 1.2) * 0.9 : 0;
  const [top, middle] = [chin - raised, waist - risen];
  return (x, y) => {
    if (y >= feet) return [x, y];
    if (y <= top) return [x, y + raised];
    if (y <= middle) return [x, chin + ((y - top) / (middle - top)) * (waist - chin)];
    return [x, waist + ((y - middle) / (feet - middle)) * (feet - waist)];
  };
}

/** Muscles between neck and shoulders: the line there rises. */
function raised({ face, tall, shoulders, feet, middle, half }: Body, by: number): Way {
  const chin = face.bottom;
  const end = Math.min(shoulders + tall, feet);
  // Shoulders close below a tilted chin would cut into it.
  const most = Math.min(by * tall, (end - shoulders) * 0.35, (shoulders - chin) * 0.17);
  if (most <= 0) return (x, y) => [x, y];
  const line = (chin + shoulders) / 2;
  return (x, y) => {
    if (y < chin || y > end) return [x, y];
    const off = Math.abs(x - middle(shoulders));
    const here = smooth(tall * 0.15, tall * 0.5, off) * smooth(half * 1.25, half * 0.5, off);
    return [x, y + most * here * smooth(chin, line, y) * smooth(end, shoulders, y)];
  };
}

/** Shoulders held up and back: their line rises towards the arms, and the chest with it. */
function squared({ face, tall, shoulders, feet, middle, half }: Body, by: number): Way {
  const end = Math.min(shoulders + tall * 2, feet);
  const most = Math.min(by * tall, (end - shoulders) * 0.2);
  if (most <= 0) return (x, y) => [x, y];
  const [faceX, faceY, mid] = [(face.left + face.right) / 2, face.bottom - tall / 2, middle(shoulders)];
  return (x, y) => {
    const off = Math.abs(x - mid);
    const upright = smooth(shoulders - tall, shoulders - tall * 0.35, y) * smooth(end, shoulders, y);
    const here = smooth(half * 0.2, half * 0.95, off) * smooth(half * 2.2, half * 1.3, off) * upright;
    return [x, here ? y + most * here * smooth(tall * 0.6, tall, Math.hypot(x - faceX, y - faceY)) : y];
  };
}

/**
 * A head of another size. Its crown stays where it is, since there is hardly ever room above it: the body comes up to the chin and
 * gets longer.
 */
function resized({ face, tall, shoulders, head, feet }: Body, byHead: number, byJaw: number): Way {
  const [by, slimmer] = [1 / (1 + byHead) - 1, 1 / (1 + byJaw) - 1];
  if (!by && !slimmer) return (x, y) => [x, y];
  const { bottom: chin, roll } = face;
  const [middle, mouth] = [(face.left + face.right) / 2, chin - tall * 0.2];
  const line = Math.max(shoulders, chin + tall * 0.35);
  const end = Math.max(line + tall * 0.3, Math.min(feet, line + tall * 3));
  const risenChin = head + (chin - head) / (1 + by);
  const steep = (end - chin) / (end - risenChin);
  return (x, y) => {
    if (y >= end) return [x, y];
    const v = y < risenChin ? y + Math.max(0, y - head) * by : chin + (y - risenChin) * steep;
    const off = x - middle;
    const near = by * smooth(tall * 2.4, tall, Math.abs(off)) * smooth(line, chin, v);
    const across = off + (mouth - v) * Math.sin(roll);
    const cheeks =
      smooth(tall * 0.95, tall * 0.4, Math.abs(across)) * smooth(tall * 0.42, tall * 0.08, Math.abs(v - mouth));
    return [x + off * near + across * slimmer * cheeks, v];
  };
}

type Shift = readonly [x: number, y: number];

/** A piece of an arm, how far around it all belongs to it, and where its ends go. */
interface Piece {
  from: Place;
  to: Place;
  reach: number;
  shifts: readonly [from: Shift, to: Shift];
}
const isSeen = ({ score }: Pose['nose']) => score > 0.25;

const armsOf = ({ leftShoulder, leftElbow, leftWrist, rightShoulder, rightElbow, rightWrist }: Pose) =>
  [
    [leftShoulder, leftElbow, leftWrist],
    [rightShoulder, rightElbow, rightWrist],
  ] as const;

const shiftAt = (way: Way, { x, y }: Place): Shift => {
  const [u, v] = way(x, y);
  return [u - x, v - y];
};

/** What lies on one of the pieces goes where its middle line goes, and neither swells nor gets thinner. */
function keeping({ photo: { height }, face, tall }: Body, pieces: readonly Piece[], way: Way): Way {
  const [faceX, faceY] = [(face.left + face.right) / 2, face.bottom - tall / 2];
  return (x, y) => {
    const [u, v] = way(x, y);
    // Below the photo there is nothing that could come up with it; and joints may be guessed in a face.
    const free = smooth(tall * 0.65, tall * 0.95, Math.hypot(x - faceX, y - faceY));
    let [most, all, byX, byY] = [0, 0, 0, 0];
    for (const { from, to, reach, shifts } of free ? pieces : []) {
      const [dx, dy] = [to.x - from.x, to.y - from.y];
      const share = clamp(((x - from.x) * dx + (y - from.y) * dy) / Math.max(1, dx * dx + dy * dy));
      const [ax, ay] = [from.x + dx * share, from.y + dy * share];
      const near = smooth(reach * 2.4, reach, Math.hypot(x - ax, y - ay)) * smooth(0, reach * 1.5, height - y) * free;
      if (near < 0.001) continue;
      const [[startX, startY], [endX, endY]] = shifts;
      // Between two of them there is no seam.
      const weight = near ** 3;
      most = Math.max(most, near);
      all += weight;
      byX += (startX + (endX - startX) * share) * weight;
      byY += (startY + (endY - startY) * share) * weight;
    }
    return most ? [u + (x + byX / all - u) * most, v + (y + byY / all - v) * most] : [u, v];
  };
}

/** Arms go along with the shoulder and with what is beside their hand, as they are: they turn, but never bend. */
const withOwnArms = (body: Body, way: Way): Way =>
  keeping(
    body,
    armsOf(body.pose).flatMap(([shoulder, elbow, wrist]): Piece[] => {
      if (!isSeen(shoulder) || !isSeen(elbow)) return [];
      const hand = isSeen(wrist) ? wrist : between(shoulder, elbow, 1.8);
      const [start, end] = [shiftAt(way, shoulder), shiftAt(way, hand)];
      const [upper, lower] = [shoulder, hand].map(({ x, y }) => Math.hypot(x - elbow.x, y - elbow.y)) as [
        number,
        number,
      ];
      const at = (share: number): Shift => [
        start[0] + (end[0] - start[0]) * share,
        start[1] + (end[1] - start[1]) * share,
      ];
      const bend = upper / Math.max(1, upper + lower);
      const reach = body.tall * 0.23;
      return [
        { from: between(shoulder, elbow, 0.35), to: elbow, reach, shifts: [at(bend * 0.35), at(bend)] },
        { from: elbow, to: hand, reach, shifts: [at(bend), end] },
      ];
    }),
    way,
  );

/** And so do hands, whatever else becomes of the arms behind them. */
export const withOwnHands = (body: Body, way: Way): Way =>
  keeping(
    body,
    armsOf(body.pose).flatMap(([, elbow, wrist]) => {
      if (!isSeen(wrist)) return [];
      const long = Math.hypot(wrist.x - elbow.x, wrist.y - elbow.y);
      if (isSeen(elbow) && long) {
        const hand = between(elbow, wrist, 1 + (body.tall * 0.3) / long);
        const shift = shiftAt(way, hand);
        return [{ from: hand, to: hand, reach: body.tall * 0.42, shifts: [shift, shift] }];
      }
      // An elbow beyond the photo's side: the hand comes in from there, and its fingers reach for the collar.
      const off = body.middle(wrist.y) - wrist.x;
      const tips = {
        x: wrist.x + Math.sign(off) * Math.min(Math.abs(off), body.tall * 0.8),
        y: wrist.y - body.tall * 0.1,
      };
      const shift = shiftAt(way, between(wrist, tips, 0.6));
      return [{ from: wrist, to: tips, reach: body.tall * 0.4, shifts: [shift, shift] }];
    }),
    way,
  );

/** Broad backs seen from the side only look heavy: whoever turns away holds themselves upright instead. */
export function fromFront({ pose: { leftShoulder: a, rightShoulder: b }, tall }: Body, figure: Figure): Figure {
  const isSure = Math.min(a.score, b.score) > 0.3;
  const front = isSure ? smooth(0.7, 1.3, Math.abs(a.x - b.x) / tall) : 1;
  const broad = (by = 0) => (by > 0 ? by * (0.3 + 0.7 * front) : by);
  const { neck, traps, shoulders, square, chest, waist, taller = 0 } = figure;
  return {
    ...figure,
    ...{ neck: neck && broad(neck), traps: broad(traps), shoulders: broad(shoulders), square: broad(square) },
    ...{ chest: broad(chest), waist: broad(waist), taller: taller + 0.04 * (1 - front) },
  };
}

/** Elbows held up beside a trunk keep their width: a slim waist below them would be a dent. */
export function besideElbows({ pose, shoulders, hips, half, middle }: Body, figure: Figure): Figure {
  const isUp = armsOf(pose).some(
    ([, elbow, wrist]) =>
      Math.min(elbow.score, wrist.score) > 0.2 &&
      wrist.y < elbow.y - half * 0.5 &&
      elbow.y > shoulders + half * 0.4 &&
      elbow.y < hips &&
      Math.abs(elbow.x - middle(elbow.y)) < half * 1.7,
  );
  const { waist = 0, hips: low = 0 } = figure;
  return isUp ? { ...figure, waist: waist * 0.35, hips: low * 0.35 } : figure;
}

/**
 * Of whom only the chest is seen, all gets broader or slimmer alike, or sleeves would be those of a ball. There shoulders often
 * reach the photo's sides, and it is a smaller head that makes them broad.
 */
function asSeen({ shoulders: top, feet, tall }: Body, figure: Figure) {
  const { head = 0, shoulders = 0, chest = 0, waist = 0, hips = 0 } = figure;
  const alike = 0.8 * smooth(2, 1.2, (feet - top) / tall);
  const all = shoulders > 0.05 ? shoulders : 0.65 * Math.min(chest, waist * 0.7);
  const towards = (value: number) => value + (all - value) * alike;
  return {
    head: figure.still ? 0 : shoulders > 0.02 ? head - 0.04 * alike : head,
    ...{ shoulders: towards(shoulders), chest: towards(chest), waist: towards(waist), hips: towards(hips) },
  };
}

/** Gives a body another figure, by so much of it. */
export function shaped(body: Body, figure: Figure, amount: number): Way {
  const { face, tall, shoulders, feet, middle, half, pose } = body;
  // Where the photo ends above the hips, they are farther down.
  const long = Math.max(body.hips - shoulders, body.hips > feet - tall * 0.2 ? tall * 2.4 : 0);
  const [waist, hips] = [shoulders + long * 0.6, shoulders + long];
  const { head, shoulders: broad, chest, waist: slim, hips: low } = asSeen(body, figure);
  const stops = [
    [face.bottom - tall * 0.05, 0],
    [face.bottom + tall * 0.15, figure.neck ?? broad / 4],
    [shoulders + tall * 0.12, broad],
    [shoulders + long * 0.35, chest],
    [waist, slim],
    [hips, low],
    [hips + long * 0.9, figure.legs ?? 0],
  ] as const;
  // A hand held away from the body stays as it is: its fingers are too thin to be moved.
  const hands = [pose.leftWrist, pose.rightWrist].filter(
    (hand) => hand.score > 0.3 && Math.abs(hand.x - middle(hand.y)) > half * 1.5,
  );
  // A neck may lean far out of the trunk's middle.
  const axis = (y: number) => {
    const low = smooth(face.bottom, shoulders + tall * 0.15, y);
    return (face.left + face.right) / 2 + (middle(y) - (face.left + face.right) / 2) * low;
  };
  // Beside it nothing gets broader, and one broad shoulder is a hump.
  const evenly = hands.length ? 0.55 : 1;
  const rows = curveThrough(stops).map((value) => (value > 0 ? value * evenly : value));
  const [top, end] = [stops[0][0], rows.length - 1];
  const farFrom = (hand: { x: number; y: number }, x: number, y: number) =>
    smooth(tall * 0.8, tall * 1.6, Math.hypot(x - hand.x, y - hand.y));
  const lengthen = lengthened(body, (figure.taller ?? 0) * amount, figure.still);
  const raise = raised(body, (figure.traps ?? 0) * amount);
  const square = squared(body, (figure.square ?? 0) * amount);
  const resize = resized(body, head * amount, (figure.jaw ?? 0) * amount);
  return withOwnArms(body, (x, y) => {
    const [u, v] = raise(...square(...lengthen(...resize(x, y))));
    const row = clamp(v - top, 0, end - 0.001);
    const at = Math.floor(row);
    const value = (rows[at] as number) + ((rows[at + 1] as number) - (rows[at] as number)) * (row - at);
    const by = 1 / (1 + value * amount) - 1;
    // Necklaces, buttons and prints in the middle stay as they are.
    const off = u - axis(v);
    const outer = 0.25 + 0.75 * smooth(half * 0.15, half * 0.95, Math.abs(off));
    return [u + off * by * outer * hands.reduce((free, hand) => free * farFrom(hand, x, y), 1), v];
  });
}
