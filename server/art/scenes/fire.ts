/*
 * Works out the light of a flame one point at a time. Several swaying tongues are merged by
 * keeping the strongest, so overlaps do not add up, and noise then makes the result flicker.
 */
import { type Color, smooth } from '../kit/color.ts';
import { clouds, noise } from '../kit/random.ts';

const tongues = [
  [0, 0.33, 0.075],
  [-0.06, 0.23, 0.06],
  [0.065, 0.26, 0.062],
  [-0.11, 0.14, 0.045],
  [0.115, 0.15, 0.045],
] as const;

/** The light of a fire at a place, in heights of the picture from its foot. */
export function fire(u: number, v: number, time = 0): Color {
  let body = 0;
  for (const [index, [at, tall, broad]] of tongues.entries()) {
    const share = v / (tall * (0.9 + 0.2 * noise(time * 5, index, 3)));
    // Past the tip `1 - share` is negative, and its power of 0.7 would be NaN.
    if (share < -0.2 || share >= 1) continue;
    const sway =
      (0.035 * Math.sin(v * 16 - time * 10 + index * 2) + 0.12 * (clouds(u * 5, v * 7 - time * 4, index, 3) - 0.5)) *
      (0.25 + share);
    const wide = broad * (1 - Math.max(0, share)) ** 0.7 * smooth(-0.2, 0.12, share) + 1e-4;
    body = Math.max(body, smooth(wide, wide * 0.1, Math.abs(u - at * (1 - 0.5 * share) + sway)) * (1 - 0.45 * share));
  }
  const lively = body * (0.65 + 0.6 * noise(u * 26, v * 13 - time * 8, 4));
  // Higher powers fade sooner: `lively` 0.5 gives about 1.7, 0.62 and 0.08, a deep red.
  return [3.4 * lively, 1.75 * lively ** 1.5, 0.75 * lively ** 3.2];
}
