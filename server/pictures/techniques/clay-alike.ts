import { clamp, smooth } from '../../art/kit/color.ts';
import type { Size } from '../../art/kit/picture.ts';
import { noise } from '../../art/kit/random.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo, resize } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { facingLamp, lumpOf } from './facing.ts';
import { blurred, lightOf } from './lines.ts';
import { faceWidth, partsIn, studyOf } from './study.ts';

interface Manner {
  finer?: number;
  coarse?: number;
  /** 1 for people, less for a slab. */
  round?: number;
}

/** How much of the photo stays as it is: all of eyes, glasses and mouths, and much of the rest of a face. */
export async function keptOf(people: People): Promise<Mask> {
  const { photo, faces } = people;
  const drawn = faces.map((face) => {
    const wide = face.right - face.left;
    const features = [...rings.eyes, ...rings.brows, rings.lips].map(
      (ring) =>
        `<polygon points="${polygon(face, ring)}" stroke="#fff" stroke-linejoin="round" stroke-width="${wide * 0.16}"/>`,
    );
    return `<polygon fill-opacity=".6" points="${polygon(face, rings.oval)}"/>${features.join('')}`;
  });
  return soften(await drawnMask(drawn.join(''), photo), photo.width, photo.height, faceWidth(people) / 24);
}

/** Clay ends in a round edge, not in wisps. */
export const clayEdge = (mask: Mask, { width, height }: Size): Mask =>
  soften(mask, width, height, width / 240).map((value) => smooth(0.42, 0.6, value));

/** Somebody as a finely made figure: hair and clothes are smooth, round pieces, the face stays one's own. */
export async function clayAlike(people: People, { finer = 1, coarse = 1, round = 1 }: Manner = {}): Promise<Photo> {
  const study = await studyOf(people, { finer, range: 20, rounds: 3, asItIs: true });
  const { photo, mask, unit } = study;
  const { width: w, height: h } = photo;
  const { hair, skin, clothes } = await partsIn(people, study);
  const [own, kept] = [await resize(people.photo, w, h), await keptOf(study)];
  const light = lightOf(photo);
  const form = blurred(light, w, h, 4 * unit * coarse);
  const wide = soften(form, w, h, 18 * unit);
  const relief = new Float32Array(w * h);
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) {
      const folds = clamp((form[at] as number) - (wide[at] as number), -0.16, 0.16) * (1 - (skin[at] as number));
      const prints = 0.008 * noise(x / unit / 11, y / unit / 11, 2) * (1 - (kept[at] as number));
      relief[at] = (folds * 0.6 + prints) * 46 * unit;
    }
  const lumps = [hair, clothes].map((part) => lumpOf(part, photo, 0.9 * round));
  const facing = facingLamp(relief, lumps, photo, unit);
  const data = new Uint8ClampedArray(w * h * 3);
  for (let at = 0; at < data.length / 3; at++) {
    if ((mask[at] as number) < 0.01) continue;
    // A second light on skin would bleach foreheads and cheeks.
    const matt = 1 - 0.75 * (skin[at] as number);
    const lit = 1 + (0.56 + 0.62 * smooth(-0.15, 1, facing[at] as number) - 0.99) * matt;
    // What is light already must not turn white.
    const shine = (0.2 * smooth(0.82, 1, facing[at] as number) + Math.max(0, lit - 1)) * matt;
    const still = kept[at] as number;
    const grey = lightness(photo.data, at * 3);
    const lift = 12 * (1 - grey / 255) * matt;
    for (let part = at * 3; part < at * 3 + 3; part++) {
      const soft = grey + ((photo.data[part] as number) - grey) * 1.12 + lift;
      const colour = soft + ((own.data[part] as number) - soft) * still;
      data[part] = colour * Math.min(1, lit) + (255 - colour) * shine * (0.4 + colour / 425);
    }
  }
  return { data, width: w, height: h };
}
