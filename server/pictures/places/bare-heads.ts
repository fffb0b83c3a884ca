import { clamp, smooth } from '../../art/kit/color.ts';
import type { Face, Point } from '../base/faces.ts';
import { see, side } from '../base/parts.ts';
import { middleOf, soften } from '../base/planes.ts';
import { type Seen, seen, shown } from '../base/seen.ts';
import type { People } from './frame.ts';

/** How much a bare head keeps of what makes it lighter than it is in the middle. */
const kept = 0.25;
/** How much darker it gets towards its outline, where a pale wall or the sky shone on it. */
const falling = 0.16;

/** How much hair a bald head has around it, in squares of the face's height. From the side, a forehead lies where others have a crown. */
const fringe = 0.22;

/** How much of the way to the middle of its face it gets darker all over. */
const lower = 0.5;

/** Calls `use` for each pixel of somebody's head, with how far up it lies: 0 at the brows, 1 at the crown. */
function eachOf(
  { photo: { width, height }, mask }: People,
  { left, right, top, bottom, points }: Face,
  use: (at: number, up: number, aside: number) => void,
) {
  const [[fx, fy], [cx, cy]] = [points[10], points[152]] as [Point, Point];
  const long = Math.hypot(fx - cx, fy - cy);
  const [across, down] = [(fx - cx) / long, (fy - cy) / long];
  const [x, y, wide, tall] = [(left + right) / 2, (top + bottom) / 2, right - left, bottom - top];
  for (let py = Math.max(0, Math.round(y - tall)); py < Math.min(height, y + tall * 0.6); py++)
    for (let px = Math.max(0, Math.round(x - tall)); px < Math.min(width, x + tall); px++) {
      const at = py * width + px;
      if ((mask[at] as number) === 0) continue;
      const up = ((px - x) * across + (py - y) * down) / tall;
      const aside = Math.abs((px - x) * down - (py - y) * across) / wide;
      if (up > -0.3 && up < 1 && aside < 0.62) use(at, (up - 0.25) / 0.45, aside);
    }
}

/** Whether skin is seen where others have hair. */
async function isBare(people: People, face: Face): Promise<boolean> {
  const { photo, mask, marks } = people;
  const { left, right, top, bottom } = face;
  const tall = bottom - top;
  const wide = tall * 2.6;
  const [x, y] = [(left + right) / 2, top + tall * 0.5];
  let [locks, bare, all] = [0, 0, 0];
  if (marks?.hair && marks.skin) {
    const { hair, skin } = marks;
    eachOf(people, face, (at, up) => {
      if (up < 0.6) return;
      locks += hair[at] as number;
      bare += skin[at] as number;
    });
    if (bare <= 4 * locks) return false;
    for (let v = Math.max(0, Math.ceil(y - wide / 2)); v < Math.min(photo.height, y); v++)
      for (let u = Math.max(0, Math.ceil(x - wide / 2)); u < Math.min(photo.width, x + wide / 2); u++)
        all += (hair[v * photo.width + u] as number) * (mask[v * photo.width + u] as number);
    return all < fringe * tall ** 2;
  }
  const { kinds, person } = await see(photo, { x, y, width: wide, height: wide });
  const [hair, skin] = kinds;
  for (let at = 0; at < (side * side) / 2; at++) all += (hair[at] as number) * (person[at] as number);
  if (all > fringe * (side / 2.6) ** 2) return false;
  for (let y = Math.round(side * 0.2); y < side * 0.33; y++)
    for (let x = Math.round(side * 0.38); x < side * 0.62; x++) {
      locks += hair[y * side + x] as number;
      bare += skin[y * side + x] as number;
    }
  return bare > 4 * locks;
}

const toneOf = (colours: readonly Seen[]) =>
  [0, 1, 2].map((part) => middleOf(colours.map((colour) => colour[part] as number))) as Seen;

/**
 * Heads without hair, in the colours that their faces have where they are as light: what a bright room or the sky laid on them looks
 * like a cap elsewhere. They keep their form and most of their shine; in one tone, they would be of rubber.
 */
export async function withoutCaps<T extends People>(people: T): Promise<T> {
  const { photo, mask, marks } = people;
  const { width, height } = photo;
  const data = photo.data.slice();
  for (const face of people.faces) {
    const [below, above]: [Seen[], Seen[]] = [[], []];
    eachOf(people, face, (at, up) => {
      if (at % 3 || (mask[at] as number) < 0.9 || (up > 0 && up < 0.5)) return;
      (up > 0 ? above : below).push(seen(photo.data, at * 3));
    });
    if (above.length < 200) continue;
    const [[light, , yellow], [crown, , pale]] = [toneOf(below), toneOf(above)];
    // Most hair is darker than skin, and most bare heads have its colour.
    if (crown < light * 1.05 || pale > yellow * 0.75 || !(await isBare(people, face))) continue;
    below.sort((a, b) => a[0] - b[0]);
    const partOf = (from: number, to: number) => toneOf(below.slice(below.length * from, below.length * to));
    const [middle, bright] = [partOf(0.35, 0.55), partOf(0.78, 0.98)];
    const calm = 1 - lower * (1 - light / crown);
    const inside = soften(mask, width, height, (face.bottom - face.top) / 14);
    eachOf(people, face, (at, up, aside) => {
      const own = seen(photo.data, at * 3);
      const temple = smooth(0.36, 0.46, aside) * smooth(0.8, 0.5, own[2] / yellow);
      const skin = marks?.skin ? (marks.skin[at] as number) : smooth(light * 0.75, light * 0.95, own[0]);
      const share = Math.max(smooth(-0.1, 0.45, up), temple) * skin;
      if (share === 0) return;
      const edge = 1 - falling * smooth(1, 0.55, inside[at] as number);
      const wanted = Math.min(own[0], crown + (own[0] - crown) * kept) * edge * calm;
      const lit = clamp((wanted - middle[0]) / Math.max(0.02, bright[0] - middle[0]));
      const shade = Math.min(1, wanted / middle[0]);
      const red = shade * (middle[1] + (bright[1] - middle[1]) * lit);
      const gold = shade * (middle[2] + (bright[2] - middle[2]) * lit);
      const made: Seen = [
        own[0] + (wanted - own[0]) * share,
        own[1] + (red - own[1]) * share,
        own[2] + (gold - own[2]) * share,
      ];
      data.set(shown(made), at * 3);
    });
  }
  return { ...people, photo: { ...photo, data } };
}
