import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { lightness, soften } from '../../base/planes.ts';
import { type Body, lengthOf } from './body.ts';
import type { Limb } from './limbs.ts';
import { reliefOf } from './muscles.ts';

/** Muscles lie along an arm that hangs: light from straight above would show only where they end. */
const leastAside = 0.4;

/** From where light falls on a face: to the right and downwards, 1 at the most. */
export function lightFrom(photo: Photo, { points, left, right, top, bottom }: Face): readonly [number, number] {
  const [midX, midY, wide, tall] = [(left + right) / 2, (top + bottom) / 2, (right - left) / 2, (bottom - top) / 2];
  const seen = points.flatMap(([x, y]) => {
    const [u, v] = [(x - midX) / wide, (y - midY) / tall];
    // Eyes and mouths have colours of their own, hair hangs on foreheads.
    const isCheek =
      Math.abs(u) < 0.85 && v > -0.75 && v < 0.9 && x >= 0 && y >= 0 && x < photo.width && y < photo.height;
    return isCheek ? [[u, v, lightness(photo.data, (Math.floor(y) * photo.width + Math.floor(x)) * 3)] as const] : [];
  });
  if (seen.length < 50) return [leastAside, -0.5];
  const mean = seen.reduce((sum, [, , light]) => sum + light, 0) / seen.length;
  let [byX, byY, xx, yy] = [0, 0, 0, 0];
  for (const [u, v, light] of seen) {
    byX += u * (light / mean - 1);
    byY += v * (light / mean - 1);
    xx += u * u;
    yy += v * v;
  }
  const aside = clamp((byX / xx) * 1.6, -0.8, 0.8);
  // Light comes from above, unless a face clearly tells something else.
  return [Math.sign(aside || 1) * Math.max(leastAside, Math.abs(aside)), clamp(-0.5 + byY / yy, -0.8, -0.25)];
}

export interface SkinLook {
  /** How much of the muscles shows. */
  tone: number;
  /** How much their tops shine. */
  shine: number;
  /** How much of them shows through cloth, and how much deeper its folds get. */
  cloth: number;
}

/** What muscles may show on. */
export interface Covers {
  skin: Mask;
  cloth: Mask;
}

/** How much each place of a relief faces the light: 0 where it is flat. */
export function facing(relief: Mask, width: number, at: number, [lightX, lightY]: readonly [number, number]): number {
  const across = ((relief[at + 2] as number) - (relief[at - 2] as number)) / 4;
  const down = ((relief[at + 2 * width] as number) - (relief[at - 2 * width] as number)) / 4;
  return -(across * lightX + down * lightY) / Math.hypot(across, down, 1);
}

/** The bare skin of everybody but their heads. Hands would look dirty. */
export function bodySkin(
  { photo: { width, height }, face: own, pose, tall }: Body,
  bare: Mask,
  arms: readonly Limb[],
  others: readonly Face[],
): Mask {
  const skin = bare.slice();
  const without = (x: number, y: number, wide: number, high: number) => {
    for (let v = Math.max(0, Math.floor(y - high)); v < Math.min(height, y + high); v++)
      for (let u = Math.max(0, Math.floor(x - wide)); u < Math.min(width, x + wide); u++)
        (skin[v * width + u] as number) *= smooth(0.55, 1, Math.hypot((u - x) / wide, (v - y) / high));
  };
  for (const { left, right, top, bottom } of [own, ...others])
    without((left + right) / 2, (top + bottom) / 2, (right - left) * 0.85, (bottom - top) * 0.85);
  const forearms = arms
    .filter(({ isUpper }) => !isUpper)
    .map(
      ({ x, y, dx, dy }) =>
        [
          { x, y },
          { x: x + dx, y: y + dy, score: 1 },
        ] as const,
    );
  const seen = [[pose.leftElbow, pose.leftWrist] as const, [pose.rightElbow, pose.rightWrist] as const];
  for (const [elbow, wrist] of [...forearms, ...seen])
    if (wrist.score > 0.12)
      without(wrist.x + (wrist.x - elbow.x) * 0.2, wrist.y + (wrist.y - elbow.y) * 0.2, tall * 0.75, tall * 0.75);
  return skin;
}

const above = [0, -1] as const;

/** How much lighter each place of the skin is than what lies around it, in shares: the form that a body has already. */
function formOf({ data }: Photo, skin: Mask, w: number, h: number, tall: number): Mask {
  const light = new Float32Array(w * h);
  for (let at = 0; at < light.length; at++)
    if (skin[at]) light[at] = Math.log(lightness(data, at * 3) + 8) * (skin[at] as number);
  const [near, far] = [tall * 0.05, tall * 0.3].map((reach) => {
    const [sum, all] = [soften(light, w, h, reach), soften(skin, w, h, reach)];
    for (let at = 0; at < sum.length; at++) sum[at] = (sum[at] as number) / Math.max(all[at] as number, 1e-3);
    return sum;
  }) as [Mask, Mask];
  // Beside a tie or in a print, lighter is another colour, and no fold.
  for (let at = 0; at < near.length; at++) {
    const by = (near[at] as number) - (far[at] as number);
    near[at] = by * smooth(0.25, 0.08, Math.abs(by));
  }
  return near;
}

/** Muscles on bare skin, and more softly on the cloth above them, in the light of the photo. */
export function withMuscles(
  body: Body,
  { skin, cloth }: Covers,
  arms: readonly Limb[],
  isMan: boolean,
  look: SkinLook,
): Photo {
  const { photo, face, tall } = body;
  const { width: w, height: h } = photo;
  // Broad forms with one soft edge: whatever is narrower is a stripe.
  const relief = soften(reliefOf(body, arms, isMan), w, h, tall * 0.07);
  const from = lightFrom(photo, face);
  // Cloth hangs over muscles: only a chest and shoulders show, with the shade below them.
  const hung = soften(reliefOf(body, [], isMan), w, h, tall * 0.22);
  const hangs = 0.3 * look.cloth * smooth(1.2, 1.8, lengthOf(body));
  const [bare, worn] = [skin, cloth].map((mask) => soften(mask, w, h, tall * 0.03)) as [Mask, Mask];
  const folds = formOf(photo, cloth, w, h, tall);
  const data = photo.data.slice();
  for (let y = 2; y < h - 2; y++)
    for (let x = 2; x < w - 2; x++) {
      const at = y * w + x;
      if (!skin[at] && !cloth[at]) continue;
      const [onSkin, onCloth] = [smooth(0.4, 0.95, bare[at] as number), smooth(0.4, 0.95, worn[at] as number)];
      const form = facing(relief, w, at, from) * onSkin + facing(hung, w, at, above) * hangs * onCloth;
      const room = smooth(235, 150, lightness(photo.data, at * 3));
      const own = (folds[at] as number) * look.cloth * onCloth;
      const light = form * (form > 0 ? look.shine * room : look.tone) + own;
      // Both are warm on skin: shade is its own colour, only deeper, and pale light is a patch.
      const warm = light < 0 ? onSkin : -onSkin;
      data[at * 3] = (data[at * 3] as number) * Math.exp(light * (1 - 0.3 * Math.max(0, warm)));
      data[at * 3 + 1] = (data[at * 3 + 1] as number) * Math.exp(light * (1 + 0.06 * warm));
      data[at * 3 + 2] = (data[at * 3 + 2] as number) * Math.exp(light * (1 + 0.18 * warm));
    }
  return { ...photo, data };
}
