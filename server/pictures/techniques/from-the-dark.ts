import { clamp, smooth } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, middleOf } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { lightIn } from './own-tone.ts';
import { slowly } from './slowly.ts';

/** How light faces are that look neither dark nor pale on paper. */
const usual = 0.6;
/** How much of what a face lacks to that stays: brown skin stays brown. */
const kept = 0.4;

/** How dark it is around people, from 0 to 1. */
function darknessAround({ data }: Photo, people: Mask): number {
  const around: number[] = [];
  for (let at = 0; at < people.length; at += 11) if ((people[at] as number) < 0.3) around.push(lightness(data, at * 3));
  // Of whom hardly anything else is seen, nothing tells.
  return around.length * 11 < people.length * 0.06 ? 0 : smooth(75, 35, middleOf(around));
}

/** How little light a photo was taken in, from 0 to 1: then not even what is white in it is light. */
function dimness({ data }: Photo): number {
  const lights: number[] = [];
  for (let at = 0; at < data.length; at += 303) lights.push(lightness(data, at));
  return smooth(200, 172, lights.sort((a, b) => a - b)[Math.floor(lights.length * 0.9)] as number);
}

/**
 * Eyes get used to a dark room, and see the faces in it as light ones. The same faces on paper or before a blue sky are dark: they get as
 * light as they seemed. Their hair, beards and eyes stay as dark as they are. `old` is the photo with its place.
 */
export function fromTheDark(photo: Photo, old: Photo, { mask, faces, marks }: People): Photo {
  const [skin, hair] = [marks?.skin, marks?.hair];
  const dark = skin && hair && faces.length ? Math.max(darknessAround(old, mask), dimness(old)) : 0;
  if (!dark || !skin || !hair) return photo;
  const lights = faces.map((face) => clamp(lightIn(photo, face), 0.08, 0.9));
  const bends = lights.map((light) => {
    const wanted = Math.max(light, usual - kept * (usual - light));
    return 1 + dark * (Math.log(wanted) / Math.log(light) - 1);
  });
  if (!bends.some((bend) => bend < 0.98)) return photo;
  const { width: w, height: h } = photo;
  const nearest = (values: readonly number[]) =>
    slowly(w, h, (x, y) => {
      let [sum, all] = [0, 0];
      for (const [at, { left, right, top, bottom }] of faces.entries()) {
        const far = Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) / (bottom - top);
        const share = 1 / (far ** 6 + 0.01);
        sum += share * (values[at] as number);
        all += share;
      }
      return sum / all;
    });
  const [bend, face] = [nearest(bends), nearest(lights)];
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const cover = mask[at] as number;
    if (cover < 0.02) continue;
    const light = lightness(photo.data, at * 3) / 255;
    const bare = skin[at] as number;
    const much = bare + 0.5 * Math.max(0, cover - bare - (hair[at] as number));
    const level = light / (face[at] as number);
    const share = much * smooth(0.25, 0.75, level);
    if (share < 0.01) continue;
    const gain = 1 + share * (light ** ((bend[at] as number) - 1) - 1);
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (photo.data[part] as number) * gain;
  }
  return { ...photo, data };
}
