import { smooth } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import { foregroundOf, withFineEdges } from './foreground.ts';
import { withHeads } from './heads.ts';
import { withOpenGaps, withoutOldPlace, withWholeChests } from './old-place.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { followEdges, soften } from './planes.ts';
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
export async function outlinePeople(photo: Photo, faces: Face[], foreground = foregroundOf): Promise<Mask | undefined> {
  const { width, height } = photo;
  if (!faces.length) return undefined;
  const { found: coarse, person } = await lookAt(photo, { x: width / 2, y: height / 2, width, height }, faces);
  for (const face of faces) {
    if (isSeen(coarse, photo, face)) continue;
    // Who fills a photo is only known from further away, with nothing around it.
    const { found: far } = await lookAt(photo, aroundHead(face, 2), faces);
    for (let at = 0; at < coarse.length; at++) coarse[at] = Math.max(coarse[at] as number, far[at] as number);
  }
  fillDown(coarse, photo, Math.min(...faces.map(({ top, bottom }) => bottom - top)) * 0.7);
  const front = await foreground(photo);
  const found = await strangeIn(photo, coarse, faces, front, person);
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
    // In a few blurred pixels the second model sees nobody.
    const isClear = side > 120;
    for (let v = Math.max(0, Math.floor(y - side / 2)); v < Math.min(height, y + side / 2); v++)
      for (let u = Math.max(0, Math.floor(x - side / 2)); u < Math.min(width, x + side / 2); u++) {
        const edge = Math.max(Math.abs(u - x) * narrow, Math.abs(v - y)) / (side / 2);
        const at = v * width + u;
        const [far, near] = [coarse[at] as number, close.found[at] as number];
        const closer = 0.9 * smooth(0.95, 0.65, edge);
        const share = closer * sureness(near);
        const rest = (1 - closer) * sureness(far);
        if (isClear) person[at] = (person[at] as number) * (1 - closer) + (close.person[at] as number) * closer;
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
  if (!faces.some((face) => isSeen(clean, photo, face))) return undefined;
  const whole = withWholeChests(photo, withFineEdges(photo, clean, front, faces), front, faces);
  const own = withoutOldPlace(photo, whole, person, front, faces);
  const alone = own === whole ? whole : withoutSpecks(own, photo, faces, 0);
  return withoutHaze(await withHeads(photo, withOpenGaps(photo, alone, person, front), front, faces), photo);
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
