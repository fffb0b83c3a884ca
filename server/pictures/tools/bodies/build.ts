import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { bendPerson, edgesOf, type Way } from './bend-person.ts';
import { type Body, isBust } from './body.ts';
import { calmAround } from './calm.ts';
import { grown } from './grown.ts';
import { withOwnHands } from './hands.ts';

/** What a body becomes, as shares of what it is now: below 0 it gets slimmer. */
export interface Build {
  /** All but the head. */
  broad?: number;
  taller?: number;
  /** How much of that heads get as well: the same for all of a photo, it only makes people slimmer. */
  heads?: number;
  /** What is added to that in single places. */
  shoulders?: number;
  waist?: number;
  hips?: number;
  legs?: number;
  neck?: number;
  /** Beside the body: a smaller head is seen first. */
  head?: number;
  /** From the cheeks to the chin. */
  jaw?: number;
  /** How far the line between neck and shoulders rises, in heights of the face. */
  traps?: number;
}

/** What changes in single places, in one smooth bend, so that no part of a body swells alone. */
function bent(body: Body, build: Required<Omit<Build, 'broad' | 'taller' | 'heads'>>): Way {
  const { face, tall, shoulders, middle, half, photo } = body;
  const { bottom: chin, roll } = face;
  const jaw = chin - tall * 0.08;
  const long = Math.max(body.hips - shoulders, tall * 2.4);
  const line = Math.max(shoulders, chin + tall * 0.3);
  // Below the photo there is nothing that could come up.
  const end = Math.min(line + tall, photo.height - 1);
  const [faceX, mouth] = [(face.left + face.right) / 2, chin - tall * 0.2];
  const stops = [
    [0.25, build.shoulders],
    [0.65, build.waist],
    [1, build.hips],
    [1.9, build.legs],
  ] as const;
  const added = (far: number) => {
    let value = build.shoulders;
    for (const [at, [to, next]] of stops.entries()) {
      const [from, own] = stops[at - 1] ?? stops[0];
      if (far > from) value = own + (next - own) * smooth(from, to, far);
    }
    return value;
  };
  const slimmer = 1 / (1 + build.jaw) - 1;
  return (x, y) => {
    const low = smooth(jaw, line + tall * 0.1, y);
    const far = x - faceX - (middle(y) - faceX) * low;
    // An arm held out moves as it is, and whoever is farther off stays.
    const most = half * 1.5;
    const off = clamp(far, -most, most) * smooth(half * 3.6, half * 2, Math.abs(far));
    // A neck begins below the jaw.
    const by = added((y - line) / long) * low + build.neck * smooth(jaw, jaw + tall * 0.25, y) * (1 - low);
    const tilted = off + (mouth - y) * Math.sin(roll);
    const cheeks =
      smooth(tall * 0.95, tall * 0.4, Math.abs(tilted)) * smooth(tall * 0.42, tall * 0.08, Math.abs(y - mouth));
    const beside = smooth(tall * 0.2, tall * 0.6, Math.abs(off)) * smooth(half * 1.5, half * 0.6, Math.abs(off));
    const upright = smooth(jaw, (jaw + line) / 2, y) * smooth(end, Math.min(line, end - tall * 0.4), y);
    const head = (1 / (1 + build.head) - 1) * smooth(line, jaw, y);
    return [
      x + off * (1 / (1 + by) - 1) + clamp(x - faceX, -tall, tall) * head + tilted * slimmer * cheeks,
      y + build.traps * tall * beside * upright + (y - line) * head,
    ];
  };
}

/** The heads of others, which must not change beside somebody. From 0 to 1. */
function headsOf({ photo: { width, height }, face: own, tall }: Body, faces: readonly Face[]): Mask {
  const heads = new Float32Array(width * height);
  for (const { left, right, top, bottom } of faces) {
    const [x, y, high] = [(left + right) / 2, (top + bottom) / 2, bottom - top];
    if (Math.hypot(x - (own.left + own.right) / 2, y - (own.top + own.bottom) / 2) < tall * 0.3) continue;
    const reach = high * 1.6;
    for (let v = Math.max(0, Math.floor(y - reach)); v < Math.min(height, y + reach); v++)
      for (let u = Math.max(0, Math.floor(x - reach)); u < Math.min(width, x + reach); u++) {
        const at = v * width + u;
        const far = Math.hypot((u - x) * 1.15, v - y + high * 0.1) / high;
        heads[at] = Math.max(heads[at] as number, smooth(1.4, 0.75, far));
      }
  }
  return heads;
}

/** Who is seen from the side has an arm there, and no breadth. From 0 to 1. */
const frontOf = ({ pose: { leftShoulder: a, rightShoulder: b }, tall }: Body) =>
  Math.min(a.score, b.score) > 0.25 ? smooth(0.7, 1.5, Math.abs(a.x - b.x) / tall) : 1;

/**
 * How much of a smaller head is bent. Whole columns can make room for a body, so no wall bends around the head; but of head and
 * shoulders they tell little, and a part of a photo has to fit to the rest.
 */
function bentShare(body: Body, isWhole: boolean, calm: number): number {
  const hasCrown = body.head > body.photo.height * 0.02;
  if (!hasCrown) return 0;
  return isBust(body) ? 0.5 + 0.5 * calm : Number(!isWhole) * calm;
}

/** Gives a body another build, by so much of it. Only with `isApart` its waist changes alone: between others it would be a dent. */
export function rebuilt(body: Body, faces: readonly Face[], isApart: boolean, build: Build, amount: number): Photo {
  const by = (value = 0) => value * amount;
  const { shoulders = 0, waist, hips, legs = (hips ?? 0) / 2, neck, head, jaw, traps } = build;
  const calm = calmAround(body);
  const { isWhole } = edgesOf(body);
  const trunk = Number(isApart);
  const places = {
    shoulders: by(shoulders) * (shoulders > 0 ? 0.4 + 0.6 * frontOf(body) : trunk),
    ...{ waist: by(waist) * trunk, hips: by(hips) * trunk, legs: by(legs) * trunk },
    ...{ neck: by(neck), jaw: by(jaw), traps: by(traps) },
    head: Math.max(-0.15, by(head)) * bentShare(body, isWhole, calm.head),
  };
  const photo = bendPerson(body, withOwnHands(body, bent(body, places)), headsOf(body, faces), (y) =>
    y < body.shoulders ? calm.head : calm.trunk,
  );
  const wider = by(build.broad) - (isWhole ? by(head) : 0);
  return grown({ ...body, photo }, faces, wider, isBust(body) ? 0 : by(build.taller), build.heads);
}
