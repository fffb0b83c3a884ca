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
  /** The size of the head; shoulders and chest move up after it. */
  head?: number;
  /** The size of head and trunk; the legs make up for it. Where there are none, the trunk does. */
  upper?: number;
}

/** Smoothly from one value to the next; beyond the ends they stay. */
function along(stops: readonly (readonly [at: number, value: number])[], at: number): number {
  const next = stops.findIndex(([place]) => at < place);
  if (next <= 0) return stops.at(next ? -1 : 0)?.[1] ?? 0;
  const [[from, a], [to, b]] = [stops[next - 1], stops[next]] as [[number, number], [number, number]];
  return a + (b - a) * smooth(from, to, at);
}

/** Makes all above a line smaller; what lies between it and its end is stretched, so that the body stays as long. */
function lengthened({ tall, head, middle }: Body, size: number, line: number, end: number): Way {
  const top = head - 2;
  const raised = top + (line - top) * size;
  return (x, y) => {
    if (y > end) return [x, y];
    if (y < top) return [x + (x - middle(top)) * (1 / size - 1) * smooth(top - tall * 0.8, top, y), y];
    const v = y < raised ? top + (y - top) / size : line + ((y - raised) * (end - line)) / (end - raised);
    const times = size + (1 - size) * smooth(raised, raised + tall * 0.5, y);
    return [middle(v) + (x - middle(v)) / times, v];
  };
}

/** Gives a body another figure, by so much of it. */
export function shaped(body: Body, figure: Figure, amount: number): Way {
  const { face, tall, shoulders, waist, hips, feet, middle } = body;
  const long = hips - shoulders;
  const stops = [
    [face.bottom - tall * 0.05, 0],
    [shoulders + tall * 0.12, figure.shoulders ?? 0],
    [shoulders + long * 0.35, figure.chest ?? 0],
    [waist, figure.waist ?? 0],
    [hips, figure.hips ?? 0],
    [hips + long * 0.9, figure.legs ?? 0],
  ] as const;
  // At the lower edge of a photo nothing moves: too short a trunk would look like a pear.
  const widest = amount * smooth(0.6, 2, (feet - shoulders) / tall);
  const hasLegs = feet - hips > long * 0.7;
  // Without legs the neck gets longer, too: much of that makes a doll.
  const lengthen = figure.upper
    ? lengthened(body, 1 + figure.upper * amount * (hasLegs ? 1 : 0.55), hasLegs ? hips : face.bottom, feet)
    : lengthened(body, 1 + (figure.head ?? 0) * amount, face.bottom, Math.max(waist, shoulders + tall * 0.6));
  return (x, y) => {
    const [u, v] = lengthen(x, y);
    return [u + (u - middle(v)) * (1 / (1 + along(stops, v) * widest) - 1), v];
  };
}
