/** The means of squares of pixels; the last ones may be cut off. */
export function shrunk(plane: Float32Array, w: number, h: number, by: number): Float32Array {
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const out = new Float32Array(sw * sh);
  const sums = new Float64Array(sw);
  for (let row = 0; row < sh; row++) {
    sums.fill(0);
    const last = Math.min(h, row * by + by);
    for (let y = row * by; y < last; y++)
      for (let column = 0, x = y * w; column < sw; column++) {
        const end = Math.min(y * w + w, x + by);
        let sum = 0;
        for (; x < end; x++) sum += plane[x] as number;
        sums[column] = (sums[column] as number) + sum;
      }
    const high = last - row * by;
    for (let column = 0; column < sw; column++)
      out[row * sw + column] = (sums[column] as number) / Math.min(by, w - column * by) / high;
  }
  return out;
}

/** The way back, without steps between the squares. With `within`, only where that is anything. */
export function stretched(small: Float32Array, w: number, h: number, by: number, within?: Float32Array): Float32Array {
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const out = new Float32Array(w * h);
  const [lefts, shares] = [new Int32Array(w), new Float64Array(w)];
  for (let x = 0; x < w; x++) {
    const u = Math.min(sw - 1, Math.max(0, (x + 0.5) / by - 0.5));
    lefts[x] = Math.floor(u);
    shares[x] = u - Math.floor(u);
  }
  /** One row of squares, with its last one twice. */
  const line = new Float64Array(sw + 1);
  for (let y = 0, at = 0; y < h; y++) {
    const v = Math.min(sh - 1, Math.max(0, (y + 0.5) / by - 0.5));
    const top = Math.floor(v) * sw;
    const below = Math.min(sh - 1, Math.floor(v) + 1) * sw;
    const down = v - Math.floor(v);
    for (let x = 0; x < sw; x++) {
      const upper = small[top + x] as number;
      line[x] = upper + ((small[below + x] as number) - upper) * down;
    }
    line[sw] = line[sw - 1] as number;
    for (let x = 0; x < w; x++, at++) {
      if (within && !within[at]) continue;
      const left = lefts[x] as number;
      const from = line[left] as number;
      out[at] = from + ((line[left + 1] as number) - from) * (shares[x] as number);
    }
  }
  return out;
}
