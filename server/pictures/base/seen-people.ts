import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face } from './faces.ts';
import { see, side as shown } from './parts.ts';
import { type Mask, type Photo, resizeMask } from './photo.ts';
import { pieces, soften } from './planes.ts';
import type { Box } from './things.ts';
import type { View } from './vision.ts';

/** Into so many steps each colour is told apart. */
const steps = 12;

/** What was asked for before. */
const known = new WeakMap<object, Map<string, Uint16Array>>();

/** Each pixel's colour in a calm copy, as one number: it tells so many steps of each part apart. */
export function coloursOf(pixels: Photo['data'], { width, height }: Size, blur: number, steps: number): Uint16Array {
  const ofPhoto = known.get(pixels) ?? new Map<string, Uint16Array>();
  known.set(pixels, ofPhoto);
  const name = `${blur} ${steps}`;
  const before = ofPhoto.get(name);
  if (before) return before;
  const bins = new Uint16Array(width * height);
  for (let part = 0; part < 3; part++) {
    const plane = new Float32Array(bins.length);
    for (let at = 0; at < plane.length; at++) plane[at] = pixels[at * 3 + part] as number;
    const soft = soften(plane, width, height, blur);
    for (let at = 0; at < bins.length; at++)
      bins[at] = (bins[at] as number) * steps + Math.min(steps - 1, Math.floor(((soft[at] as number) * steps) / 255));
  }
  ofPhoto.set(name, bins);
  return bins;
}

/** How much of the ground, and of people, has the colour of each pixel: of what two models agree about. */
function sharesOf(
  pixels: Photo['data'],
  size: Size,
  found: Mask,
  person: Mask,
  blur: number,
): { ground: Mask; people: Mask } {
  const bins = coloursOf(pixels, size, blur, steps);
  const [ground, people] = [new Float32Array(steps ** 3), new Float32Array(steps ** 3)];
  let [all, ours] = [1, 1];
  for (let at = 0; at < bins.length; at++) {
    const [bin, one, other] = [bins[at] as number, found[at] as number, person[at] as number];
    if (Math.max(one, other) < 0.1) {
      ground[bin] = (ground[bin] as number) + 1;
      all++;
    } else if (Math.min(one, other) > 0.9) {
      people[bin] = (people[bin] as number) + 1;
      ours++;
    }
  }
  const shares = [new Float32Array(found.length), new Float32Array(found.length)] as const;
  for (let at = 0; at < found.length; at++) {
    shares[0][at] = (ground[bins[at] as number] as number) / all;
    shares[1][at] = (people[bins[at] as number] as number) / ours;
  }
  return { ground: shares[0], people: shares[1] };
}

/** How likely each pixel has its colour from what both models take for the ground, rather than from people. */
export function likeGround(pixels: Photo['data'], size: Size, found: Mask, person: Mask, blur = 2): Mask {
  const { ground, people } = sharesOf(pixels, size, found, person, blur);
  for (let at = 0; at < ground.length; at++) {
    const here = ground[at] as number;
    ground[at] = here / (here + (people[at] as number) + 2e-4);
  }
  return ground;
}

/** The same from -1 for a colour of people only to 1 for one of the ground only: 0 for what both or neither have. */
export function towardsGround(pixels: Photo['data'], size: Size, found: Mask, person: Mask, blur: number): Mask {
  const { ground, people } = sharesOf(pixels, size, found, person, blur);
  for (let at = 0; at < ground.length; at++) {
    const [here, there] = [ground[at] as number, people[at] as number];
    ground[at] = (here - there) / (here + there + 2e-4);
  }
  return ground;
}

/** Whether an outline holds most of a face's middle. */
export function isSeen(outline: Mask, { width, height }: Size, { left, top, right, bottom }: Box): boolean {
  const [wide, high] = [(right - left) / 4, (bottom - top) / 4];
  let [sum, all] = [0, 0];
  for (let y = Math.max(0, Math.floor(top + high)); y < Math.min(height, bottom - high); y++)
    for (let x = Math.max(0, Math.floor(left + wide)); x < Math.min(width, right - wide); x++) {
      sum += outline[y * width + x] as number;
      all++;
    }
  return sum > all * 0.6;
}

/** What a model has found in a view, as large as the photo; outside the view it is 0. */
export async function inPhoto(found: Mask, view: View, { width: w, height: h }: Size): Promise<Mask> {
  const [width, height] = [Math.round(view.width), Math.round(view.height)];
  const large = await resizeMask(found, { width: shown, height: shown }, width, height);
  const out = new Float32Array(w * h);
  const [left, top] = [Math.round(view.x - view.width / 2), Math.round(view.y - view.height / 2)];
  for (let y = Math.max(0, top); y < Math.min(h, top + height); y++)
    for (let x = Math.max(0, left); x < Math.min(w, left + width); x++)
      out[y * w + x] = large[(y - top) * width + x - left] as number;
  return out;
}

/** What the second model takes for people in a view, as large as the photo. */
export const personIn = async (photo: Photo, view: View): Promise<Mask> =>
  inPhoto((await see(photo, view)).person, view, photo);

/** From this share of an outline on, what is nobody's can't be taken away without harm: it also hides an arm or a hand. */
const mostStrange = 0.15;

/**
 * What an outline holds that is nobody's: the second model has `seen` nobody there, and it isn't in the foreground either, such as a
 * sofa, or it reaches in from a side of the photo, such as a stranger's arm. What people hold ends within the photo or below.
 */
export async function strangeIn(
  photo: Photo,
  outline: Mask,
  faces: readonly Face[],
  foreground: Mask,
  seen: Mask,
): Promise<{ strange: Mask; isTooMuch: boolean } | undefined> {
  const { width, height } = photo;
  // A drawn face is none to it.
  if (!faces.some((face) => isSeen(seen, photo, face))) return undefined;
  const person = await resizeMask(seen, photo, shown, shown);
  const [across, down] = [shown / width, shown / height];
  // It doesn't know all trousers.
  const isBody = (x: number, y: number) =>
    faces.some(({ left, right, top, bottom }) => {
      const aside = Math.abs(x - (left + right) / 2);
      return y > bottom && aside < (bottom - top) * 1.1;
    });
  /** The middle of a cell, in pixels of the photo. */
  const placeOf = (at: number) => [((at % shown) + 0.5) / across, (Math.floor(at / shown) + 0.5) / down] as const;
  const held = Uint8Array.from({ length: shown * shown }, (_, at) => {
    const [x, y] = placeOf(at);
    return Number((outline[Math.floor(y) * width + Math.floor(x)] as number) >= 0.5);
  });
  const all = held.reduce((sum, isIn) => sum + isIn, 1);
  const doubted = held.map((isIn, at) => Number(isIn && (person[at] as number) < 0.55 && !isBody(...placeOf(at))));
  const noses = faces.map(({ left, right, top, bottom }) => {
    const [x, y] = [(left + right) / 2, (top + bottom) / 2];
    return Math.floor(y * down) * shown + Math.floor(x * across);
  });
  const near = await resizeMask(foreground, photo, shown, shown);
  const area = new Float32Array(shown * shown);
  let strange = 0;
  for (const piece of pieces(doubted, shown)) {
    const atSide = piece.filter((at) => at % shown < 2 || at % shown > shown - 3).length;
    const isBehind = piece.reduce((sum, at) => sum + (near[at] as number), 0) < piece.length * 0.1;
    if ((atSide < shown * 0.02 && !isBehind) || noses.some((nose) => piece.includes(nose))) continue;
    strange += piece.length;
    for (const at of piece) area[at] = 1;
  }
  if (!area.includes(1)) return undefined;
  const soft = soften(area, shown, shown, 2).map(
    (value, at) => smooth(0.1, 0.5, value) * smooth(0.85, 0.55, person[at] as number),
  );
  return {
    strange: await resizeMask(soft, { width: shown, height: shown }, width, height),
    isTooMuch: strange > all * mostStrange,
  };
}
