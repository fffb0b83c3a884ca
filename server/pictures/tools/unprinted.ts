import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { noise } from '../../art/kit/random.ts';
import { shrunk, stretched } from '../../art/kit/scaled.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { apart, type Seen, typicalAndRare } from '../base/seen.ts';
import type { Colours } from './colours.ts';

/** How often the colours of a print and the light on them are told from each other, and how many colours it has. */
const [rounds, most] = [5, 10];
/** Folds below a print are seen so far at most: what differs more is left of the print. */
const deepest = 0.1;

const boxes = 64;
const boxOf = (value: number, low: number, high: number) =>
  Math.min(boxes - 1, Math.max(0, Math.floor(((value - low) / (high - low)) * boxes)));

/** Finds the colour of a print that is most like another one, and how unlike they are. Alike ones are only looked up once. */
function finder(prints: readonly Seen[]) {
  const found = new Uint8Array(boxes ** 3).fill(255);
  const offs = new Float32Array(boxes ** 3);
  const boxAt = (light: number, red: number, yellow: number): number => {
    const box = (boxOf(light, 0, 1.3) * boxes + boxOf(red, -0.3, 0.35)) * boxes + boxOf(yellow, -0.35, 0.3);
    if (found[box] === 255) {
      let best = Number.POSITIVE_INFINITY;
      for (let at = 0; at < prints.length; at++) {
        const off = apart([light, red, yellow], prints[at] as Seen, 1);
        if (off < best) [best, found[box]] = [off, at];
      }
      offs[box] = best;
    }
    return box;
  };
  return { found, offs, boxAt };
}

const colourIn = ({ light, red, yellow }: Colours, at: number, times: number): Seen => [
  (light[at] as number) / times,
  (red[at] as number) / times,
  (yellow[at] as number) / times,
];

/** The colours of a print as they are in the same light everywhere, and the broad light on it. */
function printIn(small: Colours, cover: Mask, w: number, h: number, far: number): { prints: Seen[]; broad: Mask } {
  const places = [...cover.keys()].filter((at) => (cover[at] as number) > 0.95);
  // Most prints are as bright in one place as in another: what differs from afar is shade.
  const [near, weight] = [
    soften(
      small.light.map((value, at) => value * (cover[at] as number)),
      w,
      h,
      far * 2,
    ),
    soften(cover, w, h, far * 2),
  ];
  const usual = places.reduce((sum, at) => sum + (small.light[at] as number), 0) / Math.max(1, places.length);
  let broad: Mask = near.map((value, at) =>
    clamp((value / Math.max(0.01, weight[at] as number) / Math.max(0.01, usual)) ** 0.7, 0.5, 1.5),
  );
  let prints = typicalAndRare(
    places.map((at) => colourIn(small, at, broad[at] as number)),
    most,
  );
  for (let round = 0; round < rounds; round++) {
    const sums = prints.map((): [number, number, number, number] => [0, 0, 0, 0]);
    const [lit, all] = [new Float32Array(cover.length), new Float32Array(cover.length)];
    const { found, boxAt } = finder(prints);
    for (const at of places) {
      const own = colourIn(small, at, broad[at] as number);
      const which = found[boxAt(...own)] as number;
      const sum = sums[which] as [number, number, number, number];
      for (let part = 0; part < 3; part++) sum[part] = (sum[part] as number) + (own[part] as number);
      sum[3]++;
      const usual = (prints[which] as Seen)[0];
      lit[at] = (small.light[at] as number) * usual;
      all[at] = usual * usual;
    }
    prints = prints.map((print, at) => {
      const [light, red, yellow, count] = sums[at] as [number, number, number, number];
      return count ? [light / count, red / count, yellow / count] : print;
    });
    const [seen, known] = [soften(lit, w, h, far), soften(all, w, h, far)];
    broad = seen.map((value, at) => clamp((value + 0.01) / ((known[at] as number) + 0.01), 0.4, 1.6));
  }
  return { prints, broad };
}

/** Where a print is: its colours jump there, also in the same light. */
function printedAt({ light, red, yellow }: Colours, cover: Mask, w: number, h: number, tall: number): Mask {
  const jumps = new Float32Array(cover.length);
  const far = Math.max(1, Math.round(tall / 22));
  for (let at = 0; at < jumps.length; at++)
    for (const to of [at + far, at + far * w]) {
      if ((cover[at] as number) < 0.97 || (cover[to] ?? 0) < 0.97) continue;
      const [from, other] = [light[at] as number, light[to] as number];
      const times = clamp(other / Math.max(0.05, from), 0.5, 2);
      const [r, y] = [red[to] as number, yellow[to] as number];
      const hue = Math.min(
        Math.hypot((red[at] as number) - r, (yellow[at] as number) - y),
        Math.hypot((red[at] as number) * times - r, (yellow[at] as number) * times - y),
      );
      const off = Math.max(smooth(0.015, 0.03, hue), smooth(0.1, 0.16, Math.abs(from - other)));
      jumps[at] = Math.max(jumps[at] as number, off);
      jumps[to] = Math.max(jumps[to] as number, off);
    }
  return soften(jumps, w, h, tall / 14).map((value) => smooth(0.06, 0.3, value));
}

/** Folds that nobody sees below a print, as they might be: on one side lighter, on the other darker. In heights of a face. */
function foldAt(x: number, y: number): number {
  const along = y * 0.5 - x * 0.12;
  const slope = (noise(x * 1.5 + 0.9 * noise(x * 0.7, along, 3), along, 7) - 0.5) * 9;
  return slope * Math.exp(-slope * slope) * Math.max(0, noise(x * 0.9, y * 0.7, 11) - 0.15);
}

/** The light on printed cloth, 1 where it is as usual. Between the flowers of a print it has all that the photo shows. */
export function lightOnPrint(
  { light, red, yellow }: Colours,
  worn: Mask,
  { width: w, height: h }: Size,
  tall: number,
): Mask {
  const by = Math.max(1, Math.floor(tall / 40));
  const [sw, sh, high] = [Math.ceil(w / by), Math.ceil(h / by), tall / by];
  const [l, r, y, cover] = [light, red, yellow, worn].map((plane) => shrunk(plane, w, h, by)) as [
    Mask,
    Mask,
    Mask,
    Mask,
  ];
  const small = { light: l, red: r, yellow: y };
  const { prints, broad } = printIn(small, cover, sw, sh, high / 3);
  const printed = printedAt(small, cover, sw, sh, high);
  const plain = printed.map((value, at) => (1 - value) * smooth(0.8, 1, cover[at] as number));
  const near = plain.map((value, at) => value * (l[at] as number));
  const [plainLight, plainNear] = [soften(near, sw, sh, high / 8), soften(plain, sw, sh, high / 8)];
  const [calm, hidden, usual] = [
    broad,
    printed.map((value, at) => Math.max(value, smooth(0.1, 0.02, plainNear[at] as number))),
    plainLight.map((value, at) => value / Math.max(1e-4, plainNear[at] as number)),
  ].map((plane) => stretched(plane, w, h, by)) as [Mask, Mask, Mask];

  const { found, offs, boxAt } = finder(prints);
  const [lit, all] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < lit.length; at++) {
    if (!worn[at]) continue;
    if ((worn[at] as number) < 0.3 || !hidden[at]) continue;
    const times = calm[at] as number;
    const box = boxAt((light[at] as number) / times, (red[at] as number) / times, (yellow[at] as number) / times);
    const print = (prints[found[box] as number] as Seen)[0];
    // Between two colours of a print there is a third one.
    const sure = smooth(0.14, 0.05, offs[box] as number) * (worn[at] as number) + 1e-4;
    lit[at] = sure * (light[at] as number) * print;
    all[at] = sure * print * print;
  }
  const [litNear, allNear] = [soften(lit, w, h, tall / 20), soften(all, w, h, tall / 20)];
  return calm.map((value, at) => {
    if ((worn[at] as number) < 0.02) return 1;
    const isHidden = hidden[at] as number;
    const below = ((litNear[at] as number) + 2e-3 * value) / ((allNear[at] as number) + 2e-3) - value;
    const fold = isHidden ? 0.5 * foldAt((at % w) / tall, Math.floor(at / w) / tall) : 0;
    // Of black cloth a photo has more noise than folds.
    const around = usual[at] as number;
    const own = clamp(((light[at] as number) - around) / Math.max(0.35, around), -0.4, 0.4) * smooth(0.2, 0.5, around);
    return value + (deepest * Math.tanh(below / deepest) + fold) * isHidden + own * (1 - isHidden);
  });
}
