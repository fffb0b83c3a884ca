import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from '../base/faces.ts';
import { rings } from '../base/mesh.ts';
import type { Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { seen, shown } from '../base/seen.ts';
import { insideRings } from '../tools/faces/inside-rings.ts';
import { lightIn } from './own-tone.ts';

/** How light a face is that a flash has burnt, from where it begins. */
const [fair, burnt] = [0.73, 0.85];

/** A face's relief is known at so many places across it. */
const across = 40;

/** How much light falls on each place of a face from above and one side: 1 on its front. `at` gives it anywhere in the photo. */
function lampOn({ points, left, right, top, bottom }: Face, side: number): (x: number, y: number) => number {
  const cell = (right - left) / across;
  const [w, h] = [across + 8, Math.ceil((bottom - top) / cell) + 8];
  const [sums, covers] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (const [x, y, z] of points) {
    const at = Math.floor((y - top) / cell + 4) * w + Math.floor((x - left) / cell + 4);
    if (at < 0 || at >= w * h) continue;
    sums[at] = (sums[at] as number) + z / cell;
    covers[at] = (covers[at] as number) + 1;
  }
  const [near, all] = [soften(sums, w, h, 2), soften(covers, w, h, 2)];
  const far = near.map((sum, at) => sum / Math.max(1e-4, all[at] as number));
  const lights = far.map((own, at) => {
    const [dx, dy] = [(far[at + 1] ?? own) - (far[at - 1] ?? own), (far[at + w] ?? own) - (far[at - w] ?? own)];
    const [u, v] = [dx / 2, dy / 2];
    return clamp((1 + 0.62 * side * u - 0.3 * v) / Math.sqrt(1 + u * u + v * v), 0.3, 1.15);
  });
  const even = soften(lights, w, h, 1.2);
  return (x, y) => {
    const [u, v] = [clamp((x - left) / cell + 3.5, 0, w - 2), clamp((y - top) / cell + 3.5, 0, h - 2)];
    const [s, t, at] = [u % 1, v % 1, Math.floor(v) * w + Math.floor(u)];
    const upper = (even[at] as number) * (1 - s) + (even[at + 1] as number) * s;
    return upper * (1 - t) + ((even[at + w] as number) * (1 - s) + (even[at + w + 1] as number) * s) * t;
  };
}

/**
 * A flash leaves faces without any form or colour, and few tones would make sheets of paper of them: a painter puts both back. `old` is
 * the photo as it was taken, which tells how burnt they are.
 */
export async function withForm(photo: Photo, old: Photo, faces: readonly Face[]): Promise<Photo> {
  const pale = faces.filter((face) => lightIn(old, face) > fair);
  if (!pale.length) return photo;
  const { width: w, height: h } = photo;
  const wide = Math.max(...pale.map(({ left, right }) => right - left));
  const [ovals, own] = await Promise.all([
    insideRings(photo, pale, rings.oval),
    insideRings(photo, pale, ...rings.eyes, rings.mouth),
  ]);
  const inside = soften(
    ovals.map((cover, at) => cover * (1 - (own[at] as number))),
    w,
    h,
    wide / 20,
  );
  const data = photo.data.slice();
  for (const face of pale) {
    const much = smooth(fair, burnt, lightIn(old, face));
    const { left, right, top, bottom } = face;
    const lamp = lampOn(face, 1);
    for (let y = Math.max(0, Math.floor(top)); y < Math.min(h, bottom); y++)
      for (let x = Math.max(0, Math.floor(left)); x < Math.min(w, right); x++) {
        const at = y * w + x;
        const share = much * (inside[at] as number);
        if (share < 0.02) continue;
        const [light, red, yellow] = seen(photo.data, at * 3);
        // Brows and grey beards keep their own. Lighter than those is skin that has lost its colour.
        const bare = Math.max(smooth(0.012, 0.03, Math.hypot(red, yellow)), smooth(0.84, 0.92, light));
        const skin = share * smooth(0.5, 0.7, light) * bare;
        const less = 1 - 0.28 * skin * (1.15 - lamp(x, y));
        const [redder, warmer] = [Math.max(0, 0.05 - red), Math.max(0, 0.06 - yellow)];
        data.set(shown([light * less, red + 0.5 * skin * redder, yellow + 0.5 * skin * warmer]), at * 3);
      }
  }
  return { ...photo, data };
}
