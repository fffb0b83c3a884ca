import { clamp, smooth } from '../../art/kit/color.ts';
import { shrunk, stretched } from '../../art/kit/scaled.ts';
import { isColourless } from '../base/colourless.ts';
import { crop, type Mask, type Photo } from '../base/photo.ts';
import { areaOf, partOf, soften } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import type { UserPhoto } from '../user-photo.ts';
import { type Cut, placedCut } from './bodies/cut.ts';
import { garmentsOf } from './bodies/garment-of.ts';
import { partsIn } from './bodies/worn.ts';
import { changed } from './changed.ts';
import { type Cloth, clothDyes, cloths } from './cloths.ts';
import { brightest, ofHex } from './colours.ts';
import { dyedCloth } from './dyed-cloth.ts';
import { enlarged } from './enlarged.ts';
import { fallOf } from './fall.ts';
import { putNecklacesOn } from './necklace.ts';
import { clothFrom } from './own-cloth.ts';

/** Farther than this, in heights of a face, no pattern is pushed: at a garment's rim its lines would curl. */
const mostBent = 0.07;

/** How far a pattern is pushed to the side and down: it bends around a body, and a little into its folds. */
function bendOf(light: Mask, plain: number, worn: Mask, w: number, h: number, tall: number): [Mask, Mask] {
  const [round, folds, broad] = [
    soften(worn, w, h, tall / 2.5),
    soften(light, w, h, tall / 12),
    soften(light, w, h, tall / 3),
  ];
  // The light on a print tells nothing of its folds.
  const deep = 0.12 * smooth(0.75, 0.95, plain);
  const height = round.map(
    (value, at) => value * 0.16 + deep * Math.tanh(2 * ((folds[at] as number) - (broad[at] as number))),
  );
  const reach = Math.max(1, Math.round(tall / 40));
  const slope = (at: number, by: number) =>
    mostBent *
    Math.tanh(
      ((((height[at - by] ?? height[at]) as number) - ((height[at + by] ?? height[at]) as number)) *
        (tall / (2 * reach)) *
        0.5) /
        mostBent,
    );
  const across = height.map((_, at) => (at % w < reach || at % w >= w - reach ? 0 : slope(at, reach)));
  return [across, height.map((_, at) => slope(at, reach * w))];
}

/** What a pattern is like from afar. */
function meanOf({ at }: Cloth): Seen {
  const some = Array.from({ length: 900 }, (_, place) => at((place % 30) * 0.07, Math.floor(place / 30) * 0.07));
  return [0, 1, 2].map((part) => some.reduce((sum, colour) => sum + (colour[part] as number), 0) / 900) as Seen;
}

/** Gives clothes another cloth, in the light of the photo that this one is a part of. Folds, seams and shadows stay. */
export function dressed(photo: Photo, tall: number, worn: Mask, cloth: Cloth, around = photo, cut?: Cut): Photo {
  const { width: w, height: h } = photo;
  const fall = cut && fallOf(photo, worn, cut, tall);
  // On a small figure a fine pattern would only flicker.
  const size = tall * clamp(160 / tall, 1, 1.5);
  const fine = clamp(Math.ceil(300 / size), 1, 3);
  const patternOn = (light: Mask, plain: number) => {
    const [across, down] = bendOf(light, plain, worn, w, h, tall);
    return (at: number): Seen => {
      const bent = [
        (at % w) + (across[at] as number) * tall,
        Math.floor(at / w) + (down[at] as number) * tall,
      ] as const;
      const [x, y] = fall ? fall.at(at, ...bent) : bent;
      const colour: Seen = [0, 0, 0];
      for (let part = 0; part < fine * fine; part++) {
        const thread = cloth.at((x + (part % fine) / fine) / size, (y + Math.floor(part / fine) / fine) / size);
        for (let tone = 0; tone < 3; tone++)
          colour[tone] = (colour[tone] as number) + (thread[tone] as number) / fine ** 2;
      }
      colour[0] *= 1 - 0.3 * (fall?.seams[at] ?? 0);
      return colour;
    };
  };
  return dyedCloth(photo, tall, worn, meanOf(cloth), around, 1, patternOn);
}

/** Clothes that are larger than they look on a phone only take time. */
const [longest, largest] = [1024, 2048];

/** Friends in the same cloth would be one garment: where theirs meet there is a narrow shadow. */
function shadeBetween(photo: Photo, garments: readonly { worn: Mask; tall: number }[]): void {
  const { data, width: w, height: h } = photo;
  const wide = Math.min(...garments.map(({ tall }) => tall)) / 24;
  const by = Math.max(1, Math.floor(wide / 3));
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const [all, alone] = [new Float32Array(sw * sh), new Float32Array(sw * sh)];
  for (const { worn } of garments) {
    const near = soften(shrunk(worn, w, h, by), sw, sh, wide / by);
    for (let at = 0; at < near.length; at++) {
      all[at] = (all[at] as number) + (near[at] as number);
      alone[at] = (alone[at] as number) + (near[at] as number) ** 2;
    }
  }
  const meeting = stretched(
    all.map((value, at) => value ** 2 - (alone[at] as number)),
    w,
    h,
    by,
  );
  for (let at = 0; at < meeting.length; at++) {
    const shade = smooth(0.1, 0.5, meeting[at] as number);
    if (!shade) continue;
    const cloth = garments.reduce((sum, { worn }) => sum + (worn[at] as number), 0);
    for (let part = at * 3; part < at * 3 + 3; part++)
      data[part] = (data[part] as number) * (1 - 0.4 * shade * Math.min(1, cloth));
  }
}

/** Dark braids and curls over a garment shine in its old colours, which would be specks before the new one. */
function withoutOldShine(photo: Photo, hair: Mask, worn: Mask, tall: number): void {
  const { data, width: w, height: h } = photo;
  const near = soften(worn, w, h, tall / 8);
  const usual = [0, 0, 0, 0];
  let coloured = 0;
  for (let at = 0; at < hair.length; at += 5) {
    if ((hair[at] as number) < 0.9 || (near[at] as number) > 0.01) continue;
    const [light, red, yellow] = seen(data, at * 3);
    coloured += Number(Math.hypot(red, yellow) > 0.045);
    for (const [part, value] of [light, red, yellow, 1].entries()) usual[part] = (usual[part] as number) + value;
  }
  const [light, red, yellow] = usual.map((sum) => sum / Math.max(1, usual[3] as number)) as [number, number, number];
  if (!light || light > 0.5 || Math.hypot(red, yellow) > 0.03) return;
  // Dark hair with light ends has colours of its own.
  if (coloured > (usual[3] as number) * 0.12) return;
  for (let at = 0; at < hair.length; at++) {
    const share =
      smooth(0.02, 0.12, near[at] as number) * smooth(0.1, 0.5, hair[at] as number) * (1 - (worn[at] as number));
    if (!share) continue;
    const own = seen(data, at * 3);
    const calm = shown([own[0], own[1] + (red - own[1]) * share, own[2] + (yellow - own[2]) * share]);
    for (let part = 0; part < 3; part++) data[at * 3 + part] = calm[part] as number;
  }
}

/** What a pattern can fall over: never a jacket with trousers before it that are one to the eye. */
async function withoutSuits(user: UserPhoto, size: number) {
  const garments = await garmentsOf(user, size);
  if (garments.some(({ isSuit }) => isSuit)) throw new Refusal('Choose a photo that shows the clothes clearly.');
  return garments;
}

/** How skin looks in plain light, whosever it is. */
const plainSkin = [0.04, 0.05] as const;

/**
 * A dye in the light that falls on its wearers: in a warm lamp navy is no bright blue. Brown cloth as dark as their skin would be
 * bare skin at first glance: it becomes as dark as black coffee.
 */
function litAsSkin(photo: Photo, skin: Mask, wanted: Seen): Seen {
  const own: Seen[] = [];
  for (let at = 0; at < skin.length; at += 23) if ((skin[at] as number) > 0.9) own.push(seen(photo.data, at * 3));
  if (own.length < 20) return wanted;
  const [light, red, yellow] = [0, 1, 2].map((part) => {
    const sorted = own.map((colour) => colour[part] as number).sort((a, b) => a - b);
    return sorted[sorted.length >> 1];
  }) as Seen;
  // In the dark pale skin is brown as well, but there cloth is darker, too.
  const isDark = light < 0.53 * brightest(photo) && Math.abs(light - wanted[0]) < 0.1;
  if (isDark && Math.hypot(red - wanted[1], yellow - wanted[2]) < 0.05)
    return [wanted[0] * 0.66, wanted[1] * 0.7, wanted[2] * 0.7];
  const times = (0.6 * wanted[0]) / Math.max(0.3, light);
  const tint = [wanted[1] + (red - plainSkin[0]) * times, wanted[2] + (yellow - plainSkin[1]) * times] as const;
  // A blue lamp makes no dye richer than it is. In a warm room brown would be grey without its light.
  const most = yellow > plainSkin[1] ? 1.4 : 1;
  const pale = Math.min(1, (most * Math.hypot(wanted[1], wanted[2])) / Math.max(0.001, Math.hypot(...tint)));
  return [wanted[0] * clamp(light / 0.62, 0.9, 1), tint[0] * pale, tint[1] * pale];
}

/** How light clothes are, on the whole. */
function lightOf({ data }: Photo, worn: Mask): number {
  let [sum, count] = [0, 1e-6];
  for (let at = 0; at < worn.length; at += 7) {
    if ((worn[at] as number) < 0.6) continue;
    sum += seen(data, at * 3)[0];
    count++;
  }
  return sum / count;
}

/** Friends in the same dye: who wore something darker than the others still does, or all would be one garment. */
function shadesFor(photo: Photo, garments: readonly { worn: Mask }[], [light, red, yellow]: Seen): Seen[] {
  const lights = garments.map(({ worn }) => lightOf(photo, worn));
  const usual = lights.reduce((sum, own) => sum + own, 0) / lights.length;
  return lights.map((own) => {
    // Where all wore much the same, too, a dye is never quite as dark on two of them.
    const darker = lights.filter((other) => other < own).length / Math.max(1, lights.length - 1);
    const by = 1 + 0.25 * Math.tanh((own - usual) * 3) + (lights.length > 1 ? 0.3 * (darker - 0.5) : 0);
    return [light * by, red * by, yellow * by];
  });
}

/** Everybody's clothes sewn of a cloth, or dyed in a colour. `clothesOf` tells what they wear. */
export async function dressedIn(
  photo: UserPhoto,
  wanted: Cloth | Seen,
  clothesOf = Array.isArray(wanted) ? garmentsOf : withoutSuits,
): Promise<Photo> {
  const whole = await photo.at(longest);
  const result = { ...whole, data: whole.data.slice() };
  const garments = await clothesOf(photo, longest);
  const parts = (await photo.people()) && (await partsIn(photo, longest));
  const cloth = Array.isArray(wanted) && parts ? litAsSkin(whole, parts.skin, wanted) : wanted;
  const shades = Array.isArray(cloth) ? shadesFor(whole, garments, cloth) : [];
  for (const [index, { worn, tall, cut }] of garments.entries()) {
    const area = areaOf(worn, whole, tall / 3);
    if (!area) continue;
    const near = await crop(result, area);
    const own = partOf(worn, whole.width, area);
    const made = Array.isArray(cloth)
      ? dyedCloth(near, tall, own, shades[index] ?? cloth, whole)
      : dressed(near, tall, own, cloth, whole, placedCut(cut, 1, area.left, area.top));
    for (let y = 0; y < area.height; y++)
      result.data.set(
        made.data.subarray(y * area.width * 3, (y + 1) * area.width * 3),
        ((area.top + y) * whole.width + area.left) * 3,
      );
  }
  if (garments.length > 1) shadeBetween(result, garments);
  if (parts) for (const { worn, tall } of garments) withoutOldShine(result, parts.hair, worn, tall);
  const covered = new Float32Array(whole.width * whole.height);
  for (const { worn } of garments)
    for (let at = 0; at < covered.length; at++) covered[at] = (covered[at] as number) + (worn[at] as number);
  await putNecklacesOn(result, whole, covered, await photo.faces(longest));
  const large = await photo.at(largest);
  return changed(large, await enlarged(large, whole, result), 'Choose a photo that shows clothes.');
}

/** Gives people other clothes: theirs in another colour, or in the cloth of a garment of the user's own. */
export const dressUp: Recipe = async ({ photo, garment, template }) => {
  const dye = clothDyes[template];
  const wanted = garment ? await clothFrom(garment) : dye ? ofHex(dye) : cloths[template];
  if (!wanted) throw new Refusal('Choose a photo of a piece of clothing.');
  if (Array.isArray(wanted) && isColourless(await photo.at())) throw new Refusal('Choose a photo in color.');
  return dressedIn(photo, wanted);
};
