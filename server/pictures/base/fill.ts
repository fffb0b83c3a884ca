import { smooth } from '../../art/kit/color.ts';
import { chance, comparing, half, type Level, levelOf, parts, reach, search, sourcesOf } from './patches.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { grow, mean, soften } from './planes.ts';

/** For each patch of a level where the one is that it takes after, and how unlike the two are. */
interface Found {
  level: Level;
  places: Int32Array;
  costs: Float32Array;
}

/** The hole's pixels from its edge inwards, and how far inside each lies. */
function inwards({ w, h, kind }: Level): { order: number[]; depth: Uint16Array } {
  const depth = new Uint16Array(w * h);
  const beside = (at: number) =>
    [at % w ? at - 1 : -1, (at + 1) % w ? at + 1 : -1, at - w, at + w].filter((next) => next >= 0 && next < w * h);
  const order: number[] = [];
  for (let at = 0; at < w * h; at++) {
    if (kind[at] !== 1 || !beside(at).some((next) => kind[next] !== 1)) continue;
    depth[at] = 1;
    order.push(at);
  }
  for (let turn = 0; turn < order.length; turn++) {
    const at = order[turn] as number;
    for (const next of beside(at)) {
      if (kind[next] !== 1 || depth[next]) continue;
      depth[next] = (depth[at] as number) + 1;
      order.push(next);
    }
  }
  return { order, depth };
}

/** How far inside a hole its innermost pixel lies. */
const deepest = (level: Level) => {
  const { order, depth } = inwards(level);
  return depth[order.at(-1) ?? 0] as number;
};

/** The first filling of a small copy: from the edge inwards, each pixel as where its known neighbours are most alike. */
function begin(level: Level, sources: readonly number[], order: readonly number[]): Int32Array {
  const places = new Int32Array(level.kind.length).fill(-1);
  const trust = new Float32Array(level.kind).map((kind) => (kind === 1 ? 0 : 1));
  const unlike = comparing(level, trust);
  const step = Math.ceil((sources.length * order.length) / 1_500_000);
  for (const [turn, at] of order.entries()) {
    let least = Number.POSITIVE_INFINITY;
    for (let next = turn % step; next < sources.length; next += step) {
      const source = sources[next] as number;
      const cost = unlike(at, source, least);
      if (cost >= least) continue;
      least = cost;
      places[at] = source;
    }
    const from = (places[at] as number) * parts;
    level.look.copyWithin(at * parts, from, from + parts);
    trust[at] = 0.5;
  }
  return places;
}

/** For each patch that touches the hole, the place of the most alike patch that doesn't. */
function match(level: Level, before: Found | undefined): Found {
  const { w, h, look, kind } = level;
  const sources = sourcesOf(level);
  const whole = new Uint8Array(w * h);
  for (const at of sources) whole[at] = 1;
  const near = mean(
    new Float32Array(kind).map((value) => (value === 1 ? 1 : 0)),
    w,
    h,
    reach,
  );
  const targets: number[] = [];
  for (let at = 0; at < w * h; at++) if ((near[at] as number) > 0.001) targets.push(at);
  const costs = new Float32Array(w * h);
  if (!sources.length) return { level, places: new Int32Array(w * h).fill(-1), costs };

  const random = chance();
  const { order, depth } = inwards(level);
  const places = before ? new Int32Array(w * h).fill(-1) : begin(level, sources, order);
  for (const at of targets) {
    if (before) {
      const { level: small, places: old } = before;
      const [x, y] = [at % w, Math.floor(at / w)];
      const from = old[Math.min(small.h - 1, y >> 1) * small.w + Math.min(small.w - 1, x >> 1)] as number;
      const place =
        Math.min(h - 1, Math.floor(from / small.w) * 2 + (y & 1)) * w + Math.min(w - 1, (from % small.w) * 2 + (x & 1));
      if (from >= 0 && whole[place]) places[at] = place;
    }
    if ((places[at] as number) < 0) places[at] = sources[Math.floor(random() * sources.length)] as number;
  }
  // What lies near the edge is known best: so lines go on into the hole, and what is deep inside follows.
  const trust = new Float32Array(depth).map((far) => Math.max(0.1, 0.8 ** far));
  const unlike = comparing(level, trust);
  const revise = () => {
    const { filled, weights } = vote(w, h, 1, { places, costs }, look, parts, trust);
    for (const at of order)
      if (weights[at]) for (let part = at * parts; part < (at + 1) * parts; part++) look[part] = filled[part] as number;
  };
  if (before) revise();
  const rounds = w * h > 60_000 ? 3 : before ? 6 : 12;
  for (let round = 0; round < rounds; round++) {
    search(level, { targets, whole, places, costs }, unlike, random);
    revise();
  }
  return { level, places, costs };
}

/** What the found patches make of each pixel; on a photo `scale` times as large, they are as much larger. */
function vote(
  w: number,
  h: number,
  scale: number,
  { places, costs }: Pick<Found, 'places' | 'costs'>,
  from: ArrayLike<number>,
  count: number,
  trust?: Float32Array,
) {
  const [W, H] = [w * scale, h * scale];
  const [filled, weights] = [new Float32Array(W * H * count), new Float32Array(W * H)];
  for (let at = 0; at < w * h; at++) {
    const place = places[at] as number;
    if (place < 0) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    const shift = (Math.floor(place / w) - y) * scale * W + ((place % w) - x) * scale;
    // The mean of patches that don't agree is a blur: the most alike ones decide.
    const own = (trust?.[at] ?? 1) * (1000 / (1000 + (costs[at] as number))) ** 2;
    // On the large photo the middle of each patch is enough, and keeps the grain crisp.
    const near = trust ? reach : 1;
    for (let v = Math.max(0, (y - near) * scale); v < Math.min(H, (y + near + 1) * scale); v++)
      for (let u = Math.max(0, (x - near) * scale); u < Math.min(W, (x + near + 1) * scale); u++) {
        const to = v * W + u;
        const far = Math.max(Math.abs(u / scale - x), Math.abs(v / scale - y));
        const weight = own / (1 + far * far * 2);
        (weights[to] as number) += weight;
        for (let part = 0; part < count; part++)
          (filled[to * count + part] as number) += (from[(to + shift) * count + part] as number) * weight;
      }
  }
  for (let at = 0; at < W * H; at++)
    if (weights[at])
      for (let part = at * count; part < (at + 1) * count; part++) (filled[part] as number) /= weights[at] as number;
  return { filled, weights };
}

/**
 * Fills a hole with patches from elsewhere in the photo. The search runs on a small copy, the large photo's own pixels
 * are laid in. `avoid`: what must not be copied, such as other people.
 */
export async function fillHole(photo: Photo, hole: Mask, avoid?: Mask, longest = 420): Promise<Photo> {
  const scale = Math.max(1, Math.ceil(Math.max(photo.width, photo.height) / longest));
  const [w, h] = [Math.ceil(photo.width / scale), Math.ceil(photo.height / scale)];
  // The large copy is a whole number of times as large as the small one, so that places fit exactly.
  const large = await resize(photo, w * scale, h * scale);
  const cover = await resizeMask(grow(hole, photo.width, photo.height, scale), photo, w, h);
  const no = avoid && (await resizeMask(avoid, photo, w, h));
  const small = await resize(photo, w, h);
  const kind = new Uint8Array(cover.map((value, at) => (value > 0.02 ? 1 : no && (no[at] as number) > 0.3 ? 2 : 0)));
  const finest = levelOf(small, kind);
  const levels = [finest];
  for (let next = finest; deepest(next) > 2 * reach + 2 || next.w * next.h > 40_000; levels.unshift(next)) {
    next = half(next);
    // A copy so small that hardly a whole patch lies beside the hole would only know half of the photo.
    if (Math.min(next.w, next.h) < 24 || sourcesOf(next).length < 0.15 * next.w * next.h) break;
  }
  let found: Found | undefined;
  for (const level of levels) found = match(level, found);
  const { filled, weights } = vote(w, h, scale, found as Found, large.data, 3);

  // Around the hole the patches and the photo differ a little in light: that difference is carried into the hole.
  const [W, H] = [w * scale, h * scale];
  const open = await resizeMask(hole, photo, W, H);
  const ring = weights.map((weight, at) => {
    const isPhoto = kind[Math.floor(Math.floor(at / W) / scale) * w + Math.floor((at % W) / scale)] === 0;
    if (!weight || (open[at] as number) >= 0.02 || !isPhoto) return 0;
    let most = 0;
    for (let part = at * 3; part < at * 3 + 3; part++)
      most = Math.max(most, Math.abs((large.data[part] as number) - (filled[part] as number)));
    // More than that is another thing beside the hole, not another light.
    return smooth(30, 12, most);
  });
  const radius = Math.max(6, Math.max(W, H) / 40);
  const near = [radius, radius * 4].map((r) => soften(ring, W, H, r));
  const data = large.data.slice();
  for (let part = 0; part < 3; part++) {
    const off = ring.map(
      (share, at) => share * ((large.data[at * 3 + part] as number) - (filled[at * 3 + part] as number)),
    );
    const spread = [radius, radius * 4].map((r) => soften(off, W, H, r));
    for (let at = 0; at < W * H; at++) {
      if (!weights[at] || (open[at] as number) < 0.004) continue;
      // The wide blur only counts where the narrow one knows nothing; changing over at once would leave a line.
      const light =
        ((spread[0]?.[at] as number) + 0.02 * (spread[1]?.[at] as number)) /
        ((near[0]?.[at] as number) + 0.02 * (near[1]?.[at] as number) + 1e-5);
      const share = smooth(0, 0.5, open[at] as number);
      data[at * 3 + part] =
        (large.data[at * 3 + part] as number) * (1 - share) + ((filled[at * 3 + part] as number) + light) * share;
    }
  }
  const whole = await resize({ data, width: W, height: H }, photo.width, photo.height);
  // What wasn't painted over stays as it was, to the byte.
  return {
    ...photo,
    data: photo.data.map((old, at) =>
      (hole[Math.floor(at / 3)] as number) < 0.004 ? old : (whole.data[at] as number),
    ),
  };
}
