import { clamp, smooth } from '../../../art/kit/color.ts';
import { ownColours } from '../../base/clean-cut.ts';
import { fillHole } from '../../base/fill.ts';
import type { Mask, Photo } from '../../base/photo.ts';
import { grow, soften } from '../../base/planes.ts';
import { colourAt, shareAt } from '../bend.ts';
import type { Body } from './body.ts';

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

/** The photo with all of somebody filled that they leave free; `covered`: how much of each pixel they take now. */
async function groundOf({ photo, outline, others }: Around, covered: Mask): Promise<Photo> {
  const { width: w, height: h } = photo;
  const free = outline.map((value, at) => (value > 0.03 && (covered[at] as number) < 0.97 ? 1 : 0));
  if (!free.includes(1)) return photo;
  const hole = grow(free, w, h, 1).map((value, at) => (value > 0.05 && (covered[at] as number) < 0.99 ? 1 : 0));
  const kinds = Uint8Array.from(hole, (isHole, at) => {
    if (isHole) return 0;
    return (outline[at] as number) > 0.03 ? 2 : (others?.[at] ?? 0) > 0.3 ? 1 : 0;
  });
  return fillHole(photo, hole, kinds);
}

/**
 * Bends a person. What lies around them stays, and so do other people; what comes out behind them is filled. Towards the
 * photo's edges all fades out: they stay, to the byte.
 */
export async function bendPerson(body: Around, way: Way): Promise<Photo> {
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
  for (let y = 1; y < h - 1; y++)
    for (let x = 1; x < w - 1; x++) {
      const at = y * w + x;
      const share = (near[at] as number) * (strange ? smooth(0.6, 0.05, strange[at] as number) : 1);
      if (share < 0.002) continue;
      const [u, v] = way(x, y);
      // Fading out too quickly would smear what lies at the edge.
      const hold = Math.min(w, h) * 0.015 + 2.4 * Math.min(most, Math.hypot(u - x, v - y));
      const by = share * smooth(rim, rim + hold, Math.min(x, y, w - 1 - x, h - 1 - y));
      const far = (Math.abs(u - x) + Math.abs(v - y)) * by;
      if (far < 0.05) continue;
      fromX[at] = clamp(x + (u - x) * by, 0, w - 1);
      fromY[at] = clamp(y + (v - y) * by, 0, h - 1);
      // What hardly moves takes the ground along: nobody sees it, and shoes that the outline lacks stay. So does whoever
      // touches somebody: no wall comes out between them.
      apart[at] = smooth(1.5, 7, far) * (strange ? smooth(0.25, 0.05, strange[at] as number) : 1);
      if (apart[at]) covered[at] = shareAt(outline, w, fromX[at] as number, fromY[at] as number);
    }
  const [ground, own] = [await groundOf(body, covered), ownColours(photo, outline)];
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
