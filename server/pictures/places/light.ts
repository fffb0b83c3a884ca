import { type Color, clamp, linearOfByte, scale, smooth } from '../../art/kit/color.ts';
import { beforeFilm, onFilm } from '../../art/kit/finish.ts';
import { Picture } from '../../art/kit/picture.ts';
import { stretched } from '../../art/kit/scaled.ts';
import { inflate } from '../../art/kit/volume.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { middleOf, soften } from '../base/planes.ts';
import type { People } from './frame.ts';
import { pieces, surroundingsOf } from './surroundings.ts';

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

/** How much warmer than white a light is: nothing by day, 1 at a fire. */
export const warmthOf = ({ key: [red, , blue] }: Light): number => smooth(1, 1.35, red / blue);

/** A camera's flash in such a light: from the front, and nothing shines from behind. Cold light hardly colours whom it lights. */
export function flashOf(light: Light): Light {
  const { key, from, around, level = 1 } = light;
  const deep = 0.6 + 0.6 * warmthOf(light);
  const toned = (colour: Color) => colour.map((value) => value ** deep * colour[1] ** (1 - deep)) as unknown as Color;
  return {
    key: toned(key),
    from: [from[0] * 1.2, -0.45, 0.55],
    around: toned(around),
    level: Math.min(1, level + 0.15),
  };
}

/** A photo for the art kit, so that the film of `finish` gives it back as it was. */
function forFilm({ data, width, height }: Photo): Picture {
  const picture = new Picture(width, height);
  const linear = (at: number) => linearOfByte[data[at] as number] as number;
  for (let from = 0, to = 0; from < data.length; from += 3, to += 4) {
    // Film takes the colour out of bright skin, which then looks burnt: here all three parts give way alike.
    const most = Math.max(linear(from), linear(from + 1), linear(from + 2), 1e-6);
    const softer = onFilm(most) / most;
    for (let part = 0; part < 3; part++) picture.data[to + part] = beforeFilm(linear(from + part) * softer);
    picture.data[to + 3] = 1;
  }
  return picture;
}

/** Whatever the place, people stay as bright as in a well taken photo. */
const gainOf = ({ key, from, fill = [0, 0, 0], around, level = 1 }: Light) =>
  (0.92 * level) / (0.5 + 0.5 * (around[1] + (key[1] + fill[1]) * smooth(-0.25, 1, from[2] / Math.hypot(...from))));

/** A whole photo in the light of another place, when nobody can be cut out. */
export function tinted(photo: Photo, light: Light): Picture {
  const gain = gainOf(light);
  const shine = light.key.map((value, part) => gain * ((light.around[part] as number) + value * 0.75));
  const colourful = 0.55 + 0.3 * (light.level ?? 1);
  const picture = forFilm(photo);
  const { data } = picture;
  for (let at = 0; at < data.length; at += 4) {
    const grey = ((data[at] as number) + 2 * (data[at + 1] as number)) / 3;
    for (let part = 0; part < 3; part++)
      data[at + part] = (grey + ((data[at + part] as number) - grey) * colourful) * (shine[part] as number);
  }
  return picture;
}

/** Forms are soft: so many pixels a side are one. */
const step = 8;
/** How far a body reaches to each side of its middle, in heights of a face. */
const broad = 1.15;

/**
 * Which way people's surfaces face, all in all: heads like eggs on bodies like pillars. Whatever is smaller has its shade in the photo. By
 * their outline, each notch in it would throw a shadow.
 */
function formsOf({ photo: { width, height }, mask, faces }: People): readonly [Mask, Mask, Mask] {
  const [w, h] = [Math.ceil(width / step), Math.ceil(height / step)];
  if (!faces.length) {
    const small = Float32Array.from({ length: w * h }, (_, at) => {
      const [x, y] = [(at % w) * step, Math.floor(at / w) * step];
      return mask[Math.min(height - 1, y) * width + Math.min(width - 1, x)] as number;
    });
    const { x, y, z } = inflate(small, w, h, 0.5);
    return [stretched(x, width, height, step), stretched(y, width, height, step), stretched(z, width, height, step)];
  }
  const heads = faces.map(({ left, right, top, bottom }) => ({
    x: (left + right) / 2,
    y: top * 0.55 + bottom * 0.45,
    tall: bottom - top,
  }));
  const [across, down] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < across.length; at++) {
    const [x, y] = [(at % w) * step, Math.floor(at / w) * step];
    let all = 1e-9;
    for (const head of heads) {
      const [u, v] = [(x - head.x) / head.tall, (y - head.y) / head.tall];
      // Whoever is nearest counts, and bodies are below their heads.
      const near = 1 / (0.02 + u * u + (v > 0 ? 0.15 : 1) * v * v) ** 3;
      const wide = 0.45 + (broad - 0.45) * smooth(0.5, 1.1, v);
      all += near;
      across[at] = (across[at] as number) + near * clamp(u / wide, -1, 1);
      down[at] = (down[at] as number) + near * (v < 0.5 ? clamp(v / 0.75, -1, 1) * 0.7 : 0.35 * smooth(1.2, 0.5, v));
    }
    across[at] = (0.8 * (across[at] as number)) / all;
    down[at] = (0.8 * (down[at] as number)) / all;
  }
  const ahead = across.map((x, at) => Math.sqrt(Math.max(0.05, 1 - x * x - (down[at] as number) ** 2)));
  return [
    stretched(across, width, height, step),
    stretched(down, width, height, step),
    stretched(ahead, width, height, step),
  ];
}

/** How rich a colour is: nothing for grey, 1 when one of its parts is missing. */
const richness = (red: number, green: number, blue: number) =>
  1 - Math.min(red, green, blue) / Math.max(red, green, blue, 1e-6);

/** How far light may run around people's edges. Farther, it would take all the dark hair of a small head. */
export const edgeOf = ({ faces }: People): number => Math.min(...faces.map(({ top, bottom }) => (bottom - top) / 20));

/** How much of a light's colour skin takes on, and grey cloth. */
const [onSkin, onCloth] = [0.5, 0.75];
/** How much a body's sides differ in light, and how much more contrast people get than they had. */
const [shaded, crisper] = [0.75, 0.25];

/** How much less of a place's main light reaches who stands away from it. */
const falloff = 0.3;

/** How bright linear light is. */
const brightness = ([red, green, blue]: Color) => 0.25 * red + 0.65 * green + 0.1 * blue;

/** How bright people's faces are in the middle: with more contrast, they stay as they are. */
function middleOfFaces({ photo: { data, width, height }, faces }: People): number {
  const lights = faces.flatMap(({ left, right, top, bottom }) =>
    Array.from({ length: 144 }, (_, at) => {
      const x = Math.round(left + (right - left) * (0.25 + (at % 12) / 24));
      const y = Math.round(top + (bottom - top) * (0.3 + Math.floor(at / 12) / 24));
      const from = (clamp(y, 0, height - 1) * width + clamp(x, 0, width - 1)) * 3;
      return brightness([0, 1, 2].map((part) => linearOfByte[data[from + part] as number]) as unknown as Color);
    }),
  );
  return faces.length ? clamp(middleOf(lights), 0.04, 0.35) : 0.2;
}

/**
 * People in the light of another place, and of what `place` has on each side of them. All their colours change alike, as if that light
 * fell on them: whatever evened out single parts left faces flat and skin grey.
 */
export function relit(people: People, light: Light, white = 1, place?: Picture): Picture {
  const surroundings = place && surroundingsOf(place);
  const { key, from, fill = [0, 0, 0], around, rim, level = 1 } = light;
  const { photo, mask, faces } = people;
  const { width: w, height: h } = photo;
  const [acrosses, downs, aheads] = formsOf(people);
  const length = Math.hypot(...from);
  const [fx, fy, fz] = [from[0] / length, from[1] / length, from[2] / length];
  // A camera takes everybody as bright as they should be: lamps only tell their sides apart.
  const usual = brightness(around) + 0.4 * brightness(fill) + brightness(key) * smooth(-0.25, 1, fz);
  const night = smooth(1, 0.75, level);
  const most = Math.max(white, 0.88 - 0.1 * night);
  const knee = 0.6 * most;
  // By night less light reaches clothes than faces.
  const lowest = Math.max(0, ...faces.map(({ bottom }) => bottom));
  const tall = faces.length ? Math.max(...faces.map(({ top, bottom }) => bottom - top)) : h;
  const falling = Float32Array.from(
    { length: h },
    (_, y) => level * (1 - 0.55 * night * smooth(0, 2.6, (y - lowest) / tall)),
  );
  // Light from behind shows where people end towards it.
  const reach = Math.min(Math.max(w, h) / 110, edgeOf(people));
  const inside = soften(mask, w, h, reach);
  const flat = (1.5 * reach) / (Math.hypot(fx, fy) || 1);
  const [aside, below] = [Math.round(fx * flat), Math.round(fy * flat)];
  const behind = 0.4 - 0.25 * night;
  // By night colours are weaker, but not at a fire.
  const pale = 0.1 * night * (1 - warmthOf(light));
  const middle = middleOfFaces(people);
  // Who stands nearer to a lamp gets more of it. Faces in the middle stay as they are.
  const centre = faces.reduce((sum, { left, right }) => sum + (left + right) / 2 / faces.length, 0) || w / 2;
  const fading = place ? falloff * Math.min(1, 2 * Math.abs(fx)) * Math.sign(fx) : 0;
  const nearness = Float32Array.from({ length: w }, (_, x) =>
    Math.exp(Math.min(falloff / 2, fading * clamp((2 * (x - centre)) / w, -1, 1))),
  );
  const picture = new Picture(w, h);
  const { data } = picture;
  for (let at = 0; at < w * h; at++) {
    const cover = mask[at] as number;
    if (cover === 0) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    const [across, down, ahead] = [acrosses[at] as number, downs[at] as number, aheads[at] as number];
    const lit = (nearness[x] as number) * smooth(-0.25, 1, across * fx + down * fy + ahead * fz);
    const filled = smooth(-0.25, 1, -across * fx + down * fy + ahead * fz);
    let red = around[0] + key[0] * lit + fill[0] * filled;
    let green = around[1] + key[1] * lit + fill[1] * filled;
    let blue = around[2] + key[2] * lit + fill[2] * filled;
    if (surroundings) {
      const [u, v] = [x / w + across * 0.25, y / h + down * 0.25];
      const near = (Math.floor(clamp(v, 0, 0.999) * pieces) * pieces + Math.floor(clamp(u, 0, 0.999) * pieces)) * 3;
      const share = 0.15 + 0.6 * (1 - ahead);
      red *= 1 + ((surroundings[near] as number) - 1) * share;
      green *= 1 + ((surroundings[near + 1] as number) - 1) * share;
      blue *= 1 + ((surroundings[near + 2] as number) - 1) * share;
    }
    const bright = 0.25 * red + 0.65 * green + 0.1 * blue;
    const r = linearOfByte[photo.data[at * 3] as number] as number;
    const g = linearOfByte[photo.data[at * 3 + 1] as number] as number;
    const b = linearOfByte[photo.data[at * 3 + 2] as number] as number;
    const own = 0.25 * r + 0.65 * g + 0.1 * b;
    // Cold light makes skin grey.
    const taken = red < bright ? onSkin / 2.5 : onSkin;
    const toned = onCloth + (taken - onCloth) * smooth(0.15, 0.5, richness(r, g, b));
    const gain =
      (falling[y] as number) * (bright / usual) ** shaded * (Math.min(own, 1.2 * middle) / middle) ** crisper;
    const newRed = gain * r * (red / bright) ** toned;
    const newGreen = gain * g * (green / bright) ** toned;
    const newBlue = gain * b * (blue / bright) ** toned;
    const now = 0.25 * newRed + 0.65 * newGreen + 0.1 * newBlue;
    // Nothing about people is brighter than what is bright around them.
    const high = Math.max(newRed, newGreen, newBlue);
    const less = high > knee ? (knee + (most - knee) * (1 - Math.exp((knee - high) / (most - knee)))) / high : 1;
    const beside = clamp(y + below, 0, h - 1) * w + clamp(x + aside, 0, w - 1);
    const edge = rim ? behind * cover * smooth(0.12, 0.5, (inside[at] as number) - (inside[beside] as number)) : 0;
    const to = at * 4;
    for (let part = 0; part < 3; part++) {
      const colour = part === 0 ? newRed : part === 1 ? newGreen : newBlue;
      const shine = rim ? (rim[part] as number) * edge : 0;
      const toned = beforeFilm(Math.min(0.94, (colour + (now - colour) * pale) * less));
      data[to + part] = toned * cover * (1 + shine) + 0.05 * shine;
    }
    data[to + 3] = cover;
  }
  return picture;
}
