import { smooth } from '../../art/kit/color.ts';
import type { Photo } from '../base/photo.ts';
import { seen, shown } from '../base/seen.ts';
import type { People } from '../places/frame.ts';
import { partsIn } from '../techniques/study.ts';

/** How much colour a place's light leaves on pale cloth. Few colours would make a dye of more, or bare skin. */
const most = 0.012;

/** People in the light of a place, whose pale clothes keep their own colour. */
export async function inOwnCloth(lit: Photo, people: People): Promise<Photo> {
  const { clothes } = await partsIn(people, people);
  const data = lit.data.slice();
  for (let at = 0; at < clothes.length; at++) {
    const cover = clothes[at] as number;
    if (cover < 0.05) continue;
    const [, ownRed, ownYellow] = seen(people.photo.data, at * 3);
    const pale = cover * smooth(0.07, 0.04, Math.hypot(ownRed, ownYellow));
    if (pale < 0.02) continue;
    const [light, red, yellow] = seen(lit.data, at * 3);
    const off = Math.hypot(red - ownRed, yellow - ownYellow);
    if (off <= most) continue;
    const back = pale * (1 - most / off);
    data.set(shown([light, red + (ownRed - red) * back, yellow + (ownYellow - yellow) * back]), at * 3);
  }
  return { ...lit, data };
}
