import { smooth } from '../../art/kit/color.ts';
import type { Mask } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { partsOf } from '../tools/bodies/parts.ts';
import { isDrawn } from '../tools/faces/face.ts';

/**
 * Of a head as near as in a selfie, the net that knows people's parts sees the hair best: outlines of whole people lose long hair at the
 * photo's side, and take dark leaves for curls. So hair that is missing in large pieces comes back, and what nobody sees there goes.
 */
export async function withWholeHair(people: People, front: Mask): Promise<People> {
  const { photo, mask, faces } = people;
  const { width, height } = photo;
  const [face] = faces;
  // That net sees nobody in drawings.
  if (!face || (await isDrawn(photo, face))) return people;
  const { hair, skin } = await partsOf(photo, mask.slice().fill(1), faces);
  const tall = face.bottom - face.top;
  // Whoever stands beside somebody has hair, too, but the photo isn't of them.
  const near = soften(front, width, height, tall / 16);
  const own = hair.map((share, at) => share * smooth(0.08, 0.3, near[at] as number));
  const lacking = soften(
    own.map((share, at) => Math.max(0, share - (mask[at] as number))),
    width,
    height,
    tall / 24,
  );
  const head = soften(
    own.map((share, at) => Math.max(share, skin[at] as number, front[at] as number)),
    width,
    height,
    tall / 60,
  );
  const whole = mask.map((cover, at) => {
    // Collars may be as high as a mouth.
    const isHigh = smooth(0.7, 0.5, (at / width - face.top) / tall);
    const seen = Math.min(cover, 1 - isHigh * smooth(0.6, 0.1, head[at] as number));
    return Math.max(seen, (own[at] as number) * smooth(0.1, 0.4, lacking[at] as number));
  });
  // Where outlines of hair and skin were put together, a crack is left.
  const around = soften(whole, width, height, tall / 50);
  return { ...people, mask: whole.map((cover, at) => Math.max(cover, smooth(0.62, 0.78, around[at] as number))) };
}
