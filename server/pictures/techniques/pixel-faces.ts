import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { type Seen, seen, shown, sorter, typical } from '../base/seen.ts';
import type { Ink } from './inks.ts';

/** In which order pixels take turns between two colours, in squares of four a side. */
export const order = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5];

/** So many colours tell what all of them are like. */
const enough = 4000;

export function coloursOf({ data }: Photo, isMeant: (at: number) => boolean = () => true): Seen[] {
  const places: number[] = [];
  for (let at = 0; at < data.length / 3; at++) if (isMeant(at)) places.push(at);
  const step = Math.ceil(places.length / enough);
  return places.filter((_, at) => at % step === 0).map((at) => seen(data, at * 3));
}

/** What skin is like where light falls on it: how red and yellow it is, for its light. */
interface Tint {
  light: number;
  red: number;
  yellow: number;
}

/** Beards and sunglasses tell nothing of skin. */
function tintOf(colours: readonly Seen[], isPrint: boolean): Tint {
  const level = (part: number, among: readonly Seen[]) =>
    among.map((colour) => colour[part] as number).sort((a, b) => a - b)[among.length >> 1] ?? 0;
  const coloured = colours.filter(([, red, yellow]) => red + yellow > 0.05);
  const rich = coloured.length > colours.length * 0.15 ? coloured : colours;
  const light = Math.max(0.1, level(0, rich));
  const [red, yellow] = [level(1, rich), level(2, rich)];
  if (isPrint) return { light, red, yellow };
  return { light, red: Math.max(0.046, red), yellow: clamp(yellow, 0.05, 0.08) };
}

/** Whose skin lies there. */
function nearestFace(faces: readonly Face[], x: number, y: number): number {
  let [found, least] = [0, Number.POSITIVE_INFINITY];
  for (let place = 0; place < faces.length; place++) {
    const { left, right, top, bottom } = faces[place] as Face;
    const far = Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) / (bottom - top);
    if (far < least) {
      found = place;
      least = far;
    }
  }
  return found;
}

/** Nearer to the mouth than to the eyes. */
function isBelowNose({ points }: Face, x: number, y: number): boolean {
  const [[u, v], [s, t]] = [points[13] as Point, points[168] as Point];
  return (x - u) ** 2 + (y - v) ** 2 < (x - s) ** 2 + (y - t) ** 2;
}

interface Heads {
  isPrint: boolean;
  skin: Mask;
  /** Skin and hair. */
  bare: Mask;
  features: Mask;
  lips: Mask;
}

/** From one tone of skin to the next. */
const step = 0.05;
/** How far two tones take turns. */
const mixed = 0.35;

/**
 * Faces and hair in flat tones. Skin has one hue, in even steps that take turns where they meet, or a neck would be camouflage. Eyes,
 * lips, beards and glasses have the photo's own colours.
 */
export function portraits(
  fine: Photo,
  cell: number,
  faces: readonly Face[],
  { skin, bare, features, lips, isPrint }: Heads,
): Photo {
  const { width: w, height: h } = fine;
  const data = fine.data.slice();
  const paint = (models: readonly Seen[], isMeant: (at: number) => boolean) => {
    if (!models.length) return;
    const inks = models.map((model) => shown(model) as Ink);
    const nearestTo = sorter(models);
    for (let at = 0; at < w * h; at++) if (isMeant(at)) data.set(inks[nearestTo(fine.data, at * 3)] as Ink, at * 3);
  };
  const isSkin = (at: number) => (skin[at] as number) > 0.5;
  const isHair = (at: number) => !isSkin(at) && (bare[at] as number) > 0.3;
  paint(typical(coloursOf(fine, isHair), 6 + 4 * faces.length), isHair);
  if (!faces.length) {
    paint(typical(coloursOf(fine, isSkin), 10), isSkin);
    return { ...fine, data };
  }
  const isHere = ({ left, right, top, bottom }: Face, at: number) => {
    const [x, y] = [((at % w) + 0.5) * cell, (Math.floor(at / w) + 0.5) * cell];
    return x > left && x < right && y > top && y < bottom;
  };
  const tints = faces.map((face) =>
    tintOf(
      coloursOf(fine, (at) => isSkin(at) && isHere(face, at)),
      isPrint,
    ),
  );
  for (let at = 0; at < w * h; at++) {
    if (!isSkin(at)) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    const owner = nearestFace(faces, (x + 0.5) * cell, (y + 0.5) * cell);
    const tint = tints[owner] as Tint;
    const own = seen(fine.data, at * 3);
    const drawn = smooth(0.15, 0.45, features[at] as number);
    const turn = (order[(y & 3) * 4 + (x & 3)] as number) / 15 - 0.5;
    const light = Math.round(own[0] / step + turn * mixed * (1 - drawn)) * step;
    // Shade is richer than a photo has it, or it would be grey.
    const much = clamp(own[0] / tint.light) ** 0.7;
    const red = much * tint.red;
    // Around a mouth skin is skin, or a pale lip would have a rim like a clown's.
    const mouth = lips[at] as number;
    const isLow = isBelowNose(faces[owner] as Face, (x + 0.5) * cell, (y + 0.5) * cell);
    const plain = 0.75 * (1 - (isLow ? mouth : drawn));
    // Sore skin around eyes and noses would be a red spot.
    const most = red * 1.15 + 0.65 * mouth * Math.max(0, own[1] - red);
    const ownRed = Math.min(own[1], most);
    // A lid in the shade of a brow would be olive.
    const yellow = much * tint.yellow;
    const ownYellow = Math.min(own[2], 1.15 * yellow);
    data.set(shown([light, ownRed + (red - ownRed) * plain, ownYellow + (yellow - ownYellow) * plain]), at * 3);
  }
  return { ...fine, data };
}
