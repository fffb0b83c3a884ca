import { clamp, smooth } from '../../../art/kit/color.ts';
import { ownColours } from '../../base/clean-cut.ts';
import { fillHole } from '../../base/fill.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { grow, lightness, soften } from '../../base/planes.ts';
import { colourAt, shareAt } from '../bend.ts';
import type { Body } from './body.ts';

/** For a place in the result: where its colour comes from. */
export type Way = (x: number, y: number) => readonly [x: number, y: number];

export type Around = Pick<Body, 'photo' | 'outline' | 'others'>;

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

/** How much of somebody's outline moves, as a share of all of them: below a tenth one has to look for the change. */
export function seenIn({ photo: { width, height }, outline }: Around, way: Way): number {
  let [moved, all] = [0, 0];
  for (let y = 0; y < height; y += 4)
    for (let x = 0; x < width; x += 4) {
      const [u, v] = way(x, y);
      const own = outline[y * width + x] as number;
      const from = Math.round(clamp(v, 0, height - 1)) * width + Math.round(clamp(u, 0, width - 1));
      moved += Math.abs((outline[from] as number) - own);
      all += own;
    }
  return moved / Math.max(1, all);
}

/** What lies at an edge: somebody goes on beyond it, nothing has to fit to it, or the rest of a larger photo follows. */
type Edge = 'cut' | 'free' | 'closed';

/**
 * The app cuts out a body with little room around it. What reaches an edge there is cut off by the photo itself; and where there is
 * much room on any side, the photo is whole.
 */
export function edgesOf({
  photo: { width: w, height: h },
  outline,
}: Around): Record<'left' | 'right' | 'bottom', Edge> {
  const reaches = (from: number, step: number, count: number) => {
    let found = 0;
    for (let at = from, left = count; left > 0; left--, at += step) if ((outline[at] as number) > 0.5) found++;
    return found > count * 0.05;
  };
  const far = (share: number) => Math.round(w * share);
  const isWhole =
    !reaches(far(0.1), w, h) || !reaches(w - 1 - far(0.1), w, h) || !reaches(Math.round(h * 0.1) * w, 1, w);
  const edge = (isCut: boolean): Edge => (isCut ? 'cut' : isWhole ? 'free' : 'closed');
  return {
    left: edge(reaches(2, w, h)),
    right: edge(reaches(w - 3, w, h)),
    bottom: edge(reaches((h - 3) * w, 1, w)),
  };
}

type Cover = (x: number, y: number) => number;

/** Pixels of a photo for each one of the map of its lines. */
const coarse = 4;

/**
 * Where one would see that the ground close to somebody moves along with them: at horizons, rails and lamps, but not on a plain
 * wall. From 0 to 1.
 */
function linesAround(
  { photo, outline, others }: Around,
  fromX: Mask,
  fromY: Mask,
  isPlain: (y: number) => boolean,
): Cover {
  const { width: w, height: h, data } = photo;
  // Close to it there are hairs, and at the sides hands that the outline lacks.
  const near = Math.round(Math.max(w, h) / 110);
  const people = grow(others ? outline.map((value, at) => value + (others[at] as number)) : outline, w, h, near);
  const [wide, high] = [Math.ceil(w / coarse) + 1, Math.ceil(h / coarse) + 1];
  const [seen, count] = [new Float32Array(wide * high), new Float32Array(wide * high)];
  for (let y = 0; y < h; y += 2)
    for (let x = 0; x < w && !isPlain(y); x += 2) {
      const at = y * w + x;
      const [u, v] = [fromX[at] as number, fromY[at] as number];
      if ((!u && !v) || (people[at] as number) > 0.02) continue;
      const from = Math.round(v) * w + Math.round(u);
      const [across, down] = [Math.abs(x - u), Math.abs(y - v)];
      if ((people[from] as number) > 0.02 || across + down < 1.5) continue;
      const place = Math.floor(y / coarse) * wide + Math.floor(x / coarse);
      const apart = Math.abs(lightness(data, at * 3) - lightness(data, from * 3));
      // A horizon that rises is a hill.
      const weight = down > Math.max(12, across) ? 3 : 1;
      count[place] = (count[place] as number) + 1;
      seen[place] = (seen[place] as number) + weight * clamp(apart - 8, 0, 20);
    }
  const reach = Math.max(w, h) / 32 / coarse;
  const [all, some] = [soften(count, wide, high, reach), soften(seen, wide, high, reach)];
  const lines = some.map((value, at) => smooth(1.2, 3, value / Math.max(0.05, all[at] as number)));
  return (x, y) => shareAt(lines, wide, x / coarse, y / coarse);
}

/** The photo with all of somebody filled that they leave free; `covered`: how much of each pixel they take now. */
async function groundOf({ photo, outline, others }: Around, covered: Mask): Promise<Photo> {
  const { width: w, height: h } = photo;
  const free = outline.map((value, at) => (value > 0.03 && (covered[at] as number) < 0.97 ? 1 : 0));
  if (!free.includes(1)) return photo;
  // Single hairs and soft edges reach farther than the outline.
  const hole = grow(free, w, h, Math.max(1, Math.round(Math.max(w, h) / 400))).map((value, at) =>
    value > 0.05 && (covered[at] as number) < 0.99 ? 1 : 0,
  );
  const kinds = Uint8Array.from(hole, (isHole, at) => {
    if (isHole) return 0;
    return (outline[at] as number) > 0.03 ? 2 : (others?.[at] ?? 0) > 0.3 ? 1 : 0;
  });
  return fillHole(photo, hole, kinds);
}

/**
 * Bends a person. What lies around them stays, and so do other people; what comes out behind them is filled. Towards the
 * photo's edges all fades out: they stay, to the byte. Rows that
 * are `isPlain` have nothing beside them but single hairs, which go along.
 */
export async function bendPerson(body: Around, way: Way, isPlain = (_row: number) => false): Promise<Photo> {
  const { photo, outline, others } = body;
  const { width: w, height: h } = photo;
  const most = farthest(body, way);
  // All of a head that rises moves equally far, or it would be pressed flat. In one wide step it would be lost.
  let around = outline;
  for (let left = most * 1.5; left > 0; left -= 24) around = grow(around, w, h, Math.ceil(Math.min(left, 24)));
  const near = soften(around, w, h, most * 0.6);
  const strange = others && soften(others, w, h, most * 1.5);
  // Whoever lays the picture into a larger one lets it fade in at its edges: what moves there would be seen twice.
  const rim = Math.min(14, 0.04 * Math.min(w, h));
  const [fromX, fromY] = [new Float32Array(w * h), new Float32Array(w * h)];
  const [apart, covered] = [new Float32Array(w * h), new Float32Array(w * h).fill(1)];
  const edges = edgesOf(body);
  // Who gets broader only moves out over a side. Who gets slimmer there would leave it, and is drawn out slowly instead; so is
  // a hand that comes in from there.
  const toSide = (edge: Edge, far: number, isOut: boolean) =>
    edge === 'closed' ? (isOut ? far : far * 0.7) : isOut ? w : edge === 'cut' ? far / 3.5 : far * 0.8;
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const at = y * w + x;
      const share = (near[at] as number) * (strange ? smooth(0.6, 0.05, strange[at] as number) : 1);
      if (share < 0.002) continue;
      const [u, v] = way(x, y);
      // Fading out too quickly would smear what lies at the edge.
      const hold = Math.min(w, h) * 0.015 + 2.4 * Math.min(most, Math.hypot(u - x, v - y));
      const toSides = Math.min(toSide(edges.left, x, u > x), toSide(edges.right, w - 1 - x, u < x));
      // Above a head that rises there is hardly ever anything.
      const toEnds = Math.min(y * 2, edges.bottom === 'closed' ? h - 1 - y : h);
      const by = share * smooth(rim, rim + hold, Math.min(toSides, toEnds));
      // What moves up or down beside a side that cuts somebody off leaves no gap there.
      const upright = Math.min(edges.left === 'closed' ? x : w, edges.right === 'closed' ? w - 1 - x : w);
      const byDown = share * smooth(rim, rim + hold, Math.min(upright, toEnds));
      const far = Math.abs(u - x) * by + Math.abs(v - y) * byDown;
      if (far < 0.05) continue;
      fromX[at] = clamp(x + (u - x) * by, 0, w - 1);
      fromY[at] = clamp(y + (v - y) * byDown, 0, h - 1);
    }
  const lines = linesAround(body, fromX, fromY, isPlain);
  let isCalm = true;
  for (let at = 0; at < w * h; at++) {
    const [u, v] = [fromX[at] as number, fromY[at] as number];
    if (!u && !v) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    const far = Math.abs(u - x) + Math.abs(v - y);
    // What hardly moves takes the ground along: nobody sees it, and shoes that the outline lacks stay. So does whoever
    // touches somebody: no wall comes out between them.
    apart[at] = smooth(0.5, 2.5, far) * (strange ? smooth(0.25, 0.05, strange[at] as number) : 1) * lines(x, y);
    if (!apart[at]) continue;
    isCalm = false;
    covered[at] = shareAt(outline, w, u, v);
  }
  const [ground, own] = isCalm ? [photo, photo] : [await groundOf(body, covered), ownColours(photo, outline)];
  const data = photo.data.slice();
  const [colour, ownColour] = [
    [0, 0, 0],
    [0, 0, 0],
  ];
  for (let at = 0; at < w * h; at++) {
    const [x, y, laid, cover] = [fromX[at] as number, fromY[at] as number, apart[at] as number, covered[at] as number];
    if (!x && !y) continue;
    colourAt(photo, x, y, colour);
    if (laid) colourAt(own, x, y, ownColour);
    for (let part = 0; part < 3; part++) {
      const [plain, behind] = [colour[part] as number, ground.data[at * 3 + part] as number];
      const made = behind + ((ownColour[part] as number) - behind) * cover;
      data[at * 3 + part] = plain + (made - plain) * laid;
    }
  }
  return { ...photo, data };
}
