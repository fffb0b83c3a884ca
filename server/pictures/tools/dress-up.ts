import { clamp } from '../../art/kit/color.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { bodyIn } from './bodies/body.ts';
import { upperGarment } from './bodies/garment.ts';
import { partsIn } from './bodies/worn.ts';
import { changed } from './changed.ts';
import { type Cloth, cloths } from './cloths.ts';
import { faceIn, tallOf } from './faces/face.ts';
import { clothFrom } from './own-cloth.ts';

/** Gives clothes another cloth. Folds and shadows stay, and the pattern follows them a little. */
export function dressed(photo: Photo, tall: number, worn: Mask, cloth: Cloth): Photo {
  const { width: w, height: h } = photo;
  const places = [...worn.keys()].filter((at) => (worn[at] as number) > 0.02);
  if (places.length < Math.min(w * h * 0.01, tall * tall * 0.2)) throw new Refusal('There are no clothes to change.');
  const own = new Float32Array(w * h);
  for (const at of places) own[at] = seen(photo.data, at * 3)[0] * (worn[at] as number);
  // Prints and seams of the old clothes are flattened: only slow changes of light are folds.
  const blurs = [tall / 45, tall / 1.6].map((radius) => {
    const [light, cover] = [soften(own, w, h, radius), soften(worn, w, h, radius)];
    return light.map((value, at) => value / Math.max(0.05, cover[at] as number));
  }) as [Mask, Mask];
  const [near, wide] = blurs;
  const data = photo.data.slice();
  for (const at of places) {
    const cover = worn[at] as number;
    // A garment of several colours has steps between them, which aren't folds.
    const fold = 0.17 * Math.tanh(((near[at] as number) - (wide[at] as number)) / 0.17);
    const light = fold + 0.35 * clamp((own[at] as number) / cover - (near[at] as number), -0.06, 0.06);
    const [x, y] = [(at % w) / tall + fold * 0.35, Math.floor(at / w) / tall + fold * 0.5];
    const [l, red, yellow] = cloth.at(x, y);
    const glint = cloth.shine * Math.max(0, light - 0.02) * 1.2;
    const painted = shown([clamp(l + light * cloth.contrast * (0.6 + 0.5 * l) + glint, 0.02, 0.99), red, yellow]);
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - cover) + (painted[part] as number) * cover;
  }
  return { ...photo, data };
}

/** Puts another cloth on the person: one of the app's, or that of a garment of the user's own. */
export const dressUp: Recipe = async ({ photo, garment, template }) => {
  const cloth = garment ? await clothFrom(garment) : cloths[template];
  if (!cloth) throw new Refusal('There is no garment to put on.');
  const whole = await photo.at(2048);
  const face = await faceIn(photo, 2048);
  const { clothes } = await partsIn(photo, 2048);
  const worn = await upperGarment(whole, clothes, await bodyIn(photo));
  return changed(whole, dressed(whole, tallOf(face), worn, cloth));
};
