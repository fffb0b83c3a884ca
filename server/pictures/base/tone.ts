import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from './faces.ts';
import { withSoftHighlights } from './highlights.ts';
import { type Mask, type Photo, resize, toSharp } from './photo.ts';
import { lightness, middleOf, soften, sorted } from './planes.ts';

/** The lightness below which a share of the pixels lies, for each share. */
export function levels({ data }: Photo, shares: readonly number[], part?: number): number[] {
  const counts = new Uint32Array(256);
  for (let at = 0; at < data.length; at += 3)
    (counts[Math.round(part === undefined ? lightness(data, at) : (data[at + part] as number))] as number)++;
  return shares.map((share) => {
    let left = (share * data.length) / 3;
    let level = 0;
    while (level < 255 && left > (counts[level] as number)) left -= counts[level++] as number;
    return level;
  });
}

/** Uses the whole range from dark to light, by `strength` of the way, and makes colours a little richer. */
export function freshen(photo: Photo, strength = 0.6, richer = 1.08): Photo {
  const [dark, light] = levels(photo, [0.004, 0.996]) as [number, number];
  const low = dark * strength;
  const high = 255 - (255 - light) * strength;
  const shifts = Float32Array.from({ length: 256 }, (_, grey) => {
    const x = clamp((grey - low) / (high - low));
    // A gentle S: shadows a little deeper, lights a little brighter.
    return 255 * (x + strength * 0.12 * Math.sin((x - 0.5) * 2 * Math.PI) * x * (1 - x) * 4 * 0.5) - grey;
  });
  const data = photo.data.slice();
  for (let at = 0; at < data.length; at += 3) {
    const grey = lightness(data, at);
    const wanted = grey + (shifts[Math.round(grey)] as number);
    for (let part = at; part < at + 3; part++)
      data[part] = wanted + ((data[part] as number) - grey) * richer * (grey > 8 ? Math.min(1.3, wanted / grey) : 1);
  }
  return { ...photo, data };
}

/**
 * Takes away the haze that a low sun, a window or a matt filter lays over people: among other light, they would look pale. Their faces
 * stay as light as they are.
 */
export function withoutVeil(photo: Photo, people: Mask, faces: readonly Face[] = []): Photo {
  const counts = [0, 1, 2].map(() => new Uint32Array(256)) as [Uint32Array, Uint32Array, Uint32Array];
  const byLight = new Float64Array(256 * 4);
  let all = 0;
  for (let at = 0; at < people.length; at += 3) {
    if ((people[at] as number) < 0.95) continue;
    all++;
    const same = Math.round(lightness(photo.data, at * 3)) * 4;
    (byLight[same + 3] as number)++;
    for (let part = 0; part < 3; part++) {
      const value = photo.data[at * 3 + part] as number;
      (counts[part as 0 | 1 | 2][value] as number)++;
      (byLight[same + part] as number) += value;
    }
  }
  const darkest = [0, 0, 0, 0] as [number, number, number, number];
  for (let at = 0; at < byLight.length && darkest[3] < all * 0.05; at++)
    (darkest[at % 4] as number) += byLight[at] as number;
  // Of everybody something is nearly black, if only the lashes.
  const middle = faces.length ? lightOf(photo, people, faces).seen : 0;
  const darks = counts.map((levels) => {
    let [dark, seen] = [0, 0];
    while (dark < 255 && seen + (levels[dark] as number) < all * 0.01) seen += levels[dark++] as number;
    return dark;
  });
  const least = darks.indexOf(Math.min(...darks));
  const veils = darks.map((dark, part) => {
    // Brown skin has the least blue of all, but where black is grey, so is the haze: else black cloth would turn blue.
    const tint = Math.max(0, (darkest[part] as number) - (darkest[least] as number)) / Math.max(1, darkest[3]);
    return 0.85 * Math.max(0, Math.min(dark, (darks[least] as number) + tint) - 12);
  }) as [number, number, number];
  const most = Math.max(...veils);
  if (most < 5) return photo;
  const clear = (light: number, veil: number) => ((light - veil) * 255) / (255 - veil);
  const deeper = middle ? 0.22 * smooth(12, 28, most) : 0;
  // By the light of a pixel, not by each of its colours: skin would be orange.
  const gains = Float32Array.from({ length: 256 }, (_, light) => {
    const off = (light - clear(middle, most)) * deeper * Math.min(1, light / 50, (255 - light) / 50);
    return 1 + off / Math.max(1, light);
  });
  const data = photo.data.slice();
  for (let at = 0; at < data.length; at += 3) {
    for (const part of [0, 1, 2] as const) data[at + part] = clear(data[at + part] as number, veils[part]);
    const gain = gains[Math.round(lightness(data, at))] as number;
    for (let part = at; part < at + 3; part++) data[part] = (data[part] as number) * gain;
  }
  return { ...photo, data };
}

/** How light people's faces are in the middle, their lightest parts, and a shirt of which little shows; how much blue skin has beside red. */
function lightOf(
  { data, width }: Photo,
  people: Mask,
  faces: readonly Face[],
): { seen: number; brightest: number; shirt: number; blue: number } {
  const shares: number[] = [];
  const middles = faces.map(({ left, right, top, bottom }) => {
    const inside: number[] = [];
    for (let y = Math.round(top * 0.8 + bottom * 0.2); y < top * 0.2 + bottom * 0.8; y += 2)
      for (let x = Math.round(left * 0.8 + right * 0.2); x < left * 0.2 + right * 0.8; x += 2) {
        const at = y * width + x;
        if ((people[at] ?? 0) <= 0.5) continue;
        inside.push(lightness(data, at * 3));
        shares.push((data[at * 3 + 2] as number) / Math.max(1, data[at * 3] as number));
      }
    return middleOf(inside);
  });
  const some: number[] = [];
  for (let at = 0; at < people.length; at += 5) if ((people[at] as number) > 0.9) some.push(lightness(data, at * 3));
  const all = sorted(some);
  const [brightest = 255, shirt = 255] = [0.97, 0.995].map((share) => all[Math.floor(all.length * share)]);
  return { seen: Math.max(...middles), brightest, shirt, blue: middleOf(shares) };
}

/**
 * Brightens people who were taken in too little light, and takes back what a flash did. Dark skin is no lack of light: what
 * tells it is that nothing about them, no shirt and no tooth, is bright.
 */
export function wellLit(taken: Photo, people: Mask, faces: readonly Face[]): Photo {
  const photo = withSoftHighlights(taken, people, faces);
  const { seen, brightest, shirt, blue } = lightOf(photo, people, faces);
  // Even on dark skin above dark clothes something shines, unless there was hardly any light.
  const lack = clamp(170 / Math.max(1, brightest), 1, 5) ** smooth(130, 95, brightest);
  const face = seen * lack;
  const powerTo = (wanted: number) => Math.log(wanted / 255) / Math.log(clamp(face, 20, 245) / 255);
  // A pale face may lie in the shade beside a white shirt. A brown one beside it has all the light that it needs.
  const isPale = smooth(0.49, 0.55, blue) * smooth(0.9, 0.8, blue);
  const isShade = Math.max(smooth(225, 175, shirt * lack), isPale);
  const power = face > 195 ? Math.min(1.45, powerTo(195)) : 1 - (1 - clamp(powerTo(135), 0.74, 1)) * isShade;
  if (power > 1.02 && lack === 1) return dimmed(photo, faces, face, power);
  return Math.abs(power - 1) < 0.02 && lack === 1 ? photo : bent(photo, power, lack);
}

/** Whom a flash has lit, with faces no lighter than `most`: in the evening nothing else is as pale. */
export function notPaler(photo: Photo, people: Mask, faces: readonly Face[], most: number): Photo {
  const { seen } = lightOf(photo, people, faces);
  if (seen <= most) return photo;
  return dimmed(photo, faces, seen, Math.min(1.45, Math.log(most / 255) / Math.log(Math.min(seen, 245) / 255)));
}

/**
 * Darker by as much as `power` makes the middle of a face, but all of it alike: a curve would deepen every wrinkle. A flash made the
 * face too light, not dark hair and coats: those stay. So does most of a white shirt, but nothing on a head, or a burnt nose would shine
 * from a calm face.
 */
function dimmed(photo: Photo, faces: readonly Face[], face: number, power: number): Photo {
  const { width: w, height: h } = photo;
  const less = 1 - (Math.min(face, 245) / 255) ** (power - 1);
  const darks = Float32Array.from({ length: 256 }, (_, light) => less * smooth(25, 120, light));
  const light = new Float32Array(w * h);
  for (let at = 0; at < light.length; at++) light[at] = lightness(photo.data, at * 3);
  // By the light of each pixel, noise would become specks.
  const whites = soften(light, w, h, Math.max(w, h) / 300).map((around) => 0.8 * smooth(face, 255, around));
  for (const { left, right, top, bottom } of faces) {
    const [cx, cy, a, b] = [(left + right) / 2, top * 0.6 + bottom * 0.4, (right - left) * 0.9, (bottom - top) * 0.95];
    for (let y = Math.max(0, Math.floor(cy - b)); y < Math.min(h, cy + b); y++)
      for (let x = Math.max(0, Math.floor(cx - a)); x < Math.min(w, cx + a); x++)
        whites[y * w + x] = (whites[y * w + x] as number) * smooth(0.7, 1, Math.hypot((x - cx) / a, (y - cy) / b));
  }
  const data = photo.data.slice();
  for (let at = 0; at < light.length; at++) {
    const gain = 1 - (darks[Math.round(light[at] as number)] as number) * (1 - (whites[at] as number));
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * gain;
  }
  return { ...photo, data };
}

/** More or less light, as from a longer exposure: black stays black, and what is bright gives way. */
function bent(photo: Photo, power: number, lack = 1): Photo {
  const middle = 0.5 ** power;
  const more = Math.log(1 - middle) / Math.log(0.5);
  const gains = Float32Array.from({ length: 256 }, (_, light) => {
    const lit = Math.min(1, (Math.max(light, 1) * lack) / 255);
    const wanted = power < 1 ? 1 - (1 - Math.min(0.98, lit)) ** more : lit ** power;
    return Math.max(lack * 0.6, (wanted * 255) / Math.max(light, 1));
  });
  return gained(photo, gains);
}

function gained(photo: Photo, gains: Float32Array): Photo {
  const data = photo.data.slice();
  for (let at = 0; at < data.length; at += 3) {
    const gain = gains[Math.round(lightness(photo.data, at))] as number;
    for (let part = at; part < at + 3; part++) data[part] = (data[part] as number) * gain;
  }
  return { ...photo, data };
}

/**
 * Lamps make skin yellow, and another light or strong colours then make it mustard: so people's warm colours lose some green, and
 * missing blue comes back. White cloth would turn pink.
 */
export function balanced(photo: Photo, mask: Mask, faces: readonly Face[]): Photo {
  const { width, height } = photo;
  let [red, green, blue] = [0, 0, 0];
  for (const { points } of faces) {
    for (const point of [50, 280, 205, 425, 151]) {
      const [x, y] = points[point] as Point;
      const at = (Math.round(clamp(y, 0, height - 1)) * width + Math.round(clamp(x, 0, width - 1))) * 3;
      red += photo.data[at] as number;
      green += photo.data[at + 1] as number;
      blue += photo.data[at + 2] as number;
    }
  }
  if (!blue) return photo;
  const less = clamp((0.76 * red) / green, 0.9, 1);
  // Pale skin has nearly as much blue as green.
  const rest = clamp(blue / green / less, 0.78, 0.88);
  const more = Math.min(1.4, (rest * green * less) / blue);
  if (less === 1 && more === 1) return photo;
  const data = photo.data.slice();
  for (let at = 0; at < data.length; at += 3) {
    const cover = mask[at / 3] as number;
    if (cover === 0) continue;
    const share = cover * smooth(0.08, 0.25, 1 - (data[at + 2] as number) / Math.max(1, data[at] as number));
    data[at + 1] = (data[at + 1] as number) * (1 + (less - 1) * share);
    const blue = data[at + 2] as number;
    // Golden hair against the sun would turn pink.
    const most = Math.max(blue, (data[at + 1] as number) * rest);
    data[at + 2] = Math.min(most, blue * (1 + (more - 1) * share));
  }
  return { ...photo, data };
}

/** How much the pixels jump about where nothing is to be seen; 2 is clean, 8 is noisy. */
export function noiseOf({ data, width: w, height: h }: Photo): number {
  const steps = new Float32Array(Math.ceil(w / 3) * Math.ceil(h / 3));
  let count = 0;
  for (let y = 2; y < h - 2; y += 3) {
    for (let x = 2; x < w - 2; x += 3) {
      const at = (dx: number, dy: number) => lightness(data, ((y + dy) * w + x + dx) * 3);
      const middle = at(0, 0);
      // Full black and white have no noise left.
      if (middle < 12 || middle > 243) continue;
      const beside = at(-1, 0) + at(1, 0) + at(0, -1) + at(0, 1);
      const across = at(-1, -1) + at(1, 1) + at(1, -1) + at(-1, 1);
      steps[count++] = Math.abs(middle * 4 - 2 * beside + across) / 6;
    }
  }
  return (steps.subarray(0, count).sort()[Math.floor(count / 2)] ?? 0) * 1.48;
}

/** How small a copy may be that still holds all that the photo shows: soft photos are larger than what is in them. */
export async function sharpSize(photo: Photo): Promise<number> {
  for (const scale of [0.25, 0.35, 0.5, 0.7]) {
    const back = await resize(
      await resize(photo, photo.width * scale, photo.height * scale),
      photo.width,
      photo.height,
    );
    const off = new Uint8Array(Math.ceil(photo.data.length / 21));
    for (let at = 0; at < photo.data.length; at += 21)
      off[at / 21] = Math.abs((photo.data[at] as number) - (back.data[at] as number));
    off.sort();
    if ((off[Math.floor(off.length * 0.97)] as number) < 12) return scale;
  }
  return 1;
}

export const median = async (photo: Photo, size: number): Promise<Photo> => {
  const { data } = await toSharp(photo).median(size).raw().toBuffer({ resolveWithObject: true });
  return { ...photo, data: new Uint8ClampedArray(data) };
};

/** Part of the way from one photo to another of the same size. */
export function mixPhotos(a: Photo, b: Photo, share: number | ((at: number) => number)): Photo {
  const data = a.data.slice();
  for (let from = 0, at = 0; from < data.length; from += 3, at++) {
    const by = typeof share === 'number' ? share : share(at);
    for (let part = from; part < from + 3; part++)
      data[part] = (data[part] as number) + ((b.data[part] as number) - (data[part] as number)) * by;
  }
  return { ...a, data };
}
