import { smooth } from '../../art/kit/color.ts';
import { placedFace } from '../base/faces.ts';
import { calmSkin } from '../base/freckles.ts';
import { polygon, rings } from '../base/mesh.ts';
import { seenParts } from '../base/parts.ts';
import { drawnMask, type Mask, type Photo, resize, resizeMask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { balanced, freshen } from '../base/tone.ts';
import type { People } from '../places/frame.ts';
import { lightOf } from './lines.ts';
import { lightOn } from './skin.ts';
import { type Manner, partsIn, type Study, studyOf } from './study.ts';

export interface Likeness {
  study: Study;
  /** The study, in which faces are still those of the photo. */
  photo: Photo;
  /** Where faces and bare skin are, from 0 to 1: no technique's own manner belongs there. */
  skin: Mask;
  hair: Mask;
}

/** How much of a photo's detail stays on cheeks and foreheads: skin gets younger, not older. */
const leastDetail = 0.3;

/** Also of those whose face isn't seen. */
async function seenIn(people: People, study: Study): Promise<Pick<Likeness, 'skin' | 'hair'>> {
  const { photo, mask, faces } = people;
  const { width, height } = study.photo;
  if (faces.length) {
    const { skin, hair } = await partsIn(people, study);
    return { skin: skin.slice(), hair };
  }
  const seen = mask.some((value) => value > 0.5) && (await seenParts(photo, mask, faces));
  if (!seen) return { skin: new Float32Array(width * height), hair: new Float32Array(width * height) };
  const [skin, hair] = await Promise.all([seen.skin, seen.hair].map((one) => resizeMask(one, photo, width, height)));
  return { skin, hair } as Pick<Likeness, 'skin' | 'hair'>;
}

/**
 * A painter smooths a face with a soft brush and draws eyes, brows and lips with a fine one. Lines and few tones, which suit all else,
 * make faces old, and strangers of them.
 */
export async function likenessOf(spotted: People, manner: Manner): Promise<Likeness> {
  const people = { ...spotted, photo: await calmSkin(spotted.photo, spotted.faces) };
  const study = await studyOf(people, manner);
  const { photo: calm, faces } = study;
  const { width: w, height: h } = calm;
  const fresh = freshen(balanced(people.photo, people.mask, people.faces), 0.6, 1.05);
  const own = fresh.width === w ? fresh : await resize(fresh, w, h);
  const { skin, hair } = await seenIn(people, study);
  const light = lightOf(own);
  const data = calm.data.slice();
  // Pale locks differ so little that calm ones would be bare skin, or a cap.
  for (let at = 0; at < hair.length; at++) {
    const detail = 0.7 * (hair[at] as number) * smooth(0.3, 0.5, light[at] as number);
    if (detail < 0.01) continue;
    for (let part = at * 3; part < at * 3 + 3; part++)
      data[part] = (data[part] as number) + ((own.data[part] as number) - (data[part] as number)) * detail;
  }
  for (const face of faces) {
    const wide = face.right - face.left;
    const [left, top] = [
      Math.max(0, Math.floor(face.left - wide * 0.2)),
      Math.max(0, Math.floor(face.top - wide * 0.2)),
    ];
    const box = {
      width: Math.min(w, Math.ceil(face.right + wide * 0.2)) - left,
      height: Math.min(h, Math.ceil(face.bottom + wide * 0.2)) - top,
    };
    if (box.width < 2 || box.height < 2) continue;
    const here = placedFace(face, 1, -left, -top);
    const shape = (ring: readonly number[]) => `<polygon points="${polygon(here, ring)}"/>`;
    const drawn = [...rings.eyes, ...rings.brows, rings.lips].map(shape).join('');
    const [oval, features] = await Promise.all([
      drawnMask(shape(rings.oval), box),
      drawnMask(`<g stroke="#000" stroke-width="${wide / 18}">${drawn}</g>`, box),
    ]);
    const [near, fine] = [
      soften(oval, box.width, box.height, wide / 24),
      soften(features, box.width, box.height, wide / 40),
    ];
    const bright = lightOn(light, w, face);
    for (let y = 0, from = 0; y < box.height; y++)
      for (let x = 0; x < box.width; x++, from++) {
        const inside = near[from] as number;
        if (inside < 0.01) continue;
        const at = (top + y) * w + left + x;
        skin[at] = Math.max(skin[at] as number, inside);
        // Beards and the rims of glasses are dark, and keep their hairs and lines.
        const dark = smooth(0.66, 0.46, (light[at] as number) / bright);
        const detail = inside * Math.max(leastDetail, fine[from] as number, dark);
        for (let part = at * 3; part < at * 3 + 3; part++)
          data[part] = (data[part] as number) + ((own.data[part] as number) - (data[part] as number)) * detail;
      }
  }
  return { study, photo: { data, width: w, height: h }, skin, hair };
}
