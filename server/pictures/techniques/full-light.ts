import { smooth } from '../../art/kit/color.ts';
import type { Photo } from '../base/photo.ts';
import { mixPhotos } from '../base/tone.ts';
import { coloured, strangeness } from '../places/coloured.ts';
import type { People } from '../places/frame.ts';

/** Their strongest colour tells the forms: what is lit in blue and what is lit in red become alike. */
function inGrey({ photo, mask }: People): Photo {
  const data = photo.data.slice();
  for (let pixel = 0, at = 0; pixel < mask.length; pixel++, at += 3)
    if ((mask[pixel] as number) > 0)
      data.fill(Math.max(data[at] as number, data[at + 1] as number, data[at + 2] as number), at, at + 3);
  return { ...photo, data };
}

/**
 * People in colours of their own. Blue light hardly counts as light, so whoever stood in nothing else came out black: they are taken as if
 * from a black and white photo, as light as they looked there.
 */
export async function inFullLight(people: People): Promise<People> {
  const much = people.faces.length ? smooth(0.115, 0.14, strangeness(people)) : 0;
  if (much === 0) return coloured(people);
  const full = await coloured({ ...people, photo: inGrey(people) });
  if (much === 1) return full;
  return { ...people, photo: mixPhotos((await coloured(people)).photo, full.photo, much) };
}
