import { clamp } from '../../art/kit/color.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask } from '../base/photo.ts';
import { followEdges, lightness, middleOf, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { UserPhoto } from '../user-photo.ts';

/** How much of the steps between light and shade stays. */
const rest = 0.62;

/** As if a large lamp hung beside the camera. */
export async function inSoftLight(people: People): Promise<People> {
  const { photo, mask, faces } = people;
  const [face] = faces;
  if (!face) return people;
  const { width, height } = photo;
  const tall = face.bottom - face.top;
  const [x, y] = [(face.left + face.right) / 2, (face.top + face.bottom) / 2];
  const light = Float32Array.from(mask, (_, at) => lightness(photo.data, at * 3) / 255);
  const forms = followEdges(photo, light, Math.round(tall / 16), 0.004);
  const inside: number[] = [];
  const farAt = (at: number) => Math.hypot((at % width) - x, Math.floor(at / width) - y) / tall;
  for (let at = 0; at < mask.length; at += 7) if (farAt(at) < 0.35) inside.push(light[at] as number);
  const middle = middleOf(inside);
  const oval = await drawnMask(`<polygon points="${polygon(face, rings.oval)}"/>`, photo);
  const near = soften(oval, width, height, tall / 24);
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const cover = (mask[at] as number) * (near[at] as number);
    if (cover < 0.01) continue;
    const gain = clamp((Math.max(0.02, forms[at] as number) / middle) ** (rest - 1), 0.8, 1.25);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * (1 + cover * (gain - 1));
  }
  return { ...people, photo: { ...photo, data } };
}

const known = new WeakMap<UserPhoto, Promise<UserPhoto>>();

async function lit(photo: UserPhoto): Promise<UserPhoto> {
  const [own, mask, faces] = [await photo.at(), await photo.people(), await photo.faces()];
  return mask ? UserPhoto.of(await inSoftLight({ photo: own, mask, faces }), true) : photo;
}

/**
 * Somebody alone, as a painter wants them to sit. In few tones, the shadow below a nose is a moustache, and eyes below a fringe are black
 * holes.
 */
export function softlyLit(photo: UserPhoto): Promise<UserPhoto> {
  const found = known.get(photo) ?? lit(photo);
  known.set(photo, found);
  found.catch(() => known.delete(photo));
  return found;
}
