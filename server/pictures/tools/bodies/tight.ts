import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { lightness, soften } from '../../base/planes.ts';
import type { Body } from './body.ts';
import type { Limb } from './limbs.ts';
import { facing, lightFrom } from './muscle-light.ts';
import { reliefOf } from './muscles.ts';

/** What lies below clothes that sit tightly: cloth follows muscles softly, and shows them by shade more than by light. */
export function withTightCloth(
  body: Body,
  photo: Photo,
  clothes: Mask,
  arms: readonly Limb[],
  isMan: boolean,
  strength: number,
): Photo {
  const { tall, face, outline } = body;
  const { width: w, height: h } = photo;
  const relief = soften(reliefOf(body, arms, isMan, true), w, h, tall * 0.1);
  const from = lightFrom(photo, face);
  const data = photo.data.slice();
  for (let y = 2; y < h - 2; y++)
    for (let x = 2; x < w - 2; x++) {
      const at = y * w + x;
      if (!relief[at] || !clothes[at]) continue;
      const cover =
        (clothes[at] as number) * (outline[at] as number) * smooth(face.bottom, face.bottom + tall * 0.2, y);
      const light = lightness(photo.data, at * 3);
      const form = clamp(facing(relief, w, at, from), -0.3, 0.06);
      // White cloth has no light to spare, and in deep shade it seems wet.
      const room = form > 0 ? smooth(235, 130, light) : 1 - 0.5 * smooth(130, 220, light);
      const times = Math.exp(cover * strength * form * room);
      for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * times;
    }
  return { ...photo, data };
}
