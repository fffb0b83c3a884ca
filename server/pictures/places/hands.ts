import { smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { see } from '../base/parts.ts';
import { resizeMask } from '../base/photo.ts';
import { middleOf } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import { inPhoto } from '../base/seen-people.ts';
import type { People } from './frame.ts';

/** Pixels of the longer side in which hands are told from clothes. */
const longest = 420;

/** How much yellow a face has beside its red: brown and pale skin hardly differ in it. */
function goldOf({ photo: { data, width, height }, mask }: People, { left, right, top, bottom }: Face): number {
  const found: number[] = [];
  for (
    let y = Math.max(0, Math.round(top * 0.6 + bottom * 0.4));
    y < Math.min(height, top * 0.2 + bottom * 0.8);
    y += 2
  )
    for (
      let x = Math.max(0, Math.round(left * 0.8 + right * 0.2));
      x < Math.min(width, left * 0.2 + right * 0.8);
      x += 2
    ) {
      const at = y * width + x;
      const [, red, yellow] = seen(data, at * 3);
      if ((mask[at] as number) > 0.9 && red > 0.012) found.push(yellow / red);
    }
  return middleOf(found);
}

/** Hands no pinker than faces: what little a flash or a blue wall has changed about them is a burn in warm light. */
export async function withCalmHands<T extends People>(people: T): Promise<T> {
  const { photo, mask, faces } = people;
  const { width, height } = photo;
  const least = 0.95 * Math.min(1.4, ...faces.map((face) => goldOf(people, face)));
  if (!faces.length || least < 0.5) return people;
  const scale = Math.min(1, longest / Math.max(width, height));
  const small = { width: Math.round(width * scale), height: Math.round(height * scale) };
  const view = { x: width / 2, y: height / 2, width, height };
  const [, bare] = (await see(photo, view)).kinds;
  const frame = { x: small.width / 2, y: small.height / 2, width: small.width, height: small.height };
  const skin = await resizeMask(await inPhoto(bare, frame, small), small, width, height);
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const cover = smooth(0.3, 0.7, skin[at] as number);
    if (cover === 0 || (mask[at] as number) === 0) continue;
    const [light, red, yellow] = seen(photo.data, at * 3);
    if (red < 0.005 || yellow >= red * least) continue;
    const [x, y] = [at % width, Math.floor(at / width)];
    const far = Math.min(
      ...faces.map(
        ({ left, right, top, bottom }) => Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) / (bottom - top),
      ),
    );
    const share = cover * smooth(0.7, 0.9, far);
    if (share === 0) continue;
    // As rich as before, but in the hue of faces.
    const rich = Math.hypot(red, yellow) / Math.hypot(1, least);
    data.set(shown([light, red + (rich - red) * share, yellow + (rich * least - yellow) * share]), at * 3);
  }
  return { ...people, photo: { ...photo, data } };
}
