import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { grow, soften } from '../../base/planes.ts';
import { colourAt, shareAt } from '../bend.ts';
import type { Body } from './body.ts';
import { straightLines } from './straight-lines.ts';

/** For a place in the result: where its colour comes from. */
export type Way = (x: number, y: number) => readonly [x: number, y: number];

type Around = Pick<Body, 'photo' | 'outline' | 'others'>;
type Bent = Around & Pick<Body, 'middle'>;

/** How far anything of a person moves. */
function farthest({ photo: { width, height }, outline }: Around, way: Way): number {
  let most = 0;
  for (let y = 0; y < height; y += 8)
    for (let x = 0; x < width; x += 8) {
      if ((outline[y * width + x] as number) < 0.5) continue;
      const [u, v] = way(x, y);
      most = Math.max(most, Math.hypot(u - x, v - y));
    }
  return most;
}

/** How far each place is from somebody, in pixels. */
function awayFrom(outline: Mask, w: number, h: number): Mask {
  const away = outline.map((value) => (value > 0.4 ? 0 : w + h));
  const pass = (from: number, to: number, step: 1 | -1) => {
    for (let at = from; at !== to; at += step) {
      const [x, above] = [at % w, at - step * w];
      let least = away[at] as number;
      if (x !== (step > 0 ? 0 : w - 1)) least = Math.min(least, (away[at - step] as number) + 1);
      if (above >= 0 && above < w * h) {
        least = Math.min(least, (away[above] as number) + 1);
        if (x) least = Math.min(least, (away[above - 1] as number) + Math.SQRT2);
        if (x < w - 1) least = Math.min(least, (away[above + 1] as number) + Math.SQRT2);
      }
      away[at] = least;
    }
  };
  pass(0, w * h, 1);
  pass(w * h - 1, -1, -1);
  return soften(away, w, h, 3);
}

/** In a smaller part, the little room that the app leaves looks like much. */
const leastWhole = 150;

/** What lies at an edge: somebody goes on beyond it, nothing has to fit to it, or the rest of a larger photo follows. */
type Edge = 'cut' | 'free' | 'closed';

/**
 * The app cuts out a body with little room around it. What reaches an edge there is cut off by the photo itself; and where there is
 * much room on any side, the photo is whole.
 */
export function edgesOf({
  photo: { width: w, height: h },
  outline,
  others,
}: Around): Record<'left' | 'right' | 'bottom', Edge> & { isWhole: boolean } {
  const reaches = (mask: Mask | undefined, from: number, step: number, count: number) => {
    let found = 0;
    for (let at = from, left = count; mask && left > 0; left--, at += step) if ((mask[at] as number) > 0.5) found++;
    return found > count * 0.05;
  };
  const isFree = (from: number, step: number, count: number) =>
    !reaches(outline, from, step, count) && !reaches(others, from, step, count);
  const far = (share: number) => Math.round(w * share);
  const isWhole =
    Math.min(w, h) >= leastWhole &&
    (isFree(far(0.07), w, h) ||
      isFree(w - 1 - far(0.07), w, h) ||
      isFree(Math.round(h * 0.07) * w, 1, w) ||
      // Nobody is broader than tall, and the app leaves room above a crown.
      w > h * 1.2 ||
      reaches(outline, w * 2, 1, w));
  const edge = (from: number, step: number, count: number): Edge => {
    if (isWhole) return reaches(outline, from, step, count) ? 'cut' : 'free';
    // Neighbours go on beyond a part of a photo.
    return reaches(outline, from, step, count) && !reaches(others, from, step, count) ? 'cut' : 'closed';
  };
  return {
    left: edge(2 + far(0.01), w, h),
    right: edge(w - 3 - far(0.01), w, h),
    bottom: edge((h - 3) * w, 1, w),
    isWhole,
  };
}

/** In which rows a side of the photo cuts somebody off, from 0 to 1. */
const cutAt = (outline: Mask, x: number, w: number, h: number, near: number): Mask =>
  soften(
    new Float32Array(h).map((_, y) => Number((outline[y * w + x] as number) > 0.5)),
    1,
    h,
    near,
  ).map((value) => Math.min(1, value * 2));

/** Where somebody gets larger, from 0 to 1: there they hide what is behind them, and it can stay. */
function growing({ photo: { width: w, height: h }, outline }: Around, moved: Mask, most: number): Mask {
  const more = soften(
    moved.map((value, at) => value - (outline[at] as number)),
    w,
    h,
    most * 0.7,
  );
  return more.map((value) => smooth(-0.01, 0.02, value));
}

/**
 * Bends a person. Where they get larger, what is behind them stays; where they get slimmer, what is beside them comes out, and
 * where it is `calm` in a row, more of it goes along. Neighbours make a little room, only their heads are `firm`. Towards the photo's edges all fades out.
 */
export function bendPerson(body: Bent, way: Way, firm?: Mask, calm = (_row: number) => 1): Photo {
  const { photo, outline, others, middle } = body;
  const { width: w, height: h } = photo;
  const most = farthest(body, way);
  const away = awayFrom(outline, w, h);
  const strange = others && soften(others, w, h, most * 1.5);
  const lines = straightLines(
    photo,
    others ? outline.map((value, at) => value + (others[at] as number)) : outline,
    most,
  );
  // Whoever lays the picture into a larger one lets it fade in at its edges: what moves there would be seen twice.
  const rim = Math.min(14, 0.04 * Math.min(w, h));
  const edges = edgesOf(body);
  // Who gets slimmer at a side that cuts them off would leave it, and is drawn out slowly instead; so is a hand that comes in from there.
  // Whoever gets broader fades out in a part of a photo, too: it may be a neighbour who goes on beyond it.
  const toSide = (edge: Edge, far: number, isOut: boolean, cut: number) => {
    if (isOut) return edges.isWhole ? w : far * (edge === 'cut' ? 3 : 1);
    return far * (edge === 'closed' ? 0.7 : 0.8 + (1 / 3.5 - 0.8) * cut);
  };
  const [leftCut, rightCut] = [2, w - 3].map((x) => cutAt(outline, x, w, h, most * 2)) as [Mask, Mask];
  const [across, down] = [new Float32Array(w * h), new Float32Array(w * h)];
  // The soft edge of an outline, and what it lacks of an arm, belong to somebody as well.
  const own = soften(grow(outline, w, h, Math.ceil(Math.max(w, h) / 320)), w, h, Math.max(w, h) / 640);
  const moved = new Float32Array(w * h);
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const at = y * w + x;
      if ((away[at] as number) > most * 3) continue;
      const [u, v] = way(x, y);
      // Nobody is pushed aside or hidden; who gets slimmer takes those beside them along a little.
      const isOut = (u - x) * (x - middle(y)) < 0;
      const held = strange ? (isOut ? 1 : 0.8) * smooth(0.05, 0.6, strange[at] as number) : 0;
      const share = (1 - (firm?.[at] ?? 0)) * (1 - held);
      // Fading out too quickly would smear what lies at the edge.
      const hold = Math.min(w, h) * 0.015 + 2.4 * Math.min(most, Math.hypot(u - x, v - y));
      const toSides = Math.min(
        toSide(edges.left, x, u > x, leftCut[y] as number),
        toSide(edges.right, w - 1 - x, u < x, rightCut[y] as number),
      );
      const toEnds = Math.min(y * 2, edges.bottom === 'closed' ? h - 1 - y : h);
      // What moves up or down beside a side that cuts somebody off leaves no gap there.
      const upright = Math.min(edges.left === 'closed' ? x : w, edges.right === 'closed' ? w - 1 - x : w);
      // The farther somebody would move, the more room that takes: they go as far as there is some.
      const room = Math.max(0, toSides - rim) * 0.6;
      const inwards = (room / (room + Math.abs(u - x) + 1e-3)) * smooth(rim, rim + hold, toEnds);
      across[at] = (u - x) * share * (isOut ? smooth(rim, rim + hold, Math.min(toSides, toEnds)) : inwards);
      down[at] = (v - y) * share * smooth(rim, rim + hold, Math.min(upright, toEnds));
      moved[at] = shareAt(
        own,
        w,
        clamp(x + (across[at] as number), 0, w - 1),
        clamp(y + (down[at] as number), 0, h - 1),
      );
    }
  const larger = growing({ ...body, outline: own }, moved, most);
  const data = photo.data.slice();
  const [colour, ground] = [
    [0, 0, 0],
    [0, 0, 0],
  ];
  const read = (x: number, y: number, into: number[]) => colourAt(photo, clamp(x, 0, w - 1), clamp(y, 0, h - 1), into);
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const at = y * w + x;
      const [far, low] = [across[at] as number, down[at] as number];
      if (Math.abs(far) + Math.abs(low) < 0.05) continue;
      const [stays, cover] = [larger[at] as number, moved[at] as number];
      const [u, v] = [far * (1 - (1 - stays) * lines.upright(x, y)), low * (1 - (1 - stays) * lines.level(x, y))];
      // What comes out from behind somebody is what lies beside it; on calm ground that fades out farther off.
      const fade = smooth(1, 0, (away[at] as number) / (4 + 2.6 * Math.hypot(far, low)));
      const along = Math.max(own[at] as number, (1 - stays) * fade * calm(y));
      if (cover < 1) read(x + u * along, y + v * along, ground);
      if (cover) read(x + u, y + v, colour);
      for (let part = 0; part < 3; part++)
        data[at * 3 + part] = (ground[part] as number) * (1 - cover) + (colour[part] as number) * cover;
    }
  return { ...photo, data };
}
