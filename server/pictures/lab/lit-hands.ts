import { clamp } from '../../art/kit/color.ts';
import type { Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { lightIn } from '../techniques/own-tone.ts';

/** How much less of a place's light falls on hands than on faces. */
const least = 0.9;

/** A place's light fades towards the ground. In few colours, a hand on a hip would be nearly black below a light face. */
export function withLitHands(lit: Photo, { photo: own, faces, marks }: People): Photo {
  const skin = marks?.skin;
  const [face] = faces;
  if (!skin || !face) return lit;
  const { width: w, height: h } = lit;
  const far = (face.right - face.left) / 12;
  const light = (photo: Photo) =>
    soften(
      skin.map((bare, at) => (bare < 0.02 ? 0 : bare * lightness(photo.data, at * 3))),
      w,
      h,
      far,
    );
  const [now, before] = [light(lit), light(own)];
  const wanted = (least * lightIn(lit, face)) / Math.max(0.05, lightIn(own, face));
  const data = lit.data.slice();
  for (let at = 0; at < skin.length; at++) {
    const bare = skin[at] as number;
    if (bare < 0.02) continue;
    const gain = clamp((wanted * (before[at] as number)) / Math.max(1, now[at] as number), 1, 2.5);
    for (let part = at * 3; part < at * 3 + 3; part++)
      data[part] = (lit.data[part] as number) * (1 + bare * (gain - 1));
  }
  return { ...lit, data };
}
