import { clamp, smooth } from '../../../art/kit/color.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { grow, soften } from '../../base/planes.ts';
import { colourAt } from '../bend.ts';
import type { Body } from './body.ts';
import { straightLines } from './straight-lines.ts';

/** For a place in the result: where its colour comes from. */
export type Way = (x: number, y: number) => readonly [x: number, y: number];

type Around = Pick<Body, 'photo' | 'outline' | 'others'>;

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
    !reaches(far(0.07), w, h) || !reaches(w - 1 - far(0.07), w, h) || !reaches(Math.round(h * 0.07) * w, 1, w);
  const edge = (isCut: boolean): Edge => (isCut ? 'cut' : isWhole ? 'free' : 'closed');
  return {
    left: edge(reaches(2 + far(0.01), w, h)),
    right: edge(reaches(w - 3 - far(0.01), w, h)),
    bottom: edge(reaches((h - 3) * w, 1, w)),
  };
}

/**
 * Bends a person, and what is close to them with them. Straight lines there stay, and so do other people: beside them a body changes less.
 * Towards the photo's edges all fades out.
 */
export function bendPerson(body: Around, way: Way): Photo {
  const { photo, outline, others } = body;
  const { width: w, height: h } = photo;
  const most = farthest(body, way);
  // In one wide step all would be lost.
  let around: Mask = outline;
  for (let left = most * 1.5; left > 0; left -= 24) around = grow(around, w, h, Math.ceil(Math.min(left, 24)));
  const near = soften(around, w, h, most * 0.6);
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
  // Whoever gets broader fades out, too: it may be a neighbour who goes on beyond it.
  const toSide = (edge: Edge, far: number, isOut: boolean) =>
    isOut ? (edge === 'free' ? w : far) : far * { closed: 0.7, cut: 1 / 3.5, free: 0.8 }[edge];
  const data = photo.data.slice();
  const colour = [0, 0, 0];
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const at = y * w + x;
      const share = (near[at] as number) * (strange ? smooth(0.6, 0.05, strange[at] as number) : 1);
      if (share < 0.002) continue;
      const [u, v] = way(x, y);
      // Fading out too quickly would smear what lies at the edge.
      const hold = Math.min(w, h) * 0.015 + 2.4 * Math.min(most, Math.hypot(u - x, v - y));
      const toSides = Math.min(toSide(edges.left, x, u > x), toSide(edges.right, w - 1 - x, u < x));
      const toEnds = Math.min(y * 2, edges.bottom === 'closed' ? h - 1 - y : h);
      const by = share * smooth(rim, rim + hold, Math.min(toSides, toEnds)) * (1 - lines.upright(x, y));
      // What moves up or down beside a side that cuts somebody off leaves no gap there.
      const upright = Math.min(edges.left === 'closed' ? x : w, edges.right === 'closed' ? w - 1 - x : w);
      const byDown = share * smooth(rim, rim + hold, Math.min(upright, toEnds)) * (1 - lines.level(x, y));
      const [far, down] = [(u - x) * by, (v - y) * byDown];
      if (Math.abs(far) + Math.abs(down) < 0.05) continue;
      data.set(colourAt(photo, clamp(x + far, 0, w - 1), clamp(y + down, 0, h - 1), colour), at * 3);
    }
  return { ...photo, data };
}
