import { clamp } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
import { lightness, middleOf } from '../base/planes.ts';
import { isSeen } from '../base/seen-people.ts';
import { withCalmHair } from '../places/calm-hair.ts';
import { coloured } from '../places/coloured.ts';
import type { People } from '../places/frame.ts';
import { cutOut } from '../places/in-place.ts';
import { Refusal } from '../refusal.ts';
import { UserPhoto } from '../user-photo.ts';
import { tornHatOf, withHat } from './hat.ts';
import { headshotOf } from './headshot.ts';
import { withoutOthers } from './own-body.ts';
import { withWholeHair } from './whole-hair.ts';

/** A hat that a selfie cuts off: `torn` if nobody can tell where it ends. Then all that the selfie shows stays around it. */
export type Hat = 'whole' | 'torn' | undefined;

/** Whose face a selfie shows, alone, as a photo for all looks. */
export interface Alone {
  photo: UserPhoto;
  hat?: Hat;
}

async function findAlone(selfie: UserPhoto, form: Size): Promise<Alone> {
  const headshot = await headshotOf(selfie, form);
  const found = await headshot.find('alone-14', async (): Promise<{ people?: People; hat?: Hat }> => {
    const [photo, mask, all] = [await headshot.at(), await headshot.people(), await headshot.faces()];
    // A print on a shirt may pass for a face.
    const faces = mask ? all.filter((face) => isSeen(mask, photo, face)) : [];
    if (!mask || !faces.length) return {};
    const people = { photo, mask, faces };
    const hat = await tornHatOf(people);
    const front = await headshot.foreground();
    if (!hat) return { people: await withoutOthers(await withWholeHair(people, front)) };
    const whole = withHat(people, hat, front);
    return whole ? { people: whole, hat: 'whole' } : { people: { ...people, mask: mask.slice().fill(1) }, hat: 'torn' };
  });
  const { people, hat } = found;
  return { photo: people ? await UserPhoto.of(people, true, hat !== undefined) : headshot, hat };
}

const known = new WeakMap<UserPhoto, Map<string, Promise<Alone>>>();

/** Found once for all portraits of a set, with all that looks then find in it. */
export function aloneIn(selfie: UserPhoto, form: Size): Promise<Alone> {
  const forms = known.get(selfie) ?? new Map<string, Promise<Alone>>();
  known.set(selfie, forms);
  const name = `${form.width}-${form.height}`;
  const alone = forms.get(name) ?? findAlone(selfie, form);
  forms.set(name, alone);
  alone.catch(() => forms.delete(name));
  return alone;
}

/** What a selfie shows, and who is cut out of it. */
export interface Sitter {
  whole: People;
  cut: People;
}

/** How far somebody looks to the right, or to the left below 0; a quarter is seen. */
export const looksOf = ({ points, left, right }: Face): number =>
  (2 * (points[1] as Point)[0] - left - right) / (right - left);

/** How light the middle of a face may be: a flash leaves more, and any other light would burn it. */
const palest = 155;

/**
 * A place's light gives people more contrast, as small faces need it. One that fills the picture was hard and dark with it: so much less
 * comes along.
 */
function soft(people: People): People {
  const { photo, faces } = people;
  const { width, data } = photo;
  const [{ left, right, top, bottom }] = faces as [Face];
  const lights: number[] = [];
  for (let y = Math.round(top * 0.7 + bottom * 0.3); y < top * 0.2 + bottom * 0.8; y += 4)
    for (let x = Math.round(left * 0.75 + right * 0.25); x < left * 0.25 + right * 0.75; x += 4)
      lights.push(lightness(data, (y * width + x) * 3));
  const middle = Math.max(50, middleOf(lights));
  const gains = Float32Array.from(
    { length: 256 },
    (_, light) => Math.min(1, palest / middle) * (clamp(light, 4, middle * 1.1) / middle) ** -0.27,
  );
  const softer = data.slice();
  for (let at = 0; at < data.length; at += 3) {
    const gain = gains[Math.round(lightness(data, at))] as number;
    for (let part = at; part < at + 3; part++) softer[part] = (data[part] as number) * gain;
  }
  return { ...people, photo: { ...photo, data: softer } };
}

/** Somebody ready for another place and light. */
export async function sitterOf(photo: UserPhoto): Promise<Sitter> {
  const people = await cutOut(photo);
  if (!people?.faces.length) throw new Refusal('Choose a close photo that shows the face from the front.');
  return {
    whole: { ...people, photo: await photo.at() },
    cut: soft(await coloured(withCalmHair(people, true))),
  };
}
