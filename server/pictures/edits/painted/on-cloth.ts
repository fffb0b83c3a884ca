import { clamp, smooth } from '../../../art/kit/color.ts';
import { noise } from '../../../art/kit/random.ts';
import { type Mask, type Photo, resizeMask } from '../../base/photo.ts';
import { middleOf, soften, strokeWidth } from '../../base/planes.ts';
import { apart, type Seen, seen, typical } from '../../base/seen.ts';
import { Refusal } from '../../refusal.ts';
import { bodyIn } from '../../tools/bodies/body.ts';
import { upperGarment } from '../../tools/bodies/garment.ts';
import { coloursOf, ofHex } from '../../tools/colours.ts';
import { dressed } from '../../tools/dress-up.ts';
import { plainOf } from '../../tools/plain-cloth.ts';
import type { UserPhoto } from '../../user-photo.ts';
import { between, fallOn, painted, shaded } from './laid.ts';
import { metals } from './materials.ts';
import { printed } from './pattern.ts';
import type { Wish } from './wish.ts';

/** In a larger group nobody can tell whose trousers are whose. */
const mostTold = 2;

/** Of clothes that were painted over altogether those above the waist: what a shirt becomes, the jeans below it don't. */
export async function aboveWaist(user: UserPhoto, photo: Photo, worn: Mask): Promise<Mask> {
  const [small, faces] = [await user.at(), await user.faces()];
  if (faces.length > mostTold) return worn;
  const clothes = await resizeMask(worn, photo, small.width, small.height);
  const below = new Float32Array(clothes.length);
  const found: { trousers: Mask; shirt: Seen[] }[] = [];
  for (const [whose, { top, bottom }] of faces.entries()) {
    // Whoever the photo cuts off above the hips has no trousers in it.
    if (bottom + (bottom - top) * 2.6 > small.height) continue;
    try {
      const body = await bodyIn(user, whose);
      const upper = await upperGarment(small, clothes, body);
      const own = await resizeMask(body.outline, body.photo, small.width, small.height);
      const shirt: Seen[] = [];
      for (let at = 0; at < upper.length; at += 23)
        if ((upper[at] as number) > 0.9 && (own[at] as number) > 0.9) shirt.push(seen(small.data, at * 3));
      // A shirt in the light may have other colours at its hem.
      const hem = Math.floor(((body.hips - body.tall * 0.3) * small.width) / body.photo.width) * small.width;
      const trousers = own.map((value, at) =>
        at < hem ? 0 : Math.min(value, clothes[at] as number, 1 - (upper[at] as number)),
      );
      found.push({ trousers, shirt });
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
    }
  }
  for (const { trousers, shirt } of found) {
    // Where people touch, some of a shirt may pass for the neighbour's trousers.
    const others = typical(
      found.flatMap((one) => (one.shirt === shirt ? [] : one.shirt)),
      5,
    );
    const colours: Seen[] = [];
    for (let at = 0; at < trousers.length; at += 9)
      if ((trousers[at] as number) > 0.5) colours.push(seen(small.data, at * 3));
    const middle = [0, 1, 2].map((part) => middleOf(colours.map((colour) => colour[part] as number))) as Seen;
    if (!colours.length || others.some((one) => apart(one, middle, 0.5) < 0.06)) continue;
    for (let at = 0; at < below.length; at++) below[at] = Math.max(below[at] as number, trousers[at] as number);
  }
  let [all, left] = [0, 0];
  for (let at = 0; at < below.length; at++) {
    all += clothes[at] as number;
    left += (clothes[at] as number) * (1 - (below[at] as number));
  }
  // Who painted over trousers alone means them.
  if (left > all * 0.98 || left < all * 0.45) return worn;
  const away = await resizeMask(below, small, photo.width, photo.height);
  return worn.map((value, at) => value * (1 - smooth(0.3, 0.7, away[at] as number)));
}

/** Two prints, one on the other, are a muddle: the first one goes. */
function withoutOldPrint(photo: Photo, worn: Mask, tall: number): Photo {
  const { plain } = plainOf(coloursOf(photo), worn, photo, tall / 5);
  const own: Seen[] = [];
  let calm = 0;
  for (let at = 0; at < worn.length; at += 7)
    if ((worn[at] as number) > 0.8) {
      own.push(seen(photo.data, at * 3));
      calm += plain[at] as number;
    }
  if (calm > own.length * 0.5) return photo;
  const ground = [0, 1, 2].map((part) => middleOf(own.map((colour) => colour[part] as number))) as Seen;
  return dressed(photo, tall, worn, { at: () => ground });
}

/**
 * Small things printed on clothes, `tall` being the height of their wearer's face: they bend around the body and into its folds, and
 * lie in the light that falls on the cloth.
 */
export async function withPrint(
  old: Photo,
  worn: Mask,
  wish: Wish,
  turn: number,
  tall: number,
  isAlone: boolean,
): Promise<Photo> {
  const photo = isAlone ? withoutOldPrint(old, worn, tall) : old;
  const { light, folds } = fallOn(photo, worn, false);
  const { width: w, height: h } = photo;
  const step = Math.max(Math.max(w, h) / 60, Math.min(tall * 0.27, strokeWidth(worn, w) * 0.45));
  const { print, cover } = await printed(photo, wish.added, step, turn, 0, true);
  const [round, calm] = [soften(worn, w, h, tall / 2.5), soften(folds, w, h, tall / 9)];
  const height = round.map((value, at) => value * 0.1 + (calm[at] as number) * 0.09);
  const reach = Math.max(1, Math.round(tall / 36));
  const bend = (tall * tall) / (2 * reach) / 2;
  const most = tall * 0.12;
  const from = new Int32Array(w * h);
  const open = new Float32Array(w * h);
  for (let at = 0; at < open.length; at++) {
    if ((worn[at] as number) < 0.01) continue;
    const x = at % w;
    const y = Math.floor(at / w);
    const across = x < reach || x >= w - reach ? 0 : (height[at - reach] as number) - (height[at + reach] as number);
    const down =
      y < reach || y >= h - reach ? 0 : (height[at - reach * w] as number) - (height[at + reach * w] as number);
    const u = clamp(x + clamp(across * bend, -most, most), 0, w - 1.01);
    const v = clamp(y + clamp(down * bend, -most, most), 0, h - 1.01);
    const first = Math.floor(v) * w + Math.floor(u);
    const [a, b] = [u % 1, v % 1];
    const upper = (cover[first] as number) * (1 - a) + (cover[first + 1] as number) * a;
    const lower = (cover[first + w] as number) * (1 - a) + (cover[first + w + 1] as number) * a;
    from[at] = Math.round(v) * w + Math.round(u);
    open[at] = (worn[at] as number) * 0.95 * (upper * (1 - b) + lower * b);
  }
  const metal = wish.added[0]?.metal;
  const foil = metal && metals[metal]?.colours.map(ofHex);
  return painted(photo, open, { light, folds, middle: 0 }, (at): Seen => {
    const shade = light[at] as number;
    const place = from[at] as number;
    if (!foil) return shaded(seen(print.data, place * 3), shade * 0.55);
    // Each piece of foil mirrors something else.
    const glint = noise(((place % w) / step) * 1.7, (Math.floor(place / w) / step) * 1.7, 3) - 0.5;
    return between(foil, 0.5 + shade * 1.1 + glint * 0.5);
  });
}
