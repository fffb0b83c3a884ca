import { clamp, smooth } from '../../../art/kit/color.ts';

/** Half of the upper teeth from the middle outwards: where each ends, and how high it is, in widths of a mouth at rest. */
const teeth = [
  { to: 0.165, height: 0.2 },
  { to: 0.29, height: 0.18 },
  { to: 0.4, height: 0.19 },
  { to: 0.48, height: 0.165 },
  { to: 0.55, height: 0.145 },
] as const;
const enamel = [240, 228, 207] as const;

const blend = (a: readonly number[], b: readonly number[], share: number) =>
  a.map((value, part) => value + ((b[part] as number) - value) * share) as [number, number, number];

/** The same as `insideMouth` for drawn people: one white row of teeth, a tongue, and a line of ink around them. */
export function insideDrawnMouth(_: number, y: number, depth: number, sharp: number): [number, number, number] {
  const ink = [46, 16, 20];
  const isTongue = smooth(0.66 - sharp, 0.66 + sharp, y / depth) * smooth(0.2, 0.3, depth);
  const inside = blend([74, 22, 30], [186, 74, 78], isTongue);
  const shown = blend(inside, [250, 244, 234], smooth(0.16 + sharp, 0.16 - sharp, y));
  return blend(shown, ink, smooth(0.035, 0.02, depth - y));
}

/**
 * The colour inside an opened mouth, from 0 to 255, as in even light. `x`: from the middle outwards; `y`: down from the
 * upper lip; `depth`: how far the mouth is open there; `sharp`: a pixel's size. All in widths of a mouth at rest.
 */
export function insideMouth(x: number, y: number, depth: number, sharp: number): [number, number, number] {
  const out = Math.abs(x);
  const tongue = smooth(0.55, 1, y / depth) * smooth(0.5, 0.1, out) * smooth(0.12, 0.3, depth);
  const dim = 1 - 0.3 * clamp(0.25 + depth * 0.8, 0.25, 0.5);
  const back = [(58 + 105 * tongue) * dim, (24 + 42 * tongue) * dim, (26 + 46 * tongue) * dim] as const;
  const place = teeth.findIndex(({ to }) => out < to);
  const own = teeth[place];
  if (!own) return [...back];
  const from = teeth[place - 1]?.to ?? 0;
  const across = (out - from) / (own.to - from);
  // Their upper end is behind the lip, their lower end is round.
  const low = own.height - 0.03 - 0.022 * Math.abs(across * 2 - 1) ** 4;
  const tooth = smooth(low + sharp, low - sharp, y);
  const gap = Math.min(out - from + (place ? 0 : 0.004), own.to - out);
  const round = (0.86 + 0.14 * smooth(0, 0.035, gap)) * (1 - 0.1 * smooth(0.6, 1, y / low));
  const light = round * (1 - 0.62 * smooth(0.12, 0.56, out)) * (0.74 + 0.26 * smooth(0, 0.09, y));
  const shade = (part: 0 | 1 | 2) => enamel[part] * light * tooth + back[part] * (1 - tooth);
  return [shade(0), shade(1), shade(2)];
}
