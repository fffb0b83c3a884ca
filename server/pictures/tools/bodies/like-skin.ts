import { clamp } from '../../../art/kit/color.ts';
import { isColourless } from '../../base/colourless.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { apart, type Seen, seen, typical } from '../../base/seen.ts';
import { brightest } from '../colours.ts';

/** How much of a garment may have the colours of its wearer's skin: then hands and sleeves can't be told apart. */
const most = 0.2;

/** Whether a garment has the colours of skin. */
export function isLikeSkin(photo: Photo, worn: Mask, skin: Mask): boolean {
  // Without colours, much cloth is as light as skin.
  if (isColourless(photo)) return false;
  const coloursIn = (mask: Mask) => {
    const found: Seen[] = [];
    for (let at = 0; at < mask.length; at += 7) if ((mask[at] as number) > 0.9) found.push(seen(photo.data, at * 3));
    return found;
  };
  const [own, tones] = [coloursIn(worn), typical(coloursIn(skin), 8)];
  // In a dark photo all colours lie closer together.
  const alike = 0.05 * clamp(brightest(photo), 0.4, 1);
  return own.filter((colour) => tones.some((tone) => apart(colour, tone) < alike)).length > own.length * most;
}
