import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo, resizeMask } from '../base/photo.ts';
import { lightness, soften } from '../base/planes.ts';
import type { People } from '../places/frame.ts';
import { skinOf, tallOf } from '../tools/faces/face.ts';
import { lightOf } from './lines.ts';

const chin = [199, 200, 208, 428, 175, 171, 396, 32, 262, 210, 430, 170, 395];
const aboveLips = [164, 167, 393, 165, 391, 92, 322, 186, 410];
/** Down from the nose and the ears. */
const lower = [
  234, 93, 132, 58, 172, 136, 150, 149, 176, 148, 152, 377, 400, 378, 379, 365, 397, 288, 361, 323, 454, 280, 425, 391,
  393, 164, 167, 165, 205, 50,
];

/** How light the middle one of some points is, in parts of the face's own skin. */
function lightAt({ data, width, height }: Photo, { points }: Face, places: readonly number[], skin: number): number {
  const found = places.map((place) => {
    const [x, y] = points[place] as Point;
    return lightness(data, (clamp(Math.round(y), 0, height - 1) * width + clamp(Math.round(x), 0, width - 1)) * 3);
  });
  return (found.sort((a, b) => a - b)[found.length >> 1] as number) / skin;
}

/** How much a dark area is broken up by single hairs, within a shape. */
function hairiness(grain: Float32Array, dark: Mask, shape: Mask): number {
  let [sum, all] = [0, 1e-6];
  for (let at = 0; at < dark.length; at++) {
    const share = (dark[at] as number) * (shape[at] as number);
    sum += share * (grain[at] as number);
    all += share;
  }
  return sum / all;
}

async function beardOf(photo: Photo, light: Float32Array, face: Face, skin: number): Promise<Mask> {
  const { width: w, height: h } = photo;
  const tall = tallOf(face);
  const [[x, y], [u, v]] = [face.points[152] as Point, face.points[10] as Point];
  const turn = (Math.atan2(u - x, y - v) * 180) / Math.PI;
  const below = `<ellipse cx="${x}" cy="${y}" rx="${tall * 0.34}" ry="${tall * 0.3}" transform="rotate(${turn} ${x} ${y})"/>`;
  const [within, lips, long] = await Promise.all([
    drawnMask(`<polygon points="${polygon(face, lower)}"/>`, photo),
    drawnMask(`<polygon points="${polygon(face, rings.lips)}"/>`, photo),
    drawnMask(below, photo),
  ]);
  const dark = light.map((value, at) =>
    (within[at] as number) + (long[at] as number) > 0 ? smooth(0.74, 0.58, (value * 255) / skin) : 0,
  );
  // Below the chin a shade is as dark as a long beard, but smooth.
  const soft = soften(light, w, h, tall / 50);
  const grain = light.map((value, at) => Math.abs(value - (soft[at] as number)));
  const under = long.map((value, at) => value * (1 - (within[at] as number)));
  const isLong = hairiness(grain, dark, under) > 0.9 * hairiness(grain, dark, within);
  const whole = soften(dark, w, h, tall / 45);
  return whole.map((value, at) => {
    const around = Math.max(within[at] as number, isLong ? (long[at] as number) : 0);
    return smooth(0.35, 0.65, value) * around * (1 - (lips[at] as number));
  });
}

/**
 * Full beards, which nets take for skin, in the size of what is drawn. In the shade of a chin is none: a beard is dark above
 * the lips too, or as dark as no shade is.
 */
export async function beardsOf({ photo, faces }: People, drawn: Photo): Promise<Mask> {
  const out = new Float32Array(photo.width * photo.height);
  const light = lightOf(photo);
  for (const face of faces) {
    const skin = Math.max(1, lightness(skinOf(photo, face), 0));
    const [low, high] = [lightAt(photo, face, chin, skin), lightAt(photo, face, aboveLips, skin)];
    if (low > 0.56 || (high > 0.6 && low > 0.3)) continue;
    const beard = await beardOf(photo, light, face, skin);
    for (let at = 0; at < out.length; at++) out[at] = Math.max(out[at] as number, beard[at] as number);
  }
  return photo.width === drawn.width ? out : resizeMask(out, photo, drawn.width, drawn.height);
}
