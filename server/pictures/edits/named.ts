import type { Size } from '../../art/kit/picture.ts';
import { readEdit, sideIn } from '../../words/edits.ts';
import type { ThingName } from '../../words/table.ts';
import { drawnMask, type Mask, type Photo, resizeMask } from '../base/photo.ts';
import { grow, pieces } from '../base/planes.ts';
import { areaOf, type Box, thingsIn } from '../base/things.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { everybody } from './bodies.ts';
import { croppedAway } from './cropped-away.ts';
import { withoutPainted } from './removal.ts';

/** The rows that the detector has for things of which words speak. */
const kinds: Partial<Record<ThingName, readonly number[]>> = {
  bicycle: [1],
  car: [2, 7],
  sportsCar: [2],
  motorcycle: [3],
  bus: [5],
  truck: [7],
  boat: [8],
  ship: [8],
  bench: [13],
  bird: [14],
  cat: [15],
  dog: [16],
  horse: [17],
  sheep: [18],
  cow: [19],
  umbrella: [25],
  ball: [32],
  kite: [33],
  cup: [41],
};

/** Less of a photo is nobody. */
const least = 0.0015;
/** The share of a photo that a tourist far behind somebody takes. */
const small = 0.02;

const ovalsIn = (frames: readonly Box[], size: Size): Promise<Mask> => {
  const ovals = frames.map(({ left, top, right, bottom }) => {
    const [x, y, wide, high] = [(left + right) / 2, (top + bottom) / 2, (right - left) / 2, (bottom - top) / 2];
    return `<ellipse cx="${x}" cy="${y}" rx="${wide}" ry="${high}"/>`;
  });
  return drawnMask(ovals.join(''), size);
};

/** Everybody who isn't what the photo is of. */
async function passersBy(user: UserPhoto): Promise<Mask> {
  const [photo, all, foreground] = [await user.at(), await everybody(user), await user.foreground()];
  const { width: w, height: h } = photo;
  const meant = grow(foreground, w, h, Math.max(w, h) / 100);
  const isFar = Uint8Array.from(all, (value, at) => Number(value > 0.5 && (meant[at] as number) < 0.3));
  const stroke = new Float32Array(all.length);
  for (const piece of pieces(isFar, w)) if (piece.length > all.length * least) for (const at of piece) stroke[at] = 1;
  // Some are too small or too far out of focus for all but the detector. It misses others, so alone it only tells of small ones.
  const most = all.length * (stroke.includes(1) ? 1 : small);
  const frames = (await thingsIn(user)).filter((one) => one.kind === 0 && areaOf(one) < most);
  const seen = await ovalsIn(
    frames.filter(({ left, top, right, bottom }) => {
      const middle = Math.round((top + bottom) / 2) * w + Math.round((left + right) / 2);
      return (meant[middle] as number) < 0.3;
    }),
    photo,
  );
  return stroke.map((value, at) => Math.max(value, (seen[at] as number) * (1 - (meant[at] as number))));
}

/** The photo without what a wish names: a thing that can be recognised, or else people who only pass by. */
export async function withoutNamed(user: UserPhoto, wish: string, longest: number): Promise<Photo> {
  const photo = await user.at();
  const named = readEdit(wish).things.flatMap(({ name }) => kinds[name] ?? []);
  const frames = (await thingsIn(user)).filter(({ kind }) => named.includes(kind));
  const side = sideIn(wish);
  if (side && !named.length) return croppedAway(user, side, longest);
  const stroke = await (named.length ? ovalsIn(frames, photo) : passersBy(user));
  if (!stroke.some((value) => value > 0.5)) throw new Refusal('To take something out, paint over it with “Removal”.');
  const { width, height } = await user.at(longest);
  return withoutPainted(user, await resizeMask(stroke, photo, width, height), longest);
}
