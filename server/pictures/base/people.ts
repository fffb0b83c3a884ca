import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from './faces.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { followEdges, lightness, pieces, soften } from './planes.ts';
import { isSeen, lookAt, strangeIn } from './seen-people.ts';
import type { View } from './vision.ts';

/** A square around a head, so many times as high as its face. */
function aroundHead({ left, top, right, bottom }: Face, times: number): View {
  const side = (bottom - top) * times;
  return { x: (left + right) / 2, y: top + (bottom - top) * 0.55, width: side, height: side };
}

/** Squares around a body down to the thighs, and around its legs, as far as they are in the photo. */
function aroundBody({ left, top, right, bottom }: Face, height: number): View[] {
  const tall = bottom - top;
  return [2.4, 7.2]
    .map((down) => ({ x: (left + right) / 2, y: top + tall * down, width: tall * 6.4, height: tall * 6.4 }))
    .filter(({ y }) => y < height);
}

/**
 * People of a photo, hair included. Without a face the model also sees people in harbours and cups, so the answer is
 * undefined then, as it is where the outline holds nobody's face. Each head is looked at once more from close by: there the edge matters most.
 */
export async function outlinePeople(photo: Photo, faces: Face[]): Promise<Mask | undefined> {
  const { width, height } = photo;
  if (!faces.length) return undefined;
  const coarse = await lookAt(photo, { x: width / 2, y: height / 2, width, height }, faces);
  for (const face of faces) {
    if (isSeen(coarse, photo, face)) continue;
    // Who fills a photo is only known from further away, with nothing around it.
    const far = await lookAt(photo, aroundHead(face, 2), faces);
    for (let at = 0; at < coarse.length; at++) coarse[at] = Math.max(coarse[at] as number, far[at] as number);
  }
  fillDown(coarse, photo, Math.min(...faces.map(({ top, bottom }) => bottom - top)) * 0.7);
  const found = await strangeIn(photo, coarse, faces);
  const leaveStrange = () => {
    if (!found || found.isTooMuch) return;
    for (let at = 0; at < coarse.length; at++)
      coarse[at] = (coarse[at] as number) * (1 - (found.strange[at] as number));
  };
  leaveStrange();
  const around = soften(coarse, width, height, Math.max(width, height) / 60);
  // Bodies in a group and whole figures are only some dozens of pixels wide to the model: they are looked at from closer by, then the head.
  const isSmall = faces.length > 1 || faces.every(({ top, bottom }) => (bottom - top) * 8 < height);
  const bodies = isSmall ? faces.slice(0, 6).flatMap((face) => aroundBody(face, height)) : [];
  for (const [index, view] of [...bodies, ...faces.slice(0, 6).map((face) => aroundHead(face, 2.9))].entries()) {
    const narrow = index < bodies.length ? 1.3 : 1;
    const { x, y, width: side } = view;
    if (side > Math.max(width, height) * 0.85) continue;
    const close = await lookAt(photo, view, faces);
    for (let v = Math.max(0, Math.floor(y - side / 2)); v < Math.min(height, y + side / 2); v++)
      for (let u = Math.max(0, Math.floor(x - side / 2)); u < Math.min(width, x + side / 2); u++) {
        const edge = Math.max(Math.abs(u - x) * narrow, Math.abs(v - y)) / (side / 2);
        const at = v * width + u;
        const [far, near] = [coarse[at] as number, close[at] as number];
        const share = 0.9 * smooth(0.95, 0.65, edge) * sureness(near);
        const rest = (1 - 0.9 * smooth(0.95, 0.65, edge)) * sureness(far);
        coarse[at] = (near * share + far * rest) / (share + rest);
      }
  }
  // From close by it came back.
  leaveStrange();
  const fine = followEdges(photo, coarse, Math.max(width, height) / 90);
  const outline = fine.map((value, at) => {
    const [x, y] = [at % width, Math.floor(at / width)];
    const near = faces.some(({ left, right, top, bottom }) => {
      const r = (bottom - top) * 1.5;
      return Math.hypot(x - (left + right) / 2, y - (top + bottom) / 2) < r;
    });
    // Only hair lets something through.
    const seen = near ? smooth(0.1, 0.9, value) : smooth(0.35, 0.65, value);
    // Far from every edge the closer looks can't be right alone: neither about a hole nor about somebody more.
    const wide = around[at] as number;
    return Math.max(seen * smooth(0.06, 0.3, wide), smooth(0.9, 0.98, wide));
  });
  // Specks that are taken away leave a soft rim.
  const solid = withoutHaze(withoutSpecks(withoutHaze(outline, photo), photo, faces, 0.0015), photo);
  // So do holes that are filled: it would be a line on somebody's clothes.
  const near = soften(solid, width, height, Math.max(width, height) / 90);
  const clean = solid.map((value, at) => Math.max(value, smooth(0.78, 0.86, near[at] as number)));
  return faces.some((face) => isSeen(clean, photo, face)) ? clean : undefined;
}

/** A veil that hangs far out over the place is no hair. */
export function withoutHaze(mask: Mask, { width, height }: Photo): Mask {
  const solid = mask.map((value) => smooth(0.7, 0.95, value));
  const near = soften(solid, width, height, Math.max(width, height) / 90);
  return mask.map((value, at) => value * smooth(0.01, 0.12, near[at] as number));
}

/** Bodies go on down to the photo's edge, also where the model wavers about a pale shirt or a dark coat. */
function fillDown(seen: Mask, { width, height }: Photo, least: number): void {
  const at = (x: number, y: number) => seen[y * width + x] as number;
  const fill = (x: number, top: number) => {
    for (let row = top; row < height; row++) seen[row * width + x] = 1;
  };
  let last = { x: -width, end: 0 };
  for (let x = 0; x < width; x++) {
    let y = height - 1;
    let sum = 0;
    while (y > 0 && at(x, y) > 0.12 && at(x, y) < 0.9) sum += at(x, y--);
    const end = y;
    while (y > 0 && at(x, y) >= 0.9) y--;
    // Below an arm there may be a chair: it is doubted more than a coat, and there is more of it than of the arm.
    const [sure, unsure] = [end - y, height - 1 - end];
    const isBody = sure > least && (sure > 2 * unsure || sum > unsure * 0.5);
    if (!isBody || unsure === 0) continue;
    fill(x, end);
    // A lap has no narrow gaps; legs have, but they end surely.
    if (unsure < height * 0.08) continue;
    if (x - last.x < least * 1.5) for (let gap = last.x + 1; gap < x; gap++) fill(gap, Math.max(end, last.end));
    last = { x, end };
  }
}

/** Of two views the one counts more that doesn't waver. */
const sureness = (seen: number) => (seen - 0.5) ** 2 + 0.002;

/** Fills small holes, such as reflections, and takes away what hangs together with nobody. */
export function withoutSpecks(mask: Mask, { width }: Photo, faces: Face[], largestHole = 0.004): Mask {
  const noses = faces.map(
    ({ left, right, top, bottom }) => Math.round((top + bottom) / 2) * width + Math.round((left + right) / 2),
  );
  const out = mask.slice();
  const done = new Uint8Array(mask.length);
  const isIn = (at: number) => (mask[at] as number) > 0.5;
  for (let start = 0; start < mask.length; start++) {
    if (done[start]) continue;
    const inside = isIn(start);
    const area = [start];
    let touchesEdge = false;
    done[start] = 1;
    for (let next = 0; next < area.length; next++) {
      const at = area[next] as number;
      const x = at % width;
      if (x === 0 || x === width - 1 || at < width || at >= mask.length - width) touchesEdge = true;
      for (const beside of [x > 0 ? at - 1 : at, x < width - 1 ? at + 1 : at, at - width, at + width]) {
        if (beside < 0 || beside >= mask.length || done[beside] || isIn(beside) !== inside) continue;
        done[beside] = 1;
        area.push(beside);
      }
    }
    const isSmall = area.length < mask.length * (inside ? 0.012 : largestHole);
    const belongs = inside ? noses.some((nose) => area.includes(nose)) : touchesEdge;
    if (isSmall && !belongs) for (const at of area) out[at] = inside ? 0 : 1;
  }
  return out;
}

/** Whether a place is in a face, also where the head is tilted. */
function ovalOf({ points }: Face): (x: number, y: number) => boolean {
  const [[x0, y0], [x1, y1], [u0, v0], [u1, v1]] = [10, 152, 234, 454].map((at) => points[at] as Point) as [
    Point,
    Point,
    Point,
    Point,
  ];
  const [cx, cy, across, down] = [(x0 + x1) / 2, (y0 + y1) / 2, u1 - u0, v1 - v0];
  const [wide, tall] = [across ** 2 + down ** 2, (x1 - x0) ** 2 + (y1 - y0) ** 2];
  return (x, y) =>
    Math.hypot(((x - cx) * across + (y - cy) * down) / wide, ((x - cx) * (x1 - x0) + (y - cy) * (y1 - y0)) / tall) <
    0.53;
}

/**
 * How many times more of a coloured wall than of people's heads has the colour of a pixel, for pixels of heads. `steps` tells
 * colours apart, and what is paler than `least` is grey.
 */
function wallIn(
  { data, width: w, height: h }: Photo,
  mask: Mask,
  faces: readonly Face[],
  steps: number,
  least: number,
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
    const isFace = ovalOf(face);
    const near: number[] = [];
    const tints: number[] = [];
    const head = new Float32Array(wall.length);
    for (let y = Math.max(0, Math.floor(cy - tall * 1.4)); y < Math.min(h, cy + tall * 1.4); y++)
      for (let x = Math.max(0, Math.floor(cx - tall * 1.4)); x < Math.min(w, cx + tall * 1.4); x++) {
        const at = y * w + x;
        // Eyes may well be as the wall is.
        if ((mask[at] as number) < 0.5 || isFace(x, y)) continue;
        const tint = tintOf(at);
        head[tint] = (head[tint] as number) + 1;
        near.push(at);
        tints.push(tint);
      }
    const more = head.map((count, tint) => (tint && count ? ((wall[tint] as number) / all / count) * near.length : 0));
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
  // What shows between an arm and a head is one piece.
  for (const piece of pieces(
    Uint8Array.from(above(wall, 6, photo), (value) => Number(value > 0.8)),
    photo.width,
  ))
    if (piece.length > mask.length * 0.0006) for (const at of piece) gaps[at] = 1;
  return mask.map((value, at) => value * smooth(0.6, 0.15, gaps[at] as number));
}

/** Hair that shines in the colour of a wall gets that of the hair beside it. */
export function withoutShine(photo: Photo, mask: Mask, faces: readonly Face[]): Photo {
  const { width: w, height: h } = photo;
  const wall = wallIn(photo, mask, faces, 16, 20);
  if (!wall.some((value) => value > 2.5)) return photo;
  const shine = above(wall, 2.5, photo);
  const clear = mask.map((value, at) => ((shine[at] as number) > 0.1 ? 0 : value));
  const wide = Math.max(w, h) / 45;
  const weight = soften(clear, w, h, wide);
  const near = [0, 1, 2].map((part) =>
    soften(
      clear.map((value, at) => value * (photo.data[at * 3 + part] as number)),
      w,
      h,
      wide,
    ),
  ) as [Mask, Mask, Mask];
  const data = photo.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const around = weight[at] as number;
    if ((shine[at] as number) < 0.1 || around < 0.01) continue;
    const share = smooth(0.1, 0.45, shine[at] as number);
    const beside =
      (0.3 * (near[0][at] as number) + 0.59 * (near[1][at] as number) + 0.11 * (near[2][at] as number)) / around;
    const light = Math.min(lightness(data, at * 3), beside * 1.15) / Math.max(1, beside) / around;
    for (let part = 0; part < 3; part++)
      data[at * 3 + part] =
        (data[at * 3 + part] as number) * (1 - share) + (near[part as 0 | 1 | 2][at] as number) * light * share;
  }
  return { ...photo, data };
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
    const colours = [0, 1, 2].map((part) =>
      soften(
        side.map((value, at) => value * (data[at * 3 + part] as number)),
        w,
        h,
        wide * 2.4,
      ),
    );
    return { weight, colours };
  }) as [Side, Side];
  return mask.map((value, at) => {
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
      const near = soften(
        mask.map((value, at) => value * (data[at * 3 + part] as number)),
        w,
        h,
        radius,
      );
      const behind = soften(
        rest.map((value, at) => value * (photo.data[at * 3 + part] as number)),
        w,
        h,
        radius,
      );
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

/** Lays one photo over another of the same size, where the mask says so. */
export function layOver(under: Photo, over: Photo, mask: Mask): Photo {
  const data = under.data.slice();
  for (let at = 0; at < mask.length; at++) {
    const cover = mask[at] as number;
    if (cover > 0)
      for (let part = at * 3; part < at * 3 + 3; part++)
        data[part] = (data[part] as number) * (1 - cover) + (over.data[part] as number) * cover;
  }
  return { ...under, data };
}

/**
 * Tells people who touch each other apart: for each pixel the number of the face it belongs to, or -1. From each face
 * and the chest below it, a region spreads, slowly where colours change.
 */
export async function splitPeople(photo: Photo, people: Mask, faces: Face[]): Promise<Int8Array> {
  const scale = Math.min(1, 260 / Math.max(photo.width, photo.height));
  const [w, h] = [Math.round(photo.width * scale), Math.round(photo.height * scale)];
  const [{ data }, mask] = [await resize(photo, w, h), await resizeMask(people, photo, w, h)];
  const [owner, cost] = [new Int8Array(w * h).fill(-1), new Float32Array(w * h).fill(Number.POSITIVE_INFINITY)];
  // The largest face comes last: whoever is in front covers the others' chests.
  for (const [index, { left, right, top, bottom }] of [...faces.entries()].reverse()) {
    const [x0, x1, y0, y1] = [left, right, top, bottom].map((value) => value * scale) as [
      number,
      number,
      number,
      number,
    ];
    for (let y = Math.max(0, Math.floor(y0)); y < Math.min(h, y1 + (y1 - y0) * 1.3); y++)
      for (let x = Math.max(0, Math.floor(x0 + (x1 - x0) * 0.2)); x < Math.min(w, x1 - (x1 - x0) * 0.2); x++)
        [owner[y * w + x], cost[y * w + x]] = [index, 0];
  }
  for (let sweep = 0; sweep < 12; sweep++)
    for (let turn = 0; turn < w * h; turn++) {
      const at = sweep % 2 ? w * h - 1 - turn : turn;
      if ((mask[at] as number) < 0.3) continue;
      // Beside the photo's edge is nobody, and not who stands at the other edge.
      for (const from of [at % w ? at - 1 : -1, (at + 1) % w ? at + 1 : -1, at - w, at + w]) {
        if (from < 0 || from >= w * h || (owner[from] as number) < 0) continue;
        const change =
          Math.abs((data[at * 3] as number) - (data[from * 3] as number)) +
          Math.abs((data[at * 3 + 1] as number) - (data[from * 3 + 1] as number)) +
          Math.abs((data[at * 3 + 2] as number) - (data[from * 3 + 2] as number));
        // The weave of a jacket would add up to an edge.
        const step = 0.6 + Math.max(0, change - 12);
        if ((cost[from] as number) + step < (cost[at] as number))
          [cost[at], owner[at]] = [(cost[from] as number) + step, owner[from] as number];
      }
    }
  return new Int8Array(people.length).map((_, at) => {
    const [x, y] = [
      Math.min(w - 1, Math.floor((at % photo.width) * scale)),
      Math.min(h - 1, Math.floor(Math.floor(at / photo.width) * scale)),
    ];
    return (people[at] as number) > 0.3 ? (owner[y * w + x] as number) : -1;
  });
}
