import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Photo } from '../../base/photo.ts';
import { bendPerson, type Way } from './bend-person.ts';
import type { Body } from './body.ts';
import { grown } from './grown.ts';
import { withOwnHands } from './hands.ts';

/** What a body becomes, as shares of what it is now: below 0 it gets slimmer. */
export interface Build {
  /** All but the head. */
  broad?: number;
  taller?: number;
  /** What is added to that in single places. */
  shoulders?: number;
  waist?: number;
  hips?: number;
  legs?: number;
  neck?: number;
  /** From the cheeks to the chin. */
  jaw?: number;
  /** How far the line between neck and shoulders rises, in heights of the face. */
  traps?: number;
}

/** What changes in single places, in one smooth bend, so that no part of a body swells alone. */
function bent(body: Body, build: Required<Omit<Build, 'broad' | 'taller'>>): Way {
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
    return [x + off * (1 / (1 + by) - 1) + tilted * slimmer * cheeks, y + build.traps * tall * beside * upright];
  };
}

/** Gives a body another build, by so much of it. With `isApart` nobody touches it: else all who are there change alike, as a whole. */
export function rebuilt(body: Body, faces: readonly Face[], isApart: boolean, build: Build, amount: number): Photo {
  const by = (value = 0) => value * amount;
  const { shoulders, waist, hips, legs = (hips ?? 0) / 2, neck, jaw, traps } = build;
  const places = {
    ...{ shoulders: by(shoulders), waist: by(waist), hips: by(hips), legs: by(legs) },
    ...{ neck: by(neck), jaw: by(jaw), traps: by(traps) },
  };
  const photo = isApart ? bendPerson(body, withOwnHands(body, bent(body, places))) : body.photo;
  return grown({ ...body, photo }, faces, by(build.broad), by(build.taller));
}
