import { smooth } from '../../art/kit/color.ts';
import type { Parts } from '../base/parts.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { partsOf } from '../tools/bodies/parts.ts';

/** Skin, as the eye tells colours apart. */
const [bare, strong] = [Math.atan2(0.06, 0.05), Math.hypot(0.06, 0.05)];
/** Parts of all cloth: less in the colour of skin is a belt or a print. */
const least = 0.1;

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

/**
 * How much of each pixel, from 0 to 255, is cloth in the colour of skin; nothing where there is none. Drawn in few colours, somebody
 * who turns away in a brown pullover would seem naked.
 */
export async function skinlikeCloth(people: People): Promise<Uint8Array | undefined> {
  const { photo, mask, faces } = people;
  const parts = await partsOf(photo, mask, faces);
  let [all, alike] = [1, 0];
  const found = parts.clothes.map((cloth, at) => {
    if (cloth < 0.05) return 0;
    const share = cloth * likeSkin(seen(photo.data, at * 3));
    all += cloth;
    alike += share;
    return share;
  });
  if (alike < all * least) return undefined;
  return new Uint8Array(withSleeves(people, parts, found).map((value) => value * 255));
}

/** The same photo with that cloth in blue, with all its folds. */
export function clothed(photo: Photo, cloth: Uint8Array | undefined): Photo {
  if (!cloth) return photo;
  const data = photo.data.slice();
  for (let at = 0; at < cloth.length; at++) {
    const share = (cloth[at] as number) / 255;
    if (share < 0.02) continue;
    const [light, red, yellow] = seen(data, at * 3);
    const rich = Math.hypot(red, yellow);
    const blue = shown([light, -0.3 * rich, -0.95 * rich]);
    for (let part = at * 3; part < at * 3 + 3; part++)
      data[part] = (data[part] as number) * (1 - share) + (blue[part - at * 3] as number) * share;
  }
  return { ...photo, data };
}
