import { clamp } from '../../art/kit/color.ts';
import { type Mask, type Photo, resize } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { broadLocks, seenLightOf } from './broad-locks.ts';
import { inFlatColours } from './flat-colours.ts';
import { meanOf } from './flat-skin.ts';
import { blurred } from './lines.ts';
import { cut } from './paper.ts';
import { faceWidth } from './study.ts';

/** Where the lamp is: to the left, above, and before people. */
const lamp = [-0.42, -0.62, 0.66] as const;

/** A lump with round edges: 0 at its rim, 1 from so far within. */
const lump = (mask: Mask, w: number, h: number, far: number): Mask =>
  soften(mask, w, h, far).map((value, at) => Math.sqrt(clamp(2 * value - 1)) * (mask[at] as number));

/** Animals, and who turns away: with hair or skin of one colour, patches and eyes would be gone. */
function asOnePiece(pet: People): People {
  const none = new Float32Array(pet.mask.length);
  return { ...pet, marks: { hair: none, skin: none } };
}

/** People as puppets of smooth, matte clay, before a picture: even colours, hair in a few broad locks, and a soft lamp on round forms. */
export async function clay(people: People, ground: Photo, finer = 1): Promise<Photo> {
  const { study, photo, skin, hair, features } = await inFlatColours(
    people.faces.length ? people : asOnePiece(people),
    finer,
  );
  const { mask, unit } = study;
  const { width: w, height: h } = photo;
  const wide = faceWidth(study);
  const whole = cut(mask, w, h, 8 * unit);
  const [light, reds, yellows] = [new Float32Array(w * h), new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < light.length; at++) {
    const colour = seen(photo.data, at * 3);
    light[at] = colour[0];
    reds[at] = colour[1];
    yellows[at] = colour[2];
  }
  const calm = seenLightOf(study.photo);
  const locks = broadLocks(study, hair, calm);
  // Clear steps, as in a comic, were stains on clay.
  const folds = blurred(calm, w, h, clamp(wide * 0.015, unit, 2.5 * unit));
  const tufts = meanOf(light, hair, w, h, wide * 0.5);
  const edge = clamp(wide * 0.16, 9 * unit, 34 * unit);
  const [body, head, bare] = [
    lump(whole, w, h, edge),
    lump(cut(hair, w, h, 4 * unit), w, h, edge * 0.8),
    lump(cut(skin, w, h, 3 * unit), w, h, edge * 0.6),
  ];
  const high = new Float32Array(w * h);
  for (let at = 0; at < high.length; at++)
    if (whole[at])
      high[at] =
        edge * (0.9 * (body[at] as number) + 0.16 * (head[at] as number) + 0.16 * (bare[at] as number)) +
        wide * 0.3 * (hair[at] as number) * ((locks[at] as number) - (tufts[at] as number));
  const relief = blurred(high, w, h, 3 * unit);
  const { data } = ground.width === w ? { data: ground.data.slice() } : await resize(ground, w, h);
  for (let y = 0, at = 0; y < h; y++) {
    const [above, below] = [Math.max(0, y - 1) * w, Math.min(h - 1, y + 1) * w];
    for (let x = 0; x < w; x++, at++) {
      const cover = whole[at] as number;
      if (cover < 0.01) continue;
      const across =
        ((relief[y * w + Math.min(w - 1, x + 1)] as number) - (relief[y * w + Math.max(0, x - 1)] as number)) / 2;
      const down = ((relief[below + x] as number) - (relief[above + x] as number)) / 2;
      const long = Math.sqrt(across * across + down * down + 1);
      const facing = (-across * lamp[0] - down * lamp[1] + lamp[2]) / long;
      const lit = clamp(facing / lamp[2] - 1, -0.7, 0.35) * (1 - 0.85 * (features[at] as number));
      const onHair = hair[at] as number;
      const onSkin = skin[at] as number;
      const tuft = (tufts[at] as number) + 1.2 * ((locks[at] as number) - (tufts[at] as number));
      const own =
        (light[at] as number) * onSkin + tuft * onHair + (folds[at] as number) * Math.max(0, 1 - onSkin - onHair);
      const tone = clamp((0.05 + 0.95 * own) * (1 + 0.42 * lit));
      const colour = shown([tone, 1.08 * (reds[at] as number), 1.08 * (yellows[at] as number)]);
      for (let part = 0; part < 3; part++) {
        const under = data[at * 3 + part] as number;
        data[at * 3 + part] = under + ((colour[part] as number) - under) * cover;
      }
    }
  }
  return { data, width: w, height: h };
}
