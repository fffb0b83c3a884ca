import { clamp, smooth } from '../../../art/kit/color.ts';
import { shrunk, stretched } from '../../../art/kit/scaled.ts';
import type { Face } from '../../base/faces.ts';
import { polygon, rings } from '../../base/mesh.ts';
import { drawnMask, type Mask, type Photo } from '../../base/photo.ts';
import { followEdges, soften } from '../../base/planes.ts';
import { seen } from '../../base/seen.ts';
import { skinOf, tallOf } from '../faces/face.ts';
import { joined } from '../joined.ts';
import { withTrueEdge } from './hair-edge.ts';

/** Hair, as finely as a photo shows it. */
export interface HairMatte {
  /** How much of each pixel is hair. */
  cover: Mask;
  /** The photo with hair's own colours, without the skin or the wall that is seen between single hairs. */
  own: Photo;
  /** How much its colour differs from what is beside it, as a distance of bytes. */
  contrast: Mask;
}

/** Where less than this of an outline is near, nobody's hair is. */
const least = 0.004;

type Planes = readonly [Mask, Mask, Mask];

/** What colours some places have, spread around them; where none are near, those from farther away. */
function coloursNear(
  { data, width: w, height: h }: Photo,
  places: Mask,
  [near, far]: readonly [near: number, far: number],
): Planes {
  // Spread so far, colours have no detail: a small copy has them as well.
  const by = Math.max(1, Math.floor(near / 4));
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const spread = (plane: Mask): Mask => {
    const small = by > 1 ? shrunk(plane, w, h, by) : plane;
    const [close, wide] = [soften(small, sw, sh, near / by), soften(small, sw, sh, far / by)];
    for (let at = 0; at < close.length; at++) close[at] = (close[at] as number) + 0.02 * (wide[at] as number);
    return close;
  };
  const weight = spread(places);
  const plane = new Float32Array(w * h);
  return [0, 1, 2].map((part) => {
    for (let at = 0; at < plane.length; at++) plane[at] = (places[at] as number) * (data[at * 3 + part] as number);
    const colour = spread(plane);
    for (let at = 0; at < colour.length; at++)
      colour[at] = (colour[at] as number) / Math.max(1e-6, weight[at] as number);
    return by > 1 ? stretched(colour, w, h, by) : colour;
  }) as unknown as Planes;
}

/** Light, and two kinds of colour, as plain sums of red, green and blue. */
const toneOf = (rgb: readonly number[], tone: number): number =>
  tone === 0
    ? ((rgb[0] as number) + (rgb[1] as number) + (rgb[2] as number)) / 3
    : (rgb[tone - 1] as number) - (rgb[tone] as number);

/** How much each of them tells: what differs much among hair, or among what is beside it, tells little. */
function weightsOf({ data }: Photo, sides: readonly (readonly [places: Mask, near: Planes])[]): number[] {
  const sums = [0, 0, 0];
  let all = 1;
  for (const [places, near] of sides)
    for (let at = 0; at < places.length; at += 7) {
      if ((places[at] as number) < 0.9) continue;
      const off = near.map((plane, part) => (data[at * 3 + part] as number) - (plane[at] as number));
      for (let tone = 0; tone < 3; tone++) sums[tone] = (sums[tone] as number) + toneOf(off, tone) ** 2;
      all++;
    }
  return sums.map((sum) => 1 / (sum / all + 20));
}

/**
 * At a forehead, how much each pixel has the colour of hair rather than that of the face, as far as the two differ; nothing is
 * told of what isn't near a face.
 */
async function hairAtForehead(photo: Photo, sure: Mask, face: Face): Promise<{ near: Mask; share: Mask } | undefined> {
  const { data, width: w, height: h } = photo;
  const tall = tallOf(face);
  const sums = [0, 0, 0, 1e-6];
  for (let at = 0; at < sure.length; at += 5) {
    if (!sure[at] || at / w > face.top + tall * 0.1) continue;
    for (let part = 0; part < 3; part++) sums[part] = (sums[part] as number) + (data[at * 3 + part] as number);
    sums[3] = (sums[3] as number) + 1;
  }
  const usual = [0, 1, 2].map((part) => (sums[part] as number) / (sums[3] as number));
  const [hair, skin] = [seen(usual, 0), seen(skinOf(photo, face), 0)];
  // Both have light and shade.
  const way = [(hair[0] - skin[0]) / 4, hair[1] - skin[1], hair[2] - skin[2]] as const;
  const long = way[0] * 4 * way[0] + way[1] ** 2 + way[2] ** 2;
  if (long < 0.008) return undefined;
  const oval = await drawnMask(`<polygon points="${polygon(face, rings.oval)}"/>`, photo);
  const near = soften(oval, w, h, tall / 14).map((value) => smooth(0.02, 0.08, value));
  const share = near.map((value, at) => {
    if (!value || at / w > face.top + tall * 0.4) return 0;
    const own = seen(data, at * 3);
    return ((own[0] - skin[0]) * way[0] + (own[1] - skin[1]) * way[1] + (own[2] - skin[2]) * way[2]) / long;
  });
  return { near, share: soften(share, w, h, Math.max(1, tall / 60)) };
}

/**
 * Finds single hairs and what shows between them around an outline of hair, which is only roughly right: the colours on both
 * sides tell how much of each pixel is whose.
 */
export async function hairMatte(photo: Photo, found: Mask, people: Mask, face: Face): Promise<HairMatte> {
  const { data, width: w, height: h } = photo;
  const tall = tallOf(face);
  const [close, wide] = [soften(found, w, h, tall / 24), soften(found, w, h, tall / 4)];
  const inside = close.map((value) => smooth(0.86, 0.97, value));
  const [sure, rest] = [inside, close.map((value) => smooth(0.06, 0.01, value))];
  const forehead = await hairAtForehead(photo, inside, face);
  if (forehead)
    for (let at = 0; at < w * h; at++) {
      const near = forehead.near[at] as number;
      if (!near || at / w > face.top + tall * 0.4) continue;
      const share = forehead.share[at] as number;
      const skin = near * smooth(0.45, 0.25, share);
      sure[at] = (sure[at] as number) * (1 - skin);
      rest[at] = Math.max(
        (rest[at] as number) * (1 - near * smooth(0.25, 0.45, share)),
        (inside[at] as number) && skin,
      );
    }
  const hair = coloursNear(photo, sure, [tall / 8, tall / 2]);
  const other = coloursNear(photo, rest, [tall / 16, tall / 4]);
  // Out of focus, hair ends so slowly that its own rim would pass for the wall.
  const rim = soften(found, w, h, tall / 9);
  const open = rim.map((value, at) => smooth(0.04, 0.005, value) * (1 - (people[at] as number)));
  if (open.some((value) => value > 0.9)) {
    const wall = coloursNear(photo, open, [tall / 10, tall / 2]);
    for (let part = 0; part < 3; part++)
      for (let at = 0; at < w * h; at++) {
        const near = (other[part] as Mask)[at] as number;
        const outside = (1 - (people[at] as number)) * smooth(0.005, 0.04, rim[at] as number);
        (other[part] as Mask)[at] = near + (((wall[part] as Mask)[at] as number) - near) * outside;
      }
  }
  const firm = followEdges(photo, found, Math.max(2, tall / 24), 2e-4);
  const weights = weightsOf(photo, [
    [sure, hair],
    [rest.map((value, at) => (wide[at] ? value : 0)), other],
  ]);
  const shares = new Float32Array(w * h);
  const clear = new Float32Array(w * h);
  const vivid = new Float32Array(w * h);
  const gaps = new Float32Array(w * h);
  const contrast = new Float32Array(w * h);
  const skin = skinOf(photo, face);
  const [way, own] = [
    [0, 0, 0],
    [0, 0, 0],
  ];
  for (let at = 0; at < w * h; at++) {
    if ((wide[at] as number) < least) continue;
    for (let part = 0; part < 3; part++) {
      const behind = (other[part] as Mask)[at] as number;
      way[part] = ((hair[part] as Mask)[at] as number) - behind;
      own[part] = (data[at * 3 + part] as number) - behind;
    }
    let [long, along] = [0, 0];
    for (let tone = 0; tone < 3; tone++) {
      const [full, here] = [toneOf(way, tone), toneOf(own, tone)];
      long += full * full * (weights[tone] as number);
      along += full * here * (weights[tone] as number);
    }
    shares[at] = clamp(along / Math.max(1e-3, long));
    const light = toneOf(way, 0) ** 2 * (weights[0] as number);
    vivid[at] = smooth(25, 50, long - light);
    contrast[at] = Math.hypot(way[0] as number, way[1] as number, way[2] as number);
    // A wall in a colour that no skin has also shows in the midst of curls.
    if (vivid[at] && (shares[at] as number) < 0.35) {
      const wall = [0, 1, 2].map((part) => (other[part] as Mask)[at] as number);
      const off = Math.hypot(toneOf(wall, 1) - toneOf(skin, 1), toneOf(wall, 2) - toneOf(skin, 2));
      gaps[at] = (vivid[at] as number) * smooth(0.35, 0.15, shares[at] as number) * smooth(40, 80, off);
    }
    // Stripes of a dress between braids have many colours, each of them farther from the hair's own than any light on it.
    for (let part = 0; part < 3; part++)
      own[part] = (data[at * 3 + part] as number) - ((hair[part] as Mask)[at] as number);
    const apart = Math.max(Math.hypot(toneOf(own, 1), toneOf(own, 2)), toneOf(own, 0) - 60);
    gaps[at] = Math.max(gaps[at] as number, (people[at] as number) * smooth(65, 130, apart));
    clear[at] = smooth(1.5, 6, long) * smooth(15, 40, contrast[at] as number);
  }
  // Leaves and prints have the colours of hair as well: before them only an outline tells.
  let [strange, ground] = [0, 1];
  for (let at = 0; at < w * h; at += 3) {
    if ((wide[at] as number) < least || (close[at] as number) > 0.01 || (people[at] as number) > 0.02) continue;
    strange += smooth(0.15, 0.4, shares[at] as number);
    ground++;
  }
  const isPlain = smooth(0.05, 0.02, strange / ground);
  // Lashes and brows are as dark as hair.
  const eyes = [...rings.eyes, ...rings.brows].map((ring) => `<polygon points="${polygon(face, ring)}"/>`).join('');
  const lashes = soften(await drawnMask(eyes, photo), w, h, tall / 30);
  // Where clothes end before a wall, both together may have the colour of hair.
  const beside = soften(
    people.map((value, at) => Math.max(0, value - (found[at] as number))),
    w,
    h,
    Math.max(2, tall / 40),
  );
  const rough = new Float32Array(w * h);
  for (let at = 0; at < w * h; at++) {
    if ((wide[at] as number) < least) continue;
    const outline = smooth(0.1, 0.9, firm[at] as number);
    const reach = Math.max(
      smooth(0.02, 0.2, close[at] as number),
      (1 - smooth(0, 0.05, people[at] as number)) *
        isPlain *
        smooth(least, 0.02, wide[at] as number) *
        smooth(0.12, 0.02, beside[at] as number),
      isPlain * smooth(0.02, 0.1, rim[at] as number) * smooth(0.12, 0.02, beside[at] as number),
      smooth(0.1, 0.5, people[at] as number) * smooth(0.01, 0.1, close[at] as number),
      // Nothing in a face is as red or blue as hair that was dyed so, and its hairline is in that colour as well.
      (vivid[at] as number) * smooth(0.05, 0.2, wide[at] as number),
    );
    const single = clamp((shares[at] as number) * 1.12 - 0.06) * reach;
    const isTold = (clear[at] as number) * smooth(0.15, 0.02, lashes[at] as number);
    const edge = outline + (single - outline) * isTold;
    rough[at] = (edge + (1 - edge) * (sure[at] as number)) * (1 - (gaps[at] as number));
  }
  // Spots of a wall in the colour of hair hang together with none.
  const isJoined = joined(
    rough.map((value) => Number(value > 0.08)),
    (at) => (found[at] as number) > 0.9,
    w,
  );
  for (let at = 0; at < w * h; at++) if (!isJoined[at]) rough[at] = 0;
  const isOther = contrast.map((value) => smooth(30, 75, value));
  const cover = await withTrueEdge(photo, rough, isOther, tall);
  const bare = data.slice();
  for (let at = 0; at < w * h; at++) {
    const share = cover[at] as number;
    if (!share || share > 0.99) continue;
    for (let part = 0; part < 3; part++) {
      const [lock, behind] = [(hair[part] as Mask)[at] as number, (other[part] as Mask)[at] as number];
      bare[at * 3 + part] = lock + share ** 2 * ((data[at * 3 + part] as number) - share * lock - (1 - share) * behind);
    }
  }
  return { cover, own: { ...photo, data: bare }, contrast };
}
