import { clamp, smooth } from '../../art/kit/color.ts';
import type { Picture } from '../../art/kit/picture.ts';
import { soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';

/**
 * Gives a place, close to somebody's hair, the light and shade of what was really there, in its own colours. So single hairs stay
 * that no outline holds. Along skin and clothes it would draw a dark line.
 */
export function keepWisps(place: Picture, { photo, mask, marks }: People): void {
  const { width, height, data } = photo;
  const unit = Math.min(width, height);
  const isKnown = (at: number) =>
    (data[at * 3] as number) + (data[at * 3 + 1] as number) + (data[at * 3 + 2] as number) > 0;
  const [light, open] = [new Float32Array(mask.length), new Float32Array(mask.length)];
  for (let at = 0; at < mask.length; at++) {
    const sum = (data[at * 3] as number) + 2 * (data[at * 3 + 1] as number) + (data[at * 3 + 2] as number);
    light[at] = (sum / 1020) ** 2.2 + 0.004;
    // Nothing is known beyond the photo, whose last pixels are dark.
    const isInside = sum > 0 && isKnown(Math.max(0, at - 3)) && isKnown(Math.min(mask.length - 1, at + 3));
    open[at] = isInside ? (1 - (mask[at] as number)) ** 2 + 1e-4 : 0;
  }
  const usual = soften(
    light.map((value, at) => value * (open[at] as number)),
    width,
    height,
    unit / 28,
  );
  const all = soften(open, width, height, unit / 28);
  const near = soften(mask, width, height, unit / 24);
  // The last of an edge that lies beyond the outline isn't a hair: it would be a contour.
  const edge = soften(mask, width, height, unit / 130);
  const hair = marks?.locks && soften(marks.locks, width, height, unit / 24);
  // Right beside an outline the light of an ear or a collar has run out into a dark wall: elsewhere that is a line around them.
  const changeAt = (at: number) =>
    clamp(
      ((light[at] as number) * (all[at] as number)) / (usual[at] as number),
      0.15,
      1 + 1.2 * smooth(0.3, 0.12, near[at] as number),
    );
  // Blinds, leaves and letters would be seen as well: then no more than a breath of all that stays.
  let [busy, count] = [0, 1];
  for (let at = 0; at < mask.length; at += 7) {
    if (open[at] === 0 || (near[at] as number) > 0.1 || (near[at] as number) < 0.003) continue;
    busy += Math.abs(Math.log(changeAt(at)));
    count++;
  }
  const calm = smooth(0.16, 0.07, busy / count);
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) > 0.98 || open[at] === 0) continue;
    const isHairs = hair ? smooth(0.35, 0.7, (hair[at] as number) / ((near[at] as number) + 1e-3)) : 1;
    const share =
      isHairs *
      calm *
      smooth(0.22, 0.02, edge[at] as number) *
      smooth(0.01, 0.2, near[at] as number) *
      smooth(0.001, 0.02, all[at] as number);
    if (share === 0) continue;
    const change = changeAt(at);
    const shade = change ** (0.8 * share);
    for (let part = at * 4; part < at * 4 + 3; part++) place.data[part] = (place.data[part] as number) * shade;
  }
}
