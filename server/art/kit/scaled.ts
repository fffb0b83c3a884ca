/** The means of squares of pixels; the last ones may be cut off. */
export function shrunk(plane: Float32Array, w: number, h: number, by: number): Float32Array {
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const out = new Float32Array(sw * sh);
  for (let y = 0, at = 0; y < h; y++) {
    const row = Math.floor(y / by) * sw;
    for (let x = 0; x < w; x++, at++) {
      const to = row + Math.floor(x / by);
      out[to] = (out[to] as number) + (plane[at] as number);
    }
  }
  for (let y = 0; y < sh; y++)
    for (let x = 0; x < sw; x++)
      out[y * sw + x] = (out[y * sw + x] as number) / Math.min(by, w - x * by) / Math.min(by, h - y * by);
  return out;
}

/** The way back, without steps between the squares. */
export function stretched(small: Float32Array, w: number, h: number, by: number): Float32Array {
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const out = new Float32Array(w * h);
  for (let y = 0, at = 0; y < h; y++) {
    const v = Math.min(sh - 1, Math.max(0, (y + 0.5) / by - 0.5));
    const top = Math.floor(v) * sw;
    const below = Math.min(sh - 1, Math.floor(v) + 1) * sw;
    const down = v - Math.floor(v);
    for (let x = 0; x < w; x++, at++) {
      const u = Math.min(sw - 1, Math.max(0, (x + 0.5) / by - 0.5));
      const left = Math.floor(u);
      const right = Math.min(sw - 1, left + 1);
      const across = u - left;
      const upper = (small[top + left] as number) * (1 - across) + (small[top + right] as number) * across;
      const lower = (small[below + left] as number) * (1 - across) + (small[below + right] as number) * across;
      out[at] = upper + (lower - upper) * down;
    }
  }
  return out;
}
