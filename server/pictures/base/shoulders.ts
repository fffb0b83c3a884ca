import { clamp } from '../../art/kit/color.ts';
import type { Face } from './faces.ts';
import type { Mask, Photo } from './photo.ts';
import { pieces, soften } from './planes.ts';
import { findPose } from './pose.ts';
import { neighbours, partedIn } from './seams.ts';
import { apart, nearest, type Seen, seen, typical } from './seen.ts';

type Point = readonly [x: number, y: number];

/** How unlike the clothes on a chest those on an arm may look. */
const alike = 0.1;

/** How firmly somebody holds together, and what a seam costs where nothing changes. */
const [surely, bond] = [1_000_000, 6000];

/** From this score on, a joint is where the pose says. */
const known = 0.3;

/** How far clothes reach around the joints of an arm, in heights of the face. */
const sleeve = 0.42;
/** How much farther they may go on, less and less likely. */
const room = 0.4;

/** The smallest piece that is missed, as a share of the photo, and how even the photo is where it was torn off. */
const [least, torn] = [0.003, 0.22];

/** What is worn below a chin, without the skin that shows there. */
function clothesOf({ data, width: w, height: h }: Photo, people: Mask, { left, right, top, bottom }: Face): Seen[] {
  const [middle, tall] = [(left + right) / 2, bottom - top];
  const [skin, worn]: [Seen[], Seen[]] = [[], []];
  for (let y = Math.max(0, Math.round(top + tall * 0.4)); y < h; y++)
    for (let x = Math.max(0, Math.round(middle - tall * 0.7)); x < Math.min(w, middle + tall * 0.7); x++) {
      const at = y * w + x;
      if (y < top + tall * 0.8) {
        if (Math.abs(x - middle) < tall * 0.25) skin.push(seen(data, at * 3));
      } else if (y > bottom + tall * 0.25 && (people[at] as number) > 0.7) worn.push(seen(data, at * 3));
    }
  const bare = typical(skin, 4);
  return typical(worn, 8).filter((colour) => !bare.some((one) => apart(one, colour) < alike * 0.7));
}

const farFrom = (x: number, y: number, [x0, y0]: Point, [x1, y1]: Point) => {
  const [u, v] = [x1 - x0, y1 - y0];
  const along = clamp(((x - x0) * u + (y - y0) * v) / (u * u + v * v + 1e-6));
  return Math.hypot(x - x0 - along * u, y - y0 - along * v);
};

/** Tells how far a place is from a body, in heights of the face: it is between both shoulders and the photo's lower edge, and along the arms. */
async function shapeOf(photo: Photo, { left, right, top, bottom }: Face): Promise<(x: number, y: number) => number> {
  const [middle, tall] = [(left + right) / 2, bottom - top];
  const pose = await findPose(photo, { x: middle, y: top + tall * 2, width: tall * 5, height: tall * 5 });
  const neck: Point = [middle, bottom + tall * 0.3];
  const arms = (['left', 'right'] as const).map((side): Point[] => {
    const [shoulder, elbow] = [pose[`${side}Shoulder`], pose[`${side}Elbow`]];
    const way = side === 'left' ? 1 : -1;
    const isSeen = shoulder.score > known && Math.abs(shoulder.x - middle) < tall * 1.5;
    const joint: Point = isSeen ? [shoulder.x, shoulder.y] : [middle + way * tall * 0.95, bottom + tall * 0.45];
    return [joint, elbow.score > known / 2 ? [elbow.x, elbow.y] : [joint[0], joint[1] + tall * 1.5]];
  });
  const [first, last] = arms.map(([shoulder]) => (shoulder as Point)[0]).sort((a, b) => a - b) as [number, number];
  const high = Math.min(...arms.map(([shoulder]) => (shoulder as Point)[1]));
  return (x, y) => {
    if (x > first && x < last && y > high) return 0;
    const far = arms.map(([shoulder, elbow]) =>
      Math.min(farFrom(x, y, shoulder as Point, elbow as Point), farFrom(x, y, neck, shoulder as Point) * 1.25),
    );
    return Math.max(0, Math.min(...far) / tall - sleeve);
  };
}

/** How even a photo is from some of its pixels to each of their neighbours: 1 where neither it nor the foreground shows an edge. */
function evenness(
  { data, width: w, height: h }: Photo,
  foreground: Mask,
  inside: readonly number[],
  next: Int32Array,
): Float32Array {
  const onwards = (from: number, step: number) => {
    const to = from + step;
    const isThere = to >= 0 && to < w * h && (Math.abs(step) > 1 || Math.floor(to / w) === Math.floor(from / w));
    return isThere ? to : from;
  };
  return Float32Array.from(next, (other, bond) => {
    if (other < 0) return 0;
    const at = inside[bond >> 2] as number;
    const step = (inside[other] as number) - at;
    // Out of focus, an edge is wide.
    const [one, two] = [onwards(at, -step), onwards(at + step, step)];
    let change = 0;
    for (let part = 0; part < 3; part++)
      change += Math.abs((data[one * 3 + part] as number) - (data[two * 3 + part] as number));
    const ends = Math.abs((foreground[one] as number) - (foreground[two] as number));
    return Math.exp(-change / 12 - ends * 2.5);
  });
}

/**
 * What is missing of the bodies below faces. No cloth ends where the photo shows no edge: from there, they go on to the next one, as far
 * as `person` is seen.
 */
export async function shouldersIn(
  people: Mask,
  person: Mask,
  foreground: Mask,
  photo: Photo,
  faces: readonly Face[],
): Promise<Mask | undefined> {
  const { data, width: w, height: h } = photo;
  const wearers = await Promise.all(
    faces.slice(0, 6).map(async (face) => ({
      ...face,
      worn: clothesOf(photo, people, face),
      awayFrom: await shapeOf(photo, face),
    })),
  );
  const inside: number[] = [];
  const costs: number[] = [];
  for (let at = 0; at < person.length; at++) {
    if ((person[at] as number) < 0.5) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    let [unlike, away] = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
    for (const { bottom, worn, awayFrom } of wearers) {
      const far = y < bottom || !worn.length ? room : awayFrom(x, y);
      if (far >= room) continue;
      const colour = seen(data, at * 3);
      away = Math.min(away, far);
      unlike = Math.min(unlike, apart(colour, worn[nearest(colour, worn)] as Seen) / alike);
    }
    if (away >= room) continue;
    inside.push(at);
    const isOwn = (people[at] as number) > 0.5 && unlike < 1;
    costs.push(isOwn ? surely : -1 - Math.round(500 * clamp(unlike - 1) + (4 * away) / room));
  }
  const next = neighbours(inside, w, w * h);
  const even = evenness(photo, foreground, inside, next);
  const bonds = Int32Array.from(even, (share) => 4 + Math.round(bond * share));
  const isOther = partedIn(next, bonds, Int32Array.from(costs));
  const [own, missing] = [new Float32Array(people.length), new Uint8Array(people.length)];
  const turns = new Int32Array(people.length);
  for (const [turn, at] of inside.entries()) {
    turns[at] = turn;
    own[at] = 1 - (isOther[turn] as number);
    missing[at] = Number(!isOther[turn] && (people[at] as number) < 0.5);
  }
  /** Whether a piece was torn off through even cloth. A neighbour begins at an edge. */
  const isTorn = (piece: readonly number[]) => {
    let [sum, all] = [0, 0];
    for (const at of piece)
      for (let way = (turns[at] as number) * 4, end = way + 4; way < end; way++) {
        const beside = inside[next[way] as number];
        if (beside === undefined || !own[beside] || missing[beside]) continue;
        sum += even[way] as number;
        all++;
      }
    return sum > all * torn;
  };
  const found = new Float32Array(people.length);
  for (const piece of pieces(missing, w))
    if (piece.length >= people.length * least && isTorn(piece)) for (const at of piece) found[at] = 1;
  if (!found.includes(1)) return undefined;
  // Where they were torn off, the nets are half sure.
  const near = soften(found, w, h, Math.max(w, h) / 60);
  return own.map((value, at) => value * Number((near[at] as number) > 0.02 && (found[at] || !missing[at])));
}
