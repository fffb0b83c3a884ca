import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Parts } from '../../base/parts.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { pieces, soften } from '../../base/planes.ts';
import { apart, type Seen, seen, typical } from '../../base/seen.ts';

/** What a mask surely has between two pixels of a photo, in so many colours. */
function coloursIn({ data }: Photo, mask: Mask, from: number, to: number, count: number): Seen[] {
  const found: Seen[] = [];
  for (let at = from; at < to; at += 7) if ((mask[at] as number) > 0.9) found.push(seen(data, at * 3));
  return typical(found, count);
}

/**
 * Clothes with what a net has taken for hair or skin of them: what shows between braids, and dark folds beside a hand. It has
 * the colours of the clothes, and none that hair or skin have above the chin. What it takes for a thing is cloth where it is as colourful.
 */
export function withCloseCloth(
  photo: Photo,
  people: Mask,
  { hair, skin, clothes }: Parts,
  { top, bottom }: Pick<Face, 'top' | 'bottom'>,
): Mask {
  const { data, width, height } = photo;
  const chin = Math.max(0, Math.floor(bottom)) * width;
  const cloths = coloursIn(photo, clothes, chin, hair.length, 9);
  const off = (own: Seen, among: readonly Seen[]) => Math.min(...among.map((one) => apart(own, one, 0.35)));
  const clothIn = (part: Mask, from: number, thinnest: number, largest = part.length): Mask => {
    const own = coloursIn(photo, part, Math.max(0, Math.floor(from)) * width, chin, 4);
    const found = new Uint8Array(part.length);
    if (!own.length || !cloths.length) return new Float32Array(part.length);
    const brightest = Math.max(...own.map(([light]) => light));
    // Between dark braids a coloured dress is in the shade, but keeps its hue.
    const isGrey = own.every(([, red, yellow]) => Math.hypot(red, yellow) < 0.05);
    const isBetween = ([, red, yellow]: Seen) => {
      const rich = Math.hypot(red, yellow);
      return (
        isGrey &&
        rich > 0.075 &&
        cloths.some(([, r, y]) => red * r + yellow * y > 0.93 * rich * Math.max(0.09, Math.hypot(r, y)))
      );
    };
    for (let at = chin; at < part.length; at++) {
      if ((part[at] as number) < 0.05) continue;
      const colour = seen(data, at * 3);
      const toPart = off(colour, own);
      // Skin in the sun is as white as the stripes of a shirt.
      if (part === skin && colour[0] > brightest && Math.hypot(colour[1], colour[2]) < 0.06) continue;
      if ((toPart > 0.13 && off(colour, cloths) < toPart * 0.6) || isBetween(colour)) found[at] = 1;
    }
    for (const piece of pieces(found, width)) if (piece.length > largest) for (const at of piece) found[at] = 0;
    return soften(new Float32Array(found), width, height, thinnest);
  };
  const tall = bottom - top;
  // Painted nails may well be as a dress is, and so may a helmet under an arm.
  // A strip between two braids is as thin as a blur is wide.
  const inHair = clothIn(hair, 0, 1).map((value) => smooth(0.1, 0.42, value));
  // Sunglasses count as skin.
  const inSkin = clothIn(skin, top + tall * 0.6, Math.max(2, tall / 16), tall * tall * 0.25);
  const left = clothes.map((value, at) => {
    const rest = (people[at] as number) - value - (hair[at] as number) - (skin[at] as number);
    if (at < chin || rest < 0.05) return 0;
    const colour = seen(data, at * 3);
    const isCloth = Math.hypot(colour[1], colour[2]) > 0.12 && off(colour, cloths) < 0.06;
    return isCloth ? rest : 0;
  });
  return clothes.map((value, at) => {
    const more = (hair[at] as number) * (inHair[at] as number);
    return Math.min(
      1,
      value + more + (left[at] as number) + (skin[at] as number) * smooth(0.45, 0.7, inSkin[at] as number),
    );
  });
}
