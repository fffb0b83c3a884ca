import { blurPlane } from '../kit/blur.ts';
import { type Color, clamp, color, mix, plus, scale, smooth, times } from '../kit/color.ts';
import type { Picture, Size } from '../kit/picture.ts';
import { noise } from '../kit/random.ts';
import { inflate, type Surface } from '../kit/volume.ts';
import { drawFigure, type Figure, type Person, type Place } from './figure.ts';

export type { Person, Place } from './figure.ts';

export interface Lamp {
  color: Color;
  /** Where it shines from: right, down, towards the viewer. */
  from: readonly [x: number, y: number, z: number];
}

/** How a person is lit. */
export interface Lighting {
  key: Lamp;
  /** A second light, from the other side. */
  fill?: Lamp;
  /** A light from behind that draws a bright edge. */
  rim?: Lamp & { width?: number };
  /** Light from the sky above and from the ground below. */
  sky: Color;
  ground: Color;
  /** Light and shade meet in a sharp line, as in a comic. */
  hard?: boolean;
}

export const daylight: Lighting = {
  key: { color: [1.02, 0.94, 0.82], from: [-0.5, -0.6, 0.62] },
  sky: [0.36, 0.4, 0.48],
  ground: [0.24, 0.2, 0.19],
};

/** Moves a mask; what comes in from outside is empty. */
export function shifted(mask: Float32Array, width: number, byX: number, byY: number): Float32Array {
  const [dx, dy] = [Math.round(byX), Math.round(byY)];
  const height = mask.length / width;
  const out = new Float32Array(mask.length);
  for (let y = Math.max(0, dy); y < Math.min(height, height + dy); y++) {
    for (let x = Math.max(0, dx); x < Math.min(width, width + dx); x++) {
      out[y * width + x] = mask[(y - dy) * width + x - dx] as number;
    }
  }
  return out;
}

const toward = (surface: Surface, at: number, [x, y, z]: Lamp['from']) =>
  (surface.x[at] as number) * x + (surface.y[at] as number) * y + (surface.z[at] as number) * z;

/** Shadows that one part of a person casts on another. */
function castShadows({ flat, place, skin, hair, whole, chin }: Figure, light: Lighting) {
  const { width, height } = flat;
  const unit = place.head / 570;
  const away = light.key.from[0] > 0 ? -1 : 1;
  const soft = (mask: Float32Array, radius: number) => blurPlane(mask, width, height, radius * unit);
  const head = skin.map((value, at) => Math.max(value, hair[at] as number));
  const { rim } = light;
  const reach = (rim?.width ?? 9) * unit;
  return {
    fromHair: soft(shifted(hair, width, away * 10 * unit, 24 * unit), light.hard ? 2 : 9),
    fromHead: soft(shifted(head, width, away * 26 * unit, 70 * unit), light.hard ? 4 : 26),
    fromChin: soft(chin, light.hard ? 2 : 7),
    inside: soft(whole, 20),
    behind: rim && soft(shifted(whole, width, -rim.from[0] * reach, -rim.from[1] * reach), 2.2),
  };
}

const blush = color('#ff5a4a');
const shade: Color = [0.62, 0.42, 0.52];

/** How warm the skin is at a place of the face: cheeks, nose and ears. */
function warmth(u: number, v: number): number {
  const near = (x: number, y: number, r: number) => Math.exp(-(((u - x) / r) ** 2 + ((v - y) / (r * 0.72)) ** 2));
  return clamp(near(430, 585, 80) + 0.8 * near(668, 575, 55) + 0.5 * near(592, 545, 40) + 0.6 * near(255, 545, 60));
}

/** How much of the eyelids' color lies at a place of the face. */
const onLids = (u: number, v: number) =>
  clamp(
    Math.exp(-(((u - 465) / 62) ** 2 + ((v - 408) / 30) ** 2)) * 1.3 +
      Math.exp(-(((u - 675) / 36) ** 2 + ((v - 400) / 28) ** 2)) * 1.3,
  );

/** Strands run down from above the crown, 0 to 1. */
function strands(u: number, v: number): number {
  const [turn, far] = [Math.atan2(v + 60, u - 470), Math.hypot(u - 470, v + 60)];
  return noise(turn * 38 + Math.sin(far / 90) * 0.8, far / 260) * 0.6 + noise(turn * 100, far / 180, 5) * 0.4;
}

const [skinPart, hairPart, clothPart] = [0, 1, 2];

/** Gives a flat figure volume, cast shadows, the shine of hair, and light. */
export function lightFigure(figure: Figure, light: Lighting): Picture {
  const { person, place, skin, hair, cloth, whole } = figure;
  const picture = figure.flat.copy();
  const { width, height, data } = picture;
  const unit = place.head / 570;
  const flip = person.mirrored ? -1 : 1;
  const { soft: isClay = false } = person;
  const lids = person.look.lids && color(person.look.lids);
  const masks = [skin, hair, cloth];
  const surfaces = [
    inflate(skin, width, height, isClay ? 1.2 : 0.95),
    inflate(hair, width, height, isClay ? 1.9 : 1.5),
    inflate(cloth, width, height, isClay ? 1.3 : 1),
  ];
  const { fromHair, fromHead, fromChin, inside, behind } = castShadows(figure, light);

  const shadePart = (part: number, at: number, base: Color, u: number, v: number): Color => {
    const surface = surfaces[part] as Surface;
    const facing = toward(surface, at, light.key.from);
    let lit = light.hard ? smooth(0.4, 0.46, facing) : smooth(part === skinPart ? -0.1 : -0.15, 0.9, facing);
    let albedo = base;
    let shine = 0;
    if (part === skinPart) {
      lit *= 1 - 0.75 * clamp((fromHair[at] as number) * 1.1);
      if (v > 620) lit *= 1 - 0.85 * (fromChin[at] as number);
      shine = 0.07 * smooth(0.8, 1, facing) * smooth(0.03, 0.12, base[0]);
    } else if (part === hairPart && !isClay) {
      const strand = strands(u, v);
      albedo = scale(albedo, 0.62 + 0.72 * strand);
      const band = Math.exp(-(((facing - 0.82 + 0.16 * strand) / 0.085) ** 2));
      shine = band * (0.25 + 0.75 * strand) * 0.34;
    } else if (part === clothPart) {
      lit *= 1 - 0.7 * (fromHead[at] as number);
      albedo = scale(albedo, 0.93 + 0.14 * noise(u / 9, v / 9));
    }
    if (isClay) {
      albedo = scale(albedo, 0.95 + 0.1 * noise(u / 26, v / 26, 3));
      shine = 0.3 * smooth(0.93, 1, facing) * smooth(0.02, 0.1, base[0]);
    }
    // Dark skin and hair keep their form in the shade.
    const lift = part === clothPart ? 1 : 1.25 - 0.25 * base[0];
    const around = mix(light.ground, light.sky, 0.5 - (surface.y[at] as number) * 0.5);
    const edge = 0.72 + 0.28 * smooth(0.5, 1, inside[at] as number);
    let glow = plus(scale(light.key.color, lit), scale(around, lift * edge));
    const { fill } = light;
    if (fill) glow = plus(glow, scale(fill.color, smooth(0, 0.9, toward(surface, at, fill.from))));
    // Skin lets a little red through where light turns to shadow.
    if (part === skinPart) glow = plus(glow, scale([0.2, 0.045, 0.02], 3.2 * lit * (1 - lit) * light.key.color[0]));
    const tinted = times(glow, mix([1, 1, 1], shade, 0.25 * (1 - lit)));
    return plus(times(albedo, mix(tinted, glow, lit)), scale(light.key.color, shine * lit));
  };

  for (let pixel = 0, at = 0; pixel < whole.length; pixel++, at += 4) {
    const cover = data[at + 3] as number;
    if (cover < 0.002) continue;
    const u = (((pixel % width) - place.x) * flip) / unit + 490;
    const v = (Math.floor(pixel / width) - place.y) / unit + 470;
    const total = Math.max(0.001, (skin[pixel] as number) + (hair[pixel] as number) + (cloth[pixel] as number));
    let base: Color = [
      (data[at] as number) / cover,
      (data[at + 1] as number) / cover,
      (data[at + 2] as number) / cover,
    ];
    const onSkin = (skin[pixel] as number) / total;
    if (onSkin > 0.1 && v < 760) {
      base = mix(base, times(base, blush), onSkin * warmth(u, v) * (person.look.blush ?? 0.42));
      if (lids) base = mix(base, lids, onSkin * onLids(u, v) * 0.8 * smooth(0.03, 0.12, base[0]));
    }
    let sum: Color = [0, 0, 0];
    for (const [part, mask] of masks.entries()) {
      const share = (mask[pixel] as number) / total;
      if (share > 0.01) sum = plus(sum, scale(shadePart(part, pixel, base, u, v), share));
    }
    if (light.rim && behind) {
      const edge = clamp(1 - (behind[pixel] as number)) * (0.35 + 0.65 * clamp(1.4 - base[1]));
      sum = plus(sum, times(plus(scale(base, 0.75), [0.25, 0.25, 0.25]), scale(light.rim.color, edge)));
    }
    for (let part = 0; part < 3; part++) data[at + part] = (sum[part] as number) * cover;
  }
  return picture;
}

/** A lit person on an empty picture. */
export async function paintPerson(
  person: Person,
  size: Size,
  place: Place,
  light: Lighting = daylight,
): Promise<Picture> {
  return lightFigure(await drawFigure(person, size, place), light);
}
