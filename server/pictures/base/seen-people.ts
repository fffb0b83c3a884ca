import { smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face } from './faces.ts';
import { see, side as shown } from './parts.ts';
import { type Mask, type Photo, resizeMask } from './photo.ts';
import { pieces, soften } from './planes.ts';
import type { Box } from './things.ts';
import { ask, look, outputOf, type View } from './vision.ts';

/** How likely each pixel has its colour from what both models take for the ground, rather than from people. */
export function likeGround(
  pixels: ArrayLike<number>,
  { width, height }: Size,
  found: Mask,
  person: Mask,
  blur = 2,
): Mask {
  const steps = 12;
  const colours = [0, 1, 2].map((part) =>
    soften(
      found.map((_, at) => pixels[at * 3 + part] as number),
      width,
      height,
      blur,
    ),
  );
  const bins = new Uint16Array(found.length);
  for (const plane of colours)
    for (let at = 0; at < bins.length; at++)
      bins[at] = (bins[at] as number) * steps + Math.min(steps - 1, Math.floor(((plane[at] as number) * steps) / 256));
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
  return found.map((_, at) => {
    const [here, there] = [(ground[bins[at] as number] as number) / all, (people[bins[at] as number] as number) / ours];
    return here / (here + there + 2e-4);
  });
}

/**
 * Settles what the two models see differently, piece by piece: the colours tell whether it is the ground or a person's. So a
 * wall between a braid and a shoulder goes, and a helmet under an arm stays.
 */
function settle(found: Mask, person: Mask, pixels: Float32Array): void {
  const odds = likeGround(pixels, { width: shown, height: shown }, found, person);
  const settled = (isIn: (at: number) => boolean, isRight: (at: number) => number) => {
    const area = new Float32Array(found.length);
    const doubted = new Uint8Array(found.length).map((_, at) => Number(isIn(at)));
    for (const piece of pieces(doubted, shown))
      if (piece.reduce((sum, at) => sum + isRight(at), 0) > 0) for (const at of piece) area[at] = 1;
    return soften(area, shown, shown, 2).map((value) => smooth(0.1, 0.5, value));
  };
  const at = (plane: Mask, index: number) => plane[index] as number;
  const ground = settled(
    (index) => at(found, index) > 0.5 && at(person, index) < 0.25,
    (index) => at(odds, index) - at(found, index) + 0.2,
  );
  const missed = settled(
    (index) => at(found, index) < 0.5 && at(person, index) > 0.8,
    (index) => at(person, index) - at(odds, index) - 0.6,
  );
  for (let index = 0; index < found.length; index++) {
    const seen = at(person, index);
    const left = at(found, index) * (1 - at(ground, index) * smooth(0.5, 0.2, seen));
    found[index] = Math.max(left, at(missed, index) * smooth(0.5, 0.8, seen));
  }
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

/**
 * Corrects outlines of real people by a second model: it knows ears, locks and earrings, which the first one cuts off where a
 * face fills the photo, and the gaps between them. It doesn't know what people hold, so far from a head it only takes away what
 * looks like the ground.
 */
async function correct(found: Mask, pixels: Float32Array, photo: Photo, view: View, faces: Face[]): Promise<Mask> {
  const [across, down] = [shown / view.width, shown / view.height];
  const { kinds, person } = await see(photo, view);
  const placed = faces.map((face) => {
    const [left, right] = [face.left, face.right].map((x) => (x - view.x) * across + shown / 2) as [number, number];
    const [top, bottom] = [face.top, face.bottom].map((y) => (y - view.y) * down + shown / 2) as [number, number];
    return { left, right, top, bottom, tall: face.bottom - face.top };
  });
  // A drawn face is none to it.
  const size = { width: shown, height: shown };
  const known = placed.filter((face) => isSeen(face.tall * down > shown / 8 ? kinds[3] : person, size, face));
  if (!known.length) return person;
  settle(found, person, pixels);
  for (const { left, right, top, bottom, tall } of known) {
    if (tall * down <= shown / 8) continue;
    const [x, y] = [(left + right) / 2, (top + bottom) / 2];
    // Farther down, a single person may hold what it takes for the ground.
    const reach = faces.length > 1 ? 4 : 2.2;
    const isSmall = tall * down < shown / 4;
    for (let at = 0; at < found.length; at++) {
      // Hair is longer than wide; what is farther beside a face is often somebody else's.
      const [aside, below] = [((at % shown) - x) / across / tall, (Math.floor(at / shown) - y) / down / tall];
      // Around small faces it takes a wall for hair.
      const head = isSmall
        ? 0
        : smooth(1.35, 0.95, Math.hypot(1.6 * aside, below)) * smooth(0.3, 0.9, person[at] as number);
      // What shows between locks, below a chin or beside a ponytail is only known to it as well.
      const gap = smooth(reach, reach * 0.8, Math.hypot(aside, below)) * smooth(0.35, 0.1, person[at] as number);
      found[at] = Math.max((found[at] as number) * (1 - gap), head);
    }
  }
  return person;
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
  // What shows between two people or between legs is small.
  const gaps = held.map((isIn, at) => Number(isIn && (near[at] as number) < 0.25 && (person[at] as number) < 0.65));
  for (const piece of pieces(gaps, shown))
    if (piece.length < shown * shown * 0.004) for (const at of piece) area[at] = 1;
  if (!area.includes(1)) return undefined;
  const soft = soften(area, shown, shown, 2).map(
    (value, at) => smooth(0.1, 0.5, value) * smooth(0.85, 0.55, person[at] as number),
  );
  return {
    strange: await resizeMask(soft, { width: shown, height: shown }, width, height),
    isTooMuch: strange > all * mostStrange,
  };
}

/** What the models see as people in a view: together, and the second one alone. */
export async function lookAt(photo: Photo, view: View, faces: Face[]): Promise<{ found: Mask; person: Mask }> {
  const pixels = look(photo, view, shown);
  const found = outputOf(await ask('selfie', shown, pixels), shown * shown);
  const person = await correct(found, pixels, photo, view, faces);
  return { found: await inPhoto(found, view, photo), person: await inPhoto(person, view, photo) };
}
