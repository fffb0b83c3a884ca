/** A repeatable source of numbers from 0 to 1. */
export function seeded(seed: number): () => number {
  // Only the whole 32-bit part of the seed counts, so 1.2 and 1.9 give the same sequence.
  let state = seed | 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    // The unsigned shift makes the number non-negative, and dividing by 2 to the 32nd keeps it
    // below 1.
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4294967296;
  };
}

function hash(x: number, y: number, z: number): number {
  let mixed = Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul(z, 1440662683);
  mixed = Math.imul(mixed ^ (mixed >>> 13), 1274126177);
  return ((mixed ^ (mixed >>> 16)) >>> 0) / 4294967296;
}

/** Smooth noise from 0 to 1. */
export function noise(x: number, y: number, z = 0): number {
  const [ix, iy, iz] = [Math.floor(x), Math.floor(y), Math.floor(z)];
  const [fx, fy, fz] = [x - ix, y - iy, z - iz];
  // Easing with zero slope at both ends keeps creases from showing where cells meet; 0.25 becomes
  // 0.15625.
  const u = fx * fx * (3 - 2 * fx);
  const v = fy * fy * (3 - 2 * fy);
  const plane = (k: number) => {
    const a = hash(ix, iy, k);
    const b = hash(ix + 1, iy, k);
    const c = hash(ix, iy + 1, k);
    const d = hash(ix + 1, iy + 1, k);
    return a + (b - a) * u + (c - a + (a - b - c + d) * u) * v;
  };
  // At a whole z the second plane would get weight 0, so it is skipped.
  if (fz === 0) return plane(iz);
  const w = fz * fz * (3 - 2 * fz);
  const near = plane(iz);
  return near + (plane(iz + 1) - near) * w;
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
    // Must use the old x, which is why the new one waits in turned. The turn also doubles the
    // scale, as 1.6 and 1.2 make a length of 2.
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
    // Weighting by the crest before gathers fine detail on the ridges and leaves the valleys
    // smooth.
    sum += strength * crest * crest * last;
    last = crest;
    strength *= 0.5;
    const turned = 1.6 * x + 1.2 * y;
    y = -1.2 * x + 1.6 * y;
    x = turned;
  }
  return sum;
}
