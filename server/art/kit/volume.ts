import { blurPlane } from './blur.ts';

/** Which way each pixel of a shape faces: right, down, and towards the viewer. */
export interface Surface {
  x: Float32Array;
  y: Float32Array;
  z: Float32Array;
}

/** Takes the mean of squares of pixels. */
function shrink(
  plane: Float32Array,
  width: number,
  by: number,
  small: { width: number; height: number },
): Float32Array {
  const out = new Float32Array(small.width * small.height);
  for (let y = 0; y < small.height * by; y++) {
    for (let x = 0; x < small.width * by; x++) {
      const to = Math.floor(y / by) * small.width + Math.floor(x / by);
      out[to] = (out[to] as number) + (plane[y * width + x] as number) / (by * by);
    }
  }
  return out;
}

function sampled(
  plane: Float32Array,
  { width, height }: { width: number; height: number },
  x: number,
  y: number,
): number {
  const left = Math.min(width - 2, Math.max(0, Math.floor(x)));
  const top = Math.min(height - 2, Math.max(0, Math.floor(y)));
  const u = Math.min(1, Math.max(0, x - left));
  const v = Math.min(1, Math.max(0, y - top));
  const at = top * width + left;
  const upper = (plane[at] as number) * (1 - u) + (plane[at + 1] as number) * u;
  const lower = (plane[at + width] as number) * (1 - u) + (plane[at + width + 1] as number) * u;
  return upper * (1 - v) + lower * v;
}

/**
 * Blows a flat shape up like a balloon, so that light can model it. The height solves the equation of a skin under even
 * pressure, held at the shape's edge; `depth` says how round it becomes.
 */
export function inflate(mask: Float32Array, width: number, height: number, depth = 1): Surface {
  const by = Math.max(1, Math.ceil(Math.max(width, height) / 220));
  const small = { width: Math.floor(width / by), height: Math.floor(height / by) };
  const inside = shrink(mask, width, by, small);
  const skin = new Float32Array(inside.length);
  const [right, bottom] = [small.width - 1, small.height - 1];
  for (let round = 0; round < 260; round++) {
    for (let y = 0; y <= bottom; y++) {
      for (let x = 0; x <= right; x++) {
        const at = y * small.width + x;
        const cover = inside[at] as number;
        if (cover < 0.02) continue;
        // Where the picture cuts a shape off, it goes on unseen.
        const around =
          (skin[x === 0 ? at : at - 1] as number) +
          (skin[x === right ? at : at + 1] as number) +
          (skin[y === 0 ? at : at - small.width] as number) +
          (skin[y === bottom ? at : at + small.width] as number);
        const settled = (around / 4 + 1) * cover;
        skin[at] = Math.max(0, (skin[at] as number) + 1.85 * (settled - (skin[at] as number)));
      }
    }
  }
  const raised = blurPlane(skin.map(Math.sqrt), small.width, small.height, 2.4);
  const surface = {
    x: new Float32Array(mask.length),
    y: new Float32Array(mask.length),
    z: new Float32Array(mask.length),
  };
  for (let y = 0, at = 0; y < height; y++) {
    for (let x = 0; x < width; x++, at++) {
      if ((mask[at] as number) === 0) continue;
      const [u, v] = [x / by - 0.5, y / by - 0.5];
      const across = (sampled(raised, small, u - 1, v) - sampled(raised, small, u + 1, v)) * 0.9 * depth;
      const down = (sampled(raised, small, u, v - 1) - sampled(raised, small, u, v + 1)) * 0.9 * depth;
      const length = Math.hypot(across, down, 1);
      surface.x[at] = across / length;
      surface.y[at] = down / length;
      surface.z[at] = 1 / length;
    }
  }
  return surface;
}
