import { smooth } from '../../art/kit/color.ts';
import type { Photo } from '../base/photo.ts';
import { middleOf } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import type { People } from '../places/frame.ts';

/** So much of a face's colour is the least that pale skin elsewhere has. */
const least = 0.72;

/** Hands before something bright have taken on its light, and would be of plaster: they get back some of the colour that faces have. */
export function withRosyHands(photo: Photo, { faces, marks, photo: { width: w } }: People): Photo {
  const skin = marks?.skin;
  if (!skin || !faces.length) return photo;
  const heads = faces.map(({ left, right, top, bottom }) => ({
    x: (left + right) / 2,
    y: (top + bottom) / 2,
    tall: bottom - top,
  }));
  const farFromFaces = (at: number) => {
    let nearest = Number.POSITIVE_INFINITY;
    for (const { x, y, tall } of heads)
      nearest = Math.min(nearest, Math.hypot((at % w) - x, Math.floor(at / w) - y) / tall);
    return nearest;
  };
  const known: Seen[] = [];
  for (let at = 0; at < skin.length; at += 13)
    if ((skin[at] as number) > 0.9 && farFromFaces(at) < 0.4) known.push(seen(photo.data, at * 3));
  const [red, yellow] = [middleOf(known.map((one) => one[1])), middleOf(known.map((one) => one[2]))];
  // Of faces in grey or in coloured light, nothing can be learned.
  if (red < 0.015 || yellow < 0.015) return photo;
  const data = photo.data.slice();
  for (let at = 0; at < skin.length; at++) {
    const cover = skin[at] as number;
    if (cover < 0.05) continue;
    const own = seen(photo.data, at * 3);
    const pale = cover * smooth(0.6, 0.7, own[0]);
    if (pale < 0.02 || (own[1] >= least * red && own[2] >= least * yellow)) continue;
    const much = pale * smooth(0.6, 0.75, farFromFaces(at));
    if (much < 0.02) continue;
    const [newRed, newYellow] = [Math.max(own[1], least * red), Math.max(own[2], least * yellow)];
    // White light has swallowed some of the shade as well.
    const light = own[0] - 0.06 * much * smooth(0.8, 0.95, own[0]);
    data.set(shown([light, own[1] + (newRed - own[1]) * much, own[2] + (newYellow - own[2]) * much]), at * 3);
  }
  return { ...photo, data };
}
