import { clamp, smooth } from '../../art/kit/color.ts';
import { type Mask, type Photo, resize, resizeMask } from './photo.ts';
import { grow, mean, soften } from './planes.ts';

/** Patches are squares of 2 reach + 1 pixels. */
const reach = 3;

/** `kind` is 1 where something has to be filled in, 2 where nothing may be copied from. */
interface Level {
  w: number;
  h: number;
  rgb: Float32Array;
  kind: Uint8Array;
}
/** For each patch of a level where the one is that it takes after. */
interface Found {
  level: Level;
  places: Int32Array;
}

function half({ w, h, rgb, kind }: Level): Level {
  const [W, H] = [w >> 1, h >> 1];
  const out = { w: W, h: H, rgb: new Float32Array(W * H * 3), kind: new Uint8Array(W * H) };
  for (let y = 0; y < H; y++)
    for (let x = 0; x < W; x++) {
      const four = [0, 1, w, w + 1].map((step) => y * 2 * w + x * 2 + step);
      const known = four.filter((at) => kind[at] !== 1);
      const from = known.length ? known : four;
      out.kind[y * W + x] = known.length < 4 ? 1 : Math.max(...four.map((at) => kind[at] as number));
      for (let part = 0; part < 3; part++)
        out.rgb[(y * W + x) * 3 + part] =
          from.reduce((sum, at) => sum + (rgb[at * 3 + part] as number), 0) / from.length;
    }
  return out;
}

/** A first guess: colours of the hole's edge, most from left and right, since ground and sky go on sideways. */
function guess({ w, h, rgb, kind }: Level): void {
  const old = rgb.slice();
  for (let at = 0; at < w * h; at++) {
    if (kind[at] !== 1) continue;
    const [sum, total] = [[0, 0, 0], { weight: 1e-9 }];
    for (const [dx, dy, strength] of [
      [-1, 0, 5],
      [1, 0, 5],
      [0, -1, 1],
      [0, 1, 1],
    ] as const) {
      let [x, y, far] = [at % w, Math.floor(at / w), 0];
      while (x >= 0 && y >= 0 && x < w && y < h && kind[y * w + x] === 1) [x, y, far] = [x + dx, y + dy, far + 1];
      if (x < 0 || y < 0 || x >= w || y >= h) continue;
      const weight = strength / far ** 2;
      total.weight += weight;
      for (let part = 0; part < 3; part++) (sum[part] as number) += (old[(y * w + x) * 3 + part] as number) * weight;
    }
    rgb.set(
      sum.map((value) => value / total.weight),
      at * 3,
    );
  }
}

/** The share of places whose patch touches neither the hole nor the edge. */
function wholePatches({ w, h, kind }: Level): number {
  const near = mean(
    Float32Array.from(kind, (value) => (value ? 1 : 0)),
    w,
    h,
    reach,
  );
  return (
    near.filter(
      (value, at) =>
        value === 0 && Math.min(at % w, w - 1 - (at % w)) >= reach && Math.min(at / w, h - 1 - at / w) >= reach,
    ).length /
    (w * h)
  );
}

let seed = 1;
const random = () => {
  seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0;
  return seed / 4294967296;
};

/** For each patch that touches the hole, the place of the most alike patch that doesn't. */
function match(level: Level, before: Found | undefined): Int32Array {
  const { w, h, rgb, kind } = level;
  const [touches, whole] = [new Uint8Array(w * h), new Uint8Array(w * h).fill(1)];
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const found = kind[y * w + x] as number;
      if (x < reach || y < reach || x >= w - reach || y >= h - reach) whole[y * w + x] = 0;
      if (!found) continue;
      for (let v = Math.max(0, y - reach); v <= Math.min(h - 1, y + reach); v++)
        for (let u = Math.max(0, x - reach); u <= Math.min(w - 1, x + reach); u++) {
          whole[v * w + u] = 0;
          if (found === 1) touches[v * w + u] = 1;
        }
    }
  const all = Array.from({ length: w * h }, (_, at) => at);
  const targets = all.filter((at) => touches[at]);
  const sources = all.filter((at) => whole[at]);
  const places = new Int32Array(w * h).fill(-1);
  if (!sources.length) return places;
  const any = () => sources[Math.floor(random() * sources.length)] as number;
  for (const at of targets) {
    places[at] = any();
    if (!before) continue;
    const { level: small, places: old } = before;
    const from = old[
      Math.min(small.h - 1, Math.floor(at / w) >> 1) * small.w + Math.min(small.w - 1, (at % w) >> 1)
    ] as number;
    if (from < 0) continue;
    const place =
      Math.min(h - 1, Math.floor(from / small.w) * 2 + (Math.floor(at / w) & 1)) * w +
      Math.min(w - 1, (from % small.w) * 2 + ((at % w) & 1));
    if (whole[place]) places[at] = place;
    if (kind[at] === 1) rgb.copyWithin(at * 3, (places[at] as number) * 3, (places[at] as number) * 3 + 3);
  }

  /** How unlike two patches are. What is known counts more, and a patch from another height of the photo is less likely. */
  const unlike = (at: number, to: number, limit: number): number => {
    const x = at % w;
    const y = (at - x) / w;
    let sum = 10_000 * (((to % w) - x) / w) ** 2 + 300_000 * ((Math.floor(to / w) - y) / h) ** 2;
    const [left, right] = [Math.max(-reach, -x), Math.min(reach, w - 1 - x)];
    const [top, bottom] = [Math.max(-reach, -y), Math.min(reach, h - 1 - y)];
    for (let dy = top; dy <= bottom; dy++) {
      const end = at + dy * w + right;
      let b = (to + dy * w + left) * 3;
      for (let a = at + dy * w + left; a <= end; a++, b += 3) {
        const r = (rgb[a * 3] as number) - (rgb[b] as number);
        const g = (rgb[a * 3 + 1] as number) - (rgb[b + 1] as number);
        const blue = (rgb[a * 3 + 2] as number) - (rgb[b + 2] as number);
        sum += (kind[a] === 1 ? 1 : 3) * (r * r + g * g + blue * blue);
      }
      if (sum > limit) return sum;
    }
    return sum;
  };
  const costs = new Float32Array(w * h);
  const attempt = (at: number, to: number) => {
    if (to < 0 || to >= w * h || !whole[to] || to === places[at]) return;
    const cost = unlike(at, to, costs[at] as number);
    if (cost >= (costs[at] as number)) return;
    costs[at] = cost;
    places[at] = to;
  };
  const rounds = before ? (w * h > 60_000 ? 2 : 5) : 12;
  for (let round = 0; round < rounds; round++) {
    for (const at of targets) costs[at] = unlike(at, places[at] as number, Number.POSITIVE_INFINITY);
    for (let pass = 0; pass < 3; pass++) {
      const step = pass % 2 ? 1 : -1;
      for (let turn = 0; turn < targets.length; turn++) {
        const at = targets[step < 0 ? turn : targets.length - 1 - turn] as number;
        if ((places[at + step] as number) >= 0) attempt(at, (places[at + step] as number) - step);
        if ((places[at + step * w] as number) >= 0) attempt(at, (places[at + step * w] as number) - step * w);
        for (let far = Math.max(w, h); far >= 1; far /= 2) {
          const x = Math.round(((places[at] as number) % w) + (random() * 2 - 1) * far);
          const y = Math.round(Math.floor((places[at] as number) / w) + (random() * 2 - 1) * far);
          if (x >= 0 && y >= 0 && x < w && y < h) attempt(at, y * w + x);
        }
      }
    }
    const { filled, weights } = vote(w, h, 1, places, rgb);
    for (let at = 0; at < w * h; at++)
      if (kind[at] === 1 && weights[at])
        for (let part = at * 3; part < at * 3 + 3; part++) rgb[part] = filled[part] as number;
  }
  return places;
}

/** What the found patches make of each pixel; on a photo `scale` times as large, they are as much larger. */
function vote(w: number, h: number, scale: number, places: Int32Array, from: ArrayLike<number>) {
  const [W, H] = [w * scale, h * scale];
  const [filled, weights] = [new Float32Array(W * H * 3), new Float32Array(W * H)];
  for (let at = 0; at < w * h; at++) {
    const place = places[at] as number;
    if (place < 0) continue;
    const [x, y] = [at % w, Math.floor(at / w)];
    const shift = (Math.floor(place / w) - y) * scale * W + ((place % w) - x) * scale;
    // On the large photo the middle of each patch is enough, and keeps the grain crisp.
    const near = scale > 1 ? 1 : reach;
    for (let v = Math.max(0, (y - near) * scale); v < Math.min(H, (y + near + 1) * scale); v++)
      for (let u = Math.max(0, (x - near) * scale); u < Math.min(W, (x + near + 1) * scale); u++) {
        const to = v * W + u;
        const far = Math.max(Math.abs(u / scale - x), Math.abs(v / scale - y));
        const weight = 1 / (1 + far * far * 2);
        (weights[to] as number) += weight;
        for (let part = 0; part < 3; part++)
          (filled[to * 3 + part] as number) += (from[(to + shift) * 3 + part] as number) * weight;
      }
  }
  for (let at = 0; at < W * H; at++)
    if (weights[at])
      for (let part = at * 3; part < at * 3 + 3; part++) (filled[part] as number) /= weights[at] as number;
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
  const kind = Uint8Array.from(cover, (value, at) => (value > 0.02 ? 1 : no && (no[at] as number) > 0.3 ? 2 : 0));
  const finest: Level = { w, h, rgb: Float32Array.from(small.data), kind };
  // A copy so small that hardly a whole patch lies beside the hole would only know half of the photo.
  const levels = [finest];
  for (let next = half(finest); Math.min(next.w, next.h) >= 24 && wholePatches(next) > 0.15; next = half(next)) {
    levels.unshift(next);
  }
  guess(levels[0] as Level);
  let found: Found | undefined;
  for (const level of levels) found = { level, places: match(level, found) };
  const { filled, weights } = vote(w, h, scale, (found as Found).places, large.data);

  // Around the hole the patches and the photo differ a little in light: that difference is carried into the hole.
  const [W, H] = [w * scale, h * scale];
  const open = await resizeMask(hole, photo, W, H);
  const ring = weights.map((weight, at) =>
    weight &&
    (open[at] as number) < 0.02 &&
    kind[Math.floor(Math.floor(at / W) / scale) * w + Math.floor((at % W) / scale)] === 0
      ? 1
      : 0,
  );
  const radius = Math.max(6, Math.max(W, H) / 40);
  const near = [radius, radius * 4].map((r) => soften(ring, W, H, r));
  const data = large.data.slice();
  for (let part = 0; part < 3; part++) {
    const off = ring.map((on, at) =>
      on ? clamp((large.data[at * 3 + part] as number) - (filled[at * 3 + part] as number), -24, 24) : 0,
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
