import { smooth } from '../../../art/kit/color.ts';
import type { Way } from './bend-person.ts';
import type { Body } from './body.ts';

/** What changes in a body, as shares of what it is now: below 0 it gets slimmer or smaller. */
export interface Figure {
  shoulders?: number;
  chest?: number;
  waist?: number;
  hips?: number;
  legs?: number;
  /** How much longer it gets. */
  taller?: number;
}

/** Smoothly from one value to the next; beyond the ends they stay. */
function along(stops: readonly (readonly [at: number, value: number])[], at: number): number {
  const next = stops.findIndex(([place]) => at < place);
  if (next <= 0) return stops.at(next ? -1 : 0)?.[1] ?? 0;
  const [[from, a], [to, b]] = [stops[next - 1], stops[next]] as [[number, number], [number, number]];
  return a + (b - a) * smooth(from, to, at);
}

/**
 * Makes a body taller: the head rises as it is, as far as there is room above it. Where there is little, legs get longer for
 * what the trunk loses.
 */
function lengthened({ face, tall, head, hips, feet }: Body, by: number): Way {
  const chin = face.bottom + tall * 0.1;
  // What comes near the photo's edge moves less: a head there would be pressed flat.
  const raised = Math.min(by * (feet - chin), Math.max(0, head - tall * 0.25) / 3.4);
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

/** Gives a body another figure, by so much of it. */
export function shaped(body: Body, figure: Figure, amount: number): Way {
  const { face, tall, shoulders, waist, hips, feet, middle, half, pose } = body;
  const long = hips - shoulders;
  // Where the photo ends soon below the waist, arms would bend inwards and out again.
  const room = 0.35 + 0.65 * smooth(1, 2.6, (feet - waist) / tall);
  const slimmer = (by = 0) => (by < 0 ? by * room : by);
  const stops = [
    [face.bottom - tall * 0.05, 0],
    [shoulders + tall * 0.12, figure.shoulders ?? 0],
    [shoulders + long * 0.35, slimmer(figure.chest)],
    [waist, slimmer(figure.waist)],
    [hips, slimmer(figure.hips)],
    [hips + long * 0.9, slimmer(figure.legs)],
  ] as const;
  // At the lower edge of a photo nothing moves: too short a trunk would look like a pear.
  const widest = amount * smooth(0.6, 2, (feet - shoulders) / tall);
  // A hand held away from the body stays as it is: its fingers are too thin to be moved.
  const hands = [pose.leftWrist, pose.rightWrist].filter(
    (hand) => hand.score > 0.3 && Math.abs(hand.x - middle(hand.y)) > half * 1.5,
  );
  const farFrom = (hand: { x: number; y: number }, x: number, y: number) =>
    smooth(tall * 0.8, tall * 1.6, Math.hypot(x - hand.x, y - hand.y));
  const lengthen = lengthened(body, (figure.taller ?? 0) * amount);
  return (x, y) => {
    const [u, v] = lengthen(x, y);
    const by = 1 / (1 + along(stops, v) * widest) - 1;
    return [u + (u - middle(v)) * by * hands.reduce((free, hand) => free * farFrom(hand, x, y), 1), v];
  };
}
