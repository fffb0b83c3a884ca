import { stretched } from '../../art/kit/scaled.ts';

/** A plane of numbers that change slowly from place to place: each of them is worked out for sixteen pixels. */
export function slowly(w: number, h: number, at: (x: number, y: number) => number): Float32Array {
  const by = 4;
  const [sw, sh] = [Math.ceil(w / by), Math.ceil(h / by)];
  const small = new Float32Array(sw * sh);
  for (let y = 0, to = 0; y < sh; y++)
    for (let x = 0; x < sw; x++, to++) small[to] = at((x + 0.5) * by - 0.5, (y + 0.5) * by - 0.5);
  return stretched(small, w, h, by);
}
