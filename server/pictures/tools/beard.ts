import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import { polygon, rings } from '../base/mesh.ts';
import { drawnMask, type Mask, type Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import type { Shades } from './dyes.ts';
import { skinOf, tallOf } from './faces/face.ts';

/** Where a beard grows: along the jaw, around the mouth. */
const jaw = [
  93, 132, 58, 172, 136, 150, 149, 176, 148, 152, 377, 400, 378, 379, 365, 397, 288, 361, 323, 425, 327, 2, 98, 205,
];
/** Of a full beard, nearly all of these places are dark. */
const chin = [199, 200, 208, 428, 171, 396, 140, 369] as const;
const [leastDark, leastDarker] = [6, 0.17] as const;
const cheeks = [50, 280, 101, 330, 36, 266] as const;
const [mostShade, leastLight] = [0.12, 0.78] as const;
/** How much light differs between hairs of a beard; it is twice as much in any, and half as much on skin. */
const leastRough = 0.05;

/** How much of each pixel is beard, where somebody has a full one. */
async function beardOf(photo: Photo, face: Face): Promise<Mask | undefined> {
  const { data, width: w, height: h } = photo;
  const tall = tallOf(face);
  const skin = seen(skinOf(photo, face), 0)[0];
  const colourAt = (at: number) => {
    const [x, y] = face.points[at] as Point;
    return seen(data, (clamp(Math.round(y), 0, h - 1) * w + clamp(Math.round(x), 0, w - 1)) * 3);
  };
  // Skin in the shade is as dark as a beard. One place may lie behind glasses.
  const shaded = cheeks.filter((at) => colourAt(at)[0] < skin - mostShade).length;
  if (skin < leastLight || shaded > 1) return undefined;
  const dark = chin
    .map(colourAt)
    .filter(([light]) => light < skin - leastDarker)
    .sort((a, b) => a[0] - b[0]);
  if (dark.length < leastDark) return undefined;
  const darker = skin - (dark[dark.length >> 1] as Seen)[0];
  const isHair = (light: number) => smooth(0.4, 0.85, (skin - light) / darker);
  const lips = soften(await drawnMask(`<polygon points="${polygon(face, rings.lips)}"/>`, photo), w, h, tall / 60);
  const outline = `<polygon points="${polygon(face, jaw)}" stroke="#000" stroke-width="${tall * 0.08}"/>`;
  const area = soften(await drawnMask(outline, photo), w, h, tall / 40);
  const hairs = area.map((value, at) => (value > 0.02 ? isHair(seen(data, at * 3)[0]) : 0));
  const near = soften(hairs, w, h, Math.max(1, tall / 70));
  const beard = area.map((value, at) => value * (near[at] as number) * smooth(0.3, 0.02, lips[at] as number));
  // Skin in the shade has no hairs that catch light.
  const far = Math.max(1, Math.round(tall / 100));
  let [rough, count] = [0, 1];
  for (let at = 0; at < beard.length - far * w; at++) {
    if ((beard[at] as number) < 0.8 || (beard[at + far] as number) < 0.8 || (beard[at + far * w] as number) < 0.8)
      continue;
    const light = seen(data, at * 3)[0];
    rough += Math.abs(light - seen(data, (at + far) * 3)[0]) + Math.abs(light - seen(data, (at + far * w) * 3)[0]);
    count++;
  }
  return rough < count * leastRough ? undefined : beard;
}

/** A full beard takes on the colour of the hair, whose usual light was `middle`; it stays the darker one, as most are. */
export async function dyeBeard(
  photo: Photo,
  face: Face,
  { light: wanted, tint }: Shades,
  middle: number,
  data: Uint8ClampedArray,
): Promise<void> {
  const beard = await beardOf(photo, face);
  if (!beard) return;
  const [lift, dim] = [clamp((wanted - middle) * 0.4, 0, 0.15), clamp(1 + (wanted - middle) * 1.9, 0.45, 1)];
  // A blue beard is for fairy tales, and a grey one isn't black: there some of its own brown stays.
  const isBlack = wanted < 0.25;
  for (const [at, share] of beard.entries()) {
    if (share < 0.02) continue;
    const before = seen(photo.data, at * 3);
    const light = clamp(before[0] * dim + lift, 0.04, 0.9);
    const [red, yellow] = isBlack ? [before[1] * 0.4, before[2] * 0.3] : tint(light);
    const dyed = shown([light, red, yellow]);
    for (let part = 0; part < 3; part++) {
      const own = data[at * 3 + part] as number;
      data[at * 3 + part] = own + ((dyed[part] as number) - own) * share * 0.9;
    }
  }
}
