import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import type { Parts } from '../base/parts.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import type { People } from '../places/frame.ts';

/** Skin, as the eye tells colours apart. */
const [bare, strong] = [Math.atan2(0.06, 0.05), Math.hypot(0.06, 0.05)];
/**
 * Parts of all cloth: less in the colour of skin is a belt, a print, or a face that the net has missed. Beside a face everybody sees
 * what is cloth, unless nearly all of it is so.
 */
const [least, leastBesideFaces] = [0.27, 0.6];

const richness = ([, red, yellow]: Seen) => Math.hypot(red, yellow);
const likeSkin = (colour: Seen) =>
  smooth(0.75, 0.45, Math.abs(Math.atan2(colour[2], colour[1]) - bare)) *
  smooth(0.3, 0.5, richness(colour) / strong) *
  smooth(1.9, 1.5, richness(colour) / strong);

/** Nets take brown cloth for arms. It has more colour than skin, and lies beside more of its kind, away from a head. */
function withSleeves({ photo, mask }: People, { hair, skin }: Parts, cloth: Mask): Mask {
  const { width: w, height: h, data } = photo;
  const head = soften(hair, w, h, h / 40);
  const sleeves = skin.map((value, at) => {
    if (value < 0.05) return 0;
    const own = seen(data, at * 3);
    return (
      value *
      likeSkin(own) *
      smooth(0.11, 0.15, richness(own) / Math.max(0.01, own[0])) *
      smooth(0.3, 0.05, head[at] as number)
    );
  });
  let whole = cloth;
  for (let round = 0; round < 3; round++) {
    const near = soften(whole, w, h, h / 22);
    whole = cloth.map((value, at) =>
      Math.min(mask[at] as number, value + (sleeves[at] as number) * smooth(0.03, 0.12, near[at] as number)),
    );
  }
  return whole;
}

/** Straw on a head is no bare skin. */
const isHat = ({ left, right, top, bottom }: Face, x: number, y: number) =>
  y < (top + bottom) / 2 && y > top - (bottom - top) && Math.abs(x - (left + right) / 2) < 1.3 * (right - left);

/** How much of each pixel is cloth in the colour of skin; nothing where there is no garment of it. */
function skinlikeCloth(people: People, parts: Parts): Mask | undefined {
  const { photo, mask, faces } = people;
  const figure = mask.reduce((sum, value) => sum + value, 0);
  let [all, alike] = [1, 0];
  const found = parts.clothes.map((cloth, at) => {
    if (cloth < 0.05 || faces.some((face) => isHat(face, at % photo.width, at / photo.width))) return 0;
    const share = cloth * likeSkin(seen(photo.data, at * 3));
    all += cloth;
    alike += share;
    return share;
  });
  if (alike < Math.max(all * (faces.length ? leastBesideFaces : least), figure * 0.1)) return undefined;
  // Beside a face, what is taken for skin is skin.
  return faces.length ? found : withSleeves(people, parts, found);
}

/**
 * The same people, with cloth in the colour of skin in blue, and all its folds. For looks with few colours, in which they would seem
 * naked.
 */
export function clothed<T extends People>(people: T, parts: Parts): T {
  const cloth = skinlikeCloth(people, parts);
  if (!cloth) return people;
  const data = people.photo.data.slice();
  for (let at = 0; at < cloth.length; at++) {
    const share = cloth[at] as number;
    if (share < 0.02) continue;
    const [light, red, yellow] = seen(data, at * 3);
    const rich = Math.hypot(red, yellow);
    const blue = shown([light, -0.3 * rich, -0.95 * rich]);
    for (let part = at * 3; part < at * 3 + 3; part++)
      data[part] = (data[part] as number) * (1 - share) + (blue[part - at * 3] as number) * share;
  }
  return { ...people, photo: { ...people.photo, data } };
}
