import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { soften } from '../../base/planes.ts';
import { type Seen, seen, shown } from '../../base/seen.ts';
import { partsOf } from './parts.ts';

/** Light, medium and dark skin, in the app's order. */
const tones: readonly Seen[] = [
  [0.78, 0.03, 0.04],
  [0.64, 0.046, 0.064],
  [0.44, 0.04, 0.046],
];
/** How far skin goes towards the tone: all the way would be another face. */
const reach = 0.65;

/** Gives people a lighter or darker skin; light, shadow and everything else stay. The tone is its place in the row. */
export async function inTone(photo: Photo, people: Mask, faces: Face[], tone: number): Promise<Photo> {
  const aim = tones[tone];
  if (!aim) return photo;
  const { skin } = await partsOf(photo, people, faces);
  const { width, height } = photo;
  const radius = Math.max(...faces.map(({ top, bottom }) => bottom - top)) / 2;
  const near = (plane: Float32Array) => soften(plane, width, height, radius);
  const colours = Array.from(skin, (cover, at) => (cover > 0.02 ? seen(photo.data, at * 3) : undefined));
  // Several people may differ: each has an own way to the tone.
  const around = near(skin);
  const own = [0, 1, 2].map((part) => near(skin.map((cover, at) => cover * (colours[at]?.[part] ?? 0))));
  const data = photo.data.slice();
  for (const [at, colour] of colours.entries()) {
    if (!colour) continue;
    const middle = own.map((plane) => (plane[at] as number) / (around[at] as number)) as Seen;
    const isGrey = Math.hypot(middle[1], middle[2]) < 0.012;
    // Eyes and nostrils are dark in every face.
    const share = (skin[at] as number) * reach * smooth(0.12, 0.4, colour[0]);
    const change = (part: 0 | 1 | 2) => colour[part] + (part && isGrey ? 0 : share * (aim[part] - middle[part]));
    data.set(shown([change(0), change(1), change(2)]), at * 3);
  }
  return { ...photo, data };
}
