import { clamp } from '../../../art/kit/color.ts';
import { isColourless } from '../../base/colourless.ts';
import { type Mask, type Photo, resize, resizeMask } from '../../base/photo.ts';
import { besideOf } from '../../base/seams.ts';
import { apart, type Seen, seen, typical } from '../../base/seen.ts';
import { brightest } from '../colours.ts';

const longest = 420;
/** How much of a garment may have the colours of its wearer's skin: then hands and sleeves can't be told apart. */
const mostLikeSkin = 0.17;
/** How much of an edge may be lost, and from which length on, in heights of a face, it counts. */
const [mostLost, leastLost] = [0.1, 0.36];

interface Around {
  /** The outline of all people, and what of them is bare or dressed. */
  people: Mask;
  skin: Mask;
  clothes: Mask;
  /** All that gets a new colour. */
  all: Mask;
}

/**
 * Whether a photo shows where a garment ends: not if it is lost in a dark room, in trousers of the same colour or in skin. A new
 * colour would spill into them.
 */
export async function isClearCloth(
  photo: Photo,
  worn: Mask,
  { people, skin, clothes, all }: Around,
  tall: number,
): Promise<boolean> {
  const scale = Math.min(1, longest / Math.max(photo.width, photo.height));
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const small = await resize(photo, w, h);
  const [cloth, anybody, bare, dressed, changed] = (await Promise.all(
    [worn, people, skin, clothes, all].map((mask) => resizeMask(mask, photo, w, h)),
  )) as [Mask, Mask, Mask, Mask, Mask];
  const colourAt = (at: number) => seen(small.data, at * 3);
  const sure = (mask: Mask) => [...mask.keys()].filter((at) => (mask[at] as number) > 0.9).map(colourAt);
  const [own, tones] = [sure(cloth), typical(sure(bare), 8)];
  // In a dark photo all colours lie closer together.
  const alike = 0.05 * clamp(brightest(photo), 0.4, 1);
  const isLikeSkin = (colour: Seen) => tones.some((tone) => apart(colour, tone) < alike);
  // Without colours, much cloth is as light as skin.
  if (!isColourless(photo) && own.filter(isLikeSkin).length > own.length * mostLikeSkin) return false;
  let [long, lost] = [0, 0];
  for (let at = 0; at < cloth.length; at++) {
    if ((cloth[at] as number) <= 0.5) continue;
    const next = besideOf(at, w, cloth.length).find((place) => (changed[place] ?? 1) <= 0.5);
    if (next === undefined) continue;
    const [inside, outside] = [at - 2 * (next - at), at + 3 * (next - at)];
    if (!(inside in cloth && outside in cloth)) continue;
    // Hair and skin are told apart better than by their colours.
    if ((anybody[outside] as number) > 0.5 && (dressed[outside] as number) <= 0.5) continue;
    long++;
    if (apart(colourAt(inside), colourAt(outside), 1) < alike) lost++;
  }
  return lost < long * mostLost || lost < tall * scale * leastLost;
}
