import { smooth } from '../../art/kit/color.ts';
import { stretched } from '../../art/kit/scaled.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { headsOf } from '../techniques/study.ts';

/** The glow of a night, as painters lay it behind a head. */
const glow = [118, 132, 172] as const;

/** How light a dark piece of ground or sky becomes behind a head. */
const duskLight = 95;

/** One colour of the place as it is over some distance, people left out. */
function around({ data, width: w, height: h }: Photo, mask: Mask, part: number, by: number, far: number): Mask {
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const [sums, open] = [new Float32Array(sw * sh), new Float32Array(sw * sh)];
  for (let y = 0, at = 0; y < sh; y++)
    for (let x = 0; x < sw; x++, at++) {
      const from = Math.min(h - 1, y * by + 2) * w + Math.min(w - 1, x * by + 2);
      const free = 1 - (mask[from] as number);
      open[at] = free;
      sums[at] = free * (data[from * 3 + part] as number);
    }
  const all = soften(open, sw, sh, far);
  const mixed = soften(sums, sw, sh, far).map((sum, at) => sum / Math.max(0.02, all[at] as number));
  return stretched(mixed, w, h, by);
}

/** Dark hair and hats before a black sky would be lost in it: there the sky gets lighter around them. Around legs, that was a halo. */
export function aroundDarkHeads(sitters: People): Photo {
  const { photo, mask, faces } = sitters;
  const heads = headsOf(sitters).map(({ left, right, top, bottom }) => ({
    x: (left + right) / 2,
    y: (top + bottom) / 2,
    tall: bottom - top,
  }));
  const { width: w, height: h } = photo;
  // A glow has no detail.
  const by = 4;
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const [people, dark] = [new Float32Array(sw * sh), new Float32Array(sw * sh)];
  for (let y = 0, at = 0; y < sh; y++)
    for (let x = 0; x < sw; x++, at++) {
      const from = Math.min(h - 1, y * by + 2) * w + Math.min(w - 1, x * by + 2);
      people[at] = mask[from] as number;
      let near = 0;
      for (const head of heads)
        near = Math.max(near, smooth(2, 1.2, Math.hypot(x * by - head.x, y * by - head.y) / head.tall));
      dark[at] = near * (mask[from] as number) * smooth(90, 45, lightness(photo.data, from * 3));
    }
  const wide = Math.max(...faces.map(({ left, right }) => right - left), w / 12) / by;
  const [all, hidden, far] = [
    soften(people, sw, sh, wide / 6),
    soften(dark, sw, sh, wide / 6),
    soften(dark, sw, sh, wide / 2),
  ];
  const much = stretched(
    far.map((value, at) => {
      const near = smooth(0.15, 0.5, (hidden[at] as number) / Math.max(0.02, all[at] as number));
      return smooth(0, 0.4, value) * ((all[at] as number) > 0.02 ? near : 1);
    }),
    w,
    h,
    by,
  );
  const place = [0, 1, 2].map((part) => around(photo, mask, part, by, wide / 8)) as [Mask, Mask, Mask];
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const share = 0.8 * (much[at] as number) * (1 - (mask[at] as number));
    if (share < 0.01) continue;
    const [red, green, blue] = [place[0][at] as number, place[1][at] as number, place[2][at] as number];
    // Told over some distance: stones in the shade and the rim of a moon would be blue scraps.
    const light = 0.3 * red + 0.59 * green + 0.11 * blue;
    const night = share * smooth(80, 35, light) * smooth(110, 40, lightness(photo.data, at * 3));
    if (night < 0.01) continue;
    // A dune in the night stays a dune.
    const coloured = smooth(8, 20, light);
    for (let part = 0; part < 3; part++) {
      const own = photo.data[at * 3 + part] as number;
      const plain = ((part === 0 ? red : part === 1 ? green : blue) * duskLight) / Math.max(8, light);
      const wanted = (glow[part] as number) + (plain - (glow[part] as number)) * coloured;
      data[at * 3 + part] = own + (Math.max(own, wanted) - own) * night;
    }
  }
  return { ...photo, data };
}
