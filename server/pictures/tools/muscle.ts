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
import { isDrawn } from './faces/face.ts';

/** By the ids of `muscleOptions`. */
const steps: Record<number, number> = { 31101: 0.35, 31102: 0.55, 31103: 0.75, 31104: 1 };

const figure: Figure = { head: -0.05, shoulders: 0.2, chest: 0.16, waist: -0.07, hips: -0.05 };

/** Where the hands are, as far as they can be seen. */
function handsOf({ pose, tall }: Body): { x: number; y: number }[] {
  const sides = [
    [pose.leftElbow, pose.leftWrist],
    [pose.rightElbow, pose.rightWrist],
  ] as const;
  return sides.flatMap(([elbow, wrist]) => {
    if (wrist.score < 0.12) return [];
    const long = Math.max(1, Math.hypot(wrist.x - elbow.x, wrist.y - elbow.y));
    const beyond = (0.35 * tall) / long;
    return [{ x: wrist.x + (wrist.x - elbow.x) * beyond, y: wrist.y + (wrist.y - elbow.y) * beyond }];
  });
}

/** Whether arms or a chest show: a neck and hands alone have no muscles to speak of. */
function isBare(body: Body, skin: Mask): boolean {
  const { photo, face, tall, outline } = body;
  const hands = handsOf(body);
  let [bare, all] = [0, 1];
  for (let at = Math.floor(face.bottom + tall * 0.25) * photo.width; at < skin.length; at++) {
    const own = outline[at] as number;
    all += own;
    const skinned = own * (skin[at] as number);
    if (skinned < 0.1) continue;
    const [x, y] = [at % photo.width, Math.floor(at / photo.width)];
    if (hands.every((hand) => Math.hypot(x - hand.x, y - hand.y) > tall * 0.7)) bare += skinned;
  }
  return bare > all * 0.08 && bare > tall * tall * 0.4;
}

/** Deeper light and shadow on a body; head and hair stay. */
function shaded({ photo, face, tall, outline }: Body, { skin, hair }: Parts, strength: number): Photo {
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
  for (let y = Math.max(0, Math.floor(face.bottom)); y < h; y++)
    for (let x = 0; x < w; x++) {
      const at = y * w + x;
      const edge = smooth(0, tall / 6, Math.min(x, w - 1 - x, h - 1 - y));
      const cover =
        (outline[at] as number) * smooth(face.bottom, face.bottom + tall * 0.35, y) * edge * (1 - (hair[at] as number));
      if (cover < 0.01) continue;
      const [bare, near, far] = [light[at] as number, fine[at] as number, broad[at] as number];
      const deeper = (0.6 * (near - far) + 0.7 * (bare - near)) / Math.max(40, bare);
      // Clothes have folds, which would only get harder.
      const times = 1 + cover * strength * (0.3 + 0.7 * (bareSkin[at] as number)) * clamp(deeper, -0.4, 0.4);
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
  // Of drawn people nobody can be sure what is skin.
  if (!isBare(body, parts.skin) && !(await isDrawn(body.photo, body.face)))
    throw new Refusal('Choose a photo that shows bare arms or a bare chest.');
  const wider = bendPerson({ ...body, photo: shaded(body, parts, strength) }, shaped(body, figure, strength));
  return changed(body.photo, wider, 'Choose a photo that shows more of the body.');
};
