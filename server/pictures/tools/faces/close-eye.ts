import { smooth } from '../../../art/kit/color.ts';
import type { Face } from '../../base/faces.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { lightness, soften } from '../../base/planes.ts';
import { putBack } from './cut.ts';
import { type Eye, findEye, type Side } from './eyes.ts';
import { runIn } from './run-in.ts';

/** How far the eye reaches, as if it lay level. */
function boundsOf({ whole, middle: [x, y], cut: { photo } }: Eye, roll: number) {
  let [left, right, top, bottom] = [photo.width, 0, photo.width, 0];
  const [cos, sin] = [Math.cos(roll), Math.sin(roll)];
  for (const [at, on] of whole.entries()) {
    if (!on) continue;
    const [dx, dy] = [(at % photo.width) - x, Math.floor(at / photo.width) - y];
    const [u, v] = [x + dx * cos + dy * sin, y + dy * cos - dx * sin];
    [left, right, top, bottom] = [Math.min(left, u), Math.max(right, u), Math.min(top, v), Math.max(bottom, v)];
  }
  return { left, right, top, bottom };
}

/** The line where the lids meet, low and a little bent, and the shadows of the closed lid above it. */
async function lines(eye: Eye, roll: number, isDrawn: boolean) {
  const { draw, long, cut } = eye;
  const size = cut.photo.width;
  const { left, right, top, bottom } = boundsOf(eye, roll);
  const wide = right - left;
  const tall = Math.min(bottom - top, wide * 0.7);
  const [from, to, rest, deep] = [left + wide * 0.07, right - wide * 0.07, bottom - tall * 0.42, tall * 0.34];
  const middle = (from + to) / 2;
  const thick = wide * (isDrawn ? 0.05 : 0.022);
  const arc = (lift: number, bend: number) =>
    `M${from} ${rest - lift}Q${middle} ${rest - lift + bend * 2} ${to} ${rest - lift}`;
  const stroke = async (path: string, width: number, blur: number) =>
    soften(
      await draw(`<path d="${path}" fill="none" stroke="#000" stroke-linecap="round" stroke-width="${width}"/>`),
      size,
      size,
      blur,
    );
  // Thicker in the middle, like lashes seen from the front.
  const lashes = `${arc(0, deep)}Q${middle} ${rest + deep * 2 + thick * 5} ${from} ${rest}`;
  // Single hairs that fan out; without them a closed eye looks like bare skin.
  const hairs = Array.from({ length: isDrawn ? 0 : 15 }, (_, hair) => {
    const t = 0.06 + (0.88 * hair) / 14;
    const [x, y] = [from + (to - from) * t, rest + 4 * deep * t * (1 - t)];
    const out = (x - middle) / wide;
    const long = wide * (0.12 + 0.03 * Math.sin(hair * 2.4));
    return `M${x} ${y}q${out * long * 0.4} ${long * 0.5} ${out * long * 1.5} ${long * 0.8}`;
  }).join('');
  const lash = await draw(
    `<path d="${lashes}" stroke="#000" stroke-width="${thick}" stroke-linejoin="round"/><path d="${hairs}" fill="none" stroke="#000" stroke-width="${wide * 0.021}" stroke-linecap="round"/>`,
  );
  return {
    tall,
    lash: soften(lash, size, size, isDrawn ? 0 : long / 60),
    shade: await stroke(arc(thick * 3, deep), thick * 5, long / 14),
    fold: await stroke(arc(tall * 0.75, deep * 0.2), thick, long / 40),
  };
}

/** The mean of an eye's dark colours: single pixels may be of any colour. */
function inkOf({ data }: Photo, eye: Mask, light: Float32Array): number[] {
  const places = [...eye.keys()].filter((at) => eye[at]).sort((a, b) => (light[a] as number) - (light[b] as number));
  const dark = places.slice(Math.floor(places.length * 0.04), Math.ceil(places.length * 0.25));
  return [0, 1, 2].map((part) => dark.reduce((sum, at) => sum + (data[at * 3 + part] as number), 0) / dark.length);
}

/** Closes an eye: a lid in the colours around it, and a line of lashes. Gives nothing when hair lies over the eye. */
export async function closeEye(photo: Photo, face: Face, side: Side, isDrawn: boolean): Promise<Photo | undefined> {
  const eye = await findEye(photo, face, side, isDrawn);
  if (eye.isHidden) return undefined;
  const { cut, whole, skin, long } = eye;
  const { width: size, data: old } = cut.photo;
  const wide = soften(whole, size, size, long / 7).map((value) => smooth(0.02, isDrawn ? 0.12 : 0.5, value));
  const lid = runIn(cut.photo, wide, skin);
  const { tall, lash, shade, fold } = await lines(eye, face.roll, isDrawn);

  const light = new Float32Array(size * size).map((_, at) => lightness(old, at * 3));
  const soft = soften(light, size, size, long / 20);
  const ink = inkOf(cut.photo, whole, light);
  const data = old.slice();
  for (let at = 0; at < size * size; at++) {
    const cover = wide[at] as number;
    const line = (lash[at] as number) * (isDrawn ? 1 : 0.78);
    if (cover === 0 && line === 0) continue;
    // Skin isn't smooth: the lid gets the grain of the skin below the eye.
    const below = Math.min(size - 1, Math.floor(at / size) + Math.round(tall * 1.2)) * size + (at % size);
    const off = (light[below] as number) - (soft[below] as number);
    const grain = (wide[below] as number) > 0.02 ? 0 : Math.max(-7, Math.min(7, off));
    const dim = isDrawn ? 1 : 1 - 0.12 * (shade[at] as number) - 0.1 * (fold[at] as number);
    for (let part = 0; part < 3; part++) {
      const under =
        (old[at * 3 + part] as number) * (1 - cover) + ((lid[at * 3 + part] as number) + grain) * dim * cover;
      data[at * 3 + part] = under * (1 - line) + (ink[part] as number) * line;
    }
  }
  return putBack(photo, cut, { ...cut.photo, data });
}
