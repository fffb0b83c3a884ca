import { color, scale, smooth } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { colorOf } from '../../words/colors.ts';
import { type EditReading, readEdit } from '../../words/edits.ts';
import type { Color } from '../../words/table.ts';
import { layOver, ownColours } from '../base/people.ts';
import { fromArt, type Mask, type Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { freshen } from '../base/tone.ts';
import { Refusal } from '../order.ts';
import { framed, type People } from '../places/frame.ts';
import { placeOf } from '../places/said.ts';
import { type Layer, setBefore } from '../places/set-before.ts';
import type { Recipe } from '../recipe.ts';

/** A plain wall, brighter where the lamp stands. */
export const wall = (size: Size, name: Color): Promise<Photo> => {
  const tint = color(colorOf[name]);
  const far = Math.hypot(size.width, size.height);
  return fromArt(
    Picture.paint(size, (x, y) =>
      scale(tint, 1.05 - 0.5 * (Math.hypot(x - size.width * 0.5, y - size.height * 0.35) / far) ** 1.5),
    ),
  );
};

/** A photo out of focus, without a trace of what is left out. */
export function blurredAround(photo: Photo, left?: Mask): Photo {
  const { width: w, height: h } = photo;
  const open = left ? left.map((value) => 1 - smooth(0, 0.3, value)) : new Float32Array(w * h).fill(1);
  const data = new Uint8ClampedArray(photo.data.length);
  // Wider blurs only count where the narrow one knows nothing: deep inside of what is left out.
  const blurs = [1, 4, 16].map((wider, at) => ({ radius: (Math.max(w, h) / 45) * wider, weight: 0.01 ** at }));
  const spread = (plane: Mask) => {
    const sum = new Float32Array(w * h);
    for (const { radius, weight } of blurs)
      for (const [at, value] of soften(plane, w, h, radius).entries()) sum[at] = (sum[at] as number) + value * weight;
    return sum;
  };
  const around = spread(open);
  for (let part = 0; part < 3; part++) {
    const seen = spread(open.map((value, at) => value * (photo.data[at * 3 + part] as number)));
    for (let at = 0; at < w * h; at++)
      data[at * 3 + part] = (seen[at] as number) / Math.max(1e-9, around[at] as number);
  }
  return { ...photo, data };
}

/** The background out of focus; where nobody is, the middle of the photo stays sharp. */
export function blurredBehind(photo: Photo, people?: Mask): Photo {
  const { width: w, height: h } = photo;
  if (people) return layOver(blurredAround(photo, people), ownColours(photo, people), people);
  const middle = Float32Array.from({ length: w * h }, (_, at) => {
    const far = Math.hypot((at % w) / w - 0.5, Math.floor(at / w) / h - 0.5);
    return Math.min(1, Math.max(0, 2.4 - far * 6));
  });
  return layOver(blurredAround(photo), photo, middle);
}

/** What stands in the background stands higher in the picture than what is near. */
const farther = (layer: Layer): Layer => ({
  ...layer,
  draw: async ({ width, height }) => {
    const picture = new Picture(width, height);
    picture.data.set((await layer.draw({ width, height: Math.round(height * 0.7) })).data);
    return picture;
  },
});

/** Sets people before what the words name: a place, a colour, or their own background out of focus. */
export async function before(people: People, words: string, reading: EditReading, view = 0): Promise<People> {
  const { photo, mask } = people;
  const { place, things, paints, edits } = reading;
  const paint = place || things.length ? undefined : paints[0];
  if (paint) return { ...people, photo: layOver(await wall(photo, paint.color), ownColours(photo, mask), mask) };
  if (edits.includes('blur') && !place) return { ...people, photo: blurredBehind(photo, mask) };
  const cut = { ...people, photo: ownColours(freshen(photo, 0.4, 1), mask) };
  const moved = await framed(cut, { width: photo.width, height: photo.height }, { zoom: 1 });
  const scene = placeOf(words, view);
  const { behind = [], front = [] } = scene;
  const far = reading.parts.includes('background') ? { behind: [...behind, ...front.map(farther)], front: [] } : {};
  return { ...moved, photo: await setBefore(moved, { ...scene, ...far }) };
}

/** As large as the app sends photos. */
export const longest = 2048;

/** Puts another place behind the people of a photo. */
export const background: Recipe = async ({ photo: user, prompt, variant }) => {
  const [photo, mask, faces] = [await user.at(longest), await user.people(longest), await user.faces(longest)];
  if (!mask) throw new Refusal('There is nobody to set before another background.');
  return (await before({ photo, mask, faces }, prompt, readEdit(prompt), variant)).photo;
};
