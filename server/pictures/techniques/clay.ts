import { clamp } from '../../art/kit/color.ts';
import { clouds, noise } from '../../art/kit/random.ts';
import { along } from '../base/flow.ts';
import { type Mask, type Photo, resize } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { inFlatColours } from './flat-colours.ts';
import { blurred } from './lines.ts';
import { cut } from './paper.ts';
import { slowly } from './slowly.ts';
import { faceWidth } from './study.ts';

/** Where the lamp is: to the left, above, and before people. */
const lamp = [-0.42, -0.62, 0.66] as const;
/** Half way between the lamp and the eye, where clay shines. */
const shine = [-0.23, -0.34, 0.91] as const;

/** A lump with round edges: 0 at its rim, 1 from so far within. */
const lump = (mask: Mask, w: number, h: number, far: number): Mask =>
  soften(mask, w, h, far).map((value, at) => Math.sqrt(clamp(2 * value - 1)) * (mask[at] as number));

/** Animals, and who turns away: with hair or skin of one colour, patches and eyes would be gone. */
function asOnePiece(pet: People): People {
  const none = new Float32Array(pet.mask.length);
  return { ...pet, marks: { hair: none, skin: none } };
}

/** People kneaded from clay, before a picture: round forms, thick locks, the marks of fingers, and a lamp that shines on all of it. */
export async function clay(people: People, ground: Photo, finer = 1): Promise<Photo> {
  const { study, photo, skin, hair, features } = await inFlatColours(
    people.faces.length ? people : asOnePiece(people),
    finer,
  );
  const { flow, mask, unit } = study;
  const { width: w, height: h } = photo;
  const wide = faceWidth(study);
  const whole = cut(mask, w, h, 5 * unit);
  const light = new Float32Array(w * h);
  const [reds, yellows] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < light.length; at++) {
    const colour = seen(photo.data, at * 3);
    light[at] = colour[0];
    reds[at] = colour[1];
    yellows[at] = colour[2];
  }
  const calm = new Float32Array(w * h);
  for (let at = 0; at < light.length; at++) calm[at] = seen(study.photo.data, at * 3)[0];
  const cloth = whole.map((value, at) => clamp(value - (skin[at] as number) - (hair[at] as number)));
  // Locks are rolls of clay, cloth has thick folds, and skin only the large forms of a face.
  const rolls = along(blurred(calm, w, h, Math.max(unit, wide * 0.014)), flow, w, h, 26 * unit, { stride: 2 });
  const folds = blurred(calm, w, h, 5.5 * unit);
  const forms = blurred(calm, w, h, Math.max(2 * unit, wide * 0.035));
  // Beside what is around them: hair darker than its face would begin with a ditch.
  const around = blurred(soften(calm, w, h, wide * 0.25), w, h, 6 * unit);
  const edge = clamp(wide * 0.07, 7 * unit, 16 * unit);
  const [body, locks, bare] = [
    lump(whole, w, h, edge * 1.6),
    lump(cut(hair, w, h, 4 * unit), w, h, edge),
    lump(cut(skin, w, h, 3 * unit), w, h, edge * 0.7),
  ];
  const dents = slowly(w, h, (x, y) => clouds(x / unit / 34, y / unit / 34, 4, 2));
  const high = new Float32Array(w * h);
  for (let at = 0; at < high.length; at++) {
    if (!whole[at]) continue;
    const [onHair, onSkin, onCloth] = [hair[at] as number, skin[at] as number, cloth[at] as number];
    const even = around[at] as number;
    high[at] =
      edge * (0.9 * (body[at] as number) + 0.36 * (locks[at] as number) + 0.25 * (bare[at] as number)) +
      wide * (0.75 * onHair * ((rolls[at] as number) - even) + 0.36 * onSkin * ((forms[at] as number) - even)) +
      48 * unit * onCloth * ((folds[at] as number) - even) +
      3 * unit * (1 - 0.6 * onSkin) * (dents[at] as number);
  }
  const relief = blurred(high, w, h, 1.3 * unit);
  const { data } = ground.width === w ? { data: ground.data.slice() } : await resize(ground, w, h);
  const step = Math.max(1, Math.round(unit));
  for (let y = 0, at = 0; y < h; y++) {
    const [above, below] = [Math.max(0, y - step) * w, Math.min(h - 1, y + step) * w];
    for (let x = 0; x < w; x++, at++) {
      const cover = whole[at] as number;
      if (cover < 0.01) continue;
      const right = relief[y * w + Math.min(w - 1, x + step)] as number;
      const left = relief[y * w + Math.max(0, x - step)] as number;
      const slant = (right - left) / (2 * step);
      const fall = ((relief[below + x] as number) - (relief[above + x] as number)) / (2 * step);
      // No side of a lump is so steep that it would be a black line.
      const soft = 1 / (1 + 0.55 * Math.sqrt(slant * slant + fall * fall));
      const across = slant * soft;
      const down = fall * soft;
      const long = Math.sqrt(across * across + down * down + 1);
      const facing = (-across * lamp[0] - down * lamp[1] + lamp[2]) / long;
      const glance = clamp((-across * shine[0] - down * shine[1] + shine[2]) / long);
      const drawn = features[at] as number;
      const onHair = hair[at] as number;
      const onCloth = cloth[at] as number;
      // A seam between hair and skin is a groove, no black line.
      const lit = Math.max(-0.7, facing / lamp[2] - 1) * (1 - 0.85 * drawn);
      const grain = 0.012 * (noise(x / unit / 2.2, y / unit / 2.2, 3) - 0.5);
      const own = light[at] as number;
      // The relief tells folds and strands now: their own light would tell them twice.
      const even = own + ((folds[at] as number) - own) * 0.35 * onCloth;
      const gloss = (0.11 * glance ** 18 - 0.02) * (1 - 0.8 * drawn) * (0.7 + 0.5 * (onHair + onCloth));
      const tone = clamp(0.06 + even * 0.96 * (1 + 0.34 * lit) + gloss + grain, 0, 1);
      const rich = 1.12 - 0.3 * Math.max(0, gloss);
      const colour = shown([tone, (reds[at] as number) * rich, (yellows[at] as number) * rich]);
      for (let part = 0; part < 3; part++) {
        const under = data[at * 3 + part] as number;
        data[at * 3 + part] = under + ((colour[part] as number) - under) * cover;
      }
    }
  }
  return { data, width: w, height: h };
}
