/** A repeatable source of numbers from 0 to 1. */
export function seeded(seed: number): () => number {
  let state = seed | 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}

const random = seeded(20);
/** Random values of a field of 256 by 256 places, which repeats. */
const field = Float32Array.from({ length: 65536 }, () => random());

/** Smooth noise from 0 to 1. */
export function noise(x: number, y: number, z = 0): number {
  const iz = Math.floor(z);
  const near = layer(x, y, iz);
  const fz = z - iz;
  if (fz === 0) return near;
  return near + (layer(x, y, iz + 1) - near) * fz * fz * (3 - 2 * fz);
}

function layer(x: number, y: number, index: number): number {
  const ix = Math.floor(x);
  const iy = Math.floor(y);
  const fx = x - ix;
  const fy = y - iy;
  const u = fx * fx * (3 - 2 * fx);
  const v = fy * fy * (3 - 2 * fy);
  const left = ix + index * 61;
  const top = iy + index * 113;
  const row = (top & 255) << 8;
  const next = ((top + 1) & 255) << 8;
  const a = field[row | (left & 255)] as number;
  const b = field[row | ((left + 1) & 255)] as number;
  const c = field[next | (left & 255)] as number;
  const d = field[next | ((left + 1) & 255)] as number;
  return a + (b - a) * u + (c - a + (a - b - c + d) * u) * v;
}

/** Noise of several sizes laid over each other, from 0 to 1. */
export function clouds(x: number, y: number, z = 0, octaves = 5): number {
  let sum = 0;
  let strength = 0.5;
  let total = 0;
  for (let octave = 0; octave < octaves; octave++) {
    sum += strength * noise(x, y, z + octave * 17);
    total += strength;
    strength *= 0.5;
    // A turn at each step hides the grid.
    const turned = 1.6 * x + 1.2 * y;
    y = -1.2 * x + 1.6 * y;
    x = turned;
  }
  return sum / total;
}

/** Noise with sharp crests, as of rock. */
export function ridges(x: number, y: number, octaves = 5, seed = 0): number {
  let sum = 0;
  let strength = 0.5;
  let last = 1;
  for (let octave = 0; octave < octaves; octave++) {
    const crest = 1 - Math.abs(2 * noise(x, y, seed + octave * 17) - 1);
    sum += strength * crest * crest * last;
    last = crest;
    strength *= 0.5;
    const turned = 1.6 * x + 1.2 * y;
    y = -1.2 * x + 1.6 * y;
    x = turned;
  }
  return sum;
}
