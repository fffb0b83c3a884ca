import { clamp, smooth } from '../../art/kit/color.ts';
import { isColourless } from '../base/colourless.ts';
import { rings } from '../base/mesh.ts';
import type { Mask } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import type { People } from './frame.ts';

/** How red and how yellow something is in the middle of its tones. */
type Tint = readonly [red: number, yellow: number];
const skin: Tint = [0.05, 0.05];
const hair: Tint = [0.018, 0.036];
const lips: Tint = [0.09, 0.032];
const cloth: Tint = [0.002, -0.014];

export function areGrey({ photo, mask }: People): boolean {
  const own: number[] = [];
  const step = Math.max(3, Math.floor(mask.length / 60000));
  for (let at = 0; at < mask.length; at += step)
    if ((mask[at] as number) > 0.9)
      for (let part = at * 3; part < at * 3 + 3; part++) own.push(photo.data[part] as number);
  return own.length > 3000 && isColourless({ ...photo, data: new Uint8ClampedArray(own) });
}

/** How far the colours of faces are from those of any skin: much in the light of signs and coloured lamps. */
export function strangeness({ photo, mask, faces }: People): number {
  const { width, height, data } = photo;
  let [off, all] = [0, 0];
  for (const { left, right, top, bottom } of faces)
    for (let y = Math.max(0, Math.round(top)); y < Math.min(height, bottom); y += 3)
      for (let x = Math.max(0, Math.round(left)); x < Math.min(width, right); x += 3) {
        if ((mask[y * width + x] as number) < 0.9) continue;
        const [light, red, yellow] = seen(data, (y * width + x) * 3);
        if (light < 0.35 || light > 0.95) continue;
        off += Math.hypot(red - 0.04, yellow - 0.055);
        all++;
      }
  return all ? off / all : 0;
}

/**
 * How much of the bare skin and hair of somebody who turns away is blue, violet or green: without a face to tell it, only a light that
 * takes everything in is sure.
 */
async function strangeFromBehind({ photo, mask }: People): Promise<number> {
  const isStrange = (at: number) => {
    const [light, red, yellow] = seen(photo.data, at * 3);
    return light < 0.12 ? undefined : (Math.hypot(red, yellow) > 0.05 && (yellow < 0 || red < -0.03)) || red > 0.12;
  };
  const shareOf = (part: Mask) => {
    let [off, all] = [0, 1e-6];
    for (let at = 0; at < mask.length; at += 7) {
      const own = (part[at] as number) > 0.8 ? isStrange(at) : undefined;
      if (own === undefined) continue;
      off += Number(own);
      all++;
    }
    return off / all;
  };
  const whole = shareOf(mask);
  if (whole < 0.4) return 0;
  const { skin, hair } = await partsOf(photo, mask, []);
  return shareOf(skin.map((one, at) => one + (hair[at] as number)));
}

/**
 * People from a black and white photo get soft colours of their own, and so do those in red and green light: as they are, they
 * look pasted into a place that has colours.
 */
export async function coloured(people: People): Promise<People> {
  const much = areGrey(people)
    ? 1
    : 0.85 *
      (people.faces.length
        ? smooth(0.085, 0.105, strangeness(people))
        : smooth(0.2, 0.4, await strangeFromBehind(people)));
  if (much === 0) return people;
  const { photo, mask, faces } = people;
  const { width: w, height: h } = photo;
  const parts = await partsOf(photo, mask, faces);
  const soft = Math.max(w, h) / 300;
  const [mouths, teeth, eyes] = (await Promise.all(
    [[rings.lips], [rings.mouth], rings.eyes].map(async (around) =>
      soften(await insideRings(photo, faces, ...around), w, h, soft),
    ),
  )) as [Float32Array, Float32Array, Float32Array];
  const [bare, locks] = [soften(parts.skin, w, h, soft), soften(parts.hair, w, h, soft)];
  const data = photo.data.slice();
  // Blue and red light looks darker than it is: in white light the same faces would be brighter.
  const power = areGrey(people) ? 0.86 : 0.62;
  for (let at = 0; at < w * h; at++) {
    if ((mask[at] as number) === 0) continue;
    const light = lightness(photo.data, at * 3) / 255;
    const ofLips = 0.7 * clamp((mouths[at] as number) - (teeth[at] as number)) * (bare[at] as number);
    const ofSkin = (bare[at] as number) * (1 - 0.7 * (eyes[at] as number)) * (1 - 0.8 * (teeth[at] as number)) - ofLips;
    const ofHair = locks[at] as number;
    const ofCloth = clamp(1 - (bare[at] as number) - ofHair);
    // Neither black nor white has a colour.
    const strength = smooth(0.02, 0.3, light) * smooth(1.15, 0.65, light);
    const [red, yellow] = [0, 1].map(
      (part) =>
        strength *
        (ofSkin * (skin[part] as number) +
          ofLips * (lips[part] as number) +
          ofHair * (hair[part] as number) +
          ofCloth * (cloth[part] as number)),
    ) as [number, number];
    const made = shown([0.04 + 0.96 * light ** power, red, yellow]);
    for (let part = 0; part < 3; part++) {
      const own = photo.data[at * 3 + part] as number;
      data[at * 3 + part] = own + ((made[part] as number) - own) * much;
    }
  }
  return { ...people, photo: { ...photo, data } };
}
