import type { Parts } from '../../base/parts.ts';
import { type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { facelessOf } from '../../base/subject.ts';
import { Refusal } from '../../refusal.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { partsOf } from './parts.ts';

/** Masks are kept as bytes. */
export const toBytes = (mask: Mask) => new Uint8Array(mask.map((value) => value * 255));

export function ofBytes(bytes: Uint8Array): Mask {
  const mask = new Float32Array(bytes.length);
  for (let at = 0; at < mask.length; at++) mask[at] = (bytes[at] as number) / 255;
  return mask;
}

/** What people in a photo consist of, in the size of `at(longest)`; found once for all looks. Hats and what is carried stay as they are. */
export async function partsIn(user: UserPhoto, longest: number): Promise<Parts> {
  const small = await user.at();
  const found = await user.find('worn-8', async () => {
    const people = (await user.people()) ?? (await facelessOf(user));
    if (!people) throw new Refusal('Choose a photo with a person in it.');
    const { hair, skin, clothes, hats, held } = await partsOf(small, people, await user.faces());
    const worn = clothes.map((value, at) => value - (hats[at] as number) - (held[at] as number));
    return { hair: toBytes(hair), skin: toBytes(skin), clothes: toBytes(worn) };
  });
  const large: Photo = await user.at(longest);
  const read = (bytes: Uint8Array) => {
    const mask = ofBytes(bytes);
    return large.width === small.width ? mask : resizeMask(mask, small, large.width, large.height);
  };
  return { hair: await read(found.hair), skin: await read(found.skin), clothes: await read(found.clothes) };
}
