import { smooth } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { above, lightness, ramp, soften, times } from '../base/planes.ts';
import type { People } from './frame.ts';

/** The mean of the colours that a weight holds, spread so far. */
function meanOf({ data, width, height }: Photo, weight: Mask, far: number): [Mask, Mask, Mask, Mask] {
  const planes = [0, 1, 2].map((part) => {
    const plane = new Float32Array(weight.length);
    for (let at = 0; at < plane.length; at++) plane[at] = (weight[at] as number) * (data[at * 3 + part] as number);
    return soften(plane, width, height, far);
  });
  return [...planes, soften(weight, width, height, far)] as [Mask, Mask, Mask, Mask];
}

/**
 * Hair with a soft, calm edge in the colours of what lies further in. Else it has teeth where the outline was in doubt, and a rim of the
 * old light. What is nowhere firm is no lock.
 */
export function withCalmHair(people: People, isEnlarged = false): People {
  const { photo, mask, faces, marks } = people;
  const hair = marks?.locks;
  const fine = marks?.fine;
  if (!hair || !faces.length) return people;
  const tall = faces.reduce((sum, { top, bottom }) => sum + bottom - top, 0) / faces.length;
  const { width, height } = photo;
  // In large photos teeth are as small as in others, and curls are seen; in enlarged ones teeth are large.
  const small = Math.max(1, Math.min(isEnlarged ? 12 : 3.2, tall / 45));
  const [least, most] = isEnlarged ? [0.22, 0.42] : [0.04, 0.18];
  const near = soften(mask, width, height, small);
  const hairs = soften(hair, width, height, small);
  const firm = soften(new Float32Array(above(mask, 0.93)), width, height, tall / 16);
  const within = soften(mask, width, height, tall / 22);
  const wide = soften(mask, width, height, tall / 11);
  const [reds, greens, blues, all] = meanOf(photo, times(ramp(within, 0.93, 1), hair), tall / 9);
  let [allGreen, allBlue] = [1, 1];
  for (let at = 0; at < hair.length; at += 5) {
    allGreen += (hair[at] as number) * (photo.data[at * 3 + 1] as number);
    allBlue += (hair[at] as number) * (photo.data[at * 3 + 2] as number);
  }
  // Only dyed hair, and hair in coloured light, has more blue than green.
  const bluest = Math.max(1, allBlue / allGreen - 0.05);
  const data = photo.data.slice();
  const calm = mask.slice();
  for (let at = 0; at < mask.length; at++) {
    const beside = near[at] as number;
    if (beside < 0.01 || (wide[at] as number) > 0.995) continue;
    const locks = smooth(0.3, 0.7, (hairs[at] as number) / beside);
    if (!locks) continue;
    const isFine = fine?.[at] ?? 0;
    const share = locks * (1 - isFine);
    const soft = smooth(0.38, 0.9, beside) * smooth(least, most, firm[at] as number);
    calm[at] = (mask[at] as number) * (1 - share) + soft * share;
    const inner = all[at] as number;
    if (inner < 0.004) continue;
    const [r, g, b] = [(reds[at] as number) / inner, (greens[at] as number) / inner, (blues[at] as number) / inner];
    const to = at * 3;
    const light = lightness(data, to);
    const usual = 0.299 * r + 0.587 * g + 0.114 * b;
    // Single hairs keep their light, but on black hair that is the old wall's.
    const edge =
      locks *
      (1 - isFine * smooth(28, 48, usual)) *
      smooth(0.995, 0.85, wide[at] as number) *
      smooth(0.004, 0.014, inner);
    // Its own light and colours stay, but none is greener, bluer or, at the very edge, brighter than further in.
    const own = data[to] as number;
    const green = Math.min(data[to + 1] as number, (own * g * 1.05) / Math.max(1, r) + 3);
    const blue = Math.min(data[to + 2] as number, (own * b * 1.05) / Math.max(1, r) + 3, green * bluest + 2);
    const bright = Math.max(0, light - usual * 1.1) * smooth(0.98, 0.75, within[at] as number);
    const shade = (light - bright) / Math.max(1, 0.299 * own + 0.587 * green + 0.114 * blue);
    data[to] = own + (own * shade - own) * edge;
    data[to + 1] = (data[to + 1] as number) + (green * shade - (data[to + 1] as number)) * edge;
    data[to + 2] = (data[to + 2] as number) + (blue * shade - (data[to + 2] as number)) * edge;
  }
  return { ...people, photo: { ...photo, data }, mask: calm };
}
