import { clamp, smooth } from '../../art/kit/color.ts';
import { type Area, crop, type Mask, type Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { shown } from '../base/seen.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { garmentsOf } from './bodies/garment-of.ts';
import { changed } from './changed.ts';
import { type Cloth, clothDyes, cloths } from './cloths.ts';
import { brightest, type Colours, coloursOf, hazeOf, inHaze, ofHex } from './colours.ts';
import { dyedCloth } from './dyed-cloth.ts';
import { enlarged } from './enlarged.ts';
import { foldsOf } from './folds.ts';
import { clothFrom } from './own-cloth.ts';
import { shadesOnPrint, tailoringOf } from './tailoring.ts';

/** How far a pattern is pushed to the side and down: it bends around a body, and a little into its folds. */
function bendOf(worn: Mask, folds: Mask, w: number, h: number, tall: number): [Mask, Mask] {
  const [round, calm] = [soften(worn, w, h, tall / 2.5), soften(folds, w, h, tall / 16)];
  const height = round.map((value, at) => value * 0.16 + (calm[at] as number) * 0.06);
  const reach = Math.max(1, Math.round(tall / 40));
  const slope = (at: number, by: number) =>
    (((height[at - by] ?? height[at]) as number) - ((height[at + by] ?? height[at]) as number)) *
    (tall / (2 * reach)) *
    0.5;
  const across = height.map((_, at) => (at % w < reach || at % w >= w - reach ? 0 : slope(at, reach)));
  return [across, height.map((_, at) => slope(at, reach * w))];
}

/** Light and shade of clothes: of plain ones all that is sewn, of prints only what is wider than a fold. */
function formOf(photo: Photo, colours: Colours, worn: Mask, tall: number): Mask {
  const { width: w, height: h } = photo;
  const folds = foldsOf(photo, worn, tall);
  const [near, far] = [soften(folds, w, h, tall / 22), soften(folds, w, h, tall / 5)];
  const shades = shadesOnPrint(photo, worn, tall);
  const { sewn, plain, lettered } = tailoringOf(colours, worn, photo, tall / 5);
  return near.map((value, at) => {
    const share = plain[at] as number;
    return (
      (value * 0.5 + (shades[at] as number) * (1 - (lettered[at] as number))) * (1 - share) +
      ((far[at] as number) + 1.4 * (sewn[at] as number)) * share
    );
  });
}

/** Gives clothes another cloth, in the light of the photo that this one is a part of. Folds and shadows stay. */
export function dressed(photo: Photo, tall: number, worn: Mask, cloth: Cloth, around = photo): Photo {
  const { width: w, height: h } = photo;
  const places = [...worn.keys()].filter((at) => (worn[at] as number) > 0.02);
  if (places.length < Math.min(around.width * around.height * 0.01, tall * tall * 0.2))
    throw new Refusal('Choose a photo that shows clothes.');
  const colours = coloursOf(photo);
  const folds = formOf(photo, colours, worn, tall);
  const round = soften(worn, w, h, tall / 7);
  const [across, down] = bendOf(worn, folds, w, h, tall);
  const [haze, bright] = [hazeOf(around), clamp(brightest(around), 0.5, 1)];
  // The darker a cloth is, the less its folds differ in light.
  const own = places.reduce((sum, at) => sum + (colours.light[at] as number), 0) / places.length;
  const deep = 0.32 * clamp(own, 0.3, 0.8);
  // On a small figure a fine pattern would only flicker.
  const size = tall * clamp(160 / tall, 1, 1.5);
  const fine = clamp(Math.ceil(300 / size), 1, 3);
  const data = photo.data.slice();
  for (const at of places) {
    const cover = worn[at] as number;
    // A body is round: towards its sides, and below chin and hands, there is less light.
    const fold = 0.32 * Math.tanh((folds[at] as number) / deep) - 0.16 * smooth(0.95, 0.45, round[at] as number);
    const [x, y] = [(at % w) + (across[at] as number) * tall, Math.floor(at / w) + (down[at] as number) * tall];
    let [l, red, yellow] = [0, 0, 0];
    for (let part = 0; part < fine * fine; part++) {
      const thread = cloth.at((x + (part % fine) / fine) / size, (y + Math.floor(part / fine) / fine) / size);
      l += thread[0] / fine ** 2;
      red += thread[1] / fine ** 2;
      yellow += thread[2] / fine ** 2;
    }
    const glint = cloth.shine * Math.max(0, fold - 0.02) * 1.2;
    // The lights on leather would be wires on pale cloth.
    const depth = fold > 0 ? 1.1 - l : 0.6 + 0.5 * l;
    const light = clamp(l + fold * cloth.contrast * depth + glint, 0.02, 0.99);
    const painted = shown(inHaze([light * bright, red * bright, yellow * bright], haze));
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] = (photo.data[at * 3 + part] as number) * (1 - cover) + (painted[part] as number) * cover;
  }
  return { ...photo, data };
}

/** Clothes that are larger than they look on a phone only take time. */
const [longest, largest] = [1536, 2048];

/** Where a mask is anything, with so much room around it. */
function areaOf(mask: Mask, { width, height }: Photo, room: number): Area {
  let [left, right, top, bottom] = [width, 0, height, 0];
  for (let at = 0; at < mask.length; at++) {
    if ((mask[at] as number) < 0.01) continue;
    const [x, y] = [at % width, Math.floor(at / width)];
    if (x < left) left = x;
    if (x > right) right = x;
    if (y < top) top = y;
    bottom = y;
  }
  const [x, y] = [Math.max(0, Math.floor(left - room)), Math.max(0, Math.floor(top - room))];
  return {
    ...{ left: Math.min(x, width - 1), top: Math.min(y, height - 1) },
    width: Math.max(1, Math.min(width, Math.ceil(right + room)) - x),
    height: Math.max(1, Math.min(height, Math.ceil(bottom + room)) - y),
  };
}

/** Gives people other clothes: theirs in another colour, or in the cloth of a garment of the user's own. */
export const dressUp: Recipe = async ({ photo, garment, template }) => {
  const dye = garment ? undefined : clothDyes[template];
  const cloth = garment ? await clothFrom(garment) : cloths[template];
  if (!cloth && !dye) throw new Refusal('Choose a photo of a piece of clothing.');
  const whole = await photo.at(longest);
  const result = { ...whole, data: whole.data.slice() };
  for (const { worn, tall } of await garmentsOf(photo, longest)) {
    const area = areaOf(worn, whole, tall / 3);
    const near = await crop(result, area);
    const own = new Float32Array(area.width * area.height);
    for (let y = 0; y < area.height; y++) {
      const from = (area.top + y) * whole.width + area.left;
      own.set(worn.subarray(from, from + area.width), y * area.width);
    }
    const made = cloth
      ? dressed(near, tall, own, cloth, whole)
      : dyedCloth(near, tall, own, ofHex(dye as string), whole);
    for (let y = 0; y < area.height; y++)
      result.data.set(
        made.data.subarray(y * area.width * 3, (y + 1) * area.width * 3),
        ((area.top + y) * whole.width + area.left) * 3,
      );
  }
  const large = await photo.at(largest);
  return changed(large, await enlarged(large, whole, result), 'Choose a photo that shows clothes.');
};
