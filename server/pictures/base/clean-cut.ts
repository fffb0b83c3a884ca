import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from './faces.ts';
import type { Mask, Photo } from './photo.ts';
import { lightness, pieces, soften } from './planes.ts';

/** One colour of what a mask holds, spread so far around it. */
const spread = ({ data, width, height }: Photo, mask: Mask, part: number, far: number): Mask =>
  soften(
    mask.map((value, at) => value * (data[at * 3 + part] as number)),
    width,
    height,
    far,
  );

/** How far a place is from the middle of a face, also where the head is tilted: 0.5 at its edge, and how far down that is. */
function ovalOf({ points }: Face): (x: number, y: number) => { far: number; down: number } {
  const [[x0, y0], [x1, y1], [u0, v0], [u1, v1]] = [10, 152, 234, 454].map((at) => points[at] as Point) as [
    Point,
    Point,
    Point,
    Point,
  ];
  const [cx, cy, across, down] = [(x0 + x1) / 2, (y0 + y1) / 2, u1 - u0, v1 - v0];
  const [wide, tall] = [across ** 2 + down ** 2, (x1 - x0) ** 2 + (y1 - y0) ** 2];
  return (x, y) => {
    const low = ((x - cx) * (x1 - x0) + (y - cy) * (y1 - y0)) / tall;
    return { far: Math.hypot(((x - cx) * across + (y - cy) * down) / wide, low), down: low };
  };
}

/**
 * How many times more of a coloured wall than of people's heads has the colour of a pixel, for pixels of heads. `steps` tells
 * colours apart, and what is paler than `least` is grey. With `knowsSkin`, a wall in the colour of a face is none.
 */
function wallIn(
  { data, width: w, height: h }: Photo,
  mask: Mask,
  faces: readonly Face[],
  steps: number,
  least: number,
  knowsSkin = false,
): Mask {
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
      if (!tint || !count || (knowsSkin && (skin[tint] as number) > inside * 0.01)) return 0;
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
const above = (plane: Mask, least: number, { width: w, height: h }: Photo): Mask =>
  soften(
    plane.map((value) => Number(value > least)),
    w,
    h,
    Math.max(1, Math.max(w, h) / 500),
  );

/** A coloured wall that shows through hair, in places too small for any model: nobody has locks in its colour. */
function withoutWall(photo: Photo, mask: Mask, faces: readonly Face[]): Mask {
  const wall = wallIn(photo, mask, faces, 24, 50);
  const gaps = above(wall, 20, photo);
  const places = faces.map(ovalOf);
  const isForehead = (at: number) =>
    places.some((placeIn) => {
      const { far, down } = placeIn(at % photo.width, Math.floor(at / photo.width));
      return far < 0.57 && down < -0.2;
    });
  for (const piece of pieces(
    Uint8Array.from(above(wall, 6, photo), (value) => Number(value > 0.8)),
    photo.width,
  )) {
    // A forehead in the sun may well be as a wall is.
    if (piece.some(isForehead)) for (const at of piece) gaps[at] = 0;
    // What shows between an arm and a head is one piece.
    else if (piece.length > mask.length * 0.0006) for (const at of piece) gaps[at] = 1;
  }
  return mask.map((value, at) => value * smooth(0.6, 0.15, gaps[at] as number));
}

/**
 * Hair that shines in the colour of a wall gets that of the hair beside it. Farther from the outline's edge, such a colour is
 * somebody's own: a forehead in the sun, or flowers on a dress.
 */
export function withoutShine(photo: Photo, mask: Mask, faces: readonly Face[]): Photo {
  const { width: w, height: h } = photo;
  const wall = wallIn(photo, mask, faces, 16, 20, true);
  if (!wall.some((value) => value > 2.5)) return photo;
  const shine = above(wall, 2.5, photo);
  const clear = mask.map((value, at) => ((shine[at] as number) > 0.1 ? 0 : value));
  const wide = Math.max(w, h) / 45;
  const inside = soften(mask, w, h, wide * 1.5);
  const weight = soften(clear, w, h, wide);
  const near = [0, 1, 2].map((part) => spread(photo, clear, part, wide)) as [Mask, Mask, Mask];
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const around = weight[at] as number;
    if ((shine[at] as number) < 0.1 || around < 0.01) continue;
    const light = lightness(data, at * 3);
    // What is nearly black doesn't shine.
    const share =
      smooth(0.1, 0.45, shine[at] as number) * smooth(0.99, 0.85, inside[at] as number) * smooth(20, 50, light);
    const beside =
      (0.3 * (near[0][at] as number) + 0.59 * (near[1][at] as number) + 0.11 * (near[2][at] as number)) / around;
    const calm = Math.min(light, beside * 1.15) / Math.max(1, beside) / around;
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] =
        (data[at * 3 + part] as number) * (1 - share) + (near[part as 0 | 1 | 2][at] as number) * calm * share;
  }
  return { ...photo, data };
}

/** Whether an outline ends at a forehead: dark hair before a dark wall or leaves is in none. */
function isScalped(mask: Mask, width: number, face: Face, placeIn: ReturnType<typeof ovalOf>): boolean {
  const { left, right, top, bottom, points } = face;
  const [ear, nose, other] = [234, 1, 454].map((at) => (points[at] as Point)[0]) as [number, number, number];
  const [one, two] = [Math.abs(nose - ear), Math.abs(other - nose)];
  // Seen from the side, half of what is around a face is before it.
  if (Math.min(one, two) < Math.max(one, two) * 0.3) return false;
  let [covered, all] = [0, 0];
  for (let y = Math.max(0, Math.floor(top - (bottom - top) / 4)); y < (top + bottom) / 2; y++)
    for (let x = Math.max(0, Math.floor(left)); x < Math.min(width, right); x++) {
      const { far, down } = placeIn(x, y);
      if (far < 0.61 || far > 0.72 || down > -0.25) continue;
      covered += mask[y * width + x] as number;
      all++;
    }
  return all > 0 && covered < all * 0.78;
}

/**
 * Heads are round also above the face, and have hair around it. Black hair before a black wall is doubted, and people would be
 * scalped.
 */
function withHair({ data, width: w, height: h }: Photo, mask: Mask, outline: Mask, faces: readonly Face[]): Mask {
  const whole = mask.slice();
  for (const face of faces) {
    const placeIn = ovalOf(face);
    const tall = face.bottom - face.top;
    const isLost = isScalped(mask, w, face, placeIn);
    for (let y = Math.max(0, Math.floor(face.top - tall * 0.7)); y < Math.min(h, face.bottom); y++)
      for (let x = Math.max(0, Math.floor(face.left - tall / 2)); x < Math.min(w, face.right + tall / 2); x++) {
        const at = y * w + x;
        const { far, down } = placeIn(x, y);
        const light = lightness(data, at * 3);
        const skull = smooth(0.78, 0.7, far) * smooth(0.2, 0.45, outline[at] as number);
        // Before a wall that is only dark, more than a thin band would be a hood.
        const band = Math.max(
          smooth(0.92, 0.74, far) * smooth(45, 20, light),
          smooth(1.1, 0.9, far) * smooth(22, 10, light),
        );
        const hair = isLost
          ? smooth(0.8, 0.7, far) * smooth(85, 55, light)
          : band * smooth(0.08, 0.3, outline[at] as number);
        whole[at] = Math.max(whole[at] as number, Math.max(skull, hair) * smooth(0.4, 0, down));
      }
  }
  return whole;
}

/** What is seen on one side of an outline: colours, and how much of them is near. */
interface Side {
  weight: Mask;
  colours: Mask[];
}

/**
 * Takes away what an outline has of the background along its edge: the colours on both sides tell how much of each pixel is
 * whose. Else a bright wall stays as a rim around hair.
 */
export function closely(photo: Photo, outline: Mask, faces: readonly Face[]): Mask {
  const { data, width: w, height: h } = photo;
  const mask = withoutWall(photo, outline, faces);
  // On a small head the colours of face and hair would run together.
  const wide = Math.min(Math.max(w, h) / 110, ...faces.map(({ top, bottom }) => (bottom - top) / 20));
  const near = soften(mask, w, h, wide);
  const sides = [near.map((value) => smooth(0.8, 0.98, value)), near.map((value) => smooth(0.2, 0.02, value))];
  const [person, behind] = sides.map((side) => {
    const weight = soften(side, w, h, wide * 2.4);
    const colours = [0, 1, 2].map((part) => spread(photo, side, part, wide * 2.4));
    return { weight, colours };
  }) as [Side, Side];
  const close = mask.map((value, at) => {
    const [here, there] = [person.weight[at] as number, behind.weight[at] as number];
    const isEdge = smooth(0.01, 0.1, near[at] as number) * smooth(0.99, 0.9, near[at] as number);
    if (!isEdge || here < 0.002 || there < 0.002) return value;
    let [far, along, all] = [0, 0, 0];
    for (let part = 0; part < 3; part++) {
      const back = ((behind.colours[part] as Mask)[at] as number) / there;
      const step = ((person.colours[part] as Mask)[at] as number) / here - back;
      const own = (data[at * 3 + part] as number) - back;
      far += step * step;
      along += step * own;
      all += own * own;
    }
    const share = clamp(along / Math.max(1, far));
    // Dark hair before a dark wall: what is soft there is doubt, not locks.
    const doubt = isEdge * smooth(70, 30, Math.sqrt(far));
    const firm = value + (smooth(0.5, 1, value) - value) * doubt;
    // Colours that are alike, or like neither side, tell nothing.
    const off = Math.sqrt(Math.max(0, all - 2 * share * along + share * share * far) / Math.max(1, far));
    const sure = isEdge * smooth(35, 80, Math.sqrt(far)) * smooth(0.7, 0.3, off);
    return firm + Math.min(0, smooth(0.12, 0.88, share) - firm) * sure;
  });
  return withHair(photo, close, outline, faces);
}

/**
 * The colours that people have without the old background shining through their hair: where the outline is half
 * clear, the background's share is taken out. Use it with the same mask when laying people on something else.
 */
export function ownColours(photo: Photo, mask: Mask): Photo {
  const { width: w, height: h } = photo;
  const data = photo.data.slice();
  const rest = mask.map((value) => 1 - value);
  for (const radius of [Math.max(w, h) / 20, Math.max(w, h) / 160]) {
    const [inside, outside] = [soften(mask, w, h, radius), soften(rest, w, h, radius)];
    for (let part = 0; part < 3; part++) {
      const near = spread({ ...photo, data }, mask, part, radius);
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
  }
  return { data, width: w, height: h };
}
