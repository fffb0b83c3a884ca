import { clamp } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { apart, nearest, type Seen, seen, shown, sorter, typical } from '../base/seen.ts';
import type { Ink } from './inks.ts';

/** So many colours tell what all of them are like. */
const enough = 4000;

export function coloursOf({ data }: Photo, isMeant: (at: number) => boolean = () => true): Seen[] {
  const places: number[] = [];
  for (let at = 0; at < data.length / 3; at++) if (isMeant(at)) places.push(at);
  const step = Math.ceil(places.length / enough);
  return places.filter((_, at) => at % step === 0).map((at) => seen(data, at * 3));
}

/** Wider than its face, for ears and a hat's brim. */
function isIn({ left, right, top, bottom }: Face, x: number, y: number, share = 1): boolean {
  const across = (x - (left + right) / 2) / (right - left);
  const down = (y - (top + bottom) / 2) / (bottom - top);
  return (across * 1.7) ** 2 + (down * 1.6) ** 2 < share ** 2;
}

/** How many tones skin and hair have, from shade to light. */
const tones = 12;

/** One hue in even steps, as pixel artists mix it: shade is cooler, light is warmer. A pink cheek among others would be a sore. */
function rampOf(colours: readonly Seen[], isPrint: boolean): Seen[] {
  if (!colours.length) return [];
  const level = (part: number, share: number, among = colours) =>
    among.map((colour) => colour[part] as number).sort((a, b) => a - b)[
      Math.floor((among.length - 1) * share)
    ] as number;
  const middle = level(0, 0.5);
  // Under a hard lamp, dark skin shines white.
  const light = Math.min(level(0, 0.97), middle + 0.34);
  // Beards and sunglasses tell nothing of skin.
  const coloured = colours.filter(([, red, yellow]) => red + yellow > 0.05);
  const rich = coloured.length > colours.length * 0.15 ? coloured : colours;
  const [red, yellow] = isPrint
    ? [level(1, 0.5), level(2, 0.5)]
    : [Math.max(0.034, level(1, 0.5, rich)), clamp(level(2, 0.5, rich), 0.034, 0.074)];
  const turns = isPrint ? 0 : 1;
  // What is much darker is a beard, and has colours of its own.
  const dark = Math.max(level(0, 0.04), middle * 0.5);
  return Array.from({ length: tones }, (_, at): Seen => {
    const tone = at / (tones - 1);
    const own = dark + (light - dark) * tone;
    // Shade has less of every colour.
    const much = clamp(own / middle, 0.45, 1);
    return [own, much * (1.1 * red + 0.02 * turns * (0.5 - tone)), much * (yellow + 0.012 * turns * (tone - 0.5))];
  });
}

/** Light alone tells a tone of skin: by its colours, a pink cheek would be in the shade. */
function toneIn(ramp: readonly Seen[], light: number): number {
  const [first, last] = [ramp[0]?.[0] ?? 0, ramp.at(-1)?.[0] ?? 1];
  const place = Math.round(((light - first) / Math.max(0.01, last - first)) * (ramp.length - 1));
  return clamp(place, 0, ramp.length - 1);
}

/** Where there is no tone. */
const none = 255;

/** Each tone as most of those around it have it: a few pixels in another one are a spot on a cheek. `isFine` are eyes and lips, which stay. */
function withoutSpots(found: Uint8Array, w: number, isFine: (at: number) => boolean): Uint8Array {
  const near: number[] = [];
  return found.map((own, at) => {
    if (own === none || isFine(at)) return own;
    near.length = 0;
    for (let row = at - w; row <= at + w; row += w)
      for (let beside = row - 1; beside <= row + 1; beside++) {
        const tone = found[beside] ?? none;
        if (tone !== none) near.push(tone);
      }
    return near.sort((a, b) => a - b)[near.length >> 1] as number;
  });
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

/** Eyes, teeth and beards are this far from any tone of skin, and lips only so far: elsewhere that would be a red spot. */
const [unlikeSkin, unlikeLips] = [0.06, 0.05];

/** A wall's light on a neck or beside an eye is no colour of theirs: beards are brown to grey, and eyes at most blue. */
const bearded = ([light, red, yellow]: Seen, ramp: readonly Seen[]): Seen => {
  const [, mostRed, mostYellow] = ramp[tones >> 1] ?? [0, 0.05, 0.05];
  return [light, clamp(red, 0, mostRed), clamp(yellow, 0.005, 1.15 * mostYellow)];
};
const eyed = ([light, red, yellow]: Seen): Seen => [
  light,
  yellow < 0 ? Math.min(red, 0.01) : red,
  Math.max(yellow, -0.05),
];

/** Whether a place lies between the corners of a mouth. */
function isMouth({ points }: Face, x: number, y: number): boolean {
  const [[left], [right], [, top], [, bottom]] = [61, 291, 0, 17].map((at) => points[at]) as [
    Point,
    Point,
    Point,
    Point,
  ];
  return x > left && x < right && y > top && y < bottom;
}

interface Heads {
  isPrint: boolean;
  skin: Mask;
  /** Skin and hair. */
  bare: Mask;
  features: Mask;
}

/**
 * Faces and hair in flat tones without taking turns, which would blur eyes and glasses. Each face has a ramp of its own, and a few more
 * colours for what isn't skin; arms and hands take the one that is most like them.
 */
export function portraits(
  fine: Photo,
  cell: number,
  faces: readonly Face[],
  { skin, bare, features, isPrint }: Heads,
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
  const placeOf = (at: number) => [((at % w) + 0.5) * cell, (Math.floor(at / w) + 0.5) * cell] as const;
  const isHere = (face: Face, at: number, share = 1) => isIn(face, ...placeOf(at), share);
  const ramps = faces.map((face) =>
    rampOf(
      coloursOf(fine, (at) => isSkin(at) && isHere(face, at, 0.75)),
      isPrint,
    ),
  );
  paint(typical(coloursOf(fine, isHair), 6 + 4 * faces.length), isHair);
  if (!ramps.length) paint(typical(coloursOf(fine, isSkin), 10), isSkin);
  if (ramps.length) {
    const inks = ramps.map((ramp) => ramp.map((tone) => shown(tone) as Ink));
    const owners = new Uint8Array(w * h);
    const found = new Uint8Array(w * h).fill(none);
    for (let at = 0; at < w * h; at++) {
      if (!isSkin(at)) continue;
      owners[at] = nearestFace(faces, ...placeOf(at));
      found[at] = toneIn(ramps[owners[at] as number] as Seen[], seen(fine.data, at * 3)[0]);
    }
    for (const [at, tone] of withoutSpots(found, w, (place) => (features[place] as number) >= 0.3).entries())
      if (tone !== none) data.set(inks[owners[at] as number]?.[tone] as Ink, at * 3);
  }
  for (const [place, face] of faces.entries()) {
    const ramp = ramps[place] as Seen[];
    const middle = ramp[tones >> 1]?.[0] ?? 0;
    const isOther = (at: number) => {
      if (!isSkin(at) || !isHere(face, at, 1.5)) return false;
      const own = seen(fine.data, at * 3);
      // A shine on a forehead is skin as well, but not a wall behind glasses.
      if ((features[at] as number) < 0.3 && own[0] > middle && own[1] > -0.01) return false;
      const least = isMouth(face, ...placeOf(at)) ? unlikeLips : unlikeSkin;
      return apart(own, ramp[nearest(own, ramp)] ?? own) > least;
    };
    // Eyes have their own colours, whatever a beard or a neck in the shade has.
    for (const isFine of [false, true]) {
      const isMeant = (at: number) => (features[at] as number) >= 0.3 === isFine && isOther(at);
      const own = typical(coloursOf(fine, isMeant), 8).map((colour) => (isFine ? eyed(colour) : bearded(colour, ramp)));
      paint([...ramp, ...own], isMeant);
    }
    // Among tones of skin, a mouth had gaps in its teeth and lips on one side only.
    const isLips = (at: number) => isSkin(at) && (features[at] as number) >= 0.3 && isMouth(face, ...placeOf(at));
    paint(typical(coloursOf(fine, isLips), 7), isLips);
  }
  return { ...fine, data };
}
