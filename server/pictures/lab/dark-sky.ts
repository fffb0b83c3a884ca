import { smooth } from '../../art/kit/color.ts';
import { stretched } from '../../art/kit/scaled.ts';
import type { Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { headsOf } from '../techniques/study.ts';

/** The glow of a night, as painters lay it behind a head. */
const glow = [118, 132, 172] as const;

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
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const share = 0.8 * (much[at] as number) * (1 - (mask[at] as number));
    if (share < 0.01) continue;
    const night = share * smooth(110, 40, lightness(photo.data, at * 3));
    for (let part = 0; part < 3; part++) {
      const own = photo.data[at * 3 + part] as number;
      data[at * 3 + part] = own + ((glow[part] as number) - own) * night;
    }
  }
  return { ...photo, data };
}
