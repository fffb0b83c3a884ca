import { smooth } from '../../art/kit/color.ts';
import { chance, comparing, half, type Level, levelOf, parts, reach, search, settle, sourcesOf } from './patches.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { grow, mean, stretched } from './planes.ts';

/** For each patch of a level where the one is that it takes after, and how unlike the two are. */
interface Found {
  level: Level;
  places: Int32Array;
  costs: Float32Array;
}

/** The hole's pixels from its edge inwards, and how far inside each lies. */
function inwards({ w, h, open }: Level): { order: number[]; depth: Uint16Array } {
  const depth = new Uint16Array(w * h);
  const beside = (at: number) =>
    [at % w ? at - 1 : -1, (at + 1) % w ? at + 1 : -1, at - w, at + w].filter((next) => next >= 0 && next < w * h);
  const order: number[] = [];
  for (let at = 0; at < w * h; at++) {
    if (!open[at] || beside(at).every((next) => open[next])) continue;
    depth[at] = 1;
    order.push(at);
  }
  for (let turn = 0; turn < order.length; turn++) {
    const at = order[turn] as number;
    for (const next of beside(at)) {
      if (!open[next] || depth[next]) continue;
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
  const trust = new Float32Array(level.open).map((on) => 1 - on);
  // Floors, walls and skies lie above each other: what goes astray here stays so.
  const unlike = comparing(level, trust, 12_000_000);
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
  const { w, h, look, open } = level;
  const sources = sourcesOf(level, before ? 0.2 : 0.5);
  const whole = new Uint8Array(w * h);
  for (const at of sources) whole[at] = 1;
  const near = mean(new Float32Array(open), w, h, reach);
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
    const { filled, weights } = vote(level, 1, { places, costs }, look, parts, trust);
    for (const at of order)
      if (weights[at]) for (let part = at * parts; part < (at + 1) * parts; part++) look[part] = filled[part] as number;
  };
  if (before) revise();
  const rounds = w * h > 60_000 ? 3 : before ? 6 : 12;
  for (let round = 0; round < rounds; round++) {
    search(level, { targets, whole, places, costs }, unlike, random);
    settle(level, { targets, whole, places, costs }, unlike);
    revise();
  }
  return { level, places, costs };
}

/** What the found patches make of each pixel; on a photo `scale` times as large, they are as much larger. */
function vote(
  { w, h, open, kind }: Level,
  scale: number,
  { places, costs }: Pick<Found, 'places' | 'costs'>,
  from: ArrayLike<number>,
  count: number,
  trust?: Float32Array,
) {
  const [W, H] = [w * scale, h * scale];
  const [filled, weights] = [new Float32Array(W * H * count), new Float32Array(W * H)];
  // On the large photo the middle of each patch is enough, and keeps the grain crisp.
  const near = trust ? reach : 2;
  const isInside = (x: number, y: number) => x >= 0 && x < w && y >= 0 && y < h;
  for (let at = 0; at < w * h; at++) {
    const place = places[at] as number;
    if (place < 0) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    const [px, py] = [place % w, Math.floor(place / w)];
    const shift = (py - y) * scale * W + (px - x) * scale;
    // The mean of patches that don't agree is a blur: the most alike ones decide.
    const own = (trust?.[at] ?? 1) * (1000 / (1000 + (costs[at] as number))) ** (trust ? 2 : 4);
    for (let dy = -near; dy <= near; dy++)
      for (let dx = -near; dx <= near; dx++) {
        const isIn = isInside(x + dx, y + dy) && isInside(px + dx, py + dy);
        const step = dy * w + dx;
        // Of a patch at an edge only what is known is copied, and nothing of who stands there. Only on the large photo skin and
        // cloth may mix where they meet, or their edge would be stairs.
        const [wanted, its] = [kind[at + step] as number, kind[place + step] as number];
        if (!isIn || open[place + step] || (trust ? wanted !== its : !wanted !== !its)) continue;
        for (let v = (y + dy) * scale; v < (y + dy + 1) * scale; v++)
          for (let u = (x + dx) * scale; u < (x + dx + 1) * scale; u++) {
            const to = v * W + u;
            const far = Math.max(Math.abs((u + 0.5) / scale - 0.5 - x), Math.abs((v + 0.5) / scale - 0.5 - y));
            // On the large photo a patch runs out towards its edges, or they would be seen as stairs.
            const weight = own * (trust ? 1 / (1 + far * far * 2) : near + 0.5 - far);
            (weights[to] as number) += weight;
            for (let part = 0; part < count; part++)
              (filled[to * count + part] as number) += (from[(to + shift) * count + part] as number) * weight;
          }
      }
  }
  for (let at = 0; at < W * H; at++)
    if (weights[at])
      for (let part = at * count; part < (at + 1) * count; part++) (filled[part] as number) /= weights[at] as number;
  return { filled, weights };
}

/** More than that is another thing, not another light. */
const anotherThing = 30;

/**
 * How much lighter each patch would have to be, for each colour, to lie in the photo's own light: no step around the hole,
 * and none where pieces from two places meet. Between such edges the difference runs out, as warmth would in a plate.
 */
function lightOff(
  { level: { w, h, look, open }, places }: Found,
  scale: number,
  photo: ArrayLike<number>,
  filled: Float32Array,
  weights: Float32Array,
): Float32Array[] {
  const off = [0, 1, 2].map(() => new Float32Array(w * h));
  /** 1 where the difference is known, 2 where it is looked for. */
  const state = new Uint8Array(w * h);
  for (let at = 0; at < w * h; at++) {
    if (open[at]) {
      state[at] = 2;
      continue;
    }
    const corner = Math.floor(at / w) * w * scale * scale + (at % w) * scale;
    let count = 0;
    const sums: [number, number, number] = [0, 0, 0];
    for (let pixel = 0; pixel < scale * scale; pixel++) {
      const from = corner + Math.floor(pixel / scale) * w * scale + (pixel % scale);
      if (!weights[from]) continue;
      count++;
      for (let part = 0; part < 3; part++)
        sums[part] = (sums[part] as number) + (photo[from * 3 + part] as number) - (filled[from * 3 + part] as number);
    }
    if (!count || Math.max(...sums.map(Math.abs)) > anotherThing * count) continue;
    state[at] = 1;
    for (const [part, plane] of off.entries()) plane[at] = (sums[part] as number) / count;
  }
  const inside = [...state.keys()].filter((at) => state[at] === 2);
  const steps = [-1, 1, -w, w];
  const beside = inside.map((at) =>
    steps.filter((step) => state[at + step] && (step === -w || step === w || (at + (step > 0 ? 1 : 0)) % w)),
  );
  /** By how much the piece that a pixel comes from is lighter than its neighbour's piece, where both show the same. */
  const seam = (at: number, step: number, part: number) => {
    if (state[at + step] !== 2) return 0;
    const [own, next] = [places[at] as number, places[at + step] as number];
    if (own < 0 || next < 0 || next - own === step) return 0;
    let [sum, count] = [0, 0];
    for (const [a, b] of [
      [own, next - step],
      [own + step, next],
    ] as const) {
      if (open[a] !== 0 || open[b] !== 0) continue;
      sum += (look[a * parts + part] as number) - (look[b * parts + part] as number);
      count++;
    }
    return count && Math.abs(sum) < anotherThing * count ? sum / count : 0;
  };
  for (const [part, plane] of off.entries()) {
    const seams = inside.map((at, turn) =>
      (beside[turn] as number[]).reduce((sum, step) => sum - seam(at, step, part), 0),
    );
    for (let round = 0; round < 250; round++)
      for (const [turn, at] of inside.entries()) {
        const near = beside[turn] as number[];
        let sum = seams[turn] as number;
        for (const step of near) sum += plane[at + step] as number;
        if (near.length) plane[at] = (plane[at] as number) + 1.9 * (sum / near.length - (plane[at] as number));
      }
  }
  return off;
}

/**
 * Fills a hole with patches from elsewhere in the photo. The search runs on a small copy, the large photo's own pixels
 * are laid in. `kinds`: a number for what each pixel belongs to, below the hole for what should be seen there. Nothing is
 * filled with another kind: a gap in the street not with people, and cloth not with skin.
 */
export async function fillHole(photo: Photo, hole: Mask, kinds?: Uint8Array, longest = 420): Promise<Photo> {
  const scale = Math.max(1, Math.ceil(Math.max(photo.width, photo.height) / longest));
  const [w, h] = [Math.ceil(photo.width / scale), Math.ceil(photo.height / scale)];
  // The large copy is a whole number of times as large as the small one, so that places fit exactly.
  const large = await resize(photo, w * scale, h * scale);
  const cover = await resizeMask(grow(hole, photo.width, photo.height, scale), photo, w, h);
  const small = await resize(photo, w, h);
  const kind = new Uint8Array(w * h).map((_, at) => {
    const x = Math.min(photo.width - 1, ((at % w) + 0.5) * (photo.width / w));
    const y = Math.min(photo.height - 1, (Math.floor(at / w) + 0.5) * (photo.height / h));
    return kinds?.[Math.floor(y) * photo.width + Math.floor(x)] ?? 0;
  });
  const covered = new Uint8Array(cover.map((value) => (value > 0.02 ? 1 : 0)));
  const finest = levelOf(small, covered, kind);
  const levels = [finest];
  for (let next = finest; deepest(next) > 2 * reach + 2 || next.w * next.h > 40_000; levels.unshift(next)) {
    next = half(next);
    // A copy so small that hardly a whole patch lies beside the hole would only know half of the photo.
    if (Math.min(next.w, next.h) < 24 || sourcesOf(next).length < 0.15 * next.w * next.h) break;
  }
  let found: Found | undefined;
  for (const level of levels) found = match(level, found);
  const { filled, weights } = vote(finest, scale, found as Found, large.data, 3);

  const [W, H] = [w * scale, h * scale];
  const open = await resizeMask(hole, photo, W, H);
  const light = lightOff(found as Found, scale, large.data, filled, weights);
  const data = large.data.slice();
  for (let part = 0; part < 3; part++) {
    const off = stretched(light[part] as Float32Array, W, H, scale);
    for (let at = 0; at < W * H; at++) {
      const share = weights[at] ? smooth(0, 0.5, open[at] as number) : 0;
      if (!share) continue;
      const own = (filled[at * 3 + part] as number) + (off[at] as number);
      data[at * 3 + part] = (large.data[at * 3 + part] as number) * (1 - share) + own * share;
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
