import { clamp, smooth } from '../../art/kit/color.ts';
import type { Parts } from '../base/parts.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { Recipe } from '../recipe.ts';
import { Refusal } from '../refusal.ts';
import { bendPerson } from './bodies/bend-person.ts';
import { type Body, bodySize, trunkIn } from './bodies/body.ts';
import { type Figure, shaped } from './bodies/figure.ts';
import { partsIn } from './bodies/worn.ts';
import { changed } from './changed.ts';

/** From toned to champion, by the ids of `muscleOptions`. */
const steps: Record<number, number> = { 31101: 0.2, 31102: 0.36, 31103: 0.52, 31104: 0.68, 31105: 0.84, 31106: 1 };

const figure: Figure = { head: -0.2, shoulders: 0.36, chest: 0.3, waist: -0.08, hips: -0.06 };

/**
 * Muscles as round heights: how far from the middle (1 is a shoulder), how far down from shoulders (0) to hips (1), how far
 * they reach both ways, and how high they are.
 */
const heights = [
  [0.36, 0.2, 0.37, 0.15, 0.9],
  [0.98, 0.1, 0.24, 0.22, 0.9],
  [1.08, 0.42, 0.16, 0.2, 0.6],
  [0.13, 0.47, 0.135, 0.075, 0.5],
  [0.13, 0.61, 0.135, 0.075, 0.5],
  [0.125, 0.75, 0.125, 0.075, 0.45],
  [0.11, 0.92, 0.11, 0.1, 0.35],
  [0.44, 0.62, 0.15, 0.24, 0.35],
] as const;

/** They rise slowly from above and end in a crease, more square than round. */
function heightAt(u: number, v: number): number {
  let most = 0;
  for (const [across, down, wide, tall, high] of heights) {
    const lower = v > down;
    const y = Math.abs(v - down) / (lower ? tall : tall * 1.25);
    const off = (Math.abs(u - across) / wide) ** 2.6 + y ** 2.6;
    if (off < 1) most = Math.max(most, high * (1 - off) ** (lower ? 0.6 : 1));
  }
  return most;
}

/** How much lighter or, below 0, darker a place of a trained trunk is in light from above. */
function relief(u: number, v: number): number {
  const step = 0.025;
  const out = Math.abs(u);
  const here = heightAt(out, v);
  const rising = heightAt(out, v + step) - heightAt(out, v - step);
  return clamp(rising * 1.5, -0.75, 0.45) + 0.3 * here - 0.1;
}

/** How much of muscles can be seen through the clothes, from 0 to 1: little through a jacket with lapels and folds. */
function plainness(light: Mask, fine: Mask, broad: Mask, outline: Mask, from: number): number {
  let [busy, all] = [0, 1];
  for (let at = from; at < light.length; at += 3) {
    if ((outline[at] as number) < 0.9) continue;
    busy += Math.abs((fine[at] as number) - (broad[at] as number));
    all += 40 + (broad[at] as number);
  }
  return 0.35 + 0.65 * smooth(0.16, 0.05, busy / all);
}

/** Whether arms or a chest show: a neck and hands alone have no muscles to speak of. */
function isBare({ photo, face, tall, outline }: Body, skin: Mask): boolean {
  let [bare, all] = [0, 1];
  for (let at = Math.floor(face.bottom + tall * 0.25) * photo.width; at < skin.length; at++) {
    const own = outline[at] as number;
    bare += own * (skin[at] as number);
    all += own;
  }
  return bare > all * 0.08 && bare > tall * tall * 0.4;
}

/** Deeper light and shadow on a body; head and hair stay. */
function shaded(
  { photo, face, tall, outline, shoulders, hips, half, middle }: Body,
  { skin, hair }: Parts,
  strength: number,
): Photo {
  const { width: w, height: h } = photo;
  const light = new Float32Array(w * h);
  for (let at = 0; at < w * h; at++) light[at] = lightness(photo.data, at * 3);
  // Of the body alone: a bright wall beside it would lighten its edges.
  const own = light.map((value, at) => value * (outline[at] as number));
  const [fine, broad] = [tall / 16, tall / 3].map((radius) => {
    const cover = soften(outline, w, h, radius);
    return soften(own, w, h, radius).map((value, at) => value / Math.max(0.02, cover[at] as number));
  }) as [Mask, Mask];
  const data = photo.data.slice();
  const bareSkin = soften(skin, w, h, tall / 25);
  const plain = plainness(light, fine, broad, outline, Math.ceil(shoulders) * w);
  for (let y = Math.max(0, Math.floor(face.bottom)); y < h; y++)
    for (let x = 0; x < w; x++) {
      const at = y * w + x;
      const edge = smooth(0, tall / 6, Math.min(x, w - 1 - x, h - 1 - y));
      const cover =
        (outline[at] as number) * smooth(face.bottom, face.bottom + tall * 0.35, y) * edge * (1 - (hair[at] as number));
      if (cover < 0.01) continue;
      const u = (x - middle(y)) / half;
      // Muscles drawn on cloth are blocks and stripes.
      const form = (bareSkin[at] as number) * plain * relief(u, (y - shoulders) / (hips - shoulders));
      const [bare, near, far] = [light[at] as number, fine[at] as number, broad[at] as number];
      const deeper = (0.9 * (near - far) + 1.1 * (bare - near)) / Math.max(40, bare);
      const times = 1 + cover * strength * clamp(deeper + form * 0.4, -0.5, 0.5);
      for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * times;
    }
  return { ...photo, data };
}

/** Wider shoulders, chest and arms, and muscles that show. */
export const muscle: Recipe = async ({ photo, template, variant }) => {
  const step = steps[template];
  if (!step) throw new Error(`There is no build ${template}.`);
  // The first picture is what was asked for, the others are a little less of it.
  const strength = step * (1 - 0.08 * (variant % 4));
  const body = await trunkIn(photo);
  const parts = await partsIn(photo, bodySize);
  if (!isBare(body, parts.skin)) throw new Refusal('Muscles need bare skin. Try a photo that shows arms or chest.');
  const wider = bendPerson({ ...body, photo: shaded(body, parts, strength) }, shaped(body, figure, strength));
  return changed(body.photo, wider);
};
