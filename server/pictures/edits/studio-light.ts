import { type Color, color, smooth } from '../../art/kit/color.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import type { Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import type { Layer } from '../places/set-before.ts';

/** How much light is missing in the corners of a wall that a lamp shines on, and in the shadow of whoever stands before it. */
const [corners, shade] = [0.26, 0.46];
/** Soft light needs no finer steps. */
const step = 8;

/** How far a place lies from the middle of the lamp's light, which falls on the wall behind the heads. */
export function distanceFromLamp({ width, height }: Size, people?: People): (x: number, y: number) => number {
  const faces = people?.faces ?? [];
  const all = Math.max(1, faces.length);
  const x = faces.reduce((sum, { left, right }) => sum + (left + right) / 2, 0) / all || width / 2;
  const y = faces.reduce((sum, { top, bottom }) => sum + (top + bottom) / 2, 0) / all || height * 0.4;
  const far = Math.hypot(Math.max(x, width - x), Math.max(y, height - y));
  return (u, v) => Math.hypot(u - x, v - y) / far;
}

/** Light that comes back from a white wall into its shade is a little blue. */
const bounced = [0.05, 0.06, 0.085] as const;

/** What a lamp leaves dark on the paper behind people: by it white is a wall, and not a hole in the picture. */
export const shadeOnPaper =
  (paper: string): Layer['draw'] =>
  async ({ width, height }, people) => {
    const [red, green, blue] = color(paper).map((part, at) => part * (bounced[at] as number)) as unknown as Color;
    const [w, h] = [Math.ceil(width / step), Math.ceil(height / step)];
    const far = Math.max(w, h);
    const from = distanceFromLamp({ width, height }, people);
    const own = Float32Array.from({ length: w * h }, (_, at) => {
      // The lamp hangs above: the shadow lies a little lower.
      const [x, y] = [(at % w) * step, Math.floor(at / w) * step - height * 0.02];
      return people && y >= 0 ? (people.mask[Math.floor(y) * width + Math.min(width - 1, x)] as number) : 0;
    });
    const [close, wide] = [soften(own, w, h, far / 45), soften(own, w, h, far / 12)];
    const dark = own.map((_, at) => {
      const cast = shade * (0.45 * (close[at] as number) + 0.55 * (wide[at] as number));
      const edge = corners * smooth(0.25, 1.05, from((at % w) * step, Math.floor(at / w) * step));
      // Film brightens what is bright.
      return 1 - ((1 - cast) * (1 - edge)) ** 3.2;
    });
    const picture = new Picture(width, height);
    for (let y = 0, at = 0; y < height; y++) {
      const v = Math.min(h - 1.001, y / step);
      const row = Math.floor(v);
      for (let x = 0; x < width; x++, at++) {
        const u = Math.min(w - 1.001, x / step);
        const [column, a, b] = [Math.floor(u), u % 1, v - row];
        const first = row * w + column;
        const upper = (dark[first] as number) * (1 - a) + (dark[first + 1] as number) * a;
        const lower = (dark[first + w] as number) * (1 - a) + (dark[first + w + 1] as number) * a;
        picture.data.set([red, green, blue, upper * (1 - b) + lower * b], at * 4);
      }
    }
    return picture;
  };

/** By how much the ground of a photo has to change before anybody sees that it is out of focus, in bytes. */
const [calm, busy] = [3, 8];
/** How dark the corners get, and how much light the lamp adds, also to a black wall. */
const [darkest, glow] = [0.46, 0.16];

/** A wall that was calm before looks the same out of focus: there a lamp shines on it behind people. */
export function litWhereCalm(blurred: Photo, { photo, mask, faces }: People): Photo {
  const { width: w, height: h } = photo;
  let [changed, all] = [0, 1e-6];
  for (let at = 0; at < mask.length; at += 7) {
    const open = 1 - (mask[at] as number);
    if (open < 0.95) continue;
    changed += Math.abs(lightness(photo.data, at * 3) - lightness(blurred.data, at * 3));
    all++;
  }
  const strength = smooth(busy, calm, changed / all);
  if (!strength) return blurred;
  const from = distanceFromLamp(photo, { photo, mask, faces });
  const data = blurred.data.slice();
  for (let y = 0, at = 0; y < h; y++)
    for (let x = 0; x < w; x++, at++) {
      const open = (1 - (mask[at] as number)) * strength;
      if (!open) continue;
      const far = from(x, y);
      const less = 1 - darkest * open * smooth(0.2, 1, far);
      const more = glow * open * smooth(0.75, 0, far);
      for (let part = at * 3; part < at * 3 + 3; part++) {
        const own = (data[part] as number) * less;
        data[part] = own + (255 - own) * more;
      }
    }
  return { ...blurred, data };
}
