import { type Color, clamp, linearOfByte, scale, smooth } from '../../art/kit/color.ts';
import { beforeFilm, onFilm } from '../../art/kit/finish.ts';
import { Picture, type Size } from '../../art/kit/picture.ts';
import { inflate } from '../../art/kit/volume.ts';
import { type Face, placedFace } from '../base/faces.ts';
import type { Mask, Photo } from '../base/photo.ts';
import { soften } from '../base/planes.ts';
import { coolCloth } from './cool-cloth.ts';
import { faceForm } from './face-form.ts';
import type { People } from './frame.ts';
import { meanLight, parts, pieces, surroundingsOf } from './surroundings.ts';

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

/** Which way a person's surface faces: a balloon in the form of the outline, with heads like eggs on it. */
function surfaceOf(mask: Mask, { width: w, height: h }: Size, faces: readonly Face[]) {
  const surface = inflate(mask, w, h, 1.1);
  // A group is no single body: an arm at its side isn't in the shade of all others.
  if (faces.length > 1) {
    for (let at = 0; at < mask.length; at++) {
      const [x, y] = [(surface.x[at] as number) * 0.5, (surface.y[at] as number) * 0.5];
      surface.x[at] = x;
      surface.y[at] = y;
      surface.z[at] = Math.sqrt(1 - x * x - y * y);
    }
  }
  for (const { left, right, top, bottom } of faces) {
    // Brows, noses and cheeks already have their shade in the photo: a second one lies on them in patches.
    const [cx, cy, a, b] = [
      (left + right) / 2,
      top * 0.55 + bottom * 0.45,
      (right - left) * 0.75,
      (bottom - top) * 0.8,
    ];
    for (let y = Math.max(0, Math.floor(cy - b)); y < Math.min(h, cy + b); y++)
      for (let x = Math.max(0, Math.floor(cx - a)); x < Math.min(w, cx + a); x++) {
        const [u, v] = [(x - cx) / a, (y - cy) / b];
        const share = smooth(1, 0.4, Math.hypot(u, v));
        if (share === 0) continue;
        const at = y * w + x;
        const length = Math.hypot(u, v * 0.7, 1);
        surface.x[at] = (surface.x[at] as number) * (1 - share) + (share * u) / length;
        surface.y[at] = (surface.y[at] as number) * (1 - share) + (share * v * 0.7) / length;
        surface.z[at] = (surface.z[at] as number) * (1 - share) + share / length;
      }
  }
  return surface;
}

/** How rich a colour is: nothing for grey, 1 when one of its parts is missing. */
const richness = (red: number, green: number, blue: number) =>
  1 - Math.min(red, green, blue) / Math.max(red, green, blue, 1e-6);

/** How much deeper folds in pale cloth become: another light would leave nothing of them. */
const deeper = 0.5;

/** How light pale cloth is around each pixel, in half the size; 0 where there is none. */
function paleFoldsOf({ photo: { data, width, height }, mask }: People): Mask {
  const [w, h] = [Math.ceil(width / 2), Math.ceil(height / 2)];
  const [pale, light] = [new Float32Array(w * h), new Float32Array(w * h)];
  for (let at = 0; at < pale.length; at++) {
    const from = Math.floor(at / w) * 2 * width + (at % w) * 2;
    if ((mask[from] as number) < 0.5) continue;
    const [red, green, blue] = [0, 1, 2].map((part) => linearOfByte[data[from * 3 + part] as number] as number);
    const own = ((red as number) + 2 * (green as number)) / 3;
    const share = smooth(0.3, 0.5, own) * smooth(0.45, 0.3, richness(red as number, green as number, blue as number));
    pale[at] = share;
    light[at] = share * own;
  }
  const reach = Math.max(width, height) / 260;
  const [near, sum] = [soften(pale, w, h, reach), soften(light, w, h, reach)];
  return pale.map((share, at) => (share > 0.5 ? (sum[at] as number) / (near[at] as number) : 0));
}

/** How far light may run around people's edges. Farther, it would take all the dark hair of a small head. */
export const edgeOf = ({ faces }: People): number => Math.min(...faces.map(({ top, bottom }) => (bottom - top) / 30));

/** People in the light of another place, and of what `place` has on each side of them. Their own colours stay to be seen. */
export function relit(people: People, light: Light, white = 1, place?: Picture): Picture {
  const surroundings = place && surroundingsOf(place);
  const { key, from, fill = [0, 0, 0], around, rim, level = 1 } = light;
  const { photo, mask } = people;
  const { width: w, height: h } = photo;
  // Forms are soft: half the size is enough.
  const small = { width: Math.ceil(w / 2), height: Math.ceil(h / 2) };
  const surface = surfaceOf(
    Float32Array.from({ length: small.width * small.height }, (_, at) => {
      return mask[Math.floor(at / small.width) * 2 * w + (at % small.width) * 2] as number;
    }),
    small,
    people.faces.map((face) => placedFace(face, 0.5)),
  );
  const [acrosses, downs, aheads] = [surface.x, surface.y, surface.z].map((plane) =>
    soften(plane, small.width, small.height, Math.max(w, h) / 300),
  ) as [Mask, Mask, Mask];
  const inside = soften(mask, w, h, Math.min(Math.max(w, h) / 130, edgeOf(people)));
  // By night and below water light fades towards the sides of a body, and what is left has the colour of the place.
  const dusk = smooth(1, 0.8, level) * smooth(1, 1.2, around[2] / around[0]);
  // Not all of a small face is side.
  const reach = Math.min(Math.max(w, h) / 22, ...people.faces.map(({ top, bottom }) => (bottom - top) / 6));
  const depth = dusk ? soften(mask, w, h, reach) : inside;
  const air = (around[0] + 2 * around[1]) / 3;
  // A lamp beside a group would light the first of them only.
  const across = from[0];
  const length = Math.hypot(across, from[1], from[2]);
  const [fx, fy, fz] = [across / length, from[1] / length, from[2] / length];
  const gain = gainOf(light);
  const daylight = surroundings ? meanLight(surroundings) : 0.3;
  const usual = (0.92 * level) ** 0.4 * (1 + 0.22 * smooth(0.3, 0.6, daylight));
  const colourful = 0.58 + 0.42 * Math.min(1, level);
  const knee = 0.6 * white;
  // By night nobody has light down to their feet: faces are what is seen.
  const lowest = people.faces.length ? Math.max(...people.faces.map(({ bottom }) => bottom)) : h;
  const tall = people.faces.length ? Math.max(...people.faces.map(({ top, bottom }) => bottom - top)) : h;
  const night = Math.max(smooth(1, 0.7, level), 0.5 * smooth(0.3, 0.12, daylight));
  // Whole figures would end in the dark.
  const deepest = 0.4 + 0.35 * smooth(0.1, 0.22, tall / h);
  const falling = Float32Array.from(
    { length: h },
    (_, y) => 1 - deepest * night * smooth(lowest - tall * 0.1, lowest + tall * 2.4, y),
  );
  const coolness = coolCloth(people);
  const folds = paleFoldsOf(people);
  const { form: faceForms, isEven } = faceForm(people);
  // Who has no side in the shade gets one from the place.
  const contrast = 0.6 + 0.6 * isEven;
  const middle = 0.92 * level;
  // White that only looks blue in daylight is white at a fire.
  const warm = warmthOf(light);
  const least = 0.03 * warm;
  const taken = 0.1 + 0.3 * warm * smooth(0.3, 0.12, daylight);
  const picture = new Picture(w, h);
  const { data } = picture;
  for (let at = 0; at < w * h; at++) {
    const cover = mask[at] as number;
    if (cover === 0) continue;
    const [column, row] = [at % w, Math.floor(at / w)];
    const form = (row >> 1) * small.width + (column >> 1);
    const across = acrosses[form] as number;
    const down = downs[form] as number;
    const ahead = aheads[form] as number;
    const lit = smooth(-0.25, 1, across * fx + down * fy + ahead * fz);
    const filled = smooth(-0.25, 1, -across * fx + down * fy + ahead * fz);
    const edge = rim
      ? clamp(1.9 - 2 * (inside[at] as number)) * smooth(-0.2, 0.6, across * fx + down * fy + 0.2) * cover
      : 0;
    const r = linearOfByte[photo.data[at * 3] as number] as number;
    const g = linearOfByte[photo.data[at * 3 + 1] as number] as number;
    const b = linearOfByte[photo.data[at * 3 + 2] as number] as number;
    const own = richness(r, g, b);
    let red = around[0] + key[0] * lit + fill[0] * filled;
    let green = around[1] + key[1] * lit + fill[1] * filled;
    let blue = around[2] + key[2] * lit + fill[2] * filled;
    let near = 0;
    if (surroundings) {
      const u = column / w + across * 0.25;
      const v = row / h + down * 0.25;
      near = (Math.floor(clamp(v, 0, 0.999) * pieces) * pieces + Math.floor(clamp(u, 0, 0.999) * pieces)) * parts;
      const share = 0.3 + 0.6 * (1 - ahead);
      red *= 1 + ((surroundings[near] as number) - 1) * share;
      green *= 1 + ((surroundings[near + 1] as number) - 1) * share;
      blue *= 1 + ((surroundings[near + 2] as number) - 1) * share;
    }
    const bright = (red + 2 * green) / 3;
    // The photo has a contrast of its own: the place adds a part of its.
    const evenly = (((gain * bright) / middle) ** contrast * middle ** 0.6 * usual) / bright;
    const to = at * 4;
    // By night colours are paler, but grey light in a rich one changes it: orange would be pink.
    const fading = 1 - 0.8 * own ** 2;
    const strong = 1 - (1 - colourful) * fading;
    const grey = ((r + 2 * g) / 3) * (1 - strong);
    // White and grey take on all of a light's colour, or they would look pasted in; skin hardly more than it has.
    const cloth = smooth(0.3, 0.08, (r - b) / Math.max(r, g, b, 1e-6)) * smooth(least, 0.05, coolness[at] as number);
    const deep = 0.54 + taken * (1 - own) ** 2 - 0.34 * cloth;
    const newRed = (grey + r * strong) * Math.max(0, bright + (red - bright) * deep) * evenly;
    const newGreen = (grey + g * strong) * Math.max(0, bright + (green - bright) * deep) * evenly;
    const newBlue = (grey + b * strong) * Math.max(0, bright + (blue - bright) * deep) * evenly;
    // Brown has little green and blue. Warm light would take the rest, and dark skin would be red; real skin is hardly richer
    // in such light, since it shines in it.
    // White cloth stays paler than any skin, or shirts would look like bare chests.
    const pale = smooth(0.5, 0.1, own) * smooth(0.2, 0.5, (r + 2 * g) / 3);
    const most = own + (1 - own) ** 2 * (0.8 - 0.62 * pale);
    const now = (newRed + 2 * newGreen) / 3;
    const low = Math.min(newRed, newGreen, newBlue);
    const high = Math.max(newRed, newGreen, newBlue);
    const calm = low < high * (1 - most) ? (now * most) / (now - low + (1 - most) * (high - now)) : 1;
    // Black hair and hats aren't black in open air: what is around shines on them, and shows their forms.
    const shine = 0.03 * gain * (0.4 + 0.6 * smooth(0.2, 0.9, lit));
    const dark = 1 + 1.2 * smooth(0.026, 0.002, now);
    const side = dusk * smooth(1, 0.55, depth[at] as number);
    // Nothing about people is brighter than what is bright around them. Film gives way to bright light, in all colours alike.
    const seen = now * dark * (1 - 0.4 * side);
    const fold = folds[form] ? clamp((r + 2 * g) / 3 / (folds[form] as number), 0.6, 1.4) : 1;
    const even = seen / fold;
    const less =
      (faceForms[form] as number) *
      fold ** deeper *
      (even > knee ? (knee + (white - knee) * (1 - Math.exp((knee - even) / (white - knee)))) / even : 1);
    // White clothes would shine.
    const below = (falling[row] as number) ** (1 + 0.3 * (1 - own) ** 2);
    // Nor is an orange shirt as strong by night as in the sun.
    const glaring = smooth(0.88, 0.98, own) * smooth(0.2, 0.45, Math.max(r, g, b));
    const faded = dark * (1 - 0.4 * side) * less * below * (1 - 0.6 * night * glaring);
    const cool = (0.07 * dusk + 0.35 * side) * fading;
    const brightest = Math.max((now + (high - now) * calm) * faded, 1e-6);
    const film = (faded * onFilm(brightest)) / brightest;
    // Before something bright, light runs around people, and a lens lays some of it over their blacks.
    const glare = surroundings ? Math.min(0.7, surroundings[near + 3] as number) : 0;
    const wrapped = 1 + 0.6 * glare * (1 - ahead) ** 1.5;
    for (let part = 0; part < 3; part++) {
      const wanted = part === 0 ? newRed : part === 1 ? newGreen : newBlue;
      const toned = now + (wanted - now) * calm;
      const cooled = toned + ((now * (around[part] as number)) / air - toned) * cool;
      const light = rim ? (rim[part] as number) * edge * (0.5 - 0.25 * dusk) : 0;
      data[to + part] =
        (beforeFilm(Math.min(0.98, cooled * film)) + (around[part] as number) * shine) * cover * (wrapped + light) +
        0.03 * glare * (surroundings?.[near + part] ?? 0) * cover +
        0.1 * light;
    }
    data[to + 3] = cover;
  }
  return picture;
}
