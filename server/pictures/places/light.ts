import { type Color, clamp, scale, smooth } from '../../art/kit/color.ts';
import type { Picture } from '../../art/kit/picture.ts';
import { inflate } from '../../art/kit/volume.ts';
import { type Mask, type Photo, toArt } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import type { People } from './frame.ts';

/** The light of a place, as it falls on people. */
export interface Light {
  /** The main light, and where it comes from: right, down, towards the viewer. */
  key: Color;
  from: readonly [x: number, y: number, z: number];
  /** A second one from the other side. */
  fill?: Color;
  /** From all around. */
  around: Color;
  /** A bright edge, from behind, on the side of the main light. */
  rim?: Color;
  /** How bright they are, 1 as in a photo taken by day. By night colours are weaker as well. */
  level?: number;
}

/** The same light, more or less coloured than at a strength of a half. */
export function tuned(light: Light, strength: number): Light {
  const depth = strength < 0.5 ? 0.5 + strength : 0.3 + 1.4 * strength;
  const deeper = (colour: Color) => colour.map((value) => value ** depth) as unknown as Color;
  const { key, fill, around, rim } = light;
  return {
    ...light,
    key: deeper(key),
    around: deeper(around),
    ...(fill && { fill: deeper(fill) }),
    ...(rim && { rim: scale(rim, 0.5 + strength) }),
  };
}

/** Whatever the place, people stay as bright as in a well taken photo. */
const gainOf = ({ key, from, fill = [0, 0, 0], around, level = 1 }: Light) =>
  (0.92 * level) / (0.5 + 0.5 * (around[1] + (key[1] + fill[1]) * smooth(-0.25, 1, from[2] / Math.hypot(...from))));

/** A whole photo in the light of another place, when nobody can be cut out. */
export function tinted(photo: Photo, light: Light): Picture {
  const gain = gainOf(light);
  const shine = light.key.map((value, part) => gain * ((light.around[part] as number) + value * 0.75));
  const colourful = 0.55 + 0.3 * (light.level ?? 1);
  const picture = toArt(photo);
  const { data } = picture;
  for (let at = 0; at < data.length; at += 4) {
    const grey = ((data[at] as number) + 2 * (data[at + 1] as number)) / 3;
    for (let part = 0; part < 3; part++)
      data[at + part] = (grey + ((data[at + part] as number) - grey) * colourful) * (shine[part] as number);
  }
  return picture;
}

/** Which way a person's surface faces: a balloon in the form of the outline, with the faces' own relief on it. */
export function surfaceOf({ photo, mask, faces }: People) {
  const { width: w, height: h } = photo;
  const surface = inflate(mask, w, h, 1.1);
  for (const { points, left, right, top, bottom } of faces) {
    const r = (right - left) / 7;
    const [near, weight] = [new Float32Array(w * h), new Float32Array(w * h)];
    for (const [x, y, z] of points) {
      const at = Math.round(y) * w + Math.round(x);
      if (x < 0 || y < 0 || x >= w - 1 || y >= h - 1) continue;
      near[at] = (near[at] as number) - z;
      weight[at] = (weight[at] as number) + 1;
    }
    const [heights, weights] = [soften(near, w, h, r), soften(weight, w, h, r)];
    const depth = heights.map((value, at) => value / ((weights[at] as number) + 1e-7));
    const slope = (at: number, step: number) => ((depth[at - step] as number) - (depth[at + step] as number)) * 0.5;
    for (let y = Math.max(1, Math.floor(top)); y < Math.min(h - 1, bottom); y++) {
      for (let x = Math.max(1, Math.floor(left)); x < Math.min(w - 1, right); x++) {
        const [u, v] = [(x - (left + right) / 2) / (right - left), (y - (top + bottom) / 2) / (bottom - top)];
        const share = smooth(1, 0.72, Math.hypot(u, v) * 2);
        if (share === 0) continue;
        const at = y * w + x;
        const [dx, dy] = [slope(at, 1), slope(at, w)];
        const length = Math.hypot(dx, dy, 1);
        surface.x[at] = (surface.x[at] as number) * (1 - share) + (share * dx) / length;
        surface.y[at] = (surface.y[at] as number) * (1 - share) + (share * dy) / length;
        surface.z[at] = (surface.z[at] as number) * (1 - share) + share / length;
      }
    }
  }
  return surface;
}

/** People in the light of another place. Their own colours stay to be seen. */
export function relit(people: People, light: Light): Picture {
  const { key, from, fill = [0, 0, 0], around, rim, level = 1 } = light;
  const { photo, mask } = people;
  const { width: w, height: h } = photo;
  const surface = surfaceOf(people);
  const [x, y, z] = [surface.x, surface.y, surface.z].map((plane) => soften(plane, w, h, Math.max(w, h) / 150)) as [
    Mask,
    Mask,
    Mask,
  ];
  const inside = soften(mask, w, h, Math.max(w, h) / 130);
  const length = Math.hypot(...from);
  const [fx, fy, fz] = from.map((value) => value / length) as [number, number, number];
  const gain = gainOf(light);
  const colourful = 0.7 + 0.3 * Math.min(1, level);
  const picture = toArt(photo, mask);
  const { data } = picture;
  for (let at = 0; at < w * h; at++) {
    const cover = mask[at] as number;
    if (cover === 0) continue;
    const [across, down, ahead] = [x[at] as number, y[at] as number, z[at] as number];
    const lit = smooth(-0.25, 1, across * fx + down * fy + ahead * fz);
    const filled = smooth(-0.25, 1, -across * fx + down * fy + ahead * fz);
    const edge = rim
      ? clamp(1.9 - 2 * (inside[at] as number)) * smooth(-0.2, 0.6, across * fx + down * fy + 0.2) * cover
      : 0;
    const grey = ((data[at * 4] as number) + 2 * (data[at * 4 + 1] as number)) / 3;
    for (let part = 0; part < 3; part++) {
      const own = grey + ((data[at * 4 + part] as number) - grey) * colourful;
      const shine = (around[part] as number) + (key[part] as number) * lit + (fill[part] as number) * filled;
      data[at * 4 + part] = own * gain * shine + (rim ? (rim[part] as number) * edge * (0.25 + own) : 0);
    }
  }
  return picture;
}
