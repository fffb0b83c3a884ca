import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { isSmall, ovalOf } from './heads.ts';
import type { Mask, Photo } from './photo.ts';
import { above, lightness, ramp, restOf, soften } from './planes.ts';

/** One colour of what a mask holds, spread so far around it. */
function spread({ data, width, height }: Photo, mask: Mask, part: number, far: number): Mask {
  const held = new Float32Array(mask.length);
  for (let at = 0; at < held.length; at++) held[at] = (mask[at] as number) * (data[at * 3 + part] as number);
  return soften(held, width, height, far);
}

/** Into so many steps colours are told apart, and what is paler than that is grey. */
const [steps, least] = [16, 20];

/**
 * How many times more of a coloured wall than of people's heads has the colour of a pixel, for pixels of heads. A wall in the colour of
 * a face is none.
 */
function wallIn({ data, width: w, height: h }: Photo, mask: Mask, faces: readonly Face[]): Mask {
  /** The same for a colour in the light and in the shade, and nothing for greys. */
  const tintOf = (at: number) => {
    const r = data[at * 3] as number;
    const g = data[at * 3 + 1] as number;
    const b = data[at * 3 + 2] as number;
    if (Math.max(r, g, b) - Math.min(r, g, b) < least) return 0;
    return 1 + Math.floor((steps * r) / (r + g + b)) * steps + Math.floor((steps * g) / (r + g + b));
  };
  const wall = new Float32Array(1 + steps * steps);
  let all = 1;
  for (let at = 0; at < mask.length; at += 5) {
    if ((mask[at] as number) > 0.05) continue;
    const tint = tintOf(at);
    wall[tint] = (wall[tint] as number) + 1;
    all++;
  }
  const found = new Float32Array(mask.length);
  for (const face of faces) {
    const { left, right, top, bottom } = face;
    const [cx, cy, tall] = [(left + right) / 2, (top + bottom) / 2, bottom - top];
    const placeIn = ovalOf(face);
    const near: number[] = [];
    const tints: number[] = [];
    const [head, skin] = [new Float32Array(wall.length), new Float32Array(wall.length)];
    let inside = 1;
    for (let y = Math.max(0, Math.floor(cy - tall * 1.4)); y < Math.min(h, cy + tall * 1.4); y++)
      for (let x = Math.max(0, Math.floor(cx - tall * 1.4)); x < Math.min(w, cx + tall * 1.4); x++) {
        const at = y * w + x;
        if ((mask[at] as number) < 0.5) continue;
        const tint = tintOf(at);
        // Eyes may well be as the wall is.
        if (placeIn(x, y).far < 0.53) {
          skin[tint] = (skin[tint] as number) + 1;
          inside++;
          continue;
        }
        head[tint] = (head[tint] as number) + 1;
        near.push(at);
        tints.push(tint);
      }
    const more = head.map((count, tint) => {
      if (!tint || !count || (skin[tint] as number) > inside * 0.01) return 0;
      return ((wall[tint] as number) / all / count) * near.length;
    });
    for (let index = 0; index < near.length; index++)
      found[near[index] as number] = Math.max(
        found[near[index] as number] as number,
        more[tints[index] as number] as number,
      );
  }
  return found;
}

/** Where a plane is above a value, with soft edges. */
const softlyAbove = (plane: Mask, least: number, { width: w, height: h }: Photo): Mask =>
  soften(new Float32Array(above(plane, least)), w, h, Math.max(1, Math.max(w, h) / 500));

/**
 * Hair that shines in the colour of a wall gets that of the hair beside it. Farther from the outline's edge, such a colour is
 * somebody's own: a forehead in the sun, or flowers on a dress.
 */
export function withoutShine(photo: Photo, mask: Mask, faces: readonly Face[]): Photo {
  const { width: w, height: h } = photo;
  const wall = wallIn(photo, mask, faces);
  if (!wall.some((value) => value > 2.5)) return photo;
  const shine = softlyAbove(wall, 2.5, photo);
  const clear = mask.slice();
  for (let at = 0; at < clear.length; at++) if ((shine[at] as number) > 0.1) clear[at] = 0;
  const wide = Math.max(w, h) / 45;
  const inside = soften(mask, w, h, wide * 1.5);
  const weight = soften(clear, w, h, wide);
  const near = [0, 1, 2].map((part) => spread(photo, clear, part, wide)) as [Mask, Mask, Mask];
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const around = weight[at] as number;
    if ((shine[at] as number) < 0.1 || around < 0.01) continue;
    const light = lightness(data, at * 3);
    const brightest = Math.max(data[at * 3] as number, data[at * 3 + 1] as number, data[at * 3 + 2] as number);
    // What is nearly black doesn't shine.
    const share =
      smooth(0.1, 0.45, shine[at] as number) * smooth(0.99, 0.85, inside[at] as number) * smooth(20, 50, brightest);
    const beside =
      (0.3 * (near[0][at] as number) + 0.59 * (near[1][at] as number) + 0.11 * (near[2][at] as number)) / around;
    const calm = Math.min(light, beside * 1.15) / Math.max(1, beside) / around;
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] =
        (data[at * 3 + part] as number) * (1 - share) + (near[part as 0 | 1 | 2][at] as number) * calm * share;
  }
  return { ...photo, data };
}

/** What is seen on one side of an outline: colours, and how much of them is near. */
export interface Side {
  weight: Mask;
  colours: readonly [Mask, Mask, Mask];
}

/**
 * How much of a pixel is what lies inside, by its place between the colours on both sides; how far apart these are, squared, and how far
 * the pixel is off all that lies between them, or aside of the line through both.
 */
export function mixedOf(data: Photo['data'], at: number, inside: Side, outside: Side) {
  const [here, there] = [inside.weight[at] as number, outside.weight[at] as number];
  let [far, along, all] = [0, 0, 0];
  for (const part of [0, 1, 2] as const) {
    const back = (outside.colours[part][at] as number) / there;
    const step = (inside.colours[part][at] as number) / here - back;
    const own = (data[at * 3 + part] as number) - back;
    far += step * step;
    along += step * own;
    all += own * own;
  }
  far = Math.max(1, far);
  const share = clamp(along / far);
  const off = Math.sqrt(Math.max(0, all - 2 * share * along + share * share * far) / far);
  return { share, far, off, aside: Math.sqrt(Math.max(0, all - (along * along) / far) / far) };
}

const sideOf = (photo: Photo, weight: Mask, far: number): Side => ({
  weight: soften(weight, photo.width, photo.height, far),
  colours: [spread(photo, weight, 0, far), spread(photo, weight, 1, far), spread(photo, weight, 2, far)],
});

/** Where the outline is that of a small head. It was made from close by, and single pixels would only make it jagged. */
function smallHeads({ width: w, height: h }: Photo, faces: readonly Face[]): Mask {
  const heads = new Float32Array(w * h);
  for (const face of faces) {
    const small = isSmall(face);
    if (!small) continue;
    const placeIn = ovalOf(face);
    const tall = face.bottom - face.top;
    for (let y = Math.max(0, Math.floor(face.top - tall)); y < Math.min(h, face.bottom + tall / 2); y++)
      for (let x = Math.max(0, Math.floor(face.left - tall)); x < Math.min(w, face.right + tall); x++)
        heads[y * w + x] = Math.max(heads[y * w + x] as number, small * smooth(1.3, 1, placeIn(x, y).far));
  }
  return heads;
}

/**
 * Takes away what an outline has of the background along its edge: the colours on both sides tell how much of each pixel is
 * whose. Else a bright wall stays as a rim around hair.
 */
export function closely(photo: Photo, mask: Mask, faces: readonly Face[]): Mask {
  const { data, width: w, height: h } = photo;
  // On a small head the colours of face and hair would run together.
  const wide = Math.min(Math.max(w, h) / 110, ...faces.map(({ top, bottom }) => (bottom - top) / 20));
  const near = soften(mask, w, h, wide);
  const sides = [ramp(near, 0.8, 0.98), ramp(near, 0.2, 0.02)];
  const [person, behind] = sides.map((side) => sideOf(photo, side, wide * 2.4)) as [Side, Side];
  const small = smallHeads(photo, faces);
  return mask.map((value, at) => {
    const [here, there] = [person.weight[at] as number, behind.weight[at] as number];
    const isEdge = smooth(0.01, 0.1, near[at] as number) * smooth(0.99, 0.9, near[at] as number);
    if (!isEdge || here < 0.002 || there < 0.002) return value;
    const { share, far, off } = mixedOf(data, at, person, behind);
    // Dark hair before a dark wall: what is soft there is doubt, not locks.
    const doubt = isEdge * smooth(70, 30, Math.sqrt(far));
    const firm = value + (smooth(0.5, 1, value) - value) * doubt;
    // Colours that are alike, or like neither side, tell nothing.
    const sure = isEdge * smooth(35, 80, Math.sqrt(far)) * smooth(0.7, 0.3, off);
    return firm + Math.min(0, smooth(0.12, 0.88, share) - firm) * sure * (1 - (small[at] as number));
  });
}

/**
 * Along the edge, lenses and compression mix in the colours of the old place, also where the outline is full. What lies between the
 * colours on both sides gets that of the inside.
 */
function withoutRim(photo: Photo, whole: Photo, mask: Mask): Photo {
  const { width: w, height: h } = photo;
  const thin = Math.max(2.2, Math.max(w, h) / 190);
  const around = thin * 1.6;
  const near = soften(mask, w, h, thin);
  const [inner, outer] = [ramp(near, 0.93, 1), ramp(near, 0.07, 0)];
  const [inside, outside] = [sideOf(whole, inner, around), sideOf(whole, outer, around)];
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const [here, there] = [inside.weight[at] as number, outside.weight[at] as number];
    const isRim = 1 - (inner[at] as number);
    if (!(mask[at] as number) || isRim < 0.01 || here < 0.002 || there < 0.002) continue;
    const { share, far, off } = mixedOf(data, at, inside, outside);
    const missing = (1 - share) * isRim * smooth(25, 60, Math.sqrt(far)) * smooth(0.45, 0.2, off);
    if (missing < 0.01) continue;
    const before = lightness(data, at * 3);
    for (const part of [0, 1, 2] as const)
      data[at * 3 + part] =
        (data[at * 3 + part] as number) +
        missing * ((inside.colours[part][at] as number) / here - (outside.colours[part][at] as number) / there);
    // What is darker than the inside may as well be shade, or the thin hair beside a bald head.
    const calm = Math.min(1, (before + 4) / Math.max(1, lightness(data, at * 3)));
    for (let part = at * 3; part < at * 3 + 3; part++) data[part] = (data[part] as number) * calm;
  }
  return { ...photo, data };
}

/**
 * The colours that people have without the old background shining through their hair: where the outline is half
 * clear, the background's share is taken out. Use it with the same mask when laying people on something else.
 */
export function ownColours(photo: Photo, mask: Mask): Photo {
  const { width: w, height: h } = photo;
  const data = photo.data.slice();
  const rest = restOf(mask);
  const radius = Math.max(w, h) / 45;
  const [inside, outside] = [soften(mask, w, h, radius), soften(rest, w, h, radius)];
  for (let part = 0; part < 3; part++) {
    const near = spread(photo, mask, part, radius);
    const behind = spread(photo, rest, part, radius);
    for (let at = 0; at < w * h; at++) {
      const cover = mask[at] as number;
      if (cover > 0.995 || (inside[at] as number) < 1e-4) continue;
      const own = (near[at] as number) / (inside[at] as number);
      const old = (outside[at] as number) > 1e-4 ? (behind[at] as number) / (outside[at] as number) : own;
      data[at * 3 + part] = clamp(
        own + cover * ((photo.data[at * 3 + part] as number) - cover * own - (1 - cover) * old),
        0,
        255,
      );
    }
  }
  return withoutRim({ data, width: w, height: h }, photo, mask);
}
