import { clamp } from '../../art/kit/color.ts';
import { ownColours, withoutShine } from '../base/clean-cut.ts';
import type { Face } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness } from '../base/planes.ts';
import { balanced, freshen, wellLit } from '../base/tone.ts';
import { areGrey, strangeness } from '../places/coloured.ts';
import { withoutFlash } from '../places/flash.ts';
import { inPlainLight } from '../places/plain-light.ts';
import type { UserPhoto } from '../user-photo.ts';
import { withRosyHands } from './bleached-hands.ts';
import { leastStrange, withClearFaces } from './clear-faces.ts';
import { inFullLight } from './full-light.ts';
import { inEvenTint, inOwnTone, lightIn } from './own-tone.ts';
import { drawable, type Sitters, sittersIn } from './sitters.ts';

/** How much of each colour there is in middle tones; below 1 is more. */
export type Tone = readonly [number, number, number];
/** An old print: warm enough for skin, while black cloth stays black. */
const sepia: Tone = [0.87, 1, 1.14];

/**
 * Nobody knows the colours of a black and white photo, least of all those of skin: so all of the picture has one tone. Faces
 * become hardly lighter than they are.
 */
export function inOneTone({ data, ...size }: Photo, tone: Tone, seen: number, wanted: number): Photo {
  const darker = clamp(Math.log(wanted) / Math.log(clamp(seen, 0.02, 0.93)), 1, 1.9);
  const inks = tone.map((bend) => Array.from({ length: 256 }, (_, light) => 255 * (light / 255) ** (bend * darker)));
  const out = new Uint8ClampedArray(data.length);
  for (let at = 0; at < data.length; at += 3) {
    const light = Math.round(lightness(data, at));
    for (let part = 0; part < 3; part++) out[at + part] = inks[part]?.[light] as number;
  }
  return { ...size, data: out };
}

/** A photo as all its drawings begin: in clear light, and with those whom it is of. */
export interface Model {
  old: Photo;
  whole: Photo;
  mask: Mask | undefined;
  faces: Face[];
  sitters?: Sitters | undefined;
  /** Those people, cut out. */
  cut?: Photo | undefined;
}

/** From here on, a lamp has more than the warm light that people know from home. */
const leastMixed = 0.042;

async function modelOf(photo: UserPhoto, isPrint: boolean): Promise<Model> {
  const seen = await photo.at();
  const sitters = await sittersIn(photo);
  const strange = sitters && !sitters.isPet ? strangeness({ ...sitters, photo: seen }) : 0;
  // First of all: what is made fresh has more of the colours of signs than any skin. A warm lamp stays: without it, blond hair was pink.
  const old = sitters && strange > leastMixed ? (await inPlainLight({ ...sitters, photo: seen })).photo : seen;
  const { mask, faces } = sitters ?? { mask: await photo.people(), faces: await photo.faces() };
  const calm = mask ? withoutFlash({ photo: old, mask, faces }).photo : old;
  // Once, and hardly: with more contrast, faces had dark eyes, hard shadows, and beards that they don't have.
  const fresh = freshen(calm, 0.2, 1.08);
  const even = mask && faces.length ? balanced(wellLit(fresh, mask, faces), mask, faces) : fresh;
  const [sitter] = faces;
  const lightsNow = sitter ? ([lightIn(even, sitter), lightIn(old, sitter)] as const) : ([0.5, 0.5] as const);
  const lit = isPrint ? inOneTone(even, sepia, ...lightsNow) : even;
  if (!sitters) return { old, whole: lit, mask, faces };
  const clear = inOwnTone(lit, wellLit(old, sitters.mask, faces), sitters);
  const toned = await withClearFaces(clear, old, sitters);
  const whole = await drawable(toned, sitters);
  const cutFrom = (from: Photo) => ({
    ...sitters,
    photo: withoutShine(ownColours(from, sitters.mask), sitters.mask, faces),
  });
  // Few colours make blotches of the light of signs and coloured lamps, and those of black and white photos are nobody's to guess.
  if (strange <= leastStrange || areGrey({ ...sitters, photo: toned }))
    return { old, whole, mask, faces, sitters, cut: withRosyHands(cutFrom(whole).photo, sitters) };
  const plain = await inFullLight(cutFrom(toned));
  return { old, whole, mask, faces, sitters, cut: await drawable(await inEvenTint(plain.photo, sitters), sitters) };
}

const models = new WeakMap<UserPhoto, Map<boolean, Promise<Model>>>();

/** One for all pictures of a photo: change copies only. */
export function sharedModel(photo: UserPhoto, isPrint: boolean): Promise<Model> {
  const known = models.get(photo) ?? new Map<boolean, Promise<Model>>();
  models.set(photo, known);
  const model = known.get(isPrint) ?? modelOf(photo, isPrint);
  known.set(isPrint, model);
  model.catch(() => known.delete(isPrint));
  return model;
}
