import { clamp, smooth } from '../../art/kit/color.ts';
import { mixedOf } from '../base/clean-cut.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';

/** Worn cloth, as finely as a photo shows where it ends. */
interface Edged {
  /** How much of each pixel is cloth. */
  cover: Mask;
  /** The photo with the cloth's own colours, without what is mixed in from beside it. */
  own: Photo;
  /** The photo without the glow that strong colours leave beside them in small files. */
  beside: Photo;
}

interface Spread {
  weight: Mask;
  colours: [Mask, Mask, Mask];
  squares: Mask;
}

/** How unlike each other in light are those near a pixel. */
function varied({ weight, colours: [red, green, blue], squares }: Spread, at: number): number {
  const all = weight[at] as number;
  const light = lightness([red[at] as number, green[at] as number, blue[at] as number], 0) / all;
  return Math.max(0, (squares[at] as number) / all - light ** 2);
}

/** The colours of some places, spread so far around them, and how many of them are near; the squares of their light. */
function spread({ data, width: w, height: h }: Photo, places: Mask, far: number): Spread {
  const weight = soften(places, w, h, far);
  const plane = new Float32Array(w * h);
  const colours = [0, 1, 2].map((part) => {
    for (let at = 0; at < plane.length; at++) plane[at] = (places[at] as number) * (data[at * 3 + part] as number);
    return soften(plane, w, h, far);
  }) as [Mask, Mask, Mask];
  for (let at = 0; at < plane.length; at++) plane[at] = (places[at] as number) * lightness(data, at * 3) ** 2;
  return { weight, colours, squares: soften(plane, w, h, far) };
}

/** Takes what is left of the cloth's colour out of the pixels beside it; they keep their light. */
function withoutGlow({ data, ...size }: Photo, cover: Mask, near: Mask, inside: Spread, outside: Spread): Photo {
  const clean = data.slice();
  const [cloth, there, own] = [
    [0, 0, 0],
    [0, 0, 0],
    [0, 0, 0],
  ];
  for (let at = 0; at < cover.length; at++) {
    const share = cover[at] as number;
    const isRim = share < 0.9 && (near[at] as number) > 0.004;
    if (!isRim || (inside.weight[at] as number) < 0.002 || (outside.weight[at] as number) < 0.02) continue;
    for (let part = 0; part < 3; part++) {
      cloth[part] = ((inside.colours[part] as Mask)[at] as number) / (inside.weight[at] as number);
      there[part] = ((outside.colours[part] as Mask)[at] as number) / (outside.weight[at] as number);
      own[part] = data[at * 3 + part] as number;
    }
    const [lit, dim, light] = [lightness(cloth, 0), lightness(there, 0), lightness(own, 0)];
    let [far, along] = [1, 0];
    for (let part = 0; part < 3; part++) {
      const step = (cloth[part] as number) - lit - (there[part] as number) + dim;
      far += step * step;
      along += step * ((own[part] as number) - light - (there[part] as number) + dim);
    }
    const glow = along / far - share;
    const by = Math.min(glow, 0.9) * smooth(30, 60, Math.sqrt(far)) * smooth(0.03, 0.08, glow) * smooth(1.1, 0.9, glow);
    if (by <= 0) continue;
    for (let part = 0; part < 3; part++)
      clean[at * 3 + part] =
        (own[part] as number) - by * ((cloth[part] as number) - lit - (there[part] as number) + dim);
  }
  return { ...size, data: clean };
}

/**
 * Where a garment ends its outline is only roughly right, and what is left of the old cloth is a rim around the new one. The
 * colours on both sides tell how much of each pixel is cloth.
 */
export function edged(photo: Photo, worn: Mask, tall: number): Edged {
  const { data, width: w, height: h } = photo;
  const wide = clamp(tall / 30, 2, 7);
  const near = soften(worn, w, h, wide);
  const inside = spread(
    photo,
    near.map((value) => smooth(0.85, 1, value)),
    wide * 1.6,
  );
  const outside = spread(
    photo,
    near.map((value) => smooth(0.15, 0, value)),
    wide * 1.6,
  );
  const [shares, trust] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < shares.length; at++) {
    const isEdge = smooth(0.03, 0.12, near[at] as number) * smooth(0.99, 0.93, near[at] as number);
    const [here, there] = [inside.weight[at] as number, outside.weight[at] as number];
    if (!isEdge || here < 0.004 || there < 0.004) continue;
    // Colours that are alike, or like neither side, tell nothing. Nor do blinds and leaves.
    const { share, far, off } = mixedOf(data, at, inside, outside);
    const uneven = Math.sqrt((varied(inside, at) + varied(outside, at)) / far);
    trust[at] = isEdge * smooth(25, 60, Math.sqrt(far)) * smooth(0.5, 0.25, off) * smooth(0.4, 0.2, uneven);
    shares[at] = share * (trust[at] as number);
  }
  // Told for each pixel by itself, an edge is ragged.
  const [calm, sure] = [soften(shares, w, h, wide / 2), soften(trust, w, h, wide / 2)];
  const cover = worn.slice();
  const own = data.slice();
  const [cloth, rest] = [
    [0, 0, 0],
    [0, 0, 0],
  ];
  for (let at = 0; at < cover.length; at++) {
    if ((sure[at] as number) < 0.02) continue;
    const found = 0.5 * (shares[at] as number) + (calm[at] as number);
    const told = smooth(0.06, 0.94, found / (0.5 * (trust[at] as number) + (sure[at] as number)));
    const by = smooth(0.1, 0.6, sure[at] as number);
    // Skin in the sun is as yellow as a jacket: nothing that was taken for cloth is given back.
    const share = (worn[at] as number) + Math.max(0, told - (worn[at] as number)) * by;
    cover[at] = share;
    const [here, there] = [inside.weight[at] as number, outside.weight[at] as number];
    if (here < 0.004 || there < 0.004) continue;
    for (let part = 0; part < 3; part++) {
      cloth[part] = ((inside.colours[part] as Mask)[at] as number) / here;
      const beside = ((outside.colours[part] as Mask)[at] as number) / there;
      rest[part] = (data[at * 3 + part] as number) - share * (cloth[part] as number) - (1 - share) * beside;
    }
    // Shade at a seam is the cloth's own, with all its colour: what lies beside it would turn green next to red.
    const shade = lightness(rest, 0);
    for (let part = 0; part < 3; part++) {
      const seen = data[at * 3 + part] as number;
      const alone =
        (cloth[part] as number) + share ** 2 * shade + ((rest[part] as number) - shade) / Math.max(0.15, share);
      own[at * 3 + part] = seen + (alone - seen) * by;
    }
  }
  return { cover, own: { ...photo, data: own }, beside: withoutGlow(photo, cover, near, inside, outside) };
}
