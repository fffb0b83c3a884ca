import type { Size } from '../../art/kit/picture.ts';
import type { Face, Point } from '../base/faces.ts';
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

/** Somebody ready for another place and light. */
export async function sitterOf(photo: UserPhoto): Promise<Sitter> {
  const people = await cutOut(photo);
  if (!people?.faces.length) throw new Refusal('Choose a close photo that shows the face from the front.');
  return {
    whole: { ...people, photo: await photo.at() },
    cut: await coloured(withCalmHair(people, true)),
  };
}
