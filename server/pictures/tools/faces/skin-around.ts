import type { Photo } from '../../base/photo.ts';
import { colourAt } from '../bend.ts';
import type { LevelEye } from './level-eye.ts';

/** What is looked at around an eye that is 1 long, and in how many places. */
const [left, top, step, columns, lines] = [-0.5, -0.75, 1 / 36, 72, 56] as const;
const rounds = 160;
/** Lashes, hair and frames are darker than any shade on skin, light on glasses is brighter than it. */
const [darkest, brightest] = [0.25, 1.5] as const;

/** How fast each colour goes where there is less light on skin. */
const warmth = [0.85, 1.1, 1.25] as const;
/** A lid stands out into the light. */
const lifted = 0.8;

const sumAt = (colours: Float32Array, at: number) =>
  (colours[at * 3] as number) + (colours[at * 3 + 1] as number) + (colours[at * 3 + 2] as number);

/**
 * The colour of the skin around an eye, which goes on smoothly over whatever is `hidden`: with the shade below a brow, and with the
 * makeup beside a corner. `light`: the sum of the colours of skin.
 */
export function skinAround(
  photo: Photo,
  { back }: LevelEye,
  hidden: (u: number, v: number) => boolean,
  light: number,
): (u: number, v: number, colour: number[]) => void {
  const count = columns * lines;
  const own = new Float32Array(count * 3);
  const isSkin = new Uint8Array(count);
  const colour = [0, 0, 0];
  for (let at = 0; at < count; at++) {
    const [u, v] = [left + (at % columns) * step, top + Math.floor(at / columns) * step];
    const [r, g, b] = colourAt(photo, ...back(u, v), colour) as [number, number, number];
    own.set([r, g, b], at * 3);
    const sum = r + g + b;
    isSkin[at] = Number(!hidden(u, v) && sum > light * darkest && sum < light * brightest);
  }
  const skin = new Float32Array(count * 3);
  const usual = [0, 0, 0];
  let all = 0;
  for (let at = 0; at < count; at++) {
    if (!isSkin[at]) continue;
    all++;
    // One hair or pore would leave a streak.
    let near = 0;
    const sum = [0, 0, 0];
    for (const way of [0, -1, 1, -columns, columns, -2, 2, -2 * columns, 2 * columns]) {
      if (!isSkin[at + way]) continue;
      near++;
      for (let part = 0; part < 3; part++) sum[part] = (sum[part] as number) + (own[(at + way) * 3 + part] as number);
    }
    for (let part = 0; part < 3; part++) {
      skin[at * 3 + part] = (sum[part] as number) / near;
      usual[part] = (usual[part] as number) + (sum[part] as number) / near;
    }
  }
  for (let at = 0; at < count; at++)
    if (!isSkin[at])
      for (let part = 0; part < 3; part++) skin[at * 3 + part] = (usual[part] as number) / Math.max(1, all);
  for (let round = 0; round < rounds; round++)
    for (let at = 0; at < count; at++) {
      if (isSkin[at]) continue;
      const [x, y] = [at % columns, Math.floor(at / columns)];
      const ways = [x ? -1 : 1, x < columns - 1 ? 1 : -1, y ? -columns : columns, y < lines - 1 ? columns : -columns];
      for (let part = 0; part < 3; part++) {
        const from = at * 3 + part;
        let sum = 0;
        for (const way of ways) sum += skin[from + way * 3] as number;
        skin[from] = (skin[from] as number) + 1.8 * (sum / 4 - (skin[from] as number));
      }
    }
  // Shade on skin is warm: what lashes and cold light have left of it around an eye would be a grey patch.
  const lights = Array.from(isSkin.keys())
    .filter((at) => isSkin[at])
    .sort((a, b) => sumAt(skin, a) - sumAt(skin, b));
  const lit = lights.slice(Math.floor(lights.length * 0.6), Math.ceil(lights.length * 0.95));
  const bright = [0, 1, 2].map(
    (part) => lit.reduce((sum, at) => sum + (skin[at * 3 + part] as number), 0) / lit.length,
  );
  const most = bright.reduce((sum, value) => sum + value, 0);
  for (let at = 0; at < count; at++) {
    const dim = sumAt(skin, at) / most;
    for (let part = 0; part < 3; part++) {
      const warm = (bright[part] as number) * (1 - (1 - dim) * lifted) ** (warmth[part] as number);
      skin[at * 3 + part] = (skin[at * 3 + part] as number) * (1 - 0.8) + warm * 0.8;
    }
  }
  return (u, v, into) => {
    const x = Math.min(columns - 1.01, Math.max(0, (u - left) / step));
    const y = Math.min(lines - 1.01, Math.max(0, (v - top) / step));
    const [fu, fv] = [x % 1, y % 1];
    const at = (Math.floor(y) * columns + Math.floor(x)) * 3;
    for (let part = 0; part < 3; part++) {
      const from = at + part;
      const upper = (skin[from] as number) * (1 - fu) + (skin[from + 3] as number) * fu;
      const lower = (skin[from + columns * 3] as number) * (1 - fu) + (skin[from + columns * 3 + 3] as number) * fu;
      into[part] = upper * (1 - fv) + lower * fv;
    }
  };
}
